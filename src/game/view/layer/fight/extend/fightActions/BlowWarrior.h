#pragma once

#include "game/utils/Vector2D.h"
#include "game/view/layer/fight/extend/fightActions/CutScene.h"

class Container;
class Node;
class Warrior;

// The last enemy of a won battle bounces off the edges of the screen, and ends flat against its glass.
class BlowWarrior final : public CutScene {
public:
    BlowWarrior();
    ~BlowWarrior() override;

    void start() override;
    void destroy() override;

private:
    struct Ball {
        double x = 0, y = 0, r = 0;
    };

    void shake();
    void takeFigure();
    void blink();
    void aim();
    void fly(double degrees);
    Ref<Node> addBump(double x, double y, const char* key = nullptr, double value = 0);
    void spin();
    void flyToScreen();
    void down();
    void end();
    void turn(double angle);

    Ref<Warrior> _warrior;
    Ref<Node> _display; // The unit's skeleton, once it is taken over.
    Ref<Container> _container; // Above the whole game.
    Vector2D _downTarget;
    Vector2D _fouce { 0, 80 }; // Velocity, in a frame.
    Ball _ball;
};
