#pragma once

class Node;

// A battle unit as effects know it: what stands under "wr", "a1" and "a2" of their records is an object that
// also is one of these.
class EffectUnit {
public:
    virtual ~EffectUnit() = default;

    virtual Node* effectSprite() const = 0; // What the player sees of it.
    virtual Node* healthBar() const = 0; // Null without one.
    virtual bool isOfPlayer() const = 0;
};
