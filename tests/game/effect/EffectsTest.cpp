/*
 * Drives the effect system from configuration records to nodes on a stage: toasts, notices,
 * images, particles, clips, skeletons, flying loot and battle numbers. The fixture loads a handful
 * of tiny assets and adds the layer on which most effects appear. Tests build a record, hand it to
 * EffectManager or to a control, move time forward and look at the node tree. Three clocks matter:
 * the app's own, the skeleton clock and the battle scheduler, and run() moves them together while
 * app.run() leaves the other two to the test. Records are shared handles, so what playing writes
 * into one is visible to the test that made it.
 */
#include "tests/game/GameTest.h"

#include "game/manager/EffectManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_DisplayAndParticle.h"
#include "game/view/control/C_Drop.h"
#include "game/view/control/C_EffButton.h"
#include "game/view/control/C_HeadSayPop.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/effect/EffectLayer.h"
#include "game/view/layer/effect/EffectUnit.h"
#include "game/view/layer/effect/FrameClipSprite.h"
#include "game/view/layer/effect/MaskSprite.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/effect/SkeletonSprite.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "platform/display/Quad.h"
#include "platform/file/Assets.h"
#include "platform/file/Files.h"

namespace {

Value record(std::initializer_list<Value::Field> fields) { return Value::record(fields); }

Ref<SkeletonData> skeletons()
{
    // Each act lasts one second and plays once, so a run of 1.1 s ends just after the first pass.
    const auto act = [](const char* id) { return record({ { "id", id }, { "span", 1 }, { "turns", 1 } }); };
    const Value joint = record({ { "id", "root" }, { "on", -1 }, { "rest", Value::list({ 0, 0, 0 }) } });
    const Value face = record({ { "cut", "dot" }, { "put", Value::list({ 0, 0 }) } });
    const Value plate = record({ { "id", "dot" }, { "on", 0 }, { "faces", Value::list({ face }) } });
    const Value puppet = record(
        { { "id", "effect/e701" }, { "joints", Value::list({ joint }) }, { "plates", Value::list({ plate }) },
            { "acts", Value::list({ act("a00"), act("a01"), act("wave") }) } });
    return SkeletonData::read(record({ { "form", 1 }, { "puppets", Value::list({ puppet }) } }));
}

}

struct EffectsTest : GameTest {
    EffectsTest()
    {
        game.assetManager = make<AssetManager>();
        // The sizes matter to later numbers: each texture is 20 wide and 10 high. spark_ has three
        // frames and still_ a single one.
        for (const char* name : { "p03", "card", "spark_0000", "spark_0001", "spark_0002", "still_0000" })
            game.assetManager->addTexture(name, Texture::fromColor(0xFFFFFF, 20, 10));
        // The file must exist before the queue loads it. The particle tests compare their settings
        // with these numbers.
        EXPECT_TRUE(Files::writeText("app-storage:/px09.xml",
            "<emitter ex=\"3\" maxp=\"30\" life=\"2\" lifev=\"1\" s1=\"10\" s=\"100\" ra=\"5\" gy=\"7\"/>"));
        game.assetManager->enqueue("app-storage:/px09.xml");
        game.assetManager->loadQueue([](double) {});
        const Value cuts = record({ { "dot", Value::list({ 0, 0, 8, 8 }) } });
        SkeletonManager::instance().addTextureAtlas(skeletons(),
            SkeletonAtlas::read(record({ { "form", 1 }, { "w", 8 }, { "h", 8 }, { "cuts", cuts } }),
                *Texture::fromColor(0, 8, 8)),
            "lib");
        game.cfg_SystemSimple.set("barrage", Value::list({ 1 }));
        // root and layer are member initializers, so they exist before this body runs and can be
        // put on the stage here.
        app.startStage([this] {
            root->addChild(layer);
            return root;
        });
        app.step();
        // The display level decides what is shown. Tests lower it: at 8 notices are dropped, and
        // at 4 popText adds nothing.
        ModelFight::SHOW_LV = 9;
    }
    ~EffectsTest() override
    {
        ModelFight::SHOW_LV = 9;
        // Tests point instance at a fight on their own stack, which is gone by now, so it has to
        // be reset along with the other statics before the next test starts.
        PanelFight::instance = nullptr;
        PanelFight::isStart = false;
        PanelFight::fpsLv = 0;
        PanelFight::scheduler().clear();
        SkeletonManager::instance().clear("lib");
    }

    // The clocks of the game's root and of the battle; tests of those move them by hand.
    void run(double seconds)
    {
        // The small tolerance keeps rounding from adding a frame: run(0.1) is exactly two steps of
        // 0.05.
        for (double time = 0; time < seconds - 1e-9; time += kFrame) {
            SkeletonClock::global().advance(kFrame);
            if (PanelFight::instance)
                PanelFight::scheduler().advance(kFrame);
            app.step(kFrame);
        }
    }
    Ref<Node> play(const Value& attrs)
    {
        // The caller's own record gets the parent, so a record that is played again stays on the
        // same one.
        if (attrs["par"].isNone())
            attrs.set("par", layer);
        return effects.addEffectOne(attrs);
    }
    std::vector<String> labels() const
    {
        std::vector<String> texts;
        for (const auto& text : app.findAll<C_TextField>())
            texts.push_back(text->text());
        return texts;
    }

