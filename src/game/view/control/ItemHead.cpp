/*
 * Builds a player's portrait from a record and announces the player's line-up when a cell with the
 * tag for it is tapped. The border gives the cell its size and the head is centred in it, so a
 * change of either picture is followed by placeHead. Head and border names from the data are used
 * only when the asset manager has them, and a default picture stands in otherwise.
 */
#include "game/view/control/ItemHead.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/utils/AssetId.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Tap.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Image.h"
#include "platform/display/Touch.h"
#include "platform/file/Assets.h"

namespace {

const char* const kPlainBorder = "ui_bg_head_0000"; // Of players who never chose one.
const char* const kUnknownHead = Config::UI_BG_UNKNOWN;

// What other players have chosen comes from the server.
Ref<Texture> picture(const String& name, const char* other)
{
    const auto game = findModel<ModelGame>();
    // The form of the name is tested first, so a malformed one never reaches the asset manager.
    // Without a game model or its assets every name counts as unknown.
    const bool isKnown
        = isAssetId(name) && game && game->assetManager && game->assetManager->hasTexture(name);
    return Tools::getTexture(isKnown ? name : other);
}

String headOf(const Value& data)
{
    const String id = data["id"].toText();
    const auto user = findModel<ModelUser>();
    // An id wins over "res", which is used when there is no id or no user model to look it up.
    return id.empty() || !user ? data[ItemHead::DATA_RES].toText() : user->getHeadRes(id);
}

}

void ItemHead::init()
{
    m_head = make<Image>(picture(headOf(data()), kUnknownHead));
    m_border = make<Image>(picture(data()[DATA_BORDER].toText(), kPlainBorder));
    const double w = m_border->width(), h = m_border->height();
    // The order of adding is the order of drawing: the border covers the head's edge, and the
    // light and the lock lie above both.
    addChild(m_head);
    addChild(m_border);
    addChild(Tools::getImage(Config::UI_BG_HEADLIGHT, w / 2, h / 2, true));
    if (data()[DATA_ISLOCK]) {
        const auto lock = Tools::getImage("ui_bg_setting_0006");
        lock->setPosition(w - lock->width(), h - lock->height());
        addChild(lock);
    }
    placeHead();
    on(TouchEvent::kType, this, &ItemHead::onTouch);
}

void ItemHead::clear()
{
    ItemBase::clear();
    // From here until the next init the width and height are 0, and setBorder does nothing.
    m_head = m_border = nullptr;
}

void ItemHead::placeHead()
{
    // Centred, then moved 1 right and 1 up: a head of 80 in a border of 100 lies at x = 11, y = 9.
    m_head->setPosition(
        (m_border->width() - m_head->width()) / 2 + 1, (m_border->height() - m_head->height()) / 2 - 1);
}

void ItemHead::setHead(const Ref<Texture>& texture)
{
    if (!texture)
        return;
    clear(); // Whoever listens to it goes on.
    init();
    m_head->setTexture(texture);
    placeHead();
}

void ItemHead::setBorder(const Ref<Texture>& texture)
{
    if (!texture || !m_border)
        return;
    m_border->setTexture(texture);
    placeHead();
}

double ItemHead::width() const { return m_border ? m_border->width() * scaleX() : 0; }

double ItemHead::height() const { return m_border ? m_border->height() * scaleY() : 0; }

void ItemHead::onTouch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this);
    if (!touch)
        return;
    if (touch->phase == TouchPhase::Began)
        m_pressedAt = touch->global;
    // A tap is a release inside the bounds and near the press, of a touch that wasn't broken off.
    if (touch->phase != TouchPhase::Ended || touch->isBrokenOff
        || !bounds(nullptr).contains(touch->position(*this)) || !isWithinTap(touch->global, m_pressedAt))
        return;
    SoundManager::instance().clickSound();
    // The click sounds for other tags too, but nothing else follows from them.
    if (data()["tag"] == "show_teaminfo")
        announce(MainEvent::SHOW_TEAMINFO,
            Value::record({ { "type", "team_type_pvp" }, { "name", data()["name"] },
                { "team", data()["team"] }, { "power", data()["power"] }, { "uid", data()["uid"] } }));
}
