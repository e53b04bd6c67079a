/*
 * Builds scenery from effect records and shifts its layers by depth as the camera pans. initMap
 * fills disList and attrsList in step, and moveMap pairs them by index, so both must change
 * together. stop and play darken and restore the whole sprite through its blend mode.
 */
#include "game/view/layer/fight/view/MapSprite.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "platform/value/Sort.h"

namespace {

constexpr double kNearest = 0.01; // Of depths.

// The lower limit matters because the depth is used as a divisor.
double depthOf(const Value& record) { return std::max(kNearest, record["depth"].toNumber(1)); }

// Nearer layers move more and so must be wider. The picture keeps its proportions.
void widen(Node& picture, double share, double depth)
{
    const double travel = (ModelFight::MAP_WIDTH - ModelFight::FIGHT_WIDTH) / depth;
    // At depth 1 this is exactly MAP_WIDTH. At depth 0.5 the travel doubles and the layer becomes
    // wider, while farther layers stay at MAP_WIDTH.
    picture.setWidth(share * std::max(ModelFight::MAP_WIDTH, ModelFight::FIGHT_WIDTH + travel));
    // setWidth has just changed scaleX. Its size is carried over without the sign, so a mirrored
    // picture isn't turned upside down.
    picture.setScaleY(picture.scaleY() * std::abs(picture.scaleX()));
}

}

void MapSprite::init(const Value& records)
{
    initMap(records);
    on("removed", this, &MapSprite::remove);
}

void MapSprite::initMap(const Value& records)
{
    disList.clear();
    attrsList.clear();
    sortWith(records, [](const Value& a, const Value& b) { return depthOf(a) - depthOf(b); });
    // The order is ascending by depth, so counting down adds the farthest layer first and nearer
    // ones over it.
    for (int i = records.size() - 1; i >= 0; --i) {
        const Value record = records[i];
        record.set("par", this);
        if (!record["img"])
            record.set("isg", 0);
        const Ref<Node> layer = EffectManager::instance().addEffectOne(record);
        // A record that yields no node enters neither list, which keeps their indexes equal.
        if (!layer)
            continue;
        if (record["img"] && record["aw"])
            widen(*layer, record["aw"].toNumber(1), depthOf(record));
        // Depth 1 gives 0, depth 2 gives 0.5 and depth 0.5 gives -1. The x is read after widening.
        attrsList.push_back({ layer->x(), 1 - 1 / depthOf(record) });
        disList.push_back(layer);
    }
}

void MapSprite::moveMap(double focus, double time, std::string_view easing)
{
    // Against the camera, so that a layer moves by 1 / depth of the ground on the screen.
    const double shift = scaleX() < 0 ? focus : -focus;
    for (size_t i = 0; i < disList.size(); ++i) {
        const auto [x, factor] = attrsList[i];
        if (factor == 0)
            continue;
        Tools::removeTweens(disList[i].get());
        // The target is reckoned from the resting x, so pans don't add up. With x = 0, depth 2 and
        // focus 100 an unmirrored layer goes to -50.
        PanelFight::addTween(*disList[i], time, { { "x", x + shift * factor } }, { .easing = easing });
    }
}

void MapSprite::stop()
{
    // Only the first stop saves the mode. A second one would save the dark mode, and play could
    // not undo it.
    if (!lastBlendMode)
        lastBlendMode = blend();
    const double dark = ModelFight::BLACK_RATE;
    setBlend(Tools::getBlendMode({}, dark, dark, dark));
}

void MapSprite::play()
{
    // The exchange empties the saved mode, so play without an earlier stop changes nothing.
    if (const auto blend = std::exchange(lastBlendMode, std::nullopt))
        setBlend(*blend);
}

void MapSprite::addEdge() { addFightEffect("fight_map_top", *this); }

void MapSprite::remove(Event&) { clear(); }

void MapSprite::clear()
{
    disList.clear();
    attrsList.clear();
    BaseSprite::clear();
}

bool MapSprite::perform(NodeAction action)
{
    switch (action) {
    case NodeAction::Clear:
        clear();
        break;
    case NodeAction::Stop:
        stop();
        break;
    case NodeAction::Play:
        play();
        break;
    }
    return true;
}
