#include "shell/TipUpdatePanel.h"

#include "platform/display/Quad.h"
#include "platform/native/Lacquer.h"

namespace {

constexpr double kWidthShare = 0.8, kDimming = 0.15;
// In parts of the font's size.
constexpr double kMargin = 1.5, kTopMargin = 1.3, kAboveRule = 0.55, kBelowRule = 0.7, kBelowText = 1.4;
constexpr double kButtonWidth = 7.5, kButtonHeight = 2.4, kBelowButton = 1.3;

}

Ref<TipUpdatePanel> TipUpdatePanel::getTipUpdatePanel(NativeSprite& stage, Options options)
{
    const auto panel = make<TipUpdatePanel>(std::move(options));
    stage.addChild(panel);
    return panel;
}

std::vector<Ref<TipUpdatePanel>> TipUpdatePanel::onStage(NativeSprite& stage)
{
    std::vector<Ref<TipUpdatePanel>> open;
    for (int index = 0; index < stage.childCount(); ++index)
        if (const auto panel = dynamic_cast<TipUpdatePanel*>(stage.childAt(index)))
            open.emplace_back(panel);
    return open;
}

void TipUpdatePanel::clearQueue(NativeSprite& stage)
{
    for (const Ref<TipUpdatePanel>& panel : onStage(stage))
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
    title->setFont(m_options.font);
    m_message->setFont(m_options.font);
    const bool hasButton = !m_options.btn.empty();
    if (hasButton) // Without one the text will change.
        balanceLines(*m_message);
    title->setPosition(kMargin * size, std::round(kTopMargin * size));
    const double rule = title->y() + title->height() + kAboveRule * size;
    m_message->setPosition(
        std::round((width - m_message->width()) / 2), std::round(rule + kBelowRule * size + m_options.gapY));
    const double below = m_message->y() + m_message->height() + kBelowText * size;
    const double height = std::round(below + (hasButton ? (kButtonHeight + kBelowButton) * size : 0));

    m_panel = make<LacquerPanel>(width, height, scale);
    m_panel->setPosition(std::trunc((window.x - width) / 2), std::trunc((window.y - height) / 2));
    m_panel->addChild(title);
    addLacquerRule(*m_panel, width / 2, rule, scale);
    m_panel->addChild(m_message);
    if (hasButton) {
        const auto button = make<LacquerButton>(m_options.btn, LacquerButton::Kind::Main, kButtonWidth * size,
            kButtonHeight * size, scale, Callback<void()>(this, &TipUpdatePanel::onCLICK));
        button->setPosition(std::round((width - kButtonWidth * size) / 2), std::round(below));
        m_panel->addChild(button);
    }
    addChild(m_panel);
    m_height = height;
}

void TipUpdatePanel::moveTo(double y) { m_panel->setY(std::trunc(y)); }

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
