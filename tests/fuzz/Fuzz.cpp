/*
 * Holds a set of small drivers for libFuzzer, one for each kind of input the platform code reads.
 * LLVMFuzzerInitialize() picks a driver by name and stores it in g_read, and
 * LLVMFuzzerTestOneInput() then hands it each input. Drivers ignore input that the reader turns
 * down and use check() on what was accepted; some have nothing to compare and just run the reader.
 */
#include "platform/display/ImageFile.h"
#include "platform/file/FilePath.h"
#include "platform/net/LineReader.h"
#include "platform/net/RemotingMessage.h"
#include "platform/skeleton/SkeletonData.h"
#include "platform/text/BitmapFontReader.h"
#include "platform/text/Markup.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"
#include "platform/value/Encoding.h"
#include "platform/value/Json.h"
#include "platform/value/TextUnits.h"
#include "platform/value/Xml.h"

#include <cstdio>

// Drives one reader of outside data, named by the first argument. Besides not crashing, what was read must
// survive being written and read again.
namespace {

// The trap kills the process, which libFuzzer reports as a crash together with the input. Unlike
// assert() it also works in builds with NDEBUG.
void check(bool isTrue)
{
    if (!isTrue)
        __builtin_trap();
}

void readAmf3Data(ByteView data)
{
    const auto value = readAmf3(data);
    if (!value)
        return;
    const auto written = writeAmf3(*value);
    check(written.has_value());
    const auto again = readAmf3(*written);
    // Compares the two written forms, not the first with the input, since the same value may be
    // encoded in more than one way.
    check(again && writeAmf3(*again) == written);
    // A clone must show the same content as its source; JSON serves as the common form to compare.
    check(writeJson(cloneValue(*value)) == writeJson(*value));
}

void readEnvelope(ByteView data)
{
    (void)readRemotingRequests(data);
    const auto answers = readRemotingAnswers(data);
    // Input that cannot be read gives an empty list here, so the loop does nothing.
    for (const RemotingMessage& answer : answers.value_or(std::vector<RemotingMessage>())) {
        const auto written = writeRemotingAnswer(answer);
        check(written && readRemotingAnswers(*written));
    }
}

void readJsonText(ByteView data)
{
    const auto value = readJson(textOf(data));
    if (!value)
        return;
    const String written = writeJson(*value);
    const auto again = readJson(written);
    // Writing must settle after one round: text read from our own output is written the same
    // again. The indented layout below only has to be readable.
    check(again && writeJson(*again) == written);
    check(readJson(writeJson(*value, JsonLayout::Indented)).has_value());
}

// The records inside a package, written as JSON, so that changes reach beyond the packing.
void readSkeletons(ByteView data)
{
    // Bytes that are not JSON end here, so a corpus of JSON records gets furthest.
    if (const auto record = readJson(textOf(data)))
        (void)SkeletonData::read(*record);
}

void readCuts(ByteView data)
{
    if (const auto record = readJson(textOf(data)))
        (void)readSkeletonCuts(*record);
}

void readXmlText(ByteView data) { (void)readXml(textOf(data)); }

void readMarkupText(ByteView data)
{
    const std::string_view source = textOf(data);
    const Markup markup = readMarkup(source);
    size_t end = 0;
    for (const MarkupSpan& span : markup.spans) {
        // Spans must come in order of their beginnings, and may begin at the very end of the text
        // but not behind it.
        check(span.begin >= end && span.begin <= markup.text.size());
        // The cast keeps the comparison signed, so a span with a negative link passes instead of
        // turning into a huge number.
        check(span.link < static_cast<int>(markup.links.size()));
        end = span.begin;
    }
    check(shownCharacters(source) >= 0);
}

void readFont(ByteView data) { (void)readBitmapFont(textOf(data)); }

void inflate(ByteView data) { (void)inflateBytes(data, 1 << 20); }

void readLines(ByteView data)
{
    // The first byte chooses where to split, so the fuzzer can move the cut: 10 bytes beginning
    // with 37 are split after 7. Empty input is kept away from the division by zero.
    const size_t split = data.empty() ? 0 : data[0] % data.size();
    std::vector<String> whole;
    std::vector<String> parts;
    LineReader reader;
    reader.add(data);
    while (const auto line = reader.next())
        whole.push_back(*line);
    // The first pass may leave an unfinished line behind, which would otherwise run into the
    // second pass.
    reader.clear();
    for (const ByteView part : { data.first(split), data.subspan(split) }) {
        reader.add(part);
        while (const auto line = reader.next())
            parts.push_back(*line);
    }
    // Lines must not depend on how the bytes were divided among the calls of add().
    check(whole == parts);
}

void readPicture(ByteView data)
{
    const DecodedImage image = decodeImage(data);
    // Widened before multiplying, so that large sides do not overflow an int. A result without
    // pixels must also have a side of 0 to pass.
    const auto pixels = static_cast<size_t>(image.width) * static_cast<size_t>(image.height);
    check(image.premultipliedPixels.size() == pixels * 4);
}

void readAddresses(ByteView data)
{
    const std::string_view text = textOf(data);
    // A single component must come back exactly, whereas for forms only the number of fields is
    // compared.
    check(decodeComponent(encodeComponent(text)) == text);
    check(decodeForm(encodeForm(decodeForm(text))).size() == decodeForm(text).size());
    // The added slashes let one search find ".." at the start, in the middle and at the end:
    // "a/.." becomes "/a/../".
    if (const auto address = parseFileAddress(text))
        check(("/" + address->path + "/").find("/../") == String::npos && !address->path.starts_with('/'));
    (void)assetName(text);
    (void)fileExtension(text);
}

void cutTexts(ByteView data)
{
    const std::string_view text = textOf(data);
    const int units = textUnits(text);
    // Cuts at 0 to 255 units, taken from the first byte, which is also part of the text.
    const int cut = data.empty() ? 0 : data[0];
    check(textUnits(cutUnits(text, 0, cut)) <= cut);
    // Repairing broken UTF-8 must not change the length in units, or positions counted before and
    // after would disagree.
    check(textUnits(validUtf8(text)) == units);
    check(findUnits(text, cutUnits(text, cut)) <= units);
}

constexpr struct {
    std::string_view name;
    void (*read)(ByteView data);
} kReaders[] = {
    { "address", readAddresses },
    { "amf3", readAmf3Data },
    { "cuts", readCuts },
    { "envelope", readEnvelope },
    { "font", readFont },
    { "inflate", inflate },
    { "json", readJsonText },
    { "lines", readLines },
    { "markup", readMarkupText },
    { "picture", readPicture },
    { "skeleton", readSkeletons },
    { "text", cutTexts },
    { "xml", readXmlText },
};

// Set once before the first input; LLVMFuzzerTestOneInput() calls it without a test.
void (*g_read)(ByteView data) = nullptr;

}

extern "C" int LLVMFuzzerInitialize(int* argumentCount, char*** arguments)
{
    const std::string_view name = *argumentCount > 1 ? (*arguments)[1] : "";
    for (const auto& reader : kReaders)
        if (reader.name == name)
            g_read = reader.read;
    // A missing name was turned into an empty one, which matches no reader, so it ends here as
    // well.
    if (!g_read) {
        std::fputs("fuzz READER [options of libFuzzer], with one of these readers:\n", stderr);
        for (const auto& reader : kReaders)
            std::fprintf(stderr, "  %s\n", reader.name.data());
        std::exit(2);
    }
    // For "fuzz json corpus" the swap gives "json fuzz corpus", and stepping over the first entry
    // leaves "fuzz corpus" with a count of 2. The program's name thus stays in front, where
    // libFuzzer expects it.
    std::swap((*arguments)[0], (*arguments)[1]); // The library must not take the name for a corpus.
    ++*arguments;
    --*argumentCount;
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    g_read({ data, size });
    return 0;
}
