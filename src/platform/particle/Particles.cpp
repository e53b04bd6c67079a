/*
 * Simulates and draws a cloud of textured particles. advance cuts the time it is given into short
 * steps; each step moves the living particles, removes the dead ones, and lets new ones in at
 * evenly spaced moments. emit draws all random values once, at birth, and stores them as start
 * values with rates per second, so that move only has to add. draw turns the present state into
 * four vertices per particle and hands them to the painter in one call. The run's time left and
 * the wait for the next particle carry over from step to step.
 */
#include "platform/particle/Particles.h"

#include "platform/app/Random.h"

namespace {

constexpr double kStep = 1.0 / 30; // Longer times are made up of such steps.
// Bounds the work of one call. Where no time can be skipped, 60 seconds would need 1800 steps;
// they become 1000 steps of 0.06 seconds.
constexpr double kMostSteps = 1000;
constexpr int kMostParticles = 10000;
constexpr double kShortestLife = 0.01;
constexpr double kTolerance = 1e-6; // An end missed by less counts as reached.

float vary(double value, double variance)
{
    // Maps a random unit onto the spread: for value 10, variance 2 and a unit of 0.75 the result
    // is 10 + 2 * 0.5 = 11. Without a variance no random number is drawn.
    return static_cast<float>(variance == 0 ? value : value + variance * (2 * randomUnit() - 1));
}

float vary(const ParticleSettings::Spread& spread) { return vary(spread.value, spread.variance); }

Tint vary(const ParticleSettings::Color& color, const ParticleSettings::Color& variance)
{
    // Clamped after the spread, so a red of 0.9 with variance 0.3 can't leave the range from 0 to
    // 1.
    const auto unit = [](double value, double spread) { return std::clamp(vary(value, spread), 0.0f, 1.0f); };
    return { unit(color.red, variance.red), unit(color.green, variance.green),
        unit(color.blue, variance.blue), unit(color.alpha, variance.alpha) };
}

// settings is public and may hold anything; a negative count acts as 0.
int mostOf(const ParticleSettings& settings) { return std::clamp(settings.maxParticles, 0, kMostParticles); }

}

// Stands between scheduler and node. The node owns it through a Ref, so it points back with a
// plain pointer; a Ref here would make a cycle that keeps both alive. cancel clears the pointer,
// and from then on it reports itself as no longer live.
class Particles::Animation final : public Animatable {
public:
    explicit Animation(Particles* particles)
        : m_particles(particles)
    {
    }
    bool advance(double seconds) override
    {
        // Holds the node through the call. The member is read again afterwards, because advance
        // may have led to a cancel.
        const Ref<Particles> particles = m_particles;
        if (particles)
            particles->advance(seconds);
        return m_particles;
    }
    void cancel() override { m_particles = nullptr; }
    bool isLive() const override { return m_particles; }

private:
    Particles* m_particles;
};

Particles::Particles(const XmlNode& description, Ref<Texture> texture, const Value& overrides)
    : Particles(ParticleSettings::read(description), std::move(texture))
{
    settings.apply(overrides);
}

Particles::Particles(ParticleSettings settings, Ref<Texture> texture)
    : settings(std::move(settings))
    , m_texture(std::move(texture))
    , m_animation(make<Animation>(this))
{
    m_touchable = false;
}

// The animation may outlive the node in other hands, so its pointer back must be cleared here.
Particles::~Particles() { m_animation->cancel(); }

void Particles::dispose()
{
    // Leaving the scheduler may release the last other reference; this one keeps the node alive to
    // the end of the method.
    const Ref<Particles> self(this);
    m_animation->leaveScheduler();
    stop(LiveParticles::Vanish);
    m_texture = nullptr;
    Node::dispose();
}

const NumberProperty* Particles::numberProperty(std::string_view name) const
{
    static constexpr NumberProperty kEmitterX {
        [](const Object& object) { return static_cast<const Particles&>(object).emitterX(); },
        [](Object& object, double x) { static_cast<Particles&>(object).setEmitterX(x); },
    };
    static constexpr NumberProperty kEmitterY {
        [](const Object& object) { return static_cast<const Particles&>(object).emitterY(); },
        [](Object& object, double y) { static_cast<Particles&>(object).setEmitterY(y); },
    };
    return name == "emitterX" ? &kEmitterX : name == "emitterY" ? &kEmitterY : Node::numberProperty(name);
}

// Running

void Particles::start(double seconds)
{
    // Particles of an earlier run stay. With no wait left, the first new one is due at the very
    // start of the next step. An infinite run stays infinite however much is taken off, and NaN
    // starts nothing.
    m_secondsLeft = seconds;
    m_untilNext = 0;
    m_isEmitting = seconds > 0;
}

void Particles::stop(LiveParticles live)
{
    // The time left is kept, and resume picks it up.
    m_isEmitting = false;
    if (live == LiveParticles::Vanish)
        m_particles.clear();
}

void Particles::resume() { m_isEmitting = m_secondsLeft > 0; }

