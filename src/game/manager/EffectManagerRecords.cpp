/*
 * Builds display nodes from effect records, which come either as a record or as the name of a
 * configured one. newDisplayObject looks up the record, has newOfKind choose the node's kind, then
 * applies the keys common to all kinds, an optional mask, the place and the colour filter. A group
 * sends its members through addEffectOne with itself as their parent, and m_groupDepth limits the
 * nesting. A Value shares its record, so the helpers that take one by const reference still write
 * into the caller's record. The last two methods show and hide a test console on the stage.
 */
#include "game/manager/EffectManager.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/layer/effect/EffectLayer.h"
#include "game/view/layer/effect/EffectTest.h"
#include "game/view/layer/effect/EffectUnit.h"
#include "game/view/layer/effect/FrameClipSprite.h"
#include "game/view/layer/effect/MaskSprite.h"
#include "game/view/layer/effect/MirrorSprite.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/effect/SkeletonSprite.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/file/Assets.h"

namespace {

constexpr int kDeepestGroup = 4; // A group may hold itself.
constexpr int kMostImages = 100; // In a row.

// What the developers' filter level colours.
enum FilterLevel { Nothing, ParticleEffects, SkeletonEffects, Figures, Images, Everything };

// The first key that says something.
Value firstSet(const Value& record, std::string_view first, std::string_view second)
{
    // A key set to 0 counts as saying nothing, just like an absent one, so the second key is asked
    // next. When neither helps, the result is 0 and not an empty value, which lets formatAttrs
    // store it as it is.
    if (const Value value = record[first])
        return value;
    return record[second] ? record[second] : Value(0);
}

// Gives the record the position of the unit's sprite, but only if neither coordinate is set. One
// coordinate other than 0 is enough to keep the record's own place: x 40 with y 0 stays 40, 0.
void takePlace(const Value& attrs, const Value& unit, const char* x, const char* y)
{
    const auto known = unit.as<EffectUnit>();
    const Node* const sprite = known ? known->effectSprite() : nullptr;
    if (!sprite || attrs[x] || attrs[y])
        return;
    attrs.set(x, sprite->x());
    attrs.set(y, sprite->y());
}

// The amount of img is the number of copies in the row, and a negative sign asks for every second
// copy to be mirrored. So 3 gives three alike, -4 gives four with the second and fourth mirrored,
// and 1, 0 or -1 give a plain image without a container.
Ref<Node> newImages(const String& id, const Value& attrs)
{
    const int given = attrs["img"].toInt();
    const int count = std::abs(std::clamp(given, -kMostImages, kMostImages));
    if (count <= 1)
        return Tools::getImage(id, 0, 0, true, attrs);
    const auto row = make<Container>();
    for (int i = 0; i < count; ++i) {
        const auto image = Tools::getImage(id, 0, 0, true, attrs);
        // Centres the row on the container's origin. Three images 50 wide stand at -50, 0 and 50.
        // The width has to be read before the next line adds to it, or the steps would grow and
        // the overlap would be lost.
        image->setX((i - (count - 1) / 2.0) * image->width());
        image->setWidth(image->width() + 1); // Neighbours overlap, so that no seam shows.
        if (given < 0 && i % 2 == 1)
            image->setScaleX(-image->scaleX());
        row->addChild(image);
    }
    return row;
}

// The id is the key of a message, not the text itself. Alignment is touched only when the record
// names it, so the text's own defaults hold otherwise.
Ref<Node> newText(const String& id, const Value& attrs)
{
    const auto text = Tools::getHtmlText(msg(id), attrs["w"].toNumber(0), attrs["h"].toNumber(0));
    if (!attrs["ha"].isNone())
        text->setHAlign(attrs["ha"].toText());
    if (!attrs["va"].isNone())
        text->setVAlign(attrs["va"].toText());
    return text;
}

// Works on the outermost node, which is the mask if there is one. Width and height come last, so
// they have the final say over the scales set before.
void applySizeAndPlace(Node& node, const Value& attrs)
{
    if (const Value x = firstSet(attrs, "x", "x1"))
        node.setX(x.toNumber(0));
    if (const Value y = firstSet(attrs, "y", "y1"))
        node.setY(y.toNumber(0));
    // A whole number between -most and most, drawn anew for each node. Without the key the node is
    // not shifted.
    const auto spread = [&attrs](const char* key) {
        const int most = attrs[key].toInt();
        return most ? Tools::getRandom(-most, most) : 0;
    };
    node.setPosition(node.x() + spread("rndx"), node.y() + spread("rndy"));
    if (!attrs["a"].isNone())
        node.setAlpha(attrs["a"].toNumber(1));
    if (attrs["rota"])
        node.setRotation(attrs["rota"].toNumber(0));
    if (attrs["fx"]) {
        // A figure gets its horizontal scale outright: sc 0.8 gives -0.8, whatever scx has set
        // before. Other nodes have their present scale negated, so an earlier scx keeps its size.
        const bool isFigure = dynamic_cast<ItemAvatar*>(&node);
        node.setScaleX(isFigure ? -(attrs["sc"] ? attrs["sc"].toNumber(1) : 1) : -node.scaleX());
    }
    if (attrs["fy"])
        node.setScaleY(-node.scaleY());
    if (attrs["skx"])
        node.setSkewX(attrs["skx"].toNumber(0));
    if (attrs["sky"])
        node.setSkewY(attrs["sky"].toNumber(0));
    if (attrs["width"])
        node.setWidth(attrs["width"].toNumber(node.width()));
    if (attrs["height"])
        node.setHeight(attrs["height"].toNumber(node.height()));
}

// The node's class is asked before the record, so a skeleton whose record also has img counts as a
// skeleton.
FilterLevel levelOf(Node& node, const Value& attrs)
{
    return dynamic_cast<ParticleSprite*>(&node) ? ParticleEffects
        : dynamic_cast<SkeletonSprite*>(&node)  ? SkeletonEffects
        : dynamic_cast<ItemAvatar*>(&node)      ? Figures
        : attrs["img"]                          ? Images
                                                : Nothing;
}

}

