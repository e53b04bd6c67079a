/*
 * Sets up a unit's figure once its skeleton has loaded, and handles its size, facing, shadow,
 * measured box and effects. loader_Complete does the assembly: holders for effects around the
 * body, boss size, scale, tint and touch box, and at the end the callback from the record. Before
 * that the holders, bar and touch box are null, and the methods that need them return early. Hit
 * points and energy are passed on to the bar. clear takes down what was added here before the base
 * class clears itself.
 */
#include "game/view/layer/fight/view/WarriorSprite.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorViewer.h"
#include "platform/display/Quad.h"

namespace {

constexpr double kBarAboveHead = 30, kBarScale = 1.5;
constexpr Point kViewerBox { 110, 140 };
constexpr double kViewerBoxAlpha = 0.2;
constexpr uint32_t kBoxColor = 0xA0FF80;
constexpr double kFeet = 0.9; // Of the box's height.
constexpr double kTouchMargin = 0.3; // Of the box, on each side.
constexpr double kShadowPerHeight = 0.01;

Value fromPackage(const Value& attrs)
{
    attrs.set("rid", attrs["id"]);
    return attrs;
}

Ref<Container> newHolder()
{
    const auto holder = make<Container>();
    holder->setTouchable(false);
    return holder;
}

}

WarriorSprite::WarriorSprite(const Value& attrs)
    : SkeletonSprite(fromPackage(attrs))
    , warrior(attrs["wr"].as<Warrior>())
    , touchType(attrs["ct"].toInt())
    , _fun(attrs["fun"])
{
}

WarriorSprite::~WarriorSprite() = default;

bool WarriorSprite::isDragon() const { return warrior && warrior->isDragon(); }

void WarriorSprite::loader_Complete(const Ref<Skeleton>& skeleton)
{
    // Holds the sprite to the end, as the callback called last may drop other references to it.
    const Ref<Node> self(this);
    SkeletonSprite::loader_Complete(skeleton);
    if (!armature)
        return;
    if (warrior) {
        // The order counts: setBoss needs the halo holder and sets the size that setScale and
        // addTouchQuad multiply by.
        addHolders();
        setBoss();
        setScale();
        if (touchType == kBattleUnit)
            refreshBlendMode();
        addTouchQuad();
    }
    if (touchType == kViewerFigure) {
        setTouchable(true);
        checkBan();
        if (WarriorViewer::choiceType == WarriorViewer::kOneUnit && PanelFight::instance)
            PanelFight::instance->fightPop->viewer().addBonesUI(*this);
    }
    // Emptied before the call, so the callback can't run twice.
    std::exchange(_fun, {}).call();
}

void WarriorSprite::addHolders()
{
    // Both go in at index 0, so the halo ends up lowest, then the back effects, the body, the
    // front effects and the bar.
    main->addChildAt(bgSpr = newHolder(), 0);
    main->addChildAt(haloSpr = newHolder(), 0);
    haloSpr->setScaleY(kHaloSquash);
    main->addChild(fgSpr = newHolder());
    if (touchType != kBattleUnit || isDragon())
        return;
    warriorBar = make<WarriorBar>(*warrior.get());
    warriorBar->setY(
        ModelFight::PIXEL_Z * warrior->warriorConfig().height / ModelFight::WARRIOR_SCALE - kBarAboveHead);
    warriorBar->setScale(kBarScale);
    main->addChild(warriorBar);
    if (warrior->hpMax > 0) { // The skeleton came late.
        refreshHp(warrior->hpRate(), true);
        refreshMp(warrior->mpRate(), true);
    }
}

// A battle unit's box has an alpha of 0 and isn't seen, yet updateBodyRect measures it. The pivot
// at 0.9 of the height leaves a tenth of the box below the origin.
void WarriorSprite::addTouchQuad()
{
    const WarriorConfig& config = warrior->warriorConfig();
    const double factor = scale / ModelFight::WARRIOR_SCALE;
    touchQuad = touchType == kViewerFigure
        ? make<Quad>(kViewerBox.x, kViewerBox.y, kBoxColor, kViewerBoxAlpha)
        : make<Quad>(i32(ModelFight::PIXEL_X * config.width * factor),
            i32(-ModelFight::PIXEL_Z * config.height * factor), kBoxColor, 0);
    Tools::setPivotCenter(*touchQuad, 0.5, kFeet);
    addChildAt(touchQuad, 0);
}