void Particles::advance(double seconds)
{
    // Written as a negation so that NaN is turned away too.
    if (!(seconds > 0) || !std::isfinite(seconds))
        return;
    // What came and went long before the end leaves no trace.
    const double longestLife
        = std::max(settings.lifespan.value + std::abs(settings.lifespan.variance), kShortestLife);
    // With a lifespan of 1 ± 0.5, advancing by 10 seconds skips 8.5 and plays only the last 1.5,
    // the longest that a particle can live.
    const double skipped = seconds - longestLife;
    // The living must be asked one by one: settings may have changed since their birth, and one of
    // them may have longer to live than the present lifespan allows.
    const bool allGo = std::all_of(m_particles.begin(), m_particles.end(),
        [skipped](const Particle& particle) { return particle.lifespan - particle.age <= skipped; });
    if (skipped > 0 && allGo) {
        m_particles.clear();
        spend(skipped);
        seconds = longestLife;
    }
    // The tolerance keeps rounding from adding a step: 0.1 seconds make 3 steps even if the
    // quotient comes out a hair above 3.
    const double steps = std::clamp(std::ceil(seconds / kStep - kTolerance), 1.0, kMostSteps);
    for (int step = 0; step < steps; ++step)
        this->step(seconds / steps);
}

// Takes the time off the run.
void Particles::spend(double seconds)
{
    // While stopped, time passes for the particles but not for the run.
    if (!m_isEmitting)
        return;
    m_secondsLeft -= seconds;
    if (m_secondsLeft < kTolerance) {
        m_secondsLeft = 0;
        m_isEmitting = false;
    }
}

void Particles::step(double seconds)
{
    for (Particle& particle : m_particles)
        move(particle, static_cast<float>(seconds));
    std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.lifespan; });
    // The limit may have been lowered since the last step. The oldest stand at the front, so they
    // go first.
    const auto most = static_cast<size_t>(mostOf(settings));
    if (m_particles.size() > most)
        m_particles.erase(m_particles.begin(), m_particles.end() - static_cast<ptrdiff_t>(most));
    if (!m_isEmitting)
        return;

    // Each particle comes at its own moment of the step.
    const double emitting = std::min(seconds, m_secondsLeft);
    // A lifespan of 2 seconds and a limit of 100 give one particle every 0.02 seconds. Both lower
    // bounds keep the interval above zero and finite, without which the loop would not end.
    const double interval = std::max(settings.lifespan.value, kShortestLife) / std::max<size_t>(most, 1);
    // After a change to a faster rate, the old wait must not outlast the new interval.
    double moment = std::min(m_untilNext, interval);
    // With an interval of 0.02 and a step of 0.0333, particles come at 0 and 0.02; the next
    // moment, 0.04, leaves a wait of 0.0067. A full house skips its turn but the moment still
    // moves on, so no backlog bursts out later.
    for (; moment + kTolerance < emitting; moment += interval) {
        if (m_particles.size() >= most)
            continue;
        Particle particle = emit();
        // Flies for the rest of the step: one born at 0.02 of 0.0333 seconds moves for 0.0133.
        // Without this, particles would appear in clumps, one clump per step.
        move(particle, static_cast<float>(seconds - moment));
        if (particle.age < particle.lifespan)
            m_particles.push_back(particle);
    }
    m_untilNext = moment - emitting;
    spend(seconds);
}

Particles::Particle Particles::emit() const
{
    Particle particle {};
    // Also the divisor of all the rates below, hence the lower bound.
    particle.lifespan = std::max(vary(settings.lifespan), static_cast<float>(kShortestLife));
    const float life = particle.lifespan;
    particle.originX = particle.x = vary(settings.emitterX);
    particle.originY = particle.y = vary(settings.emitterY);

    const float angle = vary(settings.angle);
    particle.isRadial = settings.isRadial;
    if (settings.isRadial) {
        particle.orbit = angle;
        particle.turnPerSecond = vary(settings.turnPerSecond);
        // The rate is chosen so that the radius reaches its drawn minRadius just as the life ends.
        // x and y still stand at the origin; the move that follows in step puts them on the
        // circle.
        particle.radius = vary(settings.maxRadius);
        particle.radiusPerSecond = (vary(settings.minRadius) - particle.radius) / life;
    } else {
        const float speed = vary(settings.speed);
        particle.speedX = std::cos(angle) * speed;
        particle.speedY = std::sin(angle) * speed;
        particle.radialAcceleration = vary(settings.radialAcceleration);
        particle.tangentialAcceleration = vary(settings.tangentialAcceleration);
    }

    particle.size = std::max(vary(settings.startSize), 0.0f);
    particle.sizePerSecond = (std::max(vary(settings.endSize), 0.0f) - particle.size) / life;
    particle.aspect = vary(settings.startAspect);
    particle.aspectPerSecond = (vary(settings.endAspect) - particle.aspect) / life;
    particle.rotation = vary(settings.startRotation);
    particle.rotationPerSecond = (vary(settings.endRotation) - particle.rotation) / life;

    const Tint start = particle.tint = vary(settings.startColor, settings.startColorVariance);
    const Tint end = vary(settings.endColor, settings.endColorVariance);
    particle.tintPerSecond = { (end.red - start.red) / life, (end.green - start.green) / life,
        (end.blue - start.blue) / life, (end.alpha - start.alpha) / life };
    return particle;
}

