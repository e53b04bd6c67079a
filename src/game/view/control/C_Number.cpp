/*
 * Shows an integer as a row of digit images and can count to a new value over time. The tween
 * changes no property and serves as a pulse: at each update count() reads the clock, works out the
 * number and gives it to show(), which reuses the images. m_settled is the value at rest from
 * which a count starts, and m_target its goal. setStaticText() and clear() both empty the
 * textures, after which show() returns at once.
 */
#include "game/view/control/C_Number.h"

#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "platform/app/Clock.h"
#include "platform/display/Image.h"

namespace {

constexpr int kDigits = 10;
const char* const kPlus = "0010";

}

C_Number::C_Number(const String& type)
    : m_type(type)
{
    // The position in the vector is the digit itself, which show() relies on for its lookup.
    for (int digit = 0; digit < kDigits; ++digit)
        m_textures.push_back(Tools::getTexture(numbered(type, digit)));
}

void C_Number::init() { }

void C_Number::clear()
{
    if (m_tween)
        m_tween->cancel();
    m_tween = nullptr;
    m_isCounting = false;
    // A count cut short here never reaches its goal, and its callback is dropped uncalled.
    m_fun = {};
    Component::clear();
    m_nums.clear();
    m_textures.clear();
}

void C_Number::setText(int value)
{
    // While a count runs its starting value has to stay put, since count() works from it at each
    // update.
    if (!m_isCounting)
        m_settled = value;
    show(value);
}

void C_Number::show(int value)
{
    if (m_textures.empty()) // After a static text it shows no other.
        return;
    m_shown = std::to_string(value);
    // Only the difference in length is made up: going from 1000 to 999 disposes of one image and
    // reuses three.
    while (m_nums.size() > m_shown.size()) {
        m_nums.back()->removeFromParent(Disposal::Dispose);
        m_nums.pop_back();
    }
    while (m_nums.size() < m_shown.size()) {
        m_nums.push_back(make<Image>(m_textures.front()));
        m_nums.back()->setTouchable(false);
        addChild(m_nums.back());
    }
    double x = 0;
    for (size_t index = 0; index < m_nums.size(); ++index) {
        Image& image = *m_nums[index];
        // '7' gives 7, while '-' lies three below '0' and gives -3. The hidden sign takes no
        // width, so -12 is drawn as 12 from x 0.
        const int digit = m_shown[index] - '0';
        image.setVisible(digit >= 0); // There is no picture of a minus sign.
        if (digit < 0)
            continue;
        image.setTexture(m_textures[digit]);
        image.setX(x);
        x += image.width();
    }
}

void C_Number::effect(int value, double time, Callback<void()> fun)
{
    if (value == m_settled) {
        over();
        return;
    }
    if (m_tween)
        m_tween->cancel();
    // Replaces the callback of a count that was still running, which is then never called.
    m_fun = std::move(fun);
    m_target = value;
    m_startMs = Clock::sinceStart();
    m_durationMs = time;
    m_isCounting = true;
    m_tween = Tween::to(*this, time / 1000, {},
        { .onUpdate = { this, [this](double) { count(); } }, .onComplete = { this, &C_Number::over } });
}

void C_Number::count()
{
    const double passed
        = m_durationMs > 0 ? std::min((Clock::sinceStart() - m_startMs) / m_durationMs, 1.0) : 1;
    // From 100 to 200 with 250 of 1000 ms gone this is 100 + 100 * 0.25 = 125. The subtraction is
    // done in double, so two far-apart values can't overflow an int.
    const double number = m_settled + (static_cast<double>(m_target) - m_settled) * passed;
    show(static_cast<int>(roundTo(number, 6))); // The clock's fractions cost no unit.
}

void C_Number::over()
{
    if (!m_isCounting)
        return;
    if (m_tween)
        m_tween->cancel();
    m_tween = nullptr;
    // Has to come before setText(), which takes the goal as the new resting value only when no
    // count is running.
    m_isCounting = false;
    setText(m_target);
    m_fun();
}

void C_Number::setStaticText(const String& text, uint32_t color)
{
    for (const Ref<Image>& image : std::exchange(m_nums, {}))
        image->removeFromParent(Disposal::Dispose);
    m_textures.clear();
    m_shown = text;
    double x = 0;
    for (const char character : text) {
        const auto image = Tools::getImage(
            m_type + (character == '+' ? kPlus : Tools::fillString(String(1, character), 4)), x);
        image->setColor(color);
        addChild(image);
        m_nums.push_back(image);
        x += image->width();
    }
}
