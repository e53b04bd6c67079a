#pragma once

#include "game/base/ModelBase.h"
#include "platform/display/Geometry.h"
#include "platform/value/Value.h"

#include <vector>

class AvatarData;
class EquipData;
class ModelPVE;

// What a logout makes anew. All else of a player stays until the next login replaces it.
struct UserSession {
    bool isUp = false; // The level-up notice is still due.
    bool isVipLevelUp = false;
    bool isTaskVipUp = false;
    double graveTime = 0, graveTimeOld = 0;
    bool graveTag = false;
    Point standPoint { 925, 150 };
    Value teamIds = Value::list(); // The last line-up, with its battle mode.
    int teamIdType = -1;
};

// The logged-in player. Filled by the login reply and kept current by the deltas of later replies; it sends
// nothing and runs no timer. Tables taken from a reply are held by reference and changed in place.
class ModelUser final : public ModelBase, public UserSession {
public:
    static constexpr std::string_view IDENTITY = "ModelUser";
    using Avatars = std::vector<Ref<AvatarData>>;
    using Items = std::vector<Ref<EquipData>>;

    String uid;
    String sessionid;
    String name;
    String id; // Account name of the game's own account service.
    String pwd;
    String zone;
    String zoneName;
    String leader; // Hero id; empty until the role was created.
    double add_Time = 0;
    double login_Time = 0;
    int lv = 0, exp = 0;
    int vip_Lv = 0, vip_Exp = 0;
    int gold = 0, coin = 0, mark = 0, soul = 0, hell_token = 0, horcrux_money = 0;
    double energy = 0; // The moment from which whole regeneration periods count.
    Value attrs = Value::record(); // Server state of the features.
    Value avatars = Value::record(); // Hero id to raw record.
    Value bag = Value::record(); // Item id to count.
    Value records; // Nothing reads it.
    Value task, god_task, hell;
    Value visitors = Value::list();
    int current_rank = 0, pvp_rank = 0;
    double new_Num = 0; // Unread mails.
    int lvOld = 0, expOld = 0, vip_lv_old = 0;
    int glodOld = 0, coinOld = 0, markOld = 0;
    int skillPoints = 0;

    void clear() override;

    // Login, deltas, bag: ModelUser.cpp
    void setUserData(const Value& value);
    void setData(const Value& data, bool isGift = false, bool isAllSet = false);
    // What a delta that is not applied yet brings, in its order; energy counts in points. What was spent is
    // negative.
    Value getRewards(const Value& data, bool isSyn = true) const;
    int getItemCountById(const String& id) const;
    Ref<EquipData> getItem(const String& id, const Value& tag = {}) const;
    Items getItems(const Value& tag = {}) const;
    Items getItemsByType(int type = -1, const Value& tag = {}) const;
    Items getItemsBySell() const;
    void setBagItem(const String& id, int num);
    int getMoneyByType(const String& type) const;
    int getExpMax() const { return getExpMax(lv); }
    int getExpMax(int level) const; // Experience that leads from that level to the next.
    // What a delta that is not applied yet adds, over all levels that it brings.
    double getExpGain(const Value& delta) const;
    int getLvMax() const;
    int getVipMax() const;

    // Heroes and line-ups: ModelUserTeams.cpp
    static constexpr int kCurrentMode = -5;
    Ref<AvatarData> getAvatarById(const String& id, bool checkGod = false) const;
    Avatars getAvatars(bool isAddLeader = true, const Value& tag = {}) const;
    Avatars getAvatarLock(bool hasFragment = true, bool isUnlcok = false, const Value& tag = {}) const;
    int getAvatarFirstComposeCost() const;
    Ref<AvatarData> getLeader() const;
    String getLeaderRes() const;
    String getHeadRes(const String& portrait) const;
    String getPortraitId() const;
    Ref<AvatarData> setAvatarHell_HpMp(Ref<AvatarData> hero) const;
    Ref<AvatarData> setAvatarGraveore_HpMp(Ref<AvatarData> hero) const;
    Value getEmbattleId(int type = kCurrentMode, bool checkGod = false, bool checkHp = true);
    void setEmbattleId(const Value& team, int type = kCurrentMode);
    Value getCurrentTeamIds(int type);
    int getCurrentTeamCount();
    Value getEmbattleAuto();
    int getPowerAll(int type = -1, int pvpType = 0);
    // A line-up in the store, by the mode and sub-mode of its battle. Reading cuts it to the seats, if given.
    struct LineUp {
        int mode;
        int signType = 0;
        Value seats = {};
    };
    Value readLineUp(const LineUp& which, bool checkGod = false, bool checkHp = true) const;
    void storeLineUp(const LineUp& which, const Value& team);
    Avatars getAvatarsByLevelAndHp(int lv = -1, bool checkHp = false, const Value& tag = {});
    Avatars getAvatarsEmbattle(int sex = 2, bool isAddInTeam = true, int lv = 0, const Value& tag = {});
    Avatars getAvatarsEmbattleHpMp(int lv = 0, const Value& tag = {});
    Avatars getEquipIsCanUseAvatars(const String& id);
    String getRandomName() const;
    // Order of the hero lists: ready to be recruited, leader, then the better trained ones.
    static bool isShownBefore(const Ref<AvatarData>& hero, const Ref<AvatarData>& other);

