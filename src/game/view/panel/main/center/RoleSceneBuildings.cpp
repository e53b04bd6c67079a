/*
 * Turns building records into display objects and keeps hint markers pointing at them. m_records
 * holds the records themselves, m_buildings the objects made from them by id, and placeBuilding is
 * the step that leads from the first to the second. The hints need both: a building that is made
 * and on screen gets its marker above it, while for others the record's x tells at which edge the
 * marker waits.
 */
#include "game/view/panel/main/center/RoleScene.h"

#include "game/base/Shorthand.h"
#include "game/data/ItemBuildData.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/main/ItemGuide.h"
#include "game/view/panel/main/center/ItemBuild.h"
#include "game/view/panel/main/center/ItemRole.h"

namespace {

constexpr int kNeverPlaced = 4;
constexpr double kBeyondScreen = 100; // So far out buildings are made.
constexpr Point kHintOverTitle { 30, -100 };
constexpr double kEdgeHintY = -320, kRightHintShift = 20;

// A feature with a positive level shows before it opens.
bool isRevealed(int id)
{
    // A negative number is a hidden threshold: -12 shows the building from player level 12 on, and
    // 0 never shows it.
    const double level = systemConstant("unlock")[id][0].toNumber(0);
    return level > 0 || (level < 0 && userModel().lv >= -level);
}

}

void RoleScene::initBuild(Buildings buildings)
{
    m_records = std::move(buildings);
    for (const auto& record : m_records)
        placeBuilding(record);
    // With either guide check true the scene gets its buildings, but neither randomPlayer nor the
    // hints.
    if (model<ModelGuide>().isGuide() || model<ModelGuide>().hasAGuide())
        return;
    randomPlayer();
    addSceneGuide();
}

void RoleScene::placeBuilding(const Ref<ItemBuildData>& record)
{
    // Adding x() turns the record's place into a screen position. On a stage 960 wide the test
    // lets through -100 to 1060. An id that is already made is turned away, so repeated calls make
    // no duplicates.
    if (!record->visible || record->id == kNeverPlaced || m_buildings.contains(record->id)
        || std::abs(record->x + x() - gameModel().stageWidth / 2) > gameModel().stageWidth / 2 + kBeyondScreen
        || !isRevealed(record->id))
        return;
    const auto building = make<ItemBuild>();
    building->name = std::to_string(record->id);
    building->setPosition(record->x, record->y);
    // Before the first that stands lower. The beginners' hand, which is no building, stays on top.
    const auto& others = m_buildingLayer->childrenView();
    // Children stand in order of y, so lower buildings cover higher ones. Among 200, 300 and 400 a
    // new 300 goes in at index 2, behind its equal in the list.
    const auto next = std::ranges::find_if(others, [&](const Ref<Node>& other) {
        return other->y() > record->y || !dynamic_cast<ItemBuild*>(other.get());
    });
    m_buildingLayer->addChildAt(building, static_cast<int>(next - others.begin()));
    building->setData(Value::owning(record));
    m_buildings[record->id] = building;
}

void RoleScene::updateBuild(const Ref<ItemBuildData>& record)
{
    const auto known = std::ranges::find(m_records, record->id, &ItemBuildData::id);
    if (known != m_records.end())
        *known = record;
    // A hidden record's building leaves the map as well as the layer, otherwise placeBuilding
    // would refuse that id when it becomes visible again.
    if (record->visible)
        placeBuilding(record);
    else if (const auto gone = m_buildings.extract(record->id))
        gone.mapped()->removeFromParent(Disposal::Dispose);
}

ItemBuild* RoleScene::getBuild(int id) const
{
    const auto place = m_buildings.find(id);
    return place == m_buildings.end() ? nullptr : place->second.get();
}

// Hints

void RoleScene::addSceneGuide()
{
    m_hintLayer->removeChildren(Disposal::Dispose);
    for (const Value& hint : gameModel().sceneGuide.items()) {
        if (!hint["tag"])
            continue;
        const auto marker = make<ItemGuide>();
        m_hintLayer->addChild(marker);
        marker->setData(hint);
    }
    checkSceneGuide();
}

bool RoleScene::isBuildInScene(int id) const
{
    const ItemBuild* const building = getBuild(id);
    // Scrolling moves the scene's x below zero: at -300, with a stage 960 wide, x from 300 to 1260
    // is on screen.
    return building && building->x() >= -x() && building->x() <= gameModel().stageWidth - x();
}

int RoleScene::getGuideBuildDirection(int id) const
{
    // An unknown id or an x of 0 has no usable place and falls back to the left.
    const auto record = std::ranges::find(m_records, id, &ItemBuildData::id);
    if (record == m_records.end() || (*record)->x == 0 || (*record)->x < m_avatar->x())
        return ItemGuide::kLeft;
    return (*record)->x > m_avatar->x() ? ItemGuide::kRight : ItemGuide::kDown;
}

void RoleScene::checkSceneGuide()
{
    // Hints at both edges share this height. Each one pushes the next down by its own height, so
    // they never overlap.
    double edgeY = kEdgeHintY;
    for (const auto& child : m_hintLayer->childrenView()) {
        auto& marker = static_cast<ItemGuide&>(*child);
        const int id = marker.data()["id"].toInt();
        if (isBuildInScene(id)) {
            const ItemBuild& building = *getBuild(id);
            marker.setDirection(ItemGuide::kDown);
            marker.setPosition(building.x() - marker.width() / 2 + kHintOverTitle.x,
                building.y() + building.getTitleY() + kHintOverTitle.y);
            continue;
        }
        marker.setDirection(getGuideBuildDirection(id));
        const double right = gameModel().stageWidth - marker.width() + kRightHintShift;
        // Taking x() off cancels the scrolling and holds the marker at the screen's edge.
        marker.setPosition((marker.direction() == ItemGuide::kLeft ? 0 : right) - x(), edgeY);
        edgeY += marker.height();
    }
}
