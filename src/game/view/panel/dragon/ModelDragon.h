#pragma once

#include "game/base/ModelBase.h"
#include "game/data/Attributes.h"

// Reads the dragons that the player owns.
class ModelDragon final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelDragon";

    Value ids = Value::list(); // Those that the last battle won.

    // What the dragons of a job add to each of its heroes. The sex plays no part.
    Attributes getAttributes(const String& job, int sex) const;
    Value getDragonMcName(const String& id) const; // Name of the figure; none for an unknown id.
    String getDragonName(const String& id) const;

    double getLvExp(int lv) const; // Experience that fills a level.
    bool checkHaveDragonStuff() const; // Food in the bag.
    void checkTag() const; // Tells the menu whether a dragon can be fed.
};
