#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

#include <optional>
#include <vector>

// The artifacts that the player owns, their rules, and what their screens have selected. The screens work on
// records {god_id, god_lv, god_own, config}.
class ModelGodMain final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelGodMain";
    static constexpr const char *kFromCity = "from_mainscene", *kFromHero = "from_role",
                                *kFromSummoning = "from_openawaed", *kFromQuest = "from_task";
    static constexpr int kSummonTab = 0, kStarTab = 1, kRecastTab = 2, kBagTab = 3, kQuestTab = 4;

    String select_from; // Where the screens were entered.
    String select_id; // The hero whose view is open.
    int tabbar_selectIndex = 0; // The tab that this view asks for.
    int tableIndex = 0; // The tab shown last.
    String godId_Select_Func, godId_Select_Role; // Selected in the hall, and in the hero's view.
    bool showBag_tag = false;
    bool playingGet_mc = false; // From the request of a summon to the end of its reveal.

    void initData() { godId_Select_Func = godId_Select_Role = {}; }
    void clear() override;

    // Tables
    Value getAllGodConfig(); // Read once, then kept.
    Value getGodConfigById(const String& gid) const; // Empty for an unknown id.
    Value getGodAvtByGId(const String& gid) const; // None for an unknown id.
    Value getConfigGodsByAId(const String& aid) const;
    static String shownHero(const String& aid); // Either of the two first heroes stands for the leader.

    // What the player has. Lists of records begin with the most stars.
    Value getOwnGodArr() const;
    Value getUserGodsByAId(const String& aid) const; // All of a hero's, owned or not.
    std::vector<String> getAvatarGodsByAId(const String& aid) const; // Those of a hero that the player owns.
    int getGodMaxLvByAId(const String& aid) const; // Their highest star; 0 without any.
    bool checkUserOwnGodById(const String& gid) const;
    int checkOwnGodNum() const;
    int getStoneNumGet();
    int getStoneNumStar();
    int getPageIndexInit() const { return pageOf(getOwnGodArr(), godId_Select_Func); }
    static int pageOf(const Value& records, const String& gid); // 0 when it is not among them.

    // Rules
    bool checkCanGoCast(); // Another artifact can still be gained.
    bool checkStarAndCastIsOpen() const { return checkOwnGodNum() > 0; }
    bool checkOwnAvtHaveAllGods() const;
    int summonCost(); // 0 when none is left.
    int maxStar();
    int starCost(const Value& record);
    int recastPrice(const Value& record);
    // The message that says why not; none when nothing stands in the way.
    std::optional<String> summonRefusal();
    std::optional<String> starRefusal(const Value& record);

    // Of an artifact with several stats the texts show the first.
    static String getAttarsInfo(double base, double multiplier);
    static String statName(const Value& record);
    String bonusText(const Value& record, int star);
    String gainText(const Value& record); // Of its next star.

private:
    Value recordOf(const String& gid) const;
    double starFactor(int star) { return getAllGodConfig()["attr"][star].toNumber(0); }

    Value m_config;
};
