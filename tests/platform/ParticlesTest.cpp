/*
 * Checks the particle emitter through the quads it draws and through its settings. makeParticles
 * builds one from XML attributes, with optional overrides, and shownBy paints a node into a
 * DrawList and reads back the particles' middles and the blend factors. The fixture fixes the
 * random source at 0.5, so positions and counts can be predicted. Time moves only by advance,
 * called directly or by a Scheduler, and new particles come after start at a rate of maxp over
 * life.
 */
#include "platform/particle/Particles.h"

#include "platform/app/Random.h"
#include "platform/display/Container.h"
#include "platform/display/DrawList.h"
#include "platform/display/Tween.h"

namespace {

Ref<Particles> makeParticles(std::string_view attributes, const Value& overrides = {})
{
    const auto description = readXml("<emitter " + String(attributes) + "/>");
    return make<Particles>(description.value(), Texture::fromColor(0xFFFFFF, 8, 8), overrides);
}

struct Shown {
    std::vector<Point> places; // Of the particles' middles.
    int blend = 0; // Codes of the factors: source x 16 + destination.
};

Shown shownBy(Node& node)
{
    DrawList list;
    Painter(list).drawNode(node);
    list.finish();
    Shown shown;
    for (uint32_t quad = 0; quad < list.quadCount(); ++quad) {
        // Each quad has four vertices, and 0 and 3 are opposite corners, so their mean is the
        // middle even when the quad is turned.
        const DrawVertex* const corners = list.vertices() + quad * 4;
        shown.places.push_back({ (corners[0].x + corners[3].x) / 2, (corners[0].y + corners[3].y) / 2 });
    }
    for (const DrawList::Command& command : list.commands())
        shown.blend = command.blend;
    return shown;
}

// Chance always gives the middle.
class ParticleSystem : public testing::Test {
protected:
    ParticleSystem()
    {
        // The source is shared by the whole program, which is why the destructor has to put the
        // usual one back.
        setRandomSource([] { return 0.5; });
    }
    ~ParticleSystem() override { setRandomSource(nullptr); }
};

TEST_F(ParticleSystem, looksAfterALongAdvanceAsIfItHadRun)
{
    for (const char* description : {
             "maxp='20' life='1' s='100' gy='50'",
             "maxp='20' life='1' s='100' ra='30' ta='200'",
             "maxp='20' life='1' et='1' maxr='100' minr='20' rps='3'",
         }) {
        SCOPED_TRACE(description);
        const auto atOnce = makeParticles(description), byFrames = makeParticles(description);
        atOnce->start();
        byFrames->start();
        // 20 particles over a life of 1 s make one each 0.05 s, so 0.75 s gives 15. The 45 frames
        // below add up to the same time.
        atOnce->advance(0.75);
        for (int frame = 0; frame < 45; ++frame)
            byFrames->advance(1.0 / 60);
        const auto one = shownBy(*atOnce).places, other = shownBy(*byFrames).places;
        ASSERT_EQ(one.size(), 15u);
        ASSERT_EQ(other.size(), 15u);
        for (size_t i = 0; i < one.size(); ++i) {
            EXPECT_NEAR(one[i].x, other[i].x, 2);
            EXPECT_NEAR(one[i].y, other[i].y, 2);
        }
        // Far longer than any life: the particles in between must not pile up, and the count
        // settles near maxp.
        atOnce->advance(1e6);
        EXPECT_NEAR(atOnce->particleCount(), 20, 1);
    }
}

TEST_F(ParticleSystem, leavesLiveParticlesWhereTheyAreWhenTheEmitterMoves)
{
    const auto particles = makeParticles("maxp='1' life='10' ex='5'");
    particles->start();
    particles->advance(0.1);
    particles->setEmitterX(100);
    // Halves the interval from 10 s to 5 s, so that a second particle is born within the 6 s below
    // while the first still lives.
    particles->settings.maxParticles = 2;
    particles->advance(6);
    particles->setPosition(1000, 0);
    const auto places = shownBy(*particles).places;
    ASSERT_EQ(places.size(), 2u);
    // Born at 5, before the emitter went to 100. Moving the node itself shifts old and new
    // particles alike, by 1000.
    EXPECT_EQ(places[0].x, 1005);
    EXPECT_EQ(places[1].x, 1100);
    EXPECT_EQ(particles->bounds(nullptr), Rect());
}

TEST_F(ParticleSystem, drawsWithItsOwnFactorsUnlessItHasAModeOfItsOwn)
{
    // The 99 given for bfd is no known factor and ends as 1. Neither "auto" nor "normal" replaces
    // the described factors, and "erase" on the parent isn't passed on; "add" and "erase" set on
    // the emitter do replace them.
    constexpr int kDescribed = 4 * 16 + 1, kAdd = 1 * 16 + 1, kErase = 0 * 16 + 13;
    const struct {
        const char *own, *parent;
        int factors;
    } cases[] = {
        { "auto", "auto", kDescribed },
        { "auto", "erase", kDescribed },
        { "normal|2,1,1", "erase", kDescribed },
        { "add", "auto", kAdd },
        { "erase", "erase", kErase },
    };
    for (const auto& each : cases) {
        const auto parent = make<Container>();
        const auto particles = makeParticles("bfs='4' bfd='99'");
        particles->start();
        particles->advance(0.1);
        particles->setBlend(each.own);
        parent->setBlend(each.parent);
        parent->addChild(particles);
        EXPECT_EQ(shownBy(*parent).blend, each.factors) << each.own << " in " << each.parent;
    }
}

TEST_F(ParticleSystem, takesOverridesBeforeAnyParticleExists)
{
    // Numbers may also come as text, as "et" does. "many" is no number, so gx keeps the 7 of the
    // description; what neither side names gets its default, such as 13 for the destination
    // factor.
    const Value overrides = Value::record(
        { { "maxp", 3 }, { "s1", 50 }, { "co2", "0.5,0,1,0" }, { "et", "1" }, { "gx", "many" } });
    const auto particles = makeParticles("maxp='40' life='2' gx='7' s2='9'", overrides);
    EXPECT_EQ(particles->particleCount(), 0);
    const ParticleSettings& settings = particles->settings;
    EXPECT_EQ(settings.maxParticles, 3);
    EXPECT_EQ(settings.startSize.value, 50);
    EXPECT_EQ(settings.endSize.value, 9);
    EXPECT_EQ(settings.startAspect.value, 1);
    EXPECT_EQ(settings.lifespan.value, 2);
    EXPECT_EQ(settings.gravityX, 7);
    EXPECT_EQ(settings.endColor, (ParticleSettings::Color { 0.5, 0, 1, 0 }));
    EXPECT_TRUE(settings.isRadial);
    EXPECT_EQ(settings.destinationFactor, 13);
    particles->start();
    particles->advance(10);
    EXPECT_EQ(particles->particleCount(), 3);
}

TEST_F(ParticleSystem, emitsForAsLongAsItIsTold)
{
    const auto particles = makeParticles("maxp='10' life='1'");
    // One particle each 0.1 s, the first at once. The 0.3 s spent stopped don't count against the
    // 0.5, so after resume 0.2 s are left, which is 2 more particles. The whole run takes 0.95 s,
    // less than a life of 1, so none has died by then.
    particles->start(0.5);
    particles->advance(0.3);
    particles->stop();
    particles->advance(0.3);
    EXPECT_EQ(particles->particleCount(), 3);
    particles->resume();
    particles->advance(0.35);
    EXPECT_FALSE(particles->isEmitting());
    EXPECT_EQ(particles->particleCount(), 5);
    particles->stop(LiveParticles::Vanish);
    EXPECT_EQ(particles->particleCount(), 0);
}

TEST_F(ParticleSystem, movesOnlyOnAScheduler)
{
    const auto scheduler = make<Scheduler>();
    const auto particles = makeParticles("maxp='10' life='1'");
    particles->start();
    Tween::to(*particles, 1, { { "emitterX", 60 } }, {}, scheduler.get());
    scheduler->advance(0.5);
    // The tween moved the emitter, but the particles' own animation wasn't on the scheduler yet.
    EXPECT_EQ(particles->particleCount(), 0);
    EXPECT_EQ(particles->emitterX(), 30);
    scheduler->add(particles->animation());
    scheduler->advance(0.55);
    // Born at 0, 0.1 and so on up to 0.5 of the 0.55 s.
    EXPECT_EQ(particles->particleCount(), 6);
    particles->dispose();
    // Dispose must take the animation off by itself, or the scheduler would go on advancing a
    // finished emitter.
    EXPECT_FALSE(scheduler->contains(*particles->animation()));
    EXPECT_TRUE(shownBy(*particles).places.empty());
}

// Descriptions are files: any number may stand in them.
TEST_F(ParticleSystem, bearsAnyNumbers)
{
    for (const char* description :
        { "maxp='1000000' life='0'", "maxp='-5'", "life='-3' lifev='1e300'", "life='1000000' maxp='2'",
            "s1='nan' s='1000000' ra='-1000000' ta='1000000'", "bfs='-1' bfd='1e5'" }) {
        const auto particles = makeParticles(description);
        particles->start();
        particles->advance(1e5);
        (void)shownBy(*particles);
        // A million particles are asked for in the first description, so there has to be a limit
        // below what the file says.
        EXPECT_LE(particles->particleCount(), 10'000) << description;
    }
}

}
