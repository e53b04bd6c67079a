/*
 * Shows a modal panel with a title, a text and one or two buttons, scaled to the window. show()
 * either hands the alert to the recorder or opens a real one; build() lays everything out from the
 * stored strings and buttons, and fit() calls it again when the window's size has changed. A press
 * removes the alert and leaves the button's callback to the loop.
 */
#include "platform/native/Alert.h"

#include "platform/app/Loop.h"
#include "platform/app/Recorder.h"
#include "platform/display/Quad.h"
#include "platform/native/Lacquer.h"

namespace {

// In design units.
constexpr double kWidth = 520, kLeastHeight = 230, kMargin = 38;
constexpr double kTitleSize = 30, kTextSize = 25, kLeastTextSize = 14;
constexpr double kGap = 24;
constexpr double kButtonWidth = 186, kButtonHeight = 60;
constexpr double kDimming = 0.55;

}

void Alert::show(String title, String text, std::vector<Button> buttons)
{
    Recorder* const recorder = Recorder::current();
    if (!recorder) {
        make<Alert>(std::move(title), std::move(text), std::move(buttons))->open();
        return;
    }
    Recorder::Alert alert { std::move(title), std::move(text), {}, {} };
    for (const Button& button : buttons)
        alert.buttons.push_back(button.label);
    // The recorder's alert can be answered by index, which must lie within the buttons. The
    // callback then runs directly, not through the loop.
    alert.press
        = [buttons = std::move(buttons)](int index) { buttons[static_cast<size_t>(index)].pressed(); };
    recorder->alerts.push_back(std::move(alert));
}

Alert::Alert(String title, String text, std::vector<Button> buttons)
    : m_title(std::move(title))
    , m_text(std::move(text))
    , m_buttons(std::move(buttons))
{
    assert(!m_buttons.empty() && m_buttons.size() <= 2);
}

void Alert::open()
{
    NativeLayer& layer = NativeLayer::instance();
    layer.interruptInput();
    build();
    on("frame", this, &Alert::fit);
    // The layer takes a reference of its own, which keeps the alert alive after show() has dropped
    // the one from make.
    layer.alerts().addChild(Ref<Node>(this));
}

void Alert::fit(Event&)
{
    if (m_builtFor != Application::instance().windowSize())
        build();
}

void Alert::build()
{
    m_builtFor = Application::instance().windowSize();
    removeChildren(Disposal::Dispose);
    const auto dimmer = make<Quad>(m_builtFor.x, m_builtFor.y, 0x000000, kDimming);
    addChild(dimmer);

    // The smaller ratio decides, so that the panel fits both ways: a window of 1280 by 960 gives 2
    // and 1, hence scale 1 and a panel 520 wide.
    const double scale = std::min(m_builtFor.x / 640, m_builtFor.y / 960), width = kWidth * scale;
    const double textWidth = width - 2 * kMargin * scale;
    const auto title = makeLacquerText(m_title, textWidth, kTitleSize * scale, true);
    const double textTop
        = m_title.empty() ? kMargin * scale : kMargin * scale + title->height() + 2 * kGap * scale;
    // What the buttons and the space around them need under the text: 57.6 + 60 + 8 = 125.6 at
    // scale 1.
    const double below = (2.4 * kGap + kButtonHeight + 8) * scale;
    // A text that is too long for the window gets smaller.
    Ref<NativeText> text;
    // The first pass always makes a text, as there is none yet. Each further one is a unit smaller
    // while the panel would be taller than the window. The size is lowered before it is compared,
    // so the last one tried is 15.
    for (double size = kTextSize;
         !text || (textTop + text->height() + below > m_builtFor.y && size > kLeastTextSize); --size)
        text = makeLacquerText(m_text, textWidth, size * scale, false);
    balanceLines(*text);
    const double content = textTop + text->height() + below;
    // A short alert is raised to the least height, and the text moves down by half the difference.
    // At scale 1, without a title and with a text 30 high, the content is 193.6 and the height
    // 230, so the text starts at 56 instead of 38.
    const double height = std::round(std::max(content, kLeastHeight * scale));

    const auto panel = make<LacquerPanel>(std::round(width), height, scale);
    panel->setPosition(std::round((m_builtFor.x - width) / 2), std::round((m_builtFor.y - height) / 2));
    if (!m_title.empty()) {
        title->setPosition(kMargin * scale, kMargin * scale * 0.8);
        panel->addChild(title);
        addLacquerRule(*panel, width / 2, title->y() + title->height() + kGap * scale * 0.8, scale);
    }
    text->setPosition(std::round((width - text->width()) / 2), std::round(textTop + (height - content) / 2));
    panel->addChild(text);
    addButtons(*panel, height - (kGap + kButtonHeight + 8) * scale, scale);
    addChild(panel);
}

void Alert::addButtons(Container& panel, double y, double scale)
{
    const int count = static_cast<int>(m_buttons.size());
    // Each button is centred in an equal share of the width. Two shares of 260 at scale 1 put the
    // left edges at 130 - 93 = 37 and 390 - 93 = 297; a single button starts at 167.
    const double room = kWidth * scale / count;
    for (int index = 0; index < count; ++index) {
        const auto kind = index == count - 1 ? LacquerButton::Kind::Main : LacquerButton::Kind::Other;
        const auto button
            = make<LacquerButton>(m_buttons[static_cast<size_t>(index)].label, kind, kButtonWidth * scale,
                kButtonHeight * scale, scale, Callback<void()>(this, [this, index] { press(index); }));
        button->setPosition(std::round((index + 0.5) * room - kButtonWidth * scale / 2), std::round(y));
        panel.addChild(button);
    }
}

void Alert::press(int index)
{
    // Once removed, the alert has no parent, so a second press can't call back twice.
    if (!parent())
        return;
    // The callback is copied into the posted work, which therefore doesn't need the alert or its
    // buttons any more.
    Loop::instance().post([pressed = m_buttons[static_cast<size_t>(index)].pressed] { pressed(); });
    removeFromParent(Disposal::Dispose);
}
