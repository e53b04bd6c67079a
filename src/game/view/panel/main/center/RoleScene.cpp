/*
 * Keeps the buildings and the walking figures in layers and moves the figures step by step. init()
 * makes the layers and the player's figure, update() sorts the walkers, gives idle ones a goal and
 * moves them, and scroll() shifts the whole scene to keep the player's figure in view.
 * randomPlayer() brings in passers-by one after another. The thief is a walker with rules of his
 * own for being caught. clear() stores in the models where he and the player stand.
 */
#include "game/view/panel/main/center/RoleScene.h"

#include "game/base/Shorthand.h"
#include "game/data/ItemBuildData.h"
#include "game/data/ModelUser.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/main/center/ItemBuild.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "platform/app/Random.h"
#include "platform/display/Image.h"
#include "platform/display/Tween.h"

namespace {

constexpr int kStripPieces = 3;
constexpr double kStripLower = 50;
constexpr int kMostWalkers = 50; // Whatever the server asks for.

}

RoleScene::RoleScene() = default;
RoleScene::~RoleScene() = default;

void RoleScene::init()
{
    // Drawn in this order, so walkers pass in front of buildings, hints lie above both, and the
    // strips come in front of these layers.
    m_buildingLayer = Place::group(*this);
    m_walkerLayer = Place::group(*this);
    m_hintLayer = Place::group(*this);
    for (int i = 0; i < kStripPieces; ++i) {
        const auto strip = Tools::getImage(Config::UI_MAIN_GG);
        strip->setPosition(i * strip->width(), gameModel().sceneHeight - strip->height() + kStripLower);
        addChild(strip);
    }
    const ModelUser& user = userModel();
    // showName() and setRolePosition() need the figure. It starts at the point where clear() last
    // stored it.
    m_avatar = addWalker(ItemRole::kSelf, user.getPortraitId());
    m_avatar->name = "avatar";
    m_avatar->setTouch(true);
    showName(nameColor(ItemRole::kSelf));
    setRolePosition(user.standPoint.x, user.standPoint.y);
}

void RoleScene::showName(uint32_t color) { m_avatar->headName(userModel().name, userModel().lv, color); }

void RoleScene::clear()
{
    // Both places must be read before the figures are dropped below.
    if (m_sneak)
        gameModel().sneakPoint = Point { m_sneak->x(), m_sneak->y() };
    if (m_avatar)
        userModel().standPoint = { m_avatar->x(), m_avatar->y() };
    unlockHome();
    removeTweensOf(*this);
    m_avatar = m_sneak = nullptr;
    m_buildings.clear();
    Component::clear();
}

Ref<ItemRole> RoleScene::addWalker(std::string_view type, const String& unit)
{
    const auto walker = make<ItemRole>(type, unit);
    m_walkerLayer->addChild(walker);
    return walker;
}

uint32_t RoleScene::nameColor(std::string_view type)
{
    const int place = type == ItemRole::kSelf ? 0 : type == ItemRole::kPlayer ? 1 : 2;
    return static_cast<uint32_t>(systemConstant("main_scene")["color"][place].toInt());
}

Point RoleScene::randomPlace()
{
    return { std::trunc(randomUnit() * gameModel().sceneWidth),
        std::trunc(randomUnit() * gameModel().sceneHeight) };
}

void RoleScene::setRolePosition(double x, double y)
{
    m_avatar->setPosition(x, y);
    scroll();
}

void RoleScene::scroll()
{
    const ModelGame& game = gameModel();
    // With a stage 640 wide and a scene of 2000, a figure at 1000 puts x at -680; one at 100 would
    // give 220 and is held at 0. The scene must not be narrower than the stage, or the bounds
    // would cross.
    setX(std::clamp(game.stageWidth / 2 - m_avatar->x(), game.stageWidth - game.sceneWidth, 0.0));
}

void RoleScene::moveTo(double x, double y, Marker marker)
{
    m_avatar->moveTo(x, y);
    if (marker == Marker::Hidden)
        return;
    // Put right above the buildings, so the ring lies under the walkers.
    if (const auto ring = Place::uiEffect(*this, "touch", { x, y }))
        setChildIndex(*ring, childIndex(*m_buildingLayer) + 1);
}

void RoleScene::update()
{
    // Whoever stands lower is nearer, and so is drawn later, in front of the others.
    m_walkerLayer->sortChildren([](Node& first, Node& second) { return first.y() - second.y(); });
    for (const auto& child : m_walkerLayer->children()) {
        auto& walker = static_cast<ItemRole&>(*child);
        if (&walker == m_avatar.get()) {
            scroll();
        } else if (&walker == m_sneak.get()) {
            if (walker.energy <= 0 && !walker.isDead && isNearSneak())
                catchSneak();
        } else if (!walker.target) {
            // Chosen before the update() below, so the walker sets off in the same step.
            const Point goal = randomPlace();
            walker.moveTo(goal.x, goal.y);
        }
        walker.update();
    }
    if (isNearSneak() && !m_sneak->target)
        injuredAndRun();
    for (const auto& record : m_records)
        placeBuilding(record);
    checkSceneGuide();
}

bool RoleScene::hasRoom() const
{
    // The player's figure is not counted: with a limit of 10, the eleventh child fills the town.
    return m_walkerLayer->childCount() - 1
        < std::min(systemConstant("main_scene")["count"].toInt(), kMostWalkers);
}

// Other players come first, then people of the town.
void RoleScene::randomPlayer()
{
    if (!hasRoom())
        return;
    const Value settings = systemConstant("main_scene"), townsfolk = settings["random"];
    // Where the list has no record for this arrival, the portrait and the name are picked at
    // random.
    const Value visitor = userModel().visitors[m_arrivals++];
    const Value unit
        = visitor.isRecord() ? visitor["portrait"] : townsfolk[numberToInt(randomUnit() * townsfolk.size())];
    const auto walker = addWalker(ItemRole::kPlayer, unit.toText());
    walker->headName(visitor.isRecord() ? visitor["name"].toText() : userModel().getRandomName(), 0,
        nameColor(ItemRole::kPlayer));
    const Point place = randomPlace();
    walker->setPosition(place.x, place.y);
    // Asked again after the arrival, so the chain of calls ends once the town is full.
    if (hasRoom())
        delayedCall(settings["time"].toNumber(0), { this, &RoleScene::randomPlayer }, { .owner = this });
}
