/*
 * Draws a dialog over a dimmed window and runs its action when the button is pressed. The
 * constructor builds everything from the options, and getTipUpdatePanel puts the result on the
 * stage. Open dialogs are not listed anywhere: onStage finds them among the stage's children.
 * Every close goes through closeSelf, and the removal raises REMOVE on the stage.
 */
#include "shell/TipUpdatePanel.h"

#include "platform/display/Quad.h"
#include "platform/native/PointerEvent.h"

namespace {

constexpr double kWidthShare = 0.8, kDimming = 0.15, kOpacity = 0.95;
constexpr double kMargin = 20, kLeading = 5, kRadius = 12; // In window pixels.
constexpr uint32_t kWhite = 0xFFFFFF, kPressed = 0xCCCCCC, kLabel = 0x0F76EF;

}

Ref<TipUpdatePanel> TipUpdatePanel::getTipUpdatePanel(NativeSprite& stage, Options options)
{
    const auto panel = make<TipUpdatePanel>(std::move(options));
    stage.addChild(panel);
    return panel;
}

std::vector<Ref<TipUpdatePanel>> TipUpdatePanel::onStage(NativeSprite& stage)
{
    // The references keep the dialogs alive and the list fixed, so clearQueue can close them while
    // it walks. Dialogs opened by those presses are not in the list and stay.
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
    const double width = std::trunc(window.x * kWidthShare);
    addChild(make<Quad>(window.x, window.y, 0x000000, kDimming));
    const auto panel = make<NativeSprite>();
    addChild(panel);

    const auto title = makeText(m_options.title, m_options.size, width);
    title->setBold(true);
    title->setPosition(0, kMargin);
    m_message = makeText(m_options.content, m_options.size - 2, width - 2 * kMargin);
    m_message->setLeading(kLeading);
    m_message->setPosition(kMargin, kMargin + title->height() + m_options.gapY);
    // A title 30 high, a message 60 high and a gap of 5 give 30 + 60 + 5 + 5 + 40 = 140.
    const double bodyHeight = title->height() + m_message->height() + kLeading + m_options.gapY + 2 * kMargin;
    const bool hasButton = !m_options.btn.empty();
    const auto body = make<NativeShape>(width, bodyHeight, kRadius, kWhite, kOpacity);
    // The lower corners are square where the button's strip joins on; the strip rounds its own.
    if (hasButton)
        body->setRadii({ kRadius, kRadius, 0, 0 });
    body->setOutline(1);
    panel->addChild(body);
    panel->addChild(title);
    panel->addChild(m_message);
    if (hasButton)
        addButton(*panel, width, bodyHeight + 1);
    // Centred only now, because the height includes the button. Whole pixels keep the text sharp.
    panel->setPosition(std::trunc((window.x - width) / 2), std::trunc((window.y - panel->height()) / 2));
}

Ref<NativeText> TipUpdatePanel::makeText(const String& text, double size, double width) const
{
    const auto field = make<NativeText>(width, 0, text, m_options.font, size, 0, TextFit::Down);
    field->setHAlign(HAlign::Center);
    field->setTouchable(false);
    return field;
}

void TipUpdatePanel::addButton(NativeSprite& panel, double width, double y)
{
    const auto label = makeText(m_options.btn, m_options.size, width);
    label->setBold(true);
    label->setColor(kLabel);
    label->setY(kMargin);
    const auto strip = make<NativeShape>(width, label->height() + 2 * kMargin, 0, kWhite, kOpacity);
    strip->setRadii({ 0, 0, kRadius, kRadius });
    const auto button = make<NativeSprite>();
    button->addChild(strip);
    button->addChild(label);
    button->setY(y);
    // Strip and label take no input themselves, so pointer events reach the button as one piece.
    button->setChildrenTakeInput(false);
    button->showsHandCursor = true;
    const auto fillWith = [strip = strip.get()](uint32_t color) {
        return EventCallback(strip, [strip, color](Event&) { strip->setFill(color); });
    };
    button->on(PointerEvent::kPress, fillWith(kPressed));
    // Leaving restores the colour too, or a pointer dragged off while pressed would leave the
    // button grey.
    button->on(PointerEvent::kLeave, fillWith(kWhite));
    button->on(PointerEvent::kRelease, fillWith(kWhite));
    button->on(PointerEvent::kClick, { this, [this](Event&) { onCLICK(); } });
    panel.addChild(button);
}

void TipUpdatePanel::changeTxt(const String& text) { m_message->setText(text); }

void TipUpdatePanel::onCLICK()
{
    // The action may close this very dialog, which could drop the last other reference. This one
    // keeps it alive until closeSelf has run.
    const Ref<TipUpdatePanel> alive(this);
    m_options.click();
    closeSelf();
}

void TipUpdatePanel::closeSelf()
{
    // Without a parent the dialog is already closed, so closing twice does no harm.
    if (parent())
        removeFromParent(Disposal::Dispose);
}

// Relies on the event arriving while the parent is still set.
void TipUpdatePanel::removed(Event&) { parent()->raise(REMOVE); }
