#pragma once

#include "game/base/ModelBase.h"
#include "game/data/Attributes.h"

// Reads the dragons that the player owns, and holds what the dragon screen has selected. The preview of a
// feeding is in ModelDragonFeeding.cpp.
class ModelDragon final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelDragon";

    Value ids = Value::list(); // Those that the last battle won.

    Value SkillInfoObject; // The selected slot, one of getDragonDataById.
    int preListIndex = -1; // Its row.
    Value tabbarInfo; // {name, index}: the chapter that brings the dragon of a tab.
    bool lockMC = false; // A slot's lock is springing open.

    // What the selected food would make of the selected slot
    bool expBarFull = false; // Without any food.
    int pay = 0; // Experience of all selected units.
    int extreExp = 0; // The part of it that overflows the highest level allowed.
    int stuffNum = 0; // Selected units.
    int addLv = 0;
    double allExp = 0, addAllExp = 0; // What the level that is reached needs, and has.
    int _rate = 0; // Levels that the last step crossed; negative downwards.
    int _add = 1; // The last step: 1 added a unit, -1 took one back.

    void clear() override; // Ends the preview.
    void beginPreview(); // Of the selected slot, without food.
    bool isPreviewAtCap() const;
    bool canTakeFood() const;
    void addFood(int exp); // One unit.
    void removeFood(int exp);
    int getPayMoney() const; // Gold.
    static int levelCap(); // Of every slot, by the player's level.

    // What the dragons of a job add to each of its heroes. The sex plays no part.
    Attributes getAttributes(const String& job, int sex) const;
    Value getDragonMcName(const String& id) const; // Name of the figure; none for an unknown id.
    String getDragonName(const String& id) const;
    String getDragonInfo(const String& id) const; // What it does in a battle.
    Value getDragonInfoByIndex(const String& id) const; // The table's own record.
    int getConfigDragonCount() const;
    struct Counts {
        int owned, onShow, usableSlots;
    };
    Counts getUserDrogon() const;
    void getOpenDragonBattleInfo(int index); // Into tabbarInfo.
    // A record for each slot, of the player's state and the tables. Empty for a dragon that is not owned.
    Value getDragonDataById(const String& did) const;
    static int shownLevel(const Value& slot); // Each slot counts from 1 at its first level.
    static int getJobIcon(const String& job);
    String getDragonTagName(const String& id) const; // Its badge; empty for an unknown id.
    Value getUserDrogonId() const; // Those that battles may offer, in the order of their opening.

    // Copies of the table's records by their unlock chapter, each with its "key", "order" and "ui_name".
    Value getDragonOpenOrder() const;
    bool dragonIsOpen() const; // The stage of the first one is passed.

    static String desc_msg(std::string_view stat); // Its name; empty for one that dragons don't give.
    // What a slot gives: {normal, hhp, lhp}, each a list of {num, msg, s}. Empty while it is locked.
    Value getDesc(const Value& slot) const;
    double getLvExp(int lv) const; // Experience that fills a level.
    Value getDragonStuffs() const; // The food in the bag: {equipData, selectNum, quality, id, select}, by id.
    bool checkHaveDragonStuff() const; // Food in the bag.
    void checkTag() const; // Tells the menu whether a dragon can be fed.

private:
    void stepPreview(int units, int exp);
};