    static constexpr double kFrame = 0.05;
    EffectManager& effects = EffectManager::instance();
    const Ref<Container> root = make<Container>();
    const Ref<EffectLayer> layer = make<EffectLayer>();
};

// Toasts and notices

TEST_F(EffectsTest, showsARepeatedToastOnce)
{
    effects.showText("满了");
    app.run(1);
    effects.showText("满了");
    EXPECT_EQ(layer->childCount(), 1);
    // The last argument forces a toast that would otherwise be dropped as a repeat.
    effects.showText("满了", 0.5, 0.5, 0xFFFFFF, false, nullptr, "", true);
    EXPECT_EQ(layer->childCount(), 2);
    app.run(3);
    EXPECT_EQ(layer->childCount(), 0);
    // The dropped one did not count.
    effects.showText("满了");
    EXPECT_EQ(layer->childCount(), 1);
}

TEST_F(EffectsTest, placesToastsByPartsAndByUnits)
{
    struct Case {
        double x, y, shownX, shownY;
    };
    // Values below 1 are parts of the 640 by 960 stage: 0.25 * 640 = 160 and 0.9 * 960 = 864. From
    // 1 on they are units, so 1 stays 1 and does not mean the far edge.
    for (const Case& each : { Case { 0.25, 0.9, 160, 864 }, { 1, 0, 1, 0 }, { 300, 40, 300, 40 } }) {
        effects.showText("好", each.x, each.y, 0xFFFFFF, true, nullptr, "", true);
        ASSERT_EQ(layer->childCount(), 1); // It took the place of the one before.
        EXPECT_EQ(layer->childAt(0)->x(), each.shownX);
        EXPECT_EQ(layer->childAt(0)->y(), each.shownY);
    }
}

TEST_F(EffectsTest, scrollsNoticesInRowsInTheirOrder)
{
    app.run(0.5);
    for (int number = 0; number < 7; ++number)
        effects.addBarrage("第" + std::to_string(number));
    // There are five rows, used in turn, so the sixth notice is back in row 0. Row 0 lies at 960 *
    // 0.15 = 144 and row 4 at 960 * 0.39 = 374.4.
    const std::vector<int> rows { 0, 1, 2, 3, 4, 0, 1 };
    for (int number = 0; number < 7; ++number) {
        app.run(1);
        const auto shown = app.findAll<C_TextField>();
        ASSERT_FALSE(shown.empty());
        EXPECT_EQ(shown.back()->text(), "第" + std::to_string(number));
        EXPECT_NEAR(shown.back()->y(), 960 * (0.15 + rows[static_cast<size_t>(number)] * 0.06), 1e-6);
    }
    app.run(10);
    EXPECT_EQ(layer->childCount(), 0);

    ModelFight::SHOW_LV = 8;
    effects.addBarrage("静");
    // At this level the notice isn't even recorded, let alone shown.
    EXPECT_TRUE(effects.notices().empty());
}

TEST_F(EffectsTest, pulsesAndFlickersWithoutMovingAnything)
{
    const auto quad = make<Quad>(40, 20);
    quad->setPosition(100, 50);
    layer->addChild(quad);
    bool hasEnded = false;
    effects.showEffect(*quad, [&] { hasEnded = true; });
    app.run(0.7);
    EXPECT_TRUE(hasEnded);
    EXPECT_EQ(quad->bounds(layer.get()), (Rect { 100, 50, 40, 20 }));

    effects.Flicker(*quad);
    // The second call arrives while the first is running and must not add to its scale or shift.
    effects.Flicker(*quad, 9);
    app.run(0.25);
    // At 1.5 times its size, the quad goes from 40 by 20 to 60 by 30 around its centre at (120,
    // 60), so its corner moves to (90, 45).
    EXPECT_EQ(quad->bounds(layer.get()), (Rect { 90, 45, 60, 30 }));
    app.run(0.8);
    EXPECT_EQ(quad->bounds(layer.get()), (Rect { 100, 50, 40, 20 }));
}

// What records become

