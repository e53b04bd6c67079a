#pragma once

#include "platform/display/Node.h"
#include "platform/display/Painter.h"
#include "platform/display/Scheduler.h"
#include "platform/value/Xml.h"

#include <array>
#include <limits>

// How particles come, move and look. A variance v spreads evenly from -v to +v around its value.
struct ParticleSettings {
    struct Spread {
        double value = 0, variance = 0;
    };
    struct Color {
        double red = 1, green = 1, blue = 1, alpha = 1;
        bool operator==(const Color&) const = default;
    };

    // What the XML description says; missing keys keep their defaults.
    static ParticleSettings read(const XmlNode& description);
    // A record with the same keys; those it has replace what stands here.
    void apply(const Value& overrides);

    bool isRadial = false; // Circles from maxRadius to minRadius instead of flying off.
    Spread emitterX, emitterY; // In the node's own units.
    int maxParticles = 32; // At once. Divided by the lifespan it gives the rate of emission.
    Spread lifespan { 1 }; // Seconds, never under 0.01.
    Spread startSize { 32 }, endSize { 32 };
    Spread startAspect { 1 }, endAspect { 1 }; // Height by width.
    Spread angle, speed;
    Spread startRotation, endRotation; // Of the particle itself.
    double gravityX = 0, gravityY = 0;
    Spread radialAcceleration, tangentialAcceleration;
    Spread maxRadius, minRadius, turnPerSecond;
    Color startColor, startColorVariance { 0, 0, 0, 0 };
    Color endColor, endColorVariance { 0, 0, 0, 0 };
    int sourceFactor = 1, destinationFactor = 13; // See Painter::setBlendFactors.
};

enum class LiveParticles { LiveOut, Vanish };

// Emits a texture as particles. It advances only on a scheduler: `scheduler.add(particles->animation())`.
// Live particles stay when the emitter moves and go along when the node moves. A blend of its own other than
// "auto" and "normal" takes the place of the description's. Takes no touches and measures 0 x 0.
class Particles : public Node {
public:
    // Overrides apply before any particle exists.
    Particles(const XmlNode& description, Ref<Texture> texture, const Value& overrides = {});
    Particles(ParticleSettings settings, Ref<Texture> texture);
    ~Particles() override;

    ParticleSettings settings; // May change at any time.

    // Tweens know them as "emitterX" and "emitterY".
    double emitterX() const { return settings.emitterX.value; }
    double emitterY() const { return settings.emitterY.value; }
    void setEmitterX(double x) { settings.emitterX.value = x; }
    void setEmitterY(double y) { settings.emitterY.value = y; }

    void start(double seconds = std::numeric_limits<double>::infinity());
    void stop(LiveParticles live = LiveParticles::LiveOut);
    void resume(); // Goes on with what was left of the run.
    bool isEmitting() const { return m_isEmitting; }
    int particleCount() const { return static_cast<int>(m_particles.size()); }

    const Ref<Animatable>& animation() const { return m_animation; }
    void advance(double seconds); // Afterwards it looks as if it had run that long.

    const Ref<Texture>& texture() const { return m_texture; }
    void setTexture(Ref<Texture> texture) { m_texture = std::move(texture); }

    void dispose() override;
    const NumberProperty* numberProperty(std::string_view name) const override;
    Rect measure() const override { return {}; }
    void draw(Painter& painter) override;
    std::string_view typeName() const override { return "particles"; }
    String shownTexture() const override { return m_texture ? m_texture->name : String(); }

private:
    class Animation;

    struct Particle {
        bool isRadial;
        float age, lifespan;
        float x, y;
        float originX, originY; // Where the emitter stood.
        float speedX, speedY;
        float radialAcceleration, tangentialAcceleration;
        float orbit, turnPerSecond, radius, radiusPerSecond;
        float size, sizePerSecond;
        float aspect, aspectPerSecond;
        float rotation, rotationPerSecond;
        Tint tint, tintPerSecond;
    };

    Particle emit() const;
    void move(Particle& particle, float seconds) const;
    void step(double seconds);
    void spend(double seconds);

    Ref<Texture> m_texture;
    Ref<Animatable> m_animation;
    std::vector<Particle> m_particles; // The oldest at the bottom.
    std::vector<MeshVertex> m_vertices; // Kept for the next drawing.
    double m_secondsLeft = 0; // Of the run.
    double m_untilNext = 0; // Seconds to the next particle.
    bool m_isEmitting = false;
};
