/*
 * Adds an icon to the plain button and moves the label beside it. The overridden methods run the
 * button's own version first and then treat the icon, which is null between clear() and the next
 * init().
 */
#include "game/view/control/C_IconButton.h"

#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "platform/display/Image.h"

namespace {

constexpr double kUsualIconGap = 15;
constexpr std::string_view kPressed = "normal|1.7,1.7,1.7", kReleased = "normal|1,1,1";

}

C_IconButton::C_IconButton(const String& iconStr, const String& text, const String& source, bool overShow,
    double gap, double icongap)
    : C_Button(text, source, overShow)
    , m_gap(gap)
    , m_iconGap(icongap ? icongap : kUsualIconGap)
    , m_iconStr(iconStr)
    , m_icon(Tools::getImage(iconStr))
{
}

void C_IconButton::setIcon(const String& name)
{
    // Kept even without an icon, as init() makes the picture from this name.
    m_iconStr = name;
    if (!m_icon)
        return;
    m_icon->setTexture(Tools::getTexture(name));
    resize();
}

void C_IconButton::init()
{
    C_Button::init();
    if (!m_icon) // Built anew for another skin.
        m_icon = Tools::getImage(m_iconStr);
    addChild(m_icon);
    resize();
}

void C_IconButton::clear()
{
    C_Button::clear();
    m_icon = nullptr;
}

void C_IconButton::resize()
{
    C_Button::resize();
    if (!m_icon)
        return;
    m_icon->setPosition(m_iconGap, (height() - m_icon->height()) / 2);
    if (!label())
        return;
    label()->setHAlign("left");
    const double right = m_icon->x() + m_icon->width();
    const double free = std::trunc(width() - right);
    // Without a gap the label is centred in what the icon leaves free: in a button 200 wide, with
    // the icon ending at 60 and a text of 80, it starts at 90. A gap of 10 would put it at 70.
    label()->setX(m_gap ? right + m_gap : right + (free - label()->textBounds().width) / 2);
}

void C_IconButton::setHover(bool isPressed)
{
    C_Button::setHover(isPressed);
    if (m_icon)
        m_icon->setBlend(isPressed ? kPressed : kReleased);
}