void Particles::move(Particle& particle, float seconds) const
{
    // Gravity is read from the settings at each move, so a change bends the flight of living
    // particles. All else, even the kind of motion, was fixed at birth.
    particle.age += seconds;
    if (particle.isRadial) {
        particle.orbit += particle.turnPerSecond * seconds;
        particle.radius += particle.radiusPerSecond * seconds;
        particle.x = particle.originX + std::cos(particle.orbit) * particle.radius;
        particle.y = particle.originY + std::sin(particle.orbit) * particle.radius;
    } else {
        auto forceX = static_cast<float>(settings.gravityX), forceY = static_cast<float>(settings.gravityY);
        if (particle.radialAcceleration != 0 || particle.tangentialAcceleration != 0) {
            // Away from where it came from; on the spot itself, the way it flies.
            float awayX = particle.x - particle.originX, awayY = particle.y - particle.originY;
            if (awayX == 0 && awayY == 0) {
                awayX = particle.speedX;
                awayY = particle.speedY;
            }
            // A particle that rests on its origin has no direction; the zero vector stays and
            // yields no force instead of a division by zero.
            if (const float length = std::hypot(awayX, awayY); length > 0) {
                awayX /= length;
                awayY /= length;
            }
            // The tangential push acts along the outward direction turned by a quarter: away (1,
            // 0) with a tangential acceleration of 5 adds (0, 5).
            forceX += awayX * particle.radialAcceleration - awayY * particle.tangentialAcceleration;
            forceY += awayY * particle.radialAcceleration + awayX * particle.tangentialAcceleration;
        }
        // The place must be worked out before the speed changes. Speed 10 and force 60 over 0.1
        // seconds give (10 + 3) * 0.1 = 1.3; with the speed raised first, the force would count
        // twice too much and give 1.9.
        particle.x += (particle.speedX + forceX * seconds / 2) * seconds;
        particle.y += (particle.speedY + forceY * seconds / 2) * seconds;
        particle.speedX += forceX * seconds;
        particle.speedY += forceY * seconds;
    }
    particle.size += particle.sizePerSecond * seconds;
    particle.aspect += particle.aspectPerSecond * seconds;
    particle.rotation += particle.rotationPerSecond * seconds;
    particle.tint.red += particle.tintPerSecond.red * seconds;
    particle.tint.green += particle.tintPerSecond.green * seconds;
    particle.tint.blue += particle.tintPerSecond.blue * seconds;
    particle.tint.alpha += particle.tintPerSecond.alpha * seconds;
}

// Drawing

void Particles::draw(Painter& painter)
{
    // The test for width and height also guards the divisions below.
    if (!m_texture || m_particles.empty() || m_texture->width() <= 0 || m_texture->height() <= 0)
        return;
    if (blendState().mode == BlendMode::Auto || blendState().mode == BlendMode::Normal)
        painter.setBlendFactors(
            static_cast<unsigned>(settings.sourceFactor), static_cast<unsigned>(settings.destinationFactor));

    // The stored pixels in a picture of size 1 around its middle.
    const Point offset = m_texture->storedOffset();
    // For a picture 100 wide whose stored part begins at 10 and is 60 wide, left is -0.4 and right
    // is 0.2. A trimmed picture so keeps its middle where the whole one has it.
    const auto left = static_cast<float>(offset.x / m_texture->width() - 0.5);
    const auto top = static_cast<float>(offset.y / m_texture->height() - 0.5);
    const auto right = static_cast<float>(left + m_texture->storedWidth() / m_texture->width());
    const auto bottom = static_cast<float>(top + m_texture->storedHeight() / m_texture->height());
    const Texture::Span& span = m_texture->span();

    // clear keeps the memory, so steady drawing needs no new allocation.
    m_vertices.clear();
    for (const Particle& particle : m_particles) {
        const float width = particle.size, height = particle.size * particle.aspect;
        const float cos = particle.rotation == 0 ? 1 : std::cos(particle.rotation);
        const float sin = particle.rotation == 0 ? 0 : std::sin(particle.rotation);
        // Scales before it turns, so width and height follow the particle's own axes.
        const auto add = [&](float x, float y, float u, float v) {
            x *= width;
            y *= height;
            m_vertices.push_back(
                { particle.x + x * cos - y * sin, particle.y + x * sin + y * cos, u, v, particle.tint });
        };
        // Four corners per particle, row by row: top left, top right, bottom left, bottom right.
        add(left, top, span.left, span.top);
        add(right, top, span.right, span.top);
        add(left, bottom, span.left, span.bottom);
        add(right, bottom, span.right, span.bottom);
    }
    painter.quads(*m_texture, m_vertices);
}