void WarriorSprite::addedToStageHandler()
{
    SkeletonSprite::addedToStageHandler();
    if (touchType == kViewerFigure)
        on(TouchEvent::kType, this, &WarriorSprite::onTouchEvent);
}

void WarriorSprite::clearFgBg()
{
    for (const Ref<Container>& holder : { fgSpr, bgSpr })
        Tools::clearChildren(holder.get());
}

void WarriorSprite::clear()
{
    const Ref<Node> self(this);
    clearDragTarget();
    if (warriorBar)
        warriorBar->clear();
    discard(warriorBar);
    discard(fgSpr);
    discard(bgSpr);
    discard(haloSpr);
    discard(touchQuad);
    haloBoss = nullptr;
    godBoneList.clear();
    warrior = nullptr;
    _fun = {};
    SkeletonSprite::clear();
}

// Size and place

void WarriorSprite::setScale(double factor)
{
    if (!warrior || !main)
        return;
    const double own = warrior->warriorConfig().scale;
    main->setScale(isDragon() ? own : own * factor * ModelFight::WARRIOR_SCALE * scale);
}

double WarriorSprite::scaleX() const { return std::abs(m_scaleX); }

// Team 2 gets a negative scale and other units a positive one, whatever sign is passed. As
// scaleX() drops the sign, passing its result back keeps the facing.
void WarriorSprite::setScaleX(double value)
{
    SkeletonSprite::setScaleX(warrior && warrior->team == 2 ? -std::abs(value) : std::abs(value));
}

void WarriorSprite::setShadow(int z)
{
    if (std::exchange(shadowZ, z) == z || !armature)
        return;
    // Shrinks with z: 30 gives 0.7, and from 100 on the shadow has size 0.
    if (SkeletonJoint bone = armature->joint(SHADOW))
        bone.setOwnScale(std::max(0.0, 1 - z * kShadowPerHeight));
}

bool WarriorSprite::updateBodyRect()
{
    if (!armature || !touchQuad || !stage() || !PanelFight::instance)
        return false;
    const Rect box = touchQuad->bounds(PanelFight::instance->dragSpr.get());
    // Both sides get the margin, so a box at x 50 and 100 wide becomes x 20 and 160 wide.
    const double grown = 1 + 2 * kTouchMargin;
    bodyRect = { box.x - box.width * kTouchMargin, box.y - box.height * kTouchMargin, box.width * grown,
        box.height * grown };
    return true;
}

Ref<Node> WarriorSprite::popEffectTop(const Value& record, Container* par, Point offset)
{
    // When measuring fails, the last box still serves; with none at all, nothing is shown.
    updateBodyRect();
    if (!record.isRecord() || !bodyRect || !PanelFight::instance)
        return nullptr;
    record.set("x", bodyRect->x + bodyRect->width / 2 + offset.x);
    record.set("y", bodyRect->y + bodyRect->height / 2 + offset.y);
    record.set("par", par ? par : PanelFight::instance->infoSpr.get());
    return EffectManager::instance().addEffectOne(record);
}

void WarriorSprite::addEffects(const Value& record)
{
    if (!record.isRecord() || !warrior || !fgSpr)
        return;
    if (!record["bg"] && !record["fg"]) {
        addEffect(record, record["behind"] ? *bgSpr : *fgSpr);
        return;
    }
    addEffect(record["bg"], *bgSpr);
    addEffect(record["fg"], *fgSpr);
}

void WarriorSprite::addEffect(const Value& part, Container& holder)
{
    // Works on a copy: the unit's offset is added to y, and a record used twice would otherwise
    // gain it twice.
    const Value record = part.copyValues();
    record.set("y", record["y"].toNumber(0) + warrior->getOffsetY(record["align"].toNumber(0.5)));
    record.set("par", &holder);
    EffectManager::instance().addEffectOne(record);
}

void WarriorSprite::refreshHp(double per, bool isForce)
{
    if (warriorBar)
        warriorBar->refreshHp(per, isForce);
}

void WarriorSprite::refreshMp(double per, bool isForce)
{
    if (warriorBar)
        warriorBar->refreshMp(per, isForce);
}
