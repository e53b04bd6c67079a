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
    String getDragonTagName(const String& id) const; // Its badge; empty for an unknown id.
    Value getUserDrogonId() const; // Those that battles may offer, in the order of their opening.

    // Copies of the table's records by their unlock chapter, each with its "key", "order" and "ui_name".
    Value getDragonOpenOrder() const;
    bool dragonIsOpen() const; // The stage of the first one is passed.

    static String desc_msg(std::string_view stat); // Its name; empty for one that dragons don't give.
    // What a slot gives: {normal, hhp, lhp}, each a list of {num, msg, s}. Empty while it is locked.
    Value getDesc(const Value& slot) const;
    double getLvExp(int lv) const; // Experience that fills a level.
    bool checkHaveDragonStuff() const; // Food in the bag.
    void checkTag() const; // Tells the menu whether a dragon can be fed.
};