TEST_F(EffectsTest, choosesTheKindByTheKeys)
{
    struct Case {
        Value attrs;
        std::string_view type;
    };
    const auto mask = make<Quad>(5, 5);
    // The order of precedence shows in the pairs: a known skeleton wins over img, and a mask wraps
    // whatever the rest describes. An id that matches nothing still becomes a clip, and an empty
    // effs list still becomes a container.
    for (const Case& each : { Case { record({ { "id", "e701" } }), "skeletoneffect" },
             { record({ { "id", "e701" }, { "img", 1 } }), "skeletoneffect" },
             { record({ { "id", "p03" }, { "xml", "px09" } }), "particleeffect" },
             { record({ { "id", "card" }, { "img", 1 } }), "image" },
             { record({ { "id", "spark_" } }), "frameclip" }, { record({ { "id", "none" } }), "frameclip" },
             { record({ { "id", "card" }, { "img", 1 }, { "mask", mask } }), "masked" },
             { record({ { "effs", Value::list() } }), "container" } }) {
        const Ref<Node> node = effects.newDisplayObject(each.attrs);
        ASSERT_TRUE(node) << each.type;
        EXPECT_EQ(node->typeName(), each.type);
    }
    // Without an id or parts, or with a name the configuration lacks, nothing is built, so callers
    // have to expect an empty reference.
    EXPECT_FALSE(effects.newDisplayObject(record({ { "x", 3 } })));
    EXPECT_FALSE(effects.newDisplayObject("test_unknown"));
    EXPECT_FALSE(effects.newDisplayObject(record({ { "id", make<Container>() } }))); // Nothing to mirror.
}

TEST_F(EffectsTest, aMirrorWithoutAPlaceStandsOverItsSource)
{
    const Ref<Node> source
        = effects.newDisplayObject(record({ { "id", "card" }, { "img", 1 }, { "x", 70 }, { "y", 30 } }));
    // An id may be a node instead of a name. The mirror takes its position from that node because
    // the record has neither x nor y.
    const Ref<Node> mirror = effects.newDisplayObject(record({ { "id", source } }));
    ASSERT_TRUE(mirror);
    EXPECT_EQ(mirror->x(), 70);
    EXPECT_EQ(mirror->y(), 30);
}

TEST_F(EffectsTest, placesAndScalesWhatItBuilds)
{
    const auto build = [this](std::initializer_list<Value::Field> fields) {
        const Value attrs = record(fields);
        attrs.set("id", "card");
        // img defaults to 1 here, so a test that passes its own value, such as -3, keeps it.
        attrs.set("img", attrs["img"].isNone() ? Value(1) : attrs["img"]);
        return effects.newDisplayObject(attrs);
    };
    // An x of 0 counts as not given and lets x1 step in; any other x, such as 10, wins.
    EXPECT_EQ(build({ { "x", 0 }, { "x1", 40 } })->x(), 40);
    EXPECT_EQ(build({ { "x", 10 }, { "x1", 40 } })->x(), 10);
    // scx replaces sc on its own axis only, and fy flips the vertical one: 1 across and -2 down.
    const Ref<Node> wide = build({ { "sc", 2 }, { "scx", 1 }, { "fy", 1 } });
    EXPECT_EQ(wide->scaleX(), 1);
    EXPECT_EQ(wide->scaleY(), -2);

    // An img of -3 makes three copies side by side, each 20 wide and centred on the middle one:
    // -20, 0 and 20. The middle one is mirrored.
    const Ref<Node> row = build({ { "img", -3 } });
    ASSERT_EQ(row->asContainer()->childCount(), 3);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(row->asContainer()->childAt(i)->x(), (i - 1) * 20);
        EXPECT_EQ(row->asContainer()->childAt(i)->scaleX() < 0, i == 1);
    }

    const auto mask = make<Quad>(100, 100);
    mask->setPivot(10, 20);
    mask->setScale(2);
    // The mask's pivot of (10, 20) is doubled by its scale. The content moves by the same (20,
    // 40), so picture and mask still line up.
    const auto masked = refCast<MaskSprite>(build({ { "mask", mask } }));
    EXPECT_EQ((Point { masked->pivotX(), masked->pivotY() }), (Point { 20, 40 }));
    EXPECT_EQ((Point { masked->content()->x(), masked->content()->y() }), (Point { 20, 40 }));
}

TEST_F(EffectsTest, groupsShowWhatTheyCan)
{
    game.cfg_Effect.set("glow", record({ { "id", "card" }, { "img", 1 } }));
    game.cfg_Effect.set("all", record({ { "effs", Value::list({ "glow", "test_lost", "glow" }) } }));
    // Earlier work may have left notices, so only the difference is checked: the lost part is
    // reported once and the other two are still shown.
    const size_t notices = effects.notices().size();
    EXPECT_EQ(effects.newDisplayObject("all")->asContainer()->childCount(), 2);
    ASSERT_EQ(effects.notices().size(), notices + 1);
    EXPECT_EQ(effects.notices().back().info, "特效配置 test_lost 缺有效实体");

    // ring names itself as a part, so building it has to cut the recursion.
    game.cfg_Effect.set("ring", record({ { "effs", Value::list({ "ring", "glow" }) } }));
    EXPECT_TRUE(effects.newDisplayObject("ring")); // It ends.
}

