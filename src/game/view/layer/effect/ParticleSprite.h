#pragma once

#include "game/view/layer/effect/StageLeave.h"
#include "platform/particle/Particles.h"

#include <optional>

// Particles as an effect record tells. Off the stage for 0.3 s they fade and end.
class ParticleSprite final : public Particles {
public:
    static const std::vector<String> TEXTURE_LIST; // p01 to p32
    static const std::vector<String> XML_LIST; // px01 to px14

    explicit ParticleSprite(const Value& attrs);

    Value attrs; // None once it is cleared.
    const int num; // Most particles at once, as it was made.

    void autoStart(); // With its first addition to the stage.
    void play();
    void stop(bool clearParticles = false); // It darkens until it plays again.
    void remove();
    void clearTween(double fadeTime = 0.3);
    void clear();

    // Each changes the settings for particles to come.
    void setParticle(const Value& overrides);
    void setRate(double factor);
    void setSize(double factor);
    void setSpread(double factor); // Sizes, distances and speeds.
    void setColor(const Value& color); // 0xRRGGBB, which fades out, or a record {co1, co1v, co2, co2v}.

    // For the developers' console.
    static Value getRndAttrs();
    static String getRndTextureName();
    static String getRndXmlName();
    static Value extraRndAttrs(const Value& attrs);

    bool perform(NodeAction action) override;
    std::string_view typeName() const override { return "particleeffect"; }

private:
    void added(Event& event);

    Scheduler& m_scheduler;
    std::optional<String> m_lastBlendMode;
    StageLeave m_leave { *this, { this, [this] { remove(); } }, { this, [this] { clearTween(); } } };
};