// Records

Value EffectManager::getAttrs(const String& _res) const
{
    // Without a name or a game model there is no record, and callers have to test for that.
    const auto game = findModel<ModelGame>();
    if (_res.empty() || !game)
        return {};
    // In test mode a test record of the same name wins over the configured one.
    Value record = game->isTest ? EffectTest::getTestObject(EffectTest::kEffects, _res) : Value();
    if (record.isNone())
        record = game->cfg_Effect[_res];
    // An empty table reports nothing, as then every name would be missing.
    if (record.isNone() && !game->cfg_Effect.isEmpty())
        AssetManager::noteMissing("effect", _res);
    // A copy, because callers write keys such as par, x and y into the result, and these must not
    // end up in the table.
    return record.copyValues();
}

bool EffectManager::needResId(const String& _id) { return _id.starts_with("eff"); }

// Decides isg from where the parent stands: 0 inside the map of the running fight, 1 elsewhere or
// without a fight. A value already there is kept, even 0, and without a parent nothing is decided.
Value EffectManager::autoIsGlobal(const Value& _attrs)
{
    const auto parent = _attrs["par"].as<Node>();
    if (!_attrs["isg"].isNone() || !parent)
        return _attrs;
    const PanelFight* const fight = PanelFight::instance;
    _attrs.set("isg", fight && fight->mapStage && fight->mapStage->contains(*parent) ? 0 : 1);
    return _attrs;
}

// Brings a record to the keys x1, y1, x2, y2 and r. The old x and y must be read before they are
// erased. Afterwards x1, y1 and r are there in any case, at least as 0.
Value EffectManager::formatAttrs(const Value& _attrs)
{
    _attrs.set("x1", firstSet(_attrs, "x1", "x"));
    _attrs.set("y1", firstSet(_attrs, "y1", "y"));
    _attrs.erase("x");
    _attrs.erase("y");
    // Puts the sprite itself in place of the marker, so that newOfKind later finds a handle and
    // makes a mirror of it.
    if (const auto source = _attrs["a1"].as<EffectUnit>(); source && _attrs["id"] == MIRROR_ID)
        _attrs.set("id", source->effectSprite());
    takePlace(_attrs, _attrs["a1"], "x1", "y1");
    takePlace(_attrs, _attrs["a2"], "x2", "y2");
    if (!_attrs["r"])
        _attrs.set("r", 0);
    return _attrs;
}

Value EffectManager::bindStage(const Value& attrs) const
{
    attrs.set("par", layer());
    return attrs;
}

// What they become