TEST_F(EffectsTest, runsWithTheBattleOnlyInsideIt)
{
    PanelFight fight;
    fight.mapStage = make<BaseSprite>();
    const auto inside = make<Container>();
    fight.mapStage->addChild(inside);
    // An empty isg leaves the choice to autoIsGlobal: 0 for a parent inside the map of the current
    // battle, 1 otherwise. A value already in the record is kept, as the last check shows.
    const auto flag = [](const Ref<Container>& parent, const Value& given = {}) {
        return EffectManager::autoIsGlobal(record({ { "par", parent }, { "isg", given } }))["isg"];
    };
    EXPECT_EQ(flag(inside), 1);
    PanelFight::instance = &fight;
    EXPECT_EQ(flag(inside), 0);
    EXPECT_EQ(flag(layer), 1);
    EXPECT_EQ(flag(layer, 0), 0);
}

// Particles and clips

TEST_F(EffectsTest, particlesTakeTheirSettingsFromTheRecord)
{
    const auto build = [](std::initializer_list<Value::Field> fields) {
        const Value attrs = record(fields);
        attrs.set("id", "p03");
        attrs.set("xml", "px09");
        return make<ParticleSprite>(attrs);
    };
    // Zero counts as not given, so the file's 3 stays. Values under ep replace those of the file.
    EXPECT_EQ(build({ { "ex", 0 } })->emitterX(), 3);
    EXPECT_EQ(build({ { "ep", record({ { "maxp", 15 } }) } })->num, 15);

    // The scale goes into size, speed and gravity instead of the node, whose own scale must stay 1
    // or the particles would grow twice.
    const auto scaled = build({ { "sc", 2 } });
    EXPECT_EQ(scaled->settings.startSize.value, 20);
    EXPECT_EQ(scaled->settings.speed.value, 200);
    EXPECT_EQ(scaled->settings.gravityY, 14);
    EXPECT_EQ(scaled->scaleX(), 1);

    // At double rate lifespans are halved, while accelerations grow with the square of the rate: 5
    // * 2 * 2 = 20.
    const auto fast = build({ { "rate", 2 } });
    EXPECT_EQ(fast->settings.lifespan.value, 1);
    EXPECT_EQ(fast->settings.lifespan.variance, 0.5);
    EXPECT_EQ(fast->settings.radialAcceleration.value, 20);

    const auto red = build({ { "ec", 0xFF0000 } });
    EXPECT_EQ(red->settings.startColor, (ParticleSettings::Color { 1, 0, 0, 1 }));
    EXPECT_EQ(red->settings.endColor, (ParticleSettings::Color { 1, 0, 0, 0 }));

    red->setBlend("add");
    red->stop();
    EXPECT_EQ(red->blend(), "normal|0.5,0.5,0.5");
    // A second stop must not take the grey blend for the one to restore, or play would bring back
    // grey instead of add.
    red->stop();
    red->play();
    EXPECT_EQ(red->blend(), "add");
}

TEST_F(EffectsTest, particlesOutliveAMoveButNotTheirRemoval)
{
    const Value attrs = record({ { "id", "p03" }, { "xml", "px09" }, { "st", 9 } });
    const auto particles = refCast<ParticleSprite>(play(attrs));
    EXPECT_EQ(attrs["st"], 2); // No more than a lifespan.
    // No time has passed yet: st runs the emitter ahead, so particles are there from the first
    // frame.
    EXPECT_GT(particles->particleCount(), 5);

    particles->removeFromParent();
    run(0.2);
    // Back on the stage after 0.2 s, it counts as moved. The full second that follows shows that
    // the pending cleanup was called off.
    root->addChild(particles);
    run(1);
    EXPECT_TRUE(particles->isEmitting());

    particles->removeFromParent();
    run(0.5);
    // Cleanup comes between 0.5 and 0.7 s after the removal; until then the record and the
    // particles are kept.
    EXPECT_FALSE(particles->attrs.isNone());
    run(0.2);
    EXPECT_TRUE(particles->attrs.isNone());
    EXPECT_EQ(particles->particleCount(), 0);
}

TEST_F(EffectsTest, clipsRunAtTheirRateAndEnd)
{
    struct Case {
        Value rate;
        int framesPerSecond;
    };
    // The base is 15 frames a second: 15 * 0.5 = 7.5 is cut to 7. Tiny and negative rates are held
    // at 1, so a clip never stands still or runs backwards.
    for (const Case& each : { Case { {}, 15 }, { 0.5, 7 }, { 0.01, 1 }, { -3, 1 } })
        EXPECT_EQ(
            make<FrameClipSprite>(record({ { "id", "spark_" }, { "rate", each.rate } }))->framesPerSecond(),
            each.framesPerSecond);

    // Three frames at 15 a second take 0.2 s, so after one second the clip without loop is gone.
    // Clips with one frame or none have no end to reach and stay.
    const Ref<Node> once = play(record({ { "id", "spark_" } }));
    const Ref<Node> loop = play(record({ { "id", "spark_" }, { "loop", true } }));
    const Ref<Node> still = play(record({ { "id", "still_" } }));
    const Ref<Node> empty = play(record({ { "id", "none_" } }));
    run(1);
    EXPECT_FALSE(once->parent());
    for (const Ref<Node>& node : { loop, still, empty })
        EXPECT_TRUE(node->parent());
    loop->removeFromParent();
    EXPECT_EQ(loop->shownTexture(), "");
}

