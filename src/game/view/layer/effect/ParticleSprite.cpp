/*
 * Emits particles as a record describes them and ends itself some time after it leaves the stage.
 * The settings come from an XML description, then from the record's overrides, then from the
 * factors the constructor applies. autoStart() waits for the stage, added() starts the emission
 * and has m_leave watch for the removal, and m_leave calls remove() and later clearTween(), which
 * fades into clear().
 */
#include "game/view/layer/effect/ParticleSprite.h"

#include "game/utils/Tools.h"
#include "game/view/layer/fight/ModelFight.h"
#include "platform/display/Tween.h"

namespace {

std::vector<String> numbered(const char* start, int count)
{
    std::vector<String> names;
    for (int number = 1; number <= count; ++number)
        names.push_back(start + Tools::fillString(number, 2));
    return names;
}

// Without a description nothing is emitted.
ParticleSettings settingsOf(const Value& attrs)
{
    const XmlNode* const description = Tools::getXml(attrs["xml"].toText());
    ParticleSettings settings;
    if (description)
        settings = ParticleSettings::read(*description);
    else
        settings.maxParticles = 0;
    // Applied after the description, so that the record's own values win.
    settings.apply(attrs["ep"]);
    return settings;
}

// A channel the record lacks keeps its present value.
void take(const Value& value, ParticleSettings::Color& color)
{
    for (const auto& [key, part] :
        { std::pair { "r", &color.red }, { "g", &color.green }, { "b", &color.blue }, { "a", &color.alpha } })
        *part = value[key].toNumber(*part);
}

void scale(ParticleSettings::Spread& spread, double factor)
{
    spread.value *= factor;
    spread.variance *= factor;
}

}

const std::vector<String> ParticleSprite::TEXTURE_LIST = numbered("p", 32);
const std::vector<String> ParticleSprite::XML_LIST = numbered("px", 14);

ParticleSprite::ParticleSprite(const Value& attrs)
    : Particles(settingsOf(attrs), Tools::getTexture(attrs["id"].toText()))
    , attrs(attrs)
    , num(settings.maxParticles)
    , m_scheduler(Tools::getScheduler(attrs["isg"].toInt()))
{
    if (attrs["ex"])
        setEmitterX(attrs["ex"].toNumber(0));
    if (attrs["ey"])
        setEmitterY(attrs["ey"].toNumber(0));
    if (attrs["sc"])
        setSpread(attrs["sc"].toNumber(1));
    // Multiplies with the spread before it: "sc" 2 and "size" 1.5 make the particles 3 times as
    // large.
    if (attrs["size"])
        setSize(attrs["size"].toNumber(1));
    if (attrs["ec"])
        setColor(attrs["ec"]);
    if (attrs["rate"])
        setRate(attrs["rate"].toNumber(1));
}

// Settings

void ParticleSprite::setParticle(const Value& overrides) { settings.apply(overrides); }

// Plays the same motion faster or slower: factor 2 halves the life and doubles the speed, so a
// particle still flies as far. The factor must not be 0, as the life is divided by it.
void ParticleSprite::setRate(double factor)
{
    scale(settings.lifespan, 1 / factor);
    scale(settings.speed, factor);
    settings.gravityX *= factor;
    settings.gravityY *= factor;
    scale(settings.turnPerSecond, factor);
    // Distance under acceleration grows with the square of the time, so half the life needs 4
    // times the value.
    scale(settings.radialAcceleration, factor * factor);
    scale(settings.tangentialAcceleration, factor * factor);
}

void ParticleSprite::setSize(double factor)
{
    scale(settings.startSize, factor);
    scale(settings.endSize, factor);
}

void ParticleSprite::setSpread(double factor)
{
    setSize(factor);
    // Only the scatter around the emitter grows; its centre stays where it is.
    settings.emitterX.variance *= factor;
    settings.emitterY.variance *= factor;
    settings.gravityX *= factor;
    settings.gravityY *= factor;
    for (ParticleSettings::Spread* const spread : { &settings.speed, &settings.radialAcceleration,
             &settings.tangentialAcceleration, &settings.minRadius, &settings.maxRadius })
        scale(*spread, factor);
}

void ParticleSprite::setColor(const Value& color)
{
    if (color.isRecord()) {
        take(color["co1"], settings.startColor);
        take(color["co1v"], settings.startColorVariance);
        take(color["co2"], settings.endColor);
        take(color["co2v"], settings.endColorVariance);
    } else if (!color.isNone()) {
        // 0xFF8000 gives red 1, green 128 / 255, about 0.5, and blue 0. The variances go to 0, so
        // that all particles share the colour.
        const int rgb = color.toInt();
        const auto part = [rgb](int shift) { return ((rgb >> shift) & 0xFF) / 255.0; };
        settings.startColor = { part(16), part(8), part(0), 1 };
        settings.endColor = { part(16), part(8), part(0), 0 };
        settings.startColorVariance = settings.endColorVariance = { 0, 0, 0, 0 };
    }
}

// Life

void ParticleSprite::autoStart() { on("added", this, &ParticleSprite::added); }

void ParticleSprite::added(Event&)
{
    // Later additions belong to m_leave; a second run of this would start the emission again.
    off("added", this, &ParticleSprite::added);
    m_leave.watch();
    start();
    if (attrs["st"]) {
        // Skips ahead no further than one mean life: "st" 5 with a life of 2 advances by 2.
        const double ahead = std::min(attrs["st"].toNumber(0), settings.lifespan.value);
        attrs.set("st", ahead);
        advance(ahead);
    }
    m_scheduler.add(animation());
}

void ParticleSprite::play()
{
    // Empty unless stop() ran before, so playing without a stop leaves the blend as it is.
    if (const auto blend = std::exchange(m_lastBlendMode, std::nullopt))
        setBlend(*blend);
    resume();
}

void ParticleSprite::stop(bool clearParticles)
{
    // Only the first stop saves the blend. A second one would save the dark blend and lose the
    // real one.
    if (!m_lastBlendMode)
        m_lastBlendMode = blend();
    const double dark = ModelFight::BLACK_RATE;
    setBlend(Tools::getBlendMode("normal", dark, dark, dark));
    Particles::stop(clearParticles ? LiveParticles::Vanish : LiveParticles::LiveOut);
}

void ParticleSprite::remove() { m_leave.begin(); }

void ParticleSprite::clearTween(double fadeTime)
{
    // Drops the listeners for the stage as well, so from here on coming back no longer saves it.
    offAll();
    m_leave.cancel();
    Tween::to(*this, fadeTime, { { "alpha", 0 } }, { .onComplete = { this, &ParticleSprite::clear } });
}

void ParticleSprite::clear()
{
    // Leaving the parent may drop the last reference while this method still runs.
    const Ref<Node> self(this);
    m_leave.cancel();
    offAll();
    removeFromParent();
    dispose(); // Leaves the scheduler, and its particles vanish.
    attrs = {};
}

bool ParticleSprite::perform(NodeAction action)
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
