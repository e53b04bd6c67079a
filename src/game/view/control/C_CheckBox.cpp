/*
 * Builds a tick box from a button, a tick picture on top of it and a label to the right. A tap on
 * the button flips the state and shows or hides the tick, and the event is raised last, so a
 * listener already reads the new state from isSelect().
 */
#include "game/view/control/C_CheckBox.h"

#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "platform/display/Image.h"

namespace {

constexpr double kGap = 5;

}

C_CheckBox::C_CheckBox(const String& text, const String& skin)
    : m_box(make<C_Button>("", skin + "0000"))
    , m_tick(Tools::getImage(skin + "0001"))
    , m_label(make<C_TextField>(text, C_TextField::kEstimated, C_TextField::kEstimated, 25, 0xFFFFFF))
{
    m_tick->setVisible(false);
}

void C_CheckBox::init()
{
    addChild(m_box);
    addChild(m_tick);
    addChild(m_label);
    m_box->on("triggered", this, &C_CheckBox::onBox);
    // Centres the text against the box: a box 40 high and a text 30 high put the label at y 5.
    m_label->setPosition(m_box->width() + kGap, (m_box->height() - m_label->textBounds().height) / 2);
}

void C_CheckBox::setText(const String& text) { m_label->setText(text); }

void C_CheckBox::setFontSize(int size) { m_label->setFontSize(size); }

void C_CheckBox::setFontColor(uint32_t rgb) { m_label->setFontColor(rgb); }

void C_CheckBox::onBox(Event&)
{
    m_isSelect = !m_isSelect;
    m_tick->setVisible(m_isSelect);
    raise("triggered");
}