// Skeletons

TEST_F(EffectsTest, skeletonsEndAsTheirRecordSays)
{
    struct Case {
        Value::Field loop, next;
        const char* actionAfter; // 1.1 s
        bool stays;
        int events;
    };
    // A key that stands for nothing, so that each case can fill both places in the record.
    const Value::Field none { "none", 0 };
    // Without loop the sprite leaves after its act and drops its armature. With a next act it
    // moves on to a01 instead of reporting the end, hence no event.
    for (const Case& each : { Case { none, none, "", false, 0 }, { { "loop", -2 }, none, "a00", true, 1 },
             { { "loop", 1 }, none, "a00", true, 1 }, { { "loop", -1 }, none, "a00", true, 1 },
             { { "loop", -2 }, { "next", 1 }, "a01", true, 0 } }) {
        const auto sprite
            = refCast<SkeletonSprite>(play(record({ { "id", "e701" }, { "ce", 1 }, each.loop, each.next })));
        int events = 0;
        sprite->on(SkeletonSprite::kActionComplete, [&](Event&) { ++events; });
        EXPECT_EQ(sprite->armature->actionName(), "a00");
        run(1.1);
        EXPECT_EQ(sprite->parent() != nullptr, each.stays);
        // The armature may be gone by now, so it is checked before it is asked for its action.
        EXPECT_EQ(sprite->armature ? sprite->armature->actionName() : "", each.actionAfter);
        EXPECT_EQ(events, each.events);
        // A sprite that stays must not go on into the next case with a listener that writes to
        // this round's counter.
        sprite->clear();
    }
}

TEST_F(EffectsTest, skeletonsStopInTheDarkAndGoOn)
{
    const auto sprite
        = refCast<SkeletonSprite>(play(record({ { "id", "e701" }, { "loop", 1 }, { "m", "add" } })));
    // The weight has to carry over to an act that starts later.
    sprite->setWeight(0.5);
    sprite->playAnimation("wave");
    EXPECT_EQ(sprite->armature->actionName(), "wave");
    EXPECT_EQ(sprite->armature->weight(), 0.5);
    Tools::tryFunction(layer.get(), NodeAction::Stop); // As the battle does.
    EXPECT_FALSE(sprite->armature->isPlaying());
    EXPECT_EQ(sprite->armature->blend(), "normal|0.5,0.5,0.5");
    // The act is the same as before, yet the call must start it again and bring back the blend
    // from the record in place of the grey one.
    sprite->playAnimation("wave");
    EXPECT_TRUE(sprite->armature->isPlaying());
    EXPECT_EQ(sprite->armature->blend(), "add");

    // Half as visible, it fades in half the time.
    sprite->setAlpha(0.5);
    effects.clearEffect(sprite.get());
    run(0.1);
    EXPECT_TRUE(sprite->parent());
    run(0.1);
    EXPECT_FALSE(sprite->parent());
}

TEST_F(EffectsTest, saysWhichSkeletonIsMissing)
{
    // A missing skeleton still gives a node, only an empty one, so callers can go on while the
    // notice names the id.
    const Ref<Node> sprite = play(record({ { "id", "e999" } }));
    EXPECT_EQ(effects.notices().back().info, "e999 骨骼素材缺失！！");
    EXPECT_EQ(sprite->asContainer()->childCount(), 0);
}

// Playing

TEST_F(EffectsTest, livesAsLongAsTheRecordSays)
{
    const Value card = record({ { "id", "card" }, { "img", 1 } });
    const auto with = [&card](std::initializer_list<Value::Field> fields) {
        // Each effect gets its own copy, since play writes the parent into the record and the
        // lifetimes must not mix.
        const Value attrs = card.copyValues();
        for (const auto& [key, value] : fields)
            attrs.set(key, value);
        return attrs;
    };
    const Ref<Node> three = play(with({ { "t", 3 } }));
    const Ref<Node> brief = play(with({ { "t", 0.1 } }));
    const Ref<Node> late = play(with({ { "d", 1 }, { "i", 1 } }));
    // The lifetime runs from the call and not from the appearance: 0.5 s are over before the delay
    // of 1 s, so this one never shows up.
    const Ref<Node> never = play(with({ { "d", 1 }, { "t", 0.5 } }));
    EXPECT_FALSE(late->parent());
    run(0.1);
    EXPECT_FALSE(brief->parent());
    run(0.95);
    EXPECT_EQ(layer->childIndex(*late), 0); // Right under the topmost.
    EXPECT_FALSE(never->parent());
    // This makes 2.75 s in all, just before the end of the 3 s, and the picture must still be
    // fully visible. The next 0.25 s complete them.
    run(1.7);
    EXPECT_EQ(three->alpha(), 1);
    run(0.25);
    EXPECT_FALSE(three->parent());
}