Ref<Node> EffectManager::newDisplayObject(const Value& _attrs)
{
    // A handle of its own, so that the lookup below does not replace the caller's value.
    Value attrs = _attrs;
    if (!attrs.isRecord()) {
        attrs = getAttrs(attrs.toText());
        if (attrs.isRecord() && !PanelFight::instance)
            attrs.set("isg", 1);
    }
    if (!attrs["id"] && !attrs["effs"])
        return nullptr;
    Ref<Node> node = newOfKind(attrs);
    if (!node)
        return nullptr;

    if (!attrs["name"].isNone())
        node->name = attrs["name"].toText();
    // The pivot is a share of the size, taken before any scale is applied: px 0.5 on a node 200
    // wide gives 100.
    if (!attrs["px"].isNone())
        node->setPivotX(node->width() * attrs["px"].toNumber(0));
    if (!attrs["py"].isNone())
        node->setPivotY(node->height() * attrs["py"].toNumber(0));
    if (attrs["m"])
        node->setBlend(attrs["m"].toText());
    if (attrs["sc"] && !dynamic_cast<ParticleSprite*>(node.get())) // Those scale their particles.
        node->setScale(attrs["sc"].toNumber(1));
    // After sc, so that one axis can differ: sc 2 with scy 1 doubles the width alone.
    if (!attrs["scx"].isNone())
        node->setScaleX(attrs["scx"].toNumber(1));
    if (!attrs["scy"].isNone())
        node->setScaleY(attrs["scy"].toNumber(1));
    // Found before the mask wraps the node, since the wrapper's class would no longer tell the
    // kind.
    const FilterLevel level = levelOf(*node, attrs);
    if (attrs["mask"]) {
        const auto masked = make<MaskSprite>(attrs);
        masked->addChild(node);
        node = masked;
    }
    applySizeAndPlace(*node, attrs);

    Value filter = attrs["cmf"];
    // The developers' tint replaces the record's own filter. Nodes of no level are tinted only at
    // Everything.
    if (ModelFight::FILTER_LV == Everything || (level != Nothing && ModelFight::FILTER_LV == level))
        filter = Value::record({ { "h", 0.5 }, { "c", 0.3 }, { "s", 0.3 } });
    if (filter)
        Tools::addColorMatrixFilter(*node, filter);
    return node;
}

// The order of the tests decides when a record fits several kinds. An id that begins with e
// becomes a skeleton even with img set, and turn counts as soon as it is present, even as 0.
Ref<Node> EffectManager::newOfKind(const Value& attrs)
{
    if (attrs["effs"])
        return newGroup(attrs);
    if (attrs["id"].isHandle()) {
        const auto source = attrs["id"].as<Node>();
        // A mirror needs a source that still exists and has some extent.
        if (!source || (source->width() == 0 && source->height() == 0))
            return nullptr;
        return make<MirrorSprite>(attrs);
    }
    const String id = attrs["id"].toText();
    if (attrs["xml"]) {
        const auto particles = make<ParticleSprite>(attrs);
        particles->autoStart();
        return particles;
    }
    if (!attrs["turn"].isNone()) {
        const auto figure = Tools::getWarrior(id, 0, 0, attrs["turn"].toInt());
        figure->isRandom = true;
        return figure;
    }
    if (attrs["wr"] || attrs["rid"] || id.starts_with('e')) {
        const auto skeleton = make<SkeletonSprite>(attrs);
        skeleton->load();
        return skeleton;
    }
    if (attrs["img"])
        return newImages(id, attrs);
    if (attrs["text"])
        return newText(id, attrs);
    const auto clip = make<FrameClipSprite>(attrs);
    clip->autoStart();
    return clip;
}

Ref<Node> EffectManager::newGroup(const Value& attrs)
{
    // Returns before the count goes up, so the count stays balanced. Four groups may be nested,
    // and a fifth gives no node.
    if (m_groupDepth == kDeepestGroup)
        return nullptr;
    ++m_groupDepth;
    const auto group = make<Container>();
    for (const Value& member : attrs["effs"].items()) {
        // Copied, since isg and par are written into it below. The group's isg overrides the
        // member's own.
        const Value record = member.isRecord() ? member.copyValues() : getAttrs(member.toText());
        if (record.isRecord()) {
            if (!attrs["isg"].isNone())
                record.set("isg", attrs["isg"]);
            record.set("par", group);
        }
        // A member that fails is reported by its id, and the others are still added.
        if (!addEffectOne(record))
            addBarrage("特效配置 " + (member.isRecord() ? member["id"] : member).toText() + " 缺有效实体");
    }
    --m_groupDepth;
    return group;
}

// The developers' console

void EffectManager::showTest()
{
    if (_test) {
        hideTest();
    } else if (_stage && makeConsole) {
        _test = makeConsole();
        _stage->addChild(_test);
    }
}

void EffectManager::hideTest()
{
    // The member is emptied first, so a call that comes in during the removal finds no console.
    if (const Ref<Node> console = std::exchange(_test, nullptr))
        console->removeFromParent(Disposal::Dispose);
}
