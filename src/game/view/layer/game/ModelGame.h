#pragma once

#include "game/base/ModelBase.h"
#include "platform/display/Geometry.h"
#include "platform/value/Value.h"

#include <optional>
#include <vector>

class AssetManager;
class Sound;

// Values that screens hand to each other while one player is logged in. A logout makes them anew.
struct GameSession {
    Value pf_info;
    bool isBottomFrist = true;
    bool isFirstGame = true;
    bool isUiLayerClear = false;
    bool isClearGamed = false;
    bool isCheckSign = true;
    bool isCheckLoad = false; // A battle is loading. Nothing reads it.
    double mailTime = -1;
    int openShopId = -1;
    int isPayIndex = 0;
    String current_rank;
    Value goodsData;
    String title;
    Value rewards = Value::list();
    Value payReward = Value::list();
    Value sells = Value::list();
    Value sceneGuide = Value::list();
};

// The thief of the city, until it is caught or the player leaves.
struct CityThief {
    Value localThief;
    bool isKnown = false; // The city has taken what the store holds. Before, there is nothing to save.
    double sneakTime = -1;
    std::optional<Point> sneakPoint;
    int sneakPower = -1;
    bool sneakReward = false;
    bool sneakClick = false;
};

// The global state of the client: flags, addresses, versions, sizes, every table of the server's
// configuration, the server clock, the wait list, and what belongs to the player's session. Times are
// milliseconds since 1970.
class ModelGame final : public ModelBase, public GameSession, public CityThief {
public:
    static constexpr std::string_view IDENTITY = "ModelGame";
    ModelGame();
    ~ModelGame() override;

    // Build, device and run flags
    bool isWIN = false; // Desktop.
    bool isAND = false;
    bool isIOS = false;
    bool isPad = false; // A screen of 4:3.
    bool isEnglish = false; // Wraps texts by words.
    bool isTest = false;
    bool isSave = false; // Offers each configuration payload as a file.
    bool isLost = false; // Throws most replies away, to test resending.
    int isResend = 10; // Seconds a request may stay unanswered.
    bool onLine = false;
    String name; // The game's display name.
    String pf; // Channel id.
    String language;
    Value embedConfig; // config.xml, see ConfigFile.h.
    String mDeviceMAC;
    String mDeviceIDFA;
    String notificationsIOS_token;

    // Addresses, versions and texts
    String serverAddress;
    String appVersion;
    String reviewVersion;
    String cfgLocalVersion;
    String cfgVersion;
    String webView; // What the next web page opens.
    Value returnMsg; // Message id to text; none until the first table is read.
    Value strings = Value::record();
    std::vector<String> loadingTips;

    // Display sizes in design units
    double stageWidth = 640;
    double stageHeight = 960;
    double topHeight = 0;
    double bottomHeight = 0;
    double centerHeight = 0;
    double sceneWidth = 1926;
    double sceneHeight = 380;

    // Shared resources
    Ref<AssetManager> assetManager;
    Ref<Sound> music;
    double musicPosition = 0;
    std::vector<String> bitmaps; // Textures made from built-in pictures, most recently used first.
    std::vector<String> loaders; // Skeleton packages loaded at start.
    std::vector<String> mTextureNoDispose; // Those that the skeleton cache never evicts.

    // Server clock, requests and zones
    double serverTime = 0;
    String curMethod; // The last request's. Nothing reads it.
    std::vector<String> waiting;
    bool isLoginSDK = false; // The next return to the login screen first logs in through the channel adapter.
    bool isExitGame = false;
    Value zoneConfig = Value::list();
    Value zoneList = Value::list(); // Pages of 10.
    int zoneLength = 0;
    bool isAgree = true; // The agreement and the notice are still to come, once in a run.

    // Configuration tables
    Value cfg_Zone, cfg_SystemSimple, cfg_WagerNormal, cfg_Avatar, cfg_Warrior, cfg_Equip, cfg_EquipFragment,
        cfg_AvatarFragment, cfg_Consumables, cfg_WagerFestival, cfg_WagerCycle, cfg_Skill, cfg_Rank, cfg_God,
        cfg_Shop, cfg_Battle, cfg_Combat, cfg_Task, cfg_EverydayTask, cfg_Effect, cfg_Boss, cfg_CheckIn,
        cfg_Horcrux, cfg_CyclePve, cfg_Guide, cfg_Map, cfg_Uname, cfg_Pay, cfg_Client, cfg_Dragon, cfg_Vip,
        cfg_PloySystemSimple, cfg_Hell, cfg_barrage, cfg_universe, cfg_godTask;

    void clear() override;

    // Keeps config.xml and takes the game's settings from it.
    void setEmbedConfig(const Value& config);
    // Applies the data of a "sys.get_config" reply: `cfg` as bytes or as an object, and `cfg_version`.
    // False when it carries no tables; nothing changes then.
    bool applyConfig(const Value& data);

    Value setZones();
    Value getZone(const String& zone) const;
    String getZoneNameByNumber(const String& value, bool isAddSign = true, bool isAddNum = false) const;
    Value getPay() const;
    int getMoney(const Value& value) const; // Of a sum in the server's unit.
    double getMoneyRate() const;
    bool getIsVip() const;
    bool getIsFirstPayGift() const;
    bool getIsMoncard() const;
    bool getSkillPointRecover() const;
    String getSoundCfg() const;
    String getOnlyMusic() const;
    bool checkIsBookdown() const;
    bool isTestMail() const { return true; }

    // The wait list: the busy indicator shows while it is not empty.
    void addWait(const String& method);
    void deleteWait(const String& method);
    void checkWait();
    void clearWait();

    void checkSceneGuide(bool isCheck);
    void setSceneGuide(const Value& id);
    Value getSceneGuides() const; // The stored copy, for which nothing asks.
    Value getSceneGuide(const Value& id) const;

    String getAgreement() const;
    void setAgreemengt(const String& value);

    Value getVip(const Value& value) const;
    String getVipInfo(int value, bool isTiele = true) const;
    Value getVipTaskCfg(int lv = 0) const;
    bool checkBeforeVipIsOpen(int vipLv = 0, const String& _type = {}) const;
    Value getHorcrux(const String& id) const;
    Value getCycle(const String& id) const;

    void checkSneak();
    void setLocalSneak(bool isClear = false);
    void getLocalSneak();

    void checkBitmapIndex(const String& _id);
    void clearBitmap(bool _all = true);
};