TEST_F(EffectsTest, tweensLeadThereAndBack)
{
    const auto card = [](std::string_view key, const Value& tween) {
        return record({ { "id", "card" }, { "img", 1 }, { "y", 100 }, { key, tween } });
    };
    // ap describes where the picture comes from: it starts at 100 + 50 and invisible, then settles
    // at its own place.
    const Ref<Node> rising = play(card("ap", record({ { "y", 50 } })));
    EXPECT_EQ(rising->y(), 150);
    EXPECT_EQ(rising->alpha(), 0);
    const Ref<Node> once
        = play(card("sw", record({ { "y", 50 }, { "a", 1 }, { "count", 1 }, { "ease", "EASE_OUT_BACK" } })));
    // An even count ends where it began, an odd one at the far point. An unknown ease name must
    // not keep the tween from running.
    const Ref<Node> twice = play(card("sw", record({ { "y", 50 }, { "count", 2 }, { "ease", "no such" } })));
    const Ref<Node> leaving = play(card("dap", record({ { "sc", 2 } })));
    run(1.1);
    EXPECT_NEAR(rising->y(), 100, 1e-6);
    EXPECT_NEAR(rising->alpha(), 1, 1e-6);
    EXPECT_NEAR(once->y(), 150, 1e-6);
    EXPECT_NEAR(twice->y(), 100, 1e-6);
    EXPECT_FALSE(leaving->parent());
}

TEST_F(EffectsTest, fliesToATargetThatMoves)
{
    const auto target = make<Quad>(10, 10);
    target->setPosition(200, 100);
    layer->addChild(target);
    // The flight has two legs of one second each. tox shifts the goal of the first, so the card
    // arrives at 300 + 5 = 305.
    const Value flight = record({ { "id", "card" }, { "img", 1 },
        { "curve", Value::list({ record({ { "t", 1 }, { "tox", 5 } }), record({ { "t", 1 } }) }) },
        { "source", Value::list({ record({ { "x", 10 }, { "y", 20 } }) }) },
        { "target", Value::list({ target }) } });
    const Ref<Node> card = play(flight);
    EXPECT_EQ((Point { card->x(), card->y() }), (Point { 10, 20 }));
    run(0.5);
    // The target moves in mid-flight, and the card must end at the new place and not at the one
    // read at the start.
    target->setPosition(300, 100);
    run(0.5);
    EXPECT_NEAR(card->x(), 305, 1e-6);
    EXPECT_NEAR(card->y(), 100, 1e-6);
    run(1.3);
    EXPECT_FALSE(card->parent());
}

TEST_F(EffectsTest, battlesPlaySeveralCopiesAtTheirOwnPace)
{
    PanelFight fight;
    fight.mapStage = make<BaseSprite>();
    root->addChild(fight.mapStage);
    PanelFight::instance = &fight;
    // Each call gets a fresh record, as playing may write into the one it is given.
    const auto attrs = [&] {
        return record({ { "id", "card" }, { "img", 1 }, { "n", 3 }, { "nt", 0.2 }, { "x", 30 },
            { "par", fight.mapStage } });
    };
    effects.addEffects(attrs());
    EXPECT_EQ(fight.mapStage->childCount(), 0); // Not begun.
    PanelFight::isStart = true;
    effects.addEffects(attrs());
    EXPECT_EQ(fight.mapStage->childCount(), 1);
    // This moves the app alone. The second and third copies wait for the battle scheduler, at 0.2
    // and 0.4 s of its time.
    app.run(1);
    EXPECT_EQ(fight.mapStage->childCount(), 1); // The battle stands still.
    PanelFight::scheduler().advance(0.25);
    EXPECT_EQ(fight.mapStage->childCount(), 2);
    PanelFight::scheduler().advance(0.2);
    EXPECT_EQ(fight.mapStage->childCount(), 3);
    EXPECT_EQ(fight.mapStage->childAt(2)->x(), 30);
    // At the last entry of FPS_LIST the battle leaves such effects out, so the count stays at 3.
    PanelFight::fpsLv = static_cast<int>(PanelFight::FPS_LIST.size()) - 1;
    effects.addEffects(attrs());
    EXPECT_EQ(fight.mapStage->childCount(), 3);
}

