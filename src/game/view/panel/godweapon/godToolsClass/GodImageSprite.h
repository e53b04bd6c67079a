#pragma once

#include "game/base/Component.h"

class GodStarSprite;

// The card of an artifact. It is empty until updateUI(), so that a carousel holds only what shows.
class GodImageSprite : public Component {
public:
    static constexpr Point kSize { 280, 440 }; // A scale stretches the height only.

    GodImageSprite(Value record, bool showAvt, double scale = 1);
    ~GodImageSprite() override;

    void updateUI();
    void clearUI();
    void setData(const Value& data); // Of {god_lv, god_own}; the new star lights up.
    const Value& getData() const { return m_record; }
    bool enableOwn() const { return m_record["god_own"] == 1; }

protected:
    struct Shape {
        Point size;
        Point picture;
        double starsAbove; // The bottom.
        bool hasPlate;
    };
    GodImageSprite(Value record, bool showAvt, Shape shape);

private:
    void addName();
    void addHeroes();
    void addStars();
    void showState(); // Glows and lock.
    void takeOwnership(const Value& own);

    const Value m_record;
    const bool m_showsHeroes;
    const Shape m_shape;
    Ref<Container> m_base, m_backGlow, m_frontGlow, m_lock;
    Ref<GodStarSprite> m_stars;
};

// The taller card of a hero's view.
class GodImageSpriteRole final : public GodImageSprite {
public:
    static constexpr Point kSize { 310, 550 };

    explicit GodImageSpriteRole(Value record, bool showAvt = true);
};
