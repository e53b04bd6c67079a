#pragma once

#include "game/data/Attributes.h"
#include "game/data/EquipData.h"
#include "game/data/RankConfig.h"
#include "game/data/SkillData.h"
#include "game/data/WarriorConfig.h"

// A unit with its stats, power, skills and names: a monster, or a hero of another player. Built for one use
// from a raw record and the configuration; it does not follow later changes.
class WarriorData : public Object {
public:
    static constexpr std::string_view J0 = "j0", J1 = "j1", J2 = "j2", J3 = "j3";

    String id;
    int lv = 0;
    int star = 0;
    int rank = 0;
    std::vector<int> skills; // Levels from the first skill after the basic attack on.
    Value turn; // Skin.
    int boss = 0; // Key of the boss table.
    Value buffs;
    int god = 0; // Artifact level.
    Value eff;
    double hp = -1, mp = -1; // Per mille carried between battles; -1 is not set.
    Value tag; // Tells the portrait cell where it stands.
    Attributes attributes; // The final stats.
    Attributes equipAttrs; // What equipment gives.
    Attributes godAttrs; // What artifacts give; heroes only.

    // Set by the lists of the player model
    int lock = 0; // Not owned.
    int leader = 0;
    int isCom = 0; // Enough fragments to compose the hero.
    int select = 0; // In the line-up that is being edited ...
    int teamIndex = 0; // ... in this team of it.
    int fragment = 0; // Fragments in the bag.
    int hell = 0; // Listed with carried hit points.

    // A level as a server claims it, kept where no sum with it overflows.
    static int levelOf(const Value& claimed);

    explicit WarriorData(const Value& raw);

    static Ref<WarriorConfig> getConfig(const String& id); // Null without a row. Heroes give an AvatarConfig.
    static Attributes getQuality(
        const String& job, std::string_view primary); // What a point of "p1", "p2" or "p3" gives.

    virtual void clear();
    virtual Ref<WarriorData> clone() const;
    virtual void initAttributes(bool isClear = true);
    virtual Attributes getLvAndStarAndRank() const;
    virtual std::vector<Ref<EquipData>> getEquips(const Value& tag = {}) const;
    virtual int power() const;
    virtual String getAttrs() const;

    // Adds what the job makes of the primary stats; first, if asked, the primary stats of level and star.
    Attributes& mergeAttributes(Attributes& value, bool isAdd = true) const;
    Attributes getRankAttributes() const;
    Attributes getHorcrux() const;
    Attributes getDragon() const;
    String getEquipRankId(const String& equipId, int tier) const;
    int getSkillPower() const;

    WarriorConfig* config() const { return _config.get(); }
    String res() const { return _config ? _config->res : String(); }
    int range() const; // Reach of the basic attack.
    void resetRange() { _range = 0; }
    double p1() const; // Growth a level.
    double p2() const;
    double p3() const;
    Attributes p10() const; // What a point of the primary stat gives.
    Attributes p20() const;
    Attributes p30() const;

    int starMax() const;
    int getStarMax() const { return 5; }
    int getAvatarFragmentMax(
        bool isAdd = false) const; // Of the next star, or with isAdd to unlock the hero; -1 at the top.
    int getUpPrice(bool isUnlock = false) const;

    int getRankShow() const; // Colour band of the rank, from 1.
    String getRankId() const;
    Ref<RankConfig> getRank() const;
    Ref<RankConfig> getRankBefore() const;

    int getExpMax() const;
    int getType() const; // 0 to 3 for the jobs.
    String getTypeName() const;
    String getFearString() const;
    String getName(bool isAdd = false, int size = 20) const;

    std::vector<Ref<SkillData>> getSkills(const Value& tag = {}) const; // Without the basic attack.
    std::vector<Ref<SkillData>> getSkillDataList() const; // With it; null for empty ids.
    Ref<SkillData> getUnlockRankSkill() const; // What the current rank unlocked, or null.

protected:
    struct Unfinished { }; // Leaves the stats at zero for the derived class.
    WarriorData(const Value& raw, Unfinished);

    virtual std::vector<int> getEquipTiers() const; // Of the slots in order.
    void addEquips(); // To equipAttrs, and these to the attributes.
    static int getRankBand(int rank);
    static uint32_t getBandColor(int band);
    virtual Value toRaw() const; // What a copy is built from.

    Ref<WarriorConfig> _config;

private:
    double getStarFactor() const;
    int getSkillLevel(size_t skill) const; // 0 for the basic attack and without an entry.
    String getRankIdOf(int number) const;

    mutable int _range = 0; // 0 is not looked up yet.
};