TEST_F(EffectsTest, quakesComeBackToTheirPlace)
{
    const auto quad = make<Quad>(10, 10);
    quad->setPosition(7, 9);
    layer->addChild(quad);
    effects.screenQuake(quad.get());
    run(0.1);
    EXPECT_NE(quad->y(), 9);
    run(0.6);
    // The place must be met exactly, without tolerance, or repeated quakes would let a node drift.
    EXPECT_EQ((Point { quad->x(), quad->y() }), (Point { 7, 9 }));
}

TEST_F(EffectsTest, leaveNothingBehind)
{
    ModelFight::SHOW_LV = 8; // Without notices about sounds that aren't here.
    // The counts are taken before anything is played, so whatever the fixture itself holds cancels
    // out.
    const auto before = TestApp::counts();
    for (const String& id : game.cfg_Effect.keys()) {
        const Value attrs = effects.getAttrs(id);
        attrs.set("par", layer);
        effects.addEffectOne(attrs);
    }
    EXPECT_GT(layer->childCount(), 10);
    run(0.5);
    int number = 0;
    for (const Ref<Node>& node : layer->children()) {
        // The nodes are split by thirds: some fade out, some are cleared directly, and the rest
        // wait for removeChildren. The short run after this leaves fades half done, so stopping
        // midway is covered too.
        if (++number % 3 == 1)
            effects.clearEffect(node.get());
        else if (number % 3 == 2)
            Tools::clearDisplayObject(node);
    }
    run(0.1);
    layer->removeChildren(Disposal::Dispose);
    // Delayed cleanup, such as that of removed particles, needs this time before the counts can
    // match.
    run(2);
    SkeletonClock::global().advance(0);
    const auto after = TestApp::counts();
    EXPECT_EQ(after.nodes, before.nodes);
    EXPECT_EQ(after.tweens, before.tweens);
    EXPECT_EQ(after.listeners, before.listeners);
    EXPECT_EQ(after.skeletons, before.skeletons);
}

// Battle numbers and loot

namespace {

struct Unit final : Object, EffectUnit {
    // One quad serves as both the sprite and the health bar, so a test has to place only that.
    Node* effectSprite() const override { return bar.get(); }
    Node* healthBar() const override { return bar.get(); }
    bool isOfPlayer() const override { return true; }
    Ref<Quad> bar = make<Quad>(60, 8);
};

}

TEST_F(EffectsTest, numbersJumpOutOfUnitsAndStayOnTheScreen)
{
    PanelFight fight;
    PanelFight::instance = &fight;
    const auto unit = make<Unit>();
    unit->bar->setPosition(5, 300);
    layer->addChild(unit->bar);
    effects.popText(record({ { "info", "123" }, { "size", 80 }, { "wr", unit }, { "par", layer } }));
    Node* const pop = layer->childAt(1);
    ASSERT_TRUE(pop);
    const auto text = app.findAll<C_TextField>().back();
    // The requested size of 80 is held at 60. The number starts at 252, which is 48 above the bar.
    EXPECT_EQ(text->fontSize(), 60);
    EXPECT_EQ(text->width(), 260);
    EXPECT_EQ(pop->y(), 252);
    const double left = pop->x();
    EXPECT_GT(left, 5);
    run(0.5);
    EXPECT_NEAR(pop->alpha(), 1, 0.01);
    EXPECT_NEAR(pop->x(), left, 1e-6); // No room to drift to.
    EXPECT_LT(pop->y(), 252);
    run(0.35);
    EXPECT_EQ(layer->childCount(), 1);

    ModelFight::SHOW_LV = 4;
    effects.popText(record({ { "info", "123" }, { "par", layer } }));
    EXPECT_EQ(layer->childCount(), 1);
}

TEST_F(EffectsTest, lootFliesToItsPlaceOnce)
{
    int arrived = 0;
    const Value fun = Value::function([&](std::span<const Value>) {
        ++arrived;
        return Value();
    });
    const Value boxes = Value::list();
    for (int i = 0; i < 3; ++i)
        boxes.push(record({ { "id", "card" }, { "img", 1 } }));
    // The three boxes fly off one after another, so fun is called once for each: by 1.1, 1.3 and
    // 1.6 s. Each leaves the layer when it has arrived.
    effects.drops(boxes,
        record({ { "x", 100 }, { "y", 200 }, { "x2", 600 }, { "y2", 20 }, { "sy", 0 }, { "ay", 0 },
            { "t", 9 }, { "fun", fun }, { "par", layer } }));
    ASSERT_EQ(layer->childCount(), 3);
    run(1.1);
    EXPECT_EQ(arrived, 1);
    run(0.2);
    EXPECT_EQ(arrived, 2);
    run(0.3);
    EXPECT_EQ(arrived, 3);
    EXPECT_EQ(layer->childCount(), 0);
}

