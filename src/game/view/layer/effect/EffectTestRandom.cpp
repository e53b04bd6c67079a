/*
 * Makes random effect records for the console's boxes. getRndAttrs picks one of five makers by
 * kind; each starts from the fields its kind needs and lets maybe add optional ones by percentage.
 * Records are changed in place through const references, so helpers such as maybe, randomMove and
 * autoXY act on the caller's record.
 */
#include "game/view/layer/effect/EffectTest.h"

#include "game/base/Shorthand.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/single/SingleTools.h"
#include "platform/app/Random.h"
#include "platform/file/Assets.h"

namespace {

bool chance(int percent) { return randomUnit() * 100 < percent; }

double between(double least, double bound, int decimals = 1)
{
    // Rounding comes last, so the bound itself can be reached: between(-1, 1) with a draw of 0.98
    // gives 0.96, rounded to 1.
    return roundTo(least + randomUnit() * (bound - least), decimals);
}

String anyOf(const std::vector<String>& names)
{
    // An empty list gives an empty text, as there would be no last index to draw up to.
    return names.empty() ? String() : names[Tools::getRandom(0, static_cast<int>(names.size()) - 1)];
}

void maybe(int percent, const Value& record, const String& key, const Value& value)
{
    // The value is worked out by the caller even if the chance fails, so a random one is drawn
    // either way.
    if (chance(percent))
        record.set(key, value);
}

Value randomMove(const Value& move)
{
    // Adds to the record it was given and returns the same one, so fields set by the caller stay
    // unless drawn again: a "t" of 1 becomes 2 in half of the cases.
    maybe(50, move, "t", 2);
    for (const char* const key : { "scx", "scy", "rota" })
        maybe(40, move, key, between(-1, 1));
    for (const char* const key : { "skx", "sky" })
        maybe(30, move, key, between(-1, 1));
    return move;
}

Value withRandomLooks(const Value& record)
{
    for (const char* const key : { "skx", "sky" })
        maybe(5, record, key, between(-1, 1));
    maybe(20, record, "sw", randomMove(Value::record({ { "y", 50 }, { "a", 1 } })));
    maybe(20, record, "ap", randomMove(Value::record({ { "y", 50 } })));
    maybe(20, record, "dap", randomMove(Value::record({ { "d", 3 }, { "t", 1 } })));
    for (const char* const key : { "fx", "fy" })
        maybe(5, record, key, 1);
    maybe(50, record, "sc", between(0.5, 1.5));
    maybe(40, record, "m", Tools::getRandomMode());
    return record;
}

Value randomParticles()
{
    const Value record = ParticleSprite::getRndAttrs();
    // Replaces a "sc" that the particle record may already bring.
    maybe(50, record, "sc", between(1.1, 2.1));
    maybe(30, record, "rota", between(-3.14, 3.14, 2));
    return chance(60) ? ParticleSprite::extraRndAttrs(record) : record;
}

Value randomSkeleton()
{
    const Value record = Value::record({ { "id", SkeletonManager::instance().getRandomLibRes() } });
    maybe(50, record, "sc", between(1.1, 2.1));
    maybe(50, record, "m", Tools::getRandomMode());
    maybe(50, record, "rate", between(0.1, 2.1));
    maybe(50, record, "loop", 1);
    return record;
}

Value randomFigure()
{
    // One draw decides list, scale, height and movements together, so that a figure only gets
    // movements from the list of its own sort.
    const bool isUnit = chance(60);
    const Value record = Value::record({ { "turn", 0 },
        { "id", anyOf(isUnit ? SingleTools::getWarriorIdList() : SingleTools::getDragonIdList()) },
        { "sc", isUnit ? between(0.8, 1.1) : between(0.4, 0.6) }, { "y", isUnit ? 100 : 20 } });
    maybe(50, record, "act", anyOf(isUnit ? WarriorSprite::MOVEMENT_TEST : WarriorSprite::MOVEMENT_DRAGON));
    maybe(50, record, "fx", 1);
    maybe(50, record, "m", Tools::getRandomMode());
    maybe(50, record, "rate", between(0.1, 2.1));
    return record;
}

Value randomImage()
{
    constexpr uint32_t kCornerColors[] { 0xFF0000, 0xFFFF00, 0x008000, 0x0000FF };
    constexpr std::string_view kFirstFrame = "0000";
    String name = anyOf(gameModel().assetManager->textureNames());
    // Cuts the frame number so that the name stands for the whole series: "run0000" becomes "run".
    // The first "0000" must also be the last four characters, so "a0000b0000" and "x00000" stay
    // whole.
    if (name.ends_with(kFirstFrame) && name.find(kFirstFrame) == name.size() - kFirstFrame.size())
        name.resize(name.size() - kFirstFrame.size());
    const Value record = Value::record({ { "id", name }, { "img", 1 } });
    for (int corner = 0; corner < std::ssize(kCornerColors); ++corner) {
        // The corner's number is part of the key, vc0 to vc3 for colours and va0 to va3 for
        // alphas, and each is drawn separately.
        maybe(10, record, "vc" + std::to_string(corner), kCornerColors[corner]);
        maybe(5, record, "va" + std::to_string(corner), 0);
    }
    return withRandomLooks(record);
}

Value randomGroup()
{
    const Value members = Value::list();
    // One to five names, drawn independently, so an effect can occur twice.
    for (int count = Tools::getRandom(1, 5); count > 0; --count)
        members.push(anyOf(gameModel().cfg_Effect.keys()));
    return withRandomLooks(Value::record({ { "effs", members } }));
}

}

Value EffectTest::getRndAttrs(int kind, int i)
{
    // The order must follow the kind constants, kParticles = 0 to kGroup = 4, since the kind is
    // the index. A kind outside this range, such as kAnyKind, draws one at random.
    constexpr Value (
        *kMakers[])() { randomParticles, randomSkeleton, randomFigure, randomImage, randomGroup };
    const Value record
        = kMakers[kind >= kParticles && kind <= kGroup ? kind : Tools::getRandom(kParticles, kGroup)]();
    // Runs after the maker, so the box's place replaces a "y" that randomFigure has set.
    if (i >= 0)
        autoXY(record, i);
    return record;
}

void EffectTest::autoXY(const Value& attrs, int i)
{
    constexpr int kSideX = 180, kSideY = -40, kMiddleY = -220;
    // Box 0 goes to the right at (180, -40), box 2 to the left at (-180, -40). Box 1 is raised to
    // -220 and keeps whatever "x" the record has.
    if (i != 1)
        attrs.set("x", i == 0 ? kSideX : -kSideX);
    attrs.set("y", i == 1 ? kMiddleY : kSideY);
}
