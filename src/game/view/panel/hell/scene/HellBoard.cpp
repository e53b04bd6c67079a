/*
 * Draws one room of the tower as a 2 by 3 tiling of the ground under four layers: ornaments,
 * roads, figures and front. showRoom takes the map of a room, empties what the last one left and
 * fills the two lower layers. The calls after it add fence, effects, the middle figure, its speech
 * and the player's figure, and several of them read the entry from the map kept by showRoom, so
 * showRoom has to come first. The player's figure is kept and reused from room to room, while
 * whatever stands in the middle is disposed together with its bubble.
 */
#include "game/view/panel/hell/scene/HellBoard.h"

#include "game/base/Shorthand.h"
#include "game/utils/BuiltInTextures.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextPop.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/hell/ModelHellScene.h"

namespace {

using Model = ModelHellScene;

// Beside the ornaments.
constexpr const char* kPictures[] { Config::UI_BM_HELL_BG1, Config::UI_BM_HELL_CIRCLE,
    Config::UI_BM_HELL_CIRCLE_BOSS, Config::UI_BM_HELL_ROAD_UP, Config::UI_BM_HELL_ROAD_DOWN,
    Config::UI_BM_HELL_ROAD_NEXTUP, Config::UI_BM_HELL_ROAD_NEXTDOWN };

constexpr int kTileColumns = 2, kTileRows = 3;
// Kinds 1 to 7 have an effect "hell_bg" with their number; a higher kind is drawn as a plain
// picture and is not loaded ahead.
constexpr int kLastOrnamentWithEffect = 7;
constexpr double kWalkDelay = 0.2;

constexpr double kBubbleWidth = 250;
constexpr Point kBubble { 50, -125 }; // From the feet of who speaks.
constexpr int kBubbleSeconds = 5, kBubbleSize = 20, kBubbleLineMax = 10;

// The position must be a code for which the model has a point; there is no fallback here.
Point pointOf(std::string_view position) { return Model::getRolePositionPoint(position).value(); }

// A negative x scale mirrors the figure: at scale 0.6, looking left means -0.6. Both scales are
// set each time because a reused figure may still be mirrored from its last walk.
void stand(ItemAvatar& figure, Point place, double scale, bool looksRight)
{
    figure.setPosition(place.x, place.y);
    figure.setScaleX(looksRight ? scale : -scale);
    figure.setScaleY(scale);
}

}

HellBoard::HellBoard()
{
    setTouchable(false);
    setY(offset());
    for (int tile = 0; tile < kTileColumns * kTileRows; ++tile) {
        const auto ground = Tools::getImage(Config::UI_BM_HELL_BG1);
        // The index gives column and row: tile 3 lands in column 1, row 1 (3 % 2 and 3 / 2), and
        // tile 4 begins the third row.
        ground->setPosition(tile % kTileColumns * ground->width(), tile / kTileColumns * ground->height());
        ground->setBlend("none");
        addChild(ground);
    }
    // The order of this list is the drawing order from back to front.
    for (Ref<Container>* layer : { &m_ornaments, &m_roads, &m_figures, &m_front })
        *layer = Place::group(*this);
}

HellBoard::~HellBoard() = default;

void HellBoard::readyPictures()
{
    for (const char* picture : kPictures)
        loadBuiltInTexture(picture, {});
    for (int kind = 1; kind <= kLastOrnamentWithEffect; ++kind)
        loadBuiltInTexture(Config::UI_BM_HELL_ORNAMENT + std::to_string(kind), {});
}

// Half of the height by which the stage exceeds the board: 100 more gives 50. It turns negative on
// a lower stage, which then cuts the board equally at top and bottom.
double HellBoard::offset() { return (gameModel().stageHeight - Model::kBoardSize.y) / 2; }

Ref<Image> HellBoard::getRoadImage(int type, bool isInitRole)
{
    const Point place = Model::getRoadPoint(type).value();
    // Corners 1 and 2 take the "up" art, 3 and 4 the "down" art. Type 3 gives ui_bm_hell_road_down
    // when open and ui_bm_hell_road_nextdown when not.
    const String texture
        = String("ui_bm_hell_road_") + (isInitRole ? "" : "next") + (type <= 2 ? "up" : "down");
    const auto arm = Tools::getImage(texture, place.x, place.y, /*isCenter*/ true);
    // One picture serves both sides: corners 2 and 3 lie at the right and get it mirrored.
    if (type == 2 || type == 3)
        arm->setScaleX(-1);
    return arm;
}

void HellBoard::avatarMoveTo(
    ItemAvatar& avatar, double moveTime, Point goal, Callback<void()> completeHandler)
{
    avatar.play("run");
    avatar.setScaleX(goal.x < avatar.x() ? -kFigureScale : kFigureScale);
    // The lambda keeps a bare reference to the figure. Naming the figure as owner of onComplete is
    // what keeps it from running once the figure is gone.
    const auto arrive = [&avatar, completeHandler = std::move(completeHandler)] {
        avatar.play("stand");
        completeHandler();
    };
    Tween::to(avatar, moveTime, { { "x", goal.x }, { "y", goal.y } },
        { .delay = kWalkDelay, .onComplete = { &avatar, arrive } });
}

