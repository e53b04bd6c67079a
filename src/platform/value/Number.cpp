/*
 * Turns numbers into text and back, rounds to decimals and wraps doubles to 32 bits. Both rounding
 * functions scale by a power of ten and share roundScaled, so they agree on halves. Decimals are
 * held between 0 and 15. Text that is not wholly a number gives NaN, while NaN and infinities
 * become 0 as whole numbers.
 */
#include "platform/value/Value.h"

#include <charconv>

namespace {

constexpr double kLargestExact = 4503599627370496.0; // 2^52: beyond it every double is whole.

// Rounds value x factor to a whole number, halves away from zero, as if the product were exact.
double roundScaled(double value, double factor)
{
    const double magnitude = std::abs(value);
    const double product = magnitude * factor;
    const double rest = std::fma(magnitude, factor, -product); // What the product lost.
    const double whole = std::floor(product);
    const double overHalf = product - whole - 0.5;
    // On an apparent half the lost part decides. The double for 1.45 lies just below it, yet times
    // 10 gives exactly 14.5; rest is negative, so the result is 14. For 2.5 and factor 1 nothing
    // is lost and it becomes 3.
    const bool roundsUp = overHalf > 0 || (overHalf == 0 && rest >= 0);
    // A product that reached the next whole number only by its own rounding still rounds to that number.
    return std::copysign(roundsUp ? whole + 1 : whole, value);
}

}

String numberToText(double number)
{
    if (std::isnan(number))
        return "NaN";
    if (std::isinf(number))
        return number > 0 ? "Infinity" : "-Infinity";
    // Also catches negative zero, which would otherwise be written with its sign.
    if (number == 0)
        return "0";
    char digits[400];
    const double magnitude = std::abs(number);
    if (magnitude >= 1e-6 && magnitude < 1e21)
        return String(
            digits, std::to_chars(digits, digits + sizeof digits, number, std::chars_format::fixed).ptr);
    String text(
        digits, std::to_chars(digits, digits + sizeof digits, number, std::chars_format::scientific).ptr);
    // The place after "e" and the sign. to_chars writes at least two digits there, so 1e-07
    // becomes 1e-7; the exponent is never 0 in this range, so the loop stops at a digit.
    const size_t exponent = text.find('e') + 2;
    while (text[exponent] == '0')
        text.erase(exponent, 1);
    return text;
}

double roundTo(double number, int decimals)
{
    const double factor = std::pow(10.0, std::clamp(decimals, 0, 15));
    // From this size on the scaled number has no fraction left to round.
    if (!std::isfinite(number) || std::abs(number) * factor >= kLargestExact)
        return number;
    return roundScaled(number, factor) / factor;
}

String fixedText(double number, int decimals)
{
    decimals = std::clamp(decimals, 0, 15);
    const double factor = std::pow(10.0, decimals);
    if (!std::isfinite(number))
        return numberToText(number);
    // The longest case has a sign, 309 digits, a point and 15 decimals, 326 characters together.
    char buffer[400];
    if (std::abs(number) * factor >= kLargestExact)
        return String(buffer,
            std::to_chars(buffer, buffer + sizeof buffer, number, std::chars_format::fixed, decimals).ptr);
    const double scaled = roundScaled(number, factor);
    String text(
        buffer, std::to_chars(buffer, buffer + sizeof buffer, static_cast<int64_t>(std::abs(scaled))).ptr);
    if (decimals > 0) {
        const auto places = static_cast<size_t>(decimals);
        // Leaves at least one digit before the point: 0.05 with 2 decimals is scaled to "5",
        // filled up to "005" and becomes "0.05".
        if (text.size() <= places)
            text.insert(0, places + 1 - text.size(), '0');
        text.insert(text.size() - places, 1, '.');
    }
    // What rounds to zero loses its minus: -0.001 with 2 decimals gives "0.00".
    return scaled < 0 ? "-" + text : text;
}

double textToNumber(std::string_view text)
{
    constexpr std::string_view kBlank = " \t\r\n";
    const double nan = std::numeric_limits<double>::quiet_NaN();
    const size_t first = text.find_first_not_of(kBlank);
    if (first == std::string_view::npos)
        return nan;
    text = text.substr(first, text.find_last_not_of(kBlank) - first + 1);
    const char* const end = text.data() + text.size();
    if (text.size() > 2 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X')) {
        uint64_t number = 0;
        // Takes no sign and must use up the text: "0x1F" gives 31, "0x-1" and more than 64 bits
        // give NaN.
        const auto result = std::from_chars(text.data() + 2, end, number, 16);
        return result.ec == std::errc() && result.ptr == end ? static_cast<double>(number) : nan;
    }
    // from_chars takes no leading plus. The one in "+-5" stays, so that it fails instead of giving
    // -5.
    if (text[0] == '+' && !text.starts_with("+-"))
        text.remove_prefix(1);
    if (text.find_first_not_of("0123456789.eE+-") != std::string_view::npos) // No "inf", no "nan".
        return nan;
    double number = 0;
    const auto result = std::from_chars(text.data(), end, number);
    return result.ec == std::errc() && result.ptr == end ? number : nan;
}

int32_t numberToInt(double number)
{
    if (!std::isfinite(number))
        return 0;
    // The remainder fits 64 bits, where converting a huge double directly would be undefined. The
    // casts then wrap: 4294967297 gives 1 and 3000000000 gives -1294967296.
    const double whole = std::fmod(std::trunc(number), 4294967296.0);
    return static_cast<int32_t>(static_cast<uint32_t>(static_cast<int64_t>(whole)));
}
