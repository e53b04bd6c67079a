/*
 * Shows one menu icon with its dot and glows, and reports taps on it. The data record picks the
 * picture and is read again when needed, while the dot and the first-pay offer are kept as members
 * so that setTag can see what has changed. Every change ends in refresh, which takes the glows
 * down and builds them again from those two members.
 */
#include "game/view/panel/main/bottom/ItemMenu.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/Place.h"
#include "platform/display/Texture.h"

namespace {

constexpr double kDotInset = 10, kDailyDotInset = 15, kDotY = 15;
constexpr int kFirstPayPicture = 3, kActivityPicture = 4, kBookPicture = 5;
constexpr std::string_view kRecharge = "31", kActivities = "33";

// These icons glow while they have a dot.
constexpr std::pair<std::string_view, const char*> kGlows[] = { { "30", Config::EFFECT_MAIN_SIGN },
    { "32", Config::EFFECT_MAIN_MAIL }, { kActivities, Config::EFFECT_MAIN_ACTIVITY } };

}

ItemMenu::ItemMenu() = default;

ItemMenu::ItemMenu(int type, const Value& id, int index)
{
    setData(Value::record({ { "id", id }, { "type", type }, { "index", index }, { "tag", false } }));
}

ItemMenu::~ItemMenu() = default;

void ItemMenu::init()
{
    name = "menu_" + id();
    m_isTagged = data()["tag"].toBool();
    m_offersFirstPay = id() == kRecharge && userModel().isFirstPayOffered();
    m_button = Tools::getButton("", picture());
    m_button->on("triggered", this, &ItemMenu::tapped);
    addChild(m_button);
    refresh();
}

void ItemMenu::clear()
{
    // The glows go before the base class clears the rest. With m_button null afterwards, the size
    // is 0 and setTag does nothing until init runs again.
    Tools::clearDisplayObject(std::exchange(m_glowBehind, nullptr), std::exchange(m_glowBefore, nullptr));
    ItemBase::clear();
    m_button = nullptr;
}

double ItemMenu::width() const { return m_button ? m_button->width() : 0; }

double ItemMenu::height() const { return m_button ? m_button->height() : 0; }

String ItemMenu::picture() const
{
    const int index = data()["index"].toInt();
    switch (type()) {
    case MENU_SIDE:
        return numbered(Config::UI_BG_SIDE_, index);
    case MENU_SIGN:
        // The activities and a recharge entry with an open first-pay offer have fixed pictures;
        // the other icons of this kind take the number from their data.
        if (id() == kActivities)
            return numbered(Config::UI_BG_SIGN_ICON_, kActivityPicture);
        return numbered(Config::UI_BG_SIGN_ICON_, m_offersFirstPay ? kFirstPayPicture : index);
    case MENU_GOD:
        return Config::UI_BG_ROLEGOD;
    case MENU_BOOK:
        return numbered(Config::UI_BG_SIGN_ICON_, kBookPicture);
    case MENU_BOOKDOWN:
        return Config::UI_BG_BOOKDOWN_ICON;
    default:
        return numbered(Config::UI_BG_MENU_ICON_, index);
    }
}

void ItemMenu::setTag(bool isShown)
{
    if (!m_button)
        return;
    const bool isOffered = id() == kRecharge && userModel().isFirstPayOffered();
    // The offer is compared as well as the dot: it can end while the dot stays the same, and the
    // icon must then lose its special picture and glows.
    if (isShown == m_isTagged && isOffered == m_offersFirstPay)
        return;
    m_isTagged = isShown;
    // The new value has to be stored before picture() is called, because picture() reads
    // m_offersFirstPay.
    if (std::exchange(m_offersFirstPay, isOffered) != isOffered)
        m_button->setSkin(Tools::getTexture(picture()));
    refresh();
}

void ItemMenu::refresh()
{
    Tools::clearDisplayObject(std::exchange(m_glowBehind, nullptr), std::exchange(m_glowBefore, nullptr));
    for (const auto& [function, effect] : kGlows) {
        if (m_isTagged && id() == function)
            m_glowBehind = addGlow(effect, 0);
    }
    // Only the recharge entry gets here, and its id is not in kGlows, so this does not overwrite a
    // glow that the loop has just made.
    if (m_offersFirstPay) {
        m_glowBehind = addGlow(Config::EFFECT_MAIN_PAY1, 0);
        // The index is read after the glow behind is in place. A button at 0 has then moved to 1,
        // and this glow goes to 2, right above it.
        m_glowBefore = addGlow(Config::EFFECT_MAIN_PAY2, childIndex(*m_button) + 1);
    } else if (type() == MENU_BOOK) {
        m_glowBefore = addGlow("book", childIndex(*m_button) + 1);
    }
    // The second argument hides the dot, hence the negation. On a picture 90 wide the dot stands
    // at x 75 for MENU_SIGN and at 80 for the other kinds.
    Tools::setTag(this, !m_isTagged, width() - (type() == MENU_SIGN ? kDailyDotInset : kDotInset), kDotY);
}

Ref<Node> ItemMenu::addGlow(const char* effect, int place)
{
    const Ref<Node> glow = Place::effectFrom(*this, effect, { width() / 2, height() / 2 });
    // An effect that could not be made gives null; the icon then simply has no glow.
    if (glow)
        setChildIndex(*glow, place);
    return glow;
}

void ItemMenu::tapped(Event&)
{
    // This kind opens its panel by itself. The others only announce their id: MENU_SIGN and
    // MENU_BOOK for the top menu, the rest as MENU_CLICK, which CommandBottom answers.
    if (type() == MENU_BOOKDOWN) {
        showPanel("PanelBookDown");
        return;
    }
    const bool isOnTop = type() == MENU_SIGN || type() == MENU_BOOK;
    announce(isOnTop ? MainEvent::TOP_MENU_CLICK : MainEvent::MENU_CLICK,
        Value::record({ { "id", data()["id"] } }));
}