void HellBoard::showRoom(const HellMap& map, bool isBattle)
{
    // Kept before anything is drawn, as addOrnaments and the later calls read the entry, road and
    // kinds from here.
    m_map = map;
    m_hasFence = false;
    removeGuest();
    for (const auto& layer : { m_ornaments, m_roads, m_front })
        Tools::clearChildren(layer.get());
    if (m_user) {
        // A walk begun in the last room must not go on, or arrive, in this one.
        removeTweensOf(*m_user);
        m_user->setVisible(false);
    }
    // A battle room shows only the arm of the entry as open and dims the others; in other rooms
    // all arms are open.
    for (const int corner : Model::cornersOf(map.currentRoad))
        m_roads->addChild(getRoadImage(corner, corner == map.entry() || !isBattle));
    Place::picture(*m_roads, isBattle ? Config::UI_BM_HELL_CIRCLE_BOSS : Config::UI_BM_HELL_CIRCLE,
        *Model::getRoadPoint(0));
    addOrnaments();
}

void HellBoard::addOrnaments()
{
    for (const int slot : Model::getOrnamentByRoad(m_map.currentRoad)) {
        // Slots count from 1 and the array from 0, so slot 4 reads index 3. A kind below 0, which
        // a text could hold, is treated as none.
        const int kind = m_map.currentOrnament[static_cast<size_t>(slot - 1)];
        if (kind <= 0)
            continue;
        const Point place = *Model::getOrnamentPoint(slot);
        Place::picture(*m_ornaments, Config::UI_BM_HELL_ORNAMENT + std::to_string(kind), place);
        if (kind <= kLastOrnamentWithEffect)
            Place::effect(*m_ornaments, "hell_bg" + std::to_string(kind), place);
    }
}

void HellBoard::closeFence()
{
    // A second call in the same room adds nothing. showRoom resets the flag when it clears the
    // layer that holds the fence.
    if (std::exchange(m_hasFence, true))
        return;
    const auto fence = Place::group(*m_roads, *Model::getFencePoint(m_map.initPosition));
    // Entries 1 and 3 get the fence mirrored, 2 and 4 as drawn.
    fence->setScaleX(m_map.entry() % 2 == 1 ? -1 : 1);
    Place::effect(*fence, Config::EFFECT_HELL_FENCE, {});
}

Ref<Node> HellBoard::addEffect(const String& id, std::string_view position)
{
    return Place::effect(*m_roads, id, pointOf(position));
}

Ref<Node> HellBoard::addFlash(const String& id, std::string_view position)
{
    return Place::effect(*m_front, id, pointOf(position));
}

ItemAvatar& HellBoard::addGuest(const String& unitId, double scale)
{
    removeGuest();
    m_guest = Tools::getWarrior(unitId);
    m_figures->addChild(m_guest);
    // The opposite of placeUser: with an entry at the left the player's figure looks right and the
    // guest looks left, so they face each other.
    stand(*m_guest, pointOf(Model::POSITION_CENTER), scale, !m_map.isEntryAtLeft());
    return *m_guest;
}

ItemAvatar& HellBoard::addChest(const String& unitId)
{
    removeGuest();
    const Point place = pointOf(Model::POSITION_CENTER);
    m_guest = Tools::getWarrior(unitId, place.x, place.y);
    // Lies in the road layer, so the player's figure is drawn over it. It is still kept as the
    // guest, so guest() and removeGuest() work for it too.
    m_roads->addChild(m_guest);
    return *m_guest;
}

void HellBoard::removeGuest()
{
    Tools::clearDisplayObject(std::exchange(m_guest, nullptr), std::exchange(m_bubble, nullptr));
}

void HellBoard::say(const String& text)
{
    Tools::clearDisplayObject(std::exchange(m_bubble, nullptr));
    const Point feet = pointOf(Model::POSITION_CENTER);
    // Who comes from the upper right stands where it would be.
    const bool isAtLeft = m_map.entry() == 2;
    const auto bubble
        = make<C_TextPop>(kBubbleWidth, isAtLeft ? C_TextPop::TEXTPOP_RIGHT : C_TextPop::TEXTPOP_LEFT);
    // The bubble's near edge is 50 from the speaker on either side: with feet at x 320 it starts
    // at 370, or at 20 when it lies to the left (320 - 50 - 250).
    bubble->setPosition(
        isAtLeft ? feet.x - kBubble.x - kBubbleWidth : feet.x + kBubble.x, feet.y + kBubble.y);
    m_front->addChild(bubble);
    bubble->show(
        Tools::formatColor(text, Value::list({ 0x030205 }), kBubbleSize, kBubbleLineMax), kBubbleSeconds);
    m_bubble = bubble;
}

ItemAvatar& HellBoard::placeUser(const String& unitId, std::string_view position)
{
    if (m_user) {
        m_user->setSkin(unitId);
    } else {
        m_user = Tools::getWarrior(unitId);
        // nextMap adds a boss before the player's figure is first made; index 0 still puts the
        // player behind it.
        m_figures->addChildAt(m_user, 0);
    }
    m_user->setVisible(true);
    stand(*m_user, pointOf(position), kFigureScale, m_map.isEntryAtLeft());
    return *m_user;
}
