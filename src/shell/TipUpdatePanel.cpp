#include "shell/TipUpdatePanel.h"

#include "platform/display/Quad.h"
#include "platform/native/Lacquer.h"

namespace {

constexpr double kWidthShare = 0.8, kDimming = 0.45;
// In parts of the font's size.
constexpr double kMargin = 1.5, kTopMargin = 1.3, kAboveRule = 0.55, kBelowRule = 0.7, kBelowText = 1.4;
constexpr double kButtonWidth = 7.5, kButtonHeight = 2.4, kBelowButton = 1.3;

void addRule(Container& panel, double middle, double y, double size)
{
    const double length = size * 5, gem = size * 0.36, gap = size * 0.6;
    for (const double x : { middle - gap - length, middle + gap }) {
        const auto line = make<NativeShape>(length, std::max(1.0, std::round(size / 16)), 0, 0xE3BE72, 0.7);
        line->setPosition(std::round(x), std::round(y));
        panel.addChild(line);
    }
    const auto stone = make<NativeShape>(gem, gem, 0, 0xF4D68E);
    stone->setPivot(gem / 2, gem / 2);
    stone->setPosition(middle, std::round(y));
    stone->setRotation(0.785398);
    panel.addChild(stone);
}

}

Ref<TipUpdatePanel> TipUpdatePanel::getTipUpdatePanel(NativeSprite& stage, Options options)
{
    const auto panel = make<TipUpdatePanel>(std::move(options));
    stage.addChild(panel);
    return panel;
}

void TipUpdatePanel::clearQueue(NativeSprite& stage)
{
    std::vector<Ref<TipUpdatePanel>> open;
    for (int index = 0; index < stage.childCount(); ++index)
        if (const auto panel = dynamic_cast<TipUpdatePanel*>(stage.childAt(index)))
            open.emplace_back(panel);
    for (const Ref<TipUpdatePanel>& panel : open)
        panel->onCLICK();
}

TipUpdatePanel::TipUpdatePanel(Options options)
    : m_options(std::move(options))
{
    build();
    on("removed", this, &TipUpdatePanel::removed);
}

void TipUpdatePanel::build()
{
    const Point window = Application::instance().windowSize();
    const double size = m_options.size, scale = size / 24, width = std::trunc(window.x * kWidthShare);
    const double textWidth = width - 2 * kMargin * size;
    addChild(make<Quad>(window.x, window.y, 0x000000, kDimming));

    const auto title = makeLacquerText(m_options.title, textWidth, size, true);
    m_message = makeLacquerText(m_options.content, textWidth, size - 2, false);
    for (const Ref<NativeText>& text : { title, m_message }) {
        text->setFont(m_options.font);
        text->setX(kMargin * size);
    }
    title->setY(std::round(kTopMargin * size));
    const double rule = title->y() + title->height() + kAboveRule * size;
    m_message->setY(std::round(rule + kBelowRule * size + m_options.gapY));
    const double below = m_message->y() + m_message->height() + kBelowText * size;
    const bool hasButton = !m_options.btn.empty();
    const double height = std::round(below + (hasButton ? (kButtonHeight + kBelowButton) * size : 0));

    const auto panel = make<LacquerPanel>(width, height, scale);
    panel->setPosition(std::trunc((window.x - width) / 2), std::trunc((window.y - height) / 2));
    panel->addChild(title);
    addRule(*panel, width / 2, rule, size);
    panel->addChild(m_message);
    if (hasButton) {
        const auto button = make<LacquerButton>(m_options.btn, LacquerButton::Kind::Main, kButtonWidth * size,
            kButtonHeight * size, scale, Callback<void()>(this, &TipUpdatePanel::onCLICK));
        button->setPosition(std::round((width - kButtonWidth * size) / 2), std::round(below));
        panel->addChild(button);
    }
    addChild(panel);
}

void TipUpdatePanel::changeTxt(const String& text) { m_message->setText(text); }

void TipUpdatePanel::onCLICK()
{
    const Ref<TipUpdatePanel> alive(this);
    m_options.click();
    closeSelf();
}

void TipUpdatePanel::closeSelf()
{
    if (parent())
        removeFromParent(Disposal::Dispose);
}

void TipUpdatePanel::removed(Event&) { parent()->raise(REMOVE); }