TEST_F(EffectsTest, lootBouncesOnTheFloorAndIsHeldByTheWalls)
{
    // The drop starts 5 units short of 620 and moves right, so without the wall it would soon be
    // past that.
    const auto drop = make<C_Drop>(
        record({ { "id", "card" }, { "img", 1 }, { "x1", 615 }, { "y1", 200 }, { "sx", 8 }, { "d", 3 } }));
    layer->addChild(drop);
    int bounces = 0;
    for (int frame = 0; frame < 60; ++frame) {
        const double before = drop->speedY;
        app.step();
        // A bounce is a frame in which falling turns into rising, so the sign of speedY is
        // compared before and after the step.
        bounces += before > 0 && drop->speedY < 0;
    }
    EXPECT_EQ(drop->y(), 290);
    EXPECT_LT(drop->x(), 620);
    EXPECT_GE(bounces, 2);
    EXPECT_GT(drop->aimTime, 0);
    drop->toAim();
    // Asking twice must start a single flight; afterwards aimTime reads -1.
    drop->toAim();
    app.run(0.5);
    EXPECT_EQ(drop->aimTime, -1);
    drop->removeFromParent();
    // Time goes on after the removal to show that nothing left over still reaches for the drop.
    app.run(1);
}

TEST_F(EffectsTest, shopkeepersSayOneOfTheirFirstThreeLines)
{
    const auto text = [](int id) { return Tools::getLanguageStr(id); };
    const Value lines = record({ { "0", Value::list({ 20045, 20060, 20102, 20103 }) },
        { "1", Value::list({ 20060, 20102 }) }, { "2", Value::list() } });
    const auto head = make<C_HeadSayPop>("", 2, lines);
    layer->addChild(head);
    struct Case {
        void (C_HeadSayPop::*say)();
        double chance;
        String shown;
    };
    // A draw of 0.99 among the first three lines gives 0.99 * 3 = 2.97, so index 2 and text 20102;
    // the fourth line is never reached. buy has just two lines, where 0.99 * 2 = 1.98 gives index
    // 1.
    for (const Case& each : { Case { &C_HeadSayPop::comein, 0.99, text(20102) },
             { &C_HeadSayPop::buy, 0.99, text(20102) }, { &C_HeadSayPop::buy, 0, text(20060) },
             { &C_HeadSayPop::refresh, 0, text(20060) }, { &C_HeadSayPop::sellout, 0, text(20060) } }) {
        // This fixes the next random draw, so the line that is picked is known.
        chances = { each.chance };
        ((*head).*each.say)();
        app.run(0.5);
        EXPECT_TRUE(app.findText(each.shown)) << each.shown;
    }
}

TEST_F(EffectsTest, carriersTakeTheEffectsAlong)
{
    game.cfg_Effect.set("behind", record({ { "id", "p03" }, { "xml", "px09" } }));
    game.cfg_Effect.set("before", record({ { "id", "e701" }, { "loop", 1 } }));
    const auto carrier = make<C_DisplayAndParticle>();
    layer->addChild(carrier);
    carrier->add("a", "behind", make<Quad>(20, 20), "before");
    carrier->effect("a", 1, 0.8, 1, { 100, 100 }, { 200, 100 });
    // Nothing was added under b, so this call must bring no children: the three are the effect
    // behind, the quad and the effect before.
    carrier->effect("b", 1, 0.8, 1, { 100, 100 }, { 200, 100 });
    ASSERT_EQ(carrier->childCount(), 3);
    run(0.5);
    // The particles follow by their emitter while the other two move as nodes, so the halfway
    // point at 150 is read from emitterX here.
    EXPECT_NEAR(dynamic_cast<Particles*>(carrier->childAt(0))->emitterX(), 150, 1);
    EXPECT_NEAR(carrier->childAt(1)->x(), 150, 1);
    EXPECT_NEAR(carrier->childAt(2)->x(), 150, 1);
    run(1);
    EXPECT_EQ(carrier->childCount(), 0);
}

TEST_F(EffectsTest, effectButtonsTriggerInsideTheirWholeLook)
{
    // The picture of 20 by 10 is shown at five times its size, 100 by 50, while the area given for
    // presses is 20 by 20.
    const auto button = make<C_EffButton>(record({ { "id", "card" }, { "img", 1 }, { "sc", 5 } }), 20, 20);
    button->setPosition(300, 300);
    layer->addChild(button);
    struct Case {
        Point from, to;
        int triggered;
    };
    int triggered = 0;
    root->on("triggered", [&](Event&) { ++triggered; });
    // A release 40 to the side is still on the picture and counts, one 100 below is not. A press
    // 40 to the side misses the small area, so it never begins a trigger.
    for (const Case& each : { Case { { 300, 300 }, { 300, 300 }, 1 }, { { 300, 300 }, { 340, 300 }, 1 },
             { { 300, 300 }, { 300, 400 }, 0 }, { { 340, 300 }, { 300, 300 }, 0 } }) {
        triggered = 0;
        app.drag(each.from, each.to);
        EXPECT_EQ(triggered, each.triggered) << each.to.x << ' ' << each.to.y;
    }
}