    // Energy, gates, currencies, skill points: ModelUserEnergy.cpp
    int getEnergy() const;
    int getEnergyMax() const;
    int getEnergyExt() const;
    int getEnergyDisTime() const;
    int getEnergyRegain(bool toMax = false) const;
    int getEnergyBuyMax() const;
    int getHellResetCount() const;
    bool getUnlock(int id, bool addMeg = false) const;
    Value getBorder() const;
    void setBorder(const String& value);
    bool checkCurrency(int cnt, const String& type, bool isGuideCharge = true) const;
    int getSkillPoints() const;
    int getVipPointsMax(int vipLv) const;
    int getSkillPointsMax(int count) const;
    void setSkillPointsMax(int count);
    int getVipNeed(int vipLv = 0) const;
    bool firstPayIsReset() const;
    bool isFirstPayOffered() const; // Never taken, or renewed.
    Ref<AvatarData> getAvatarByExp(const String& aid, int exp) const;

    // Campaign progress, drop sources, shop timers: ModelUserCampaign.cpp
    static constexpr int kStaysForGood = -99999;
    String getUserBattleId() const;
    String getUserAdvancedBattleId() const;
    int getUserBattleIdIndex() const;
    int getUserAdvancedBattleIdIndex() const;
    int getUserCombatIndex() const;
    int getUserAdvancedCombatIndex() const;
    Value getBattleById(const String& battleId) const;
    Value getCombatById(const String& id) const;
    Value getBattles() const;
    int getBattleIndexById(const String& battleId) const;
    int getCombatIndexById(const String& bid, const String& combatId) const;
    Value getCombatsByBattleId(const String& id) const;
    int getCombatStar(const String& battleId, int type, int index) const;
    int getCombatAdvancedIndex() const;
    int getCombatCountById(const String& battleId, int index) const;
    bool isCombatPass(const String& bid, const String& cid, int type = 0) const;
    bool isAdvancedBattleOpen() const;
    int getCycleCountById(const String& pid) const;
    Value getItemDropOut(const String& id) const;
    Value getUserHorcrux() const; // Nothing calls it: ModelHorcrux knows the relics.
    // These three are of a merchant who has no screen. Nothing in the game calls them.
    Value getMadmanShopList() const;
    int computeMadmanShopLeaveTime() const;
    bool isCanShowMadmanShop() const;
    int computeRandomShopLeaveTime(const String& type) const;
    bool isCanShowRandomShop(const String& type) const;
    int getShopRefreshCount(const String& type = "shop_normal") const;
    void setShopRefreshCount(int count, const String& type = "shop_normal");
    int getShopRefreshCost(const String& type = "shop_normal") const;
    String getShopRefreshCostType(const String& type = "shop_normal") const;
    double getShopRefreshTime(const String& type = "shop_normal") const;
    double getShopRefreshTimeNext(const String& type = "shop_normal") const; // Seconds.

private:
    static ModelPVE& battle();

    Value ownedRecord(const String& heroId, bool checkGod = false) const; // None when not owned.
    Ref<AvatarData> listedHero(const Value& raw, const Value& tag) const;
    bool isOtherStarter(const String& heroId) const; // The player chose one of two; the other never shows.
    static LineUp lineUpOf(int type); // Of the present battle, in that mode.
    static String teamKey(const LineUp& which); // Empty for modes that keep no line-up.
    Value defaultTeam(const LineUp& which) const;
    bool mayFight(const String& heroId, int mode, bool checkGod, bool checkHp) const;
    Value avatarReward(const String& heroId, int count) const;
    int energyAt(double reference, const Value& extra) const;
    int secondsLeft(double minutes, const Value& since) const; // Of a stay; negative once it is over.
};
