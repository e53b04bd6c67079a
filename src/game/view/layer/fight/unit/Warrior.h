#pragma once

#include "game/data/Attributes.h"
#include "game/data/WarriorConfig.h"
#include "game/view/layer/effect/EffectUnit.h"
#include "game/view/layer/fight/unit/Buff.h"
#include "game/view/layer/fight/unit/BulletAttributes.h"

#include <deque>

class C_TextPop;
class FightDrag;
class ParticleSprite;
class WarriorBar;
class WarriorSprite;

// Where and how a unit's sprite moves; what is left out is the unit's own.
struct SpriteMove {
    std::optional<int> x = {};
    std::optional<int> z = {};
    double time = 0; // 0 jumps there and fades in.
    std::string_view ease = "easeOut";
    double delay = 0; // Before that fade.
};

struct NormalOptions {
    bool reset = false; // Also breaks its action off.
    bool add = false; // Also puts the sprite back on its line.
};

// How a buff set is given.
struct BuffOptions {
    double reduce = 0; // Share taken off every duration ...
    double deBuffReduce = 0; // ... and off the harmful ones.
    String rid = {}; // The giver's figure.
    String id = {}; // In place of the records' own.
    bool onlyForever = false;
};

// A hero, monster or dragon in a battle, made from a unit record. One source file for each topic. A record
// without "lv" makes a unit that is only shown.
class Warrior final : public BaseUnit, public SkillCaster, public EffectUnit {
public:
    static constexpr char AVATAR_TYPE = 'A', DRAGON_TYPE = 'D', BALL_TYPE = 'B';
    static constexpr int ICON_WIDTH = 92, ICON_HEIGHT = 92;
    static constexpr int kLocked = std::numeric_limits<int32_t>::max(); // A swap cooldown for the whole wave.

    enum class Figure { Hide, Keep };
    enum class Refresh { Smooth, AtOnce };
    enum class Break { Quietly, Stop, Hurt }; // What the figure does when its action is broken off.
    enum class Removal { KeepHeal, All }; // All also empties the sprite's holders of effects.
    struct Limits {
        bool in = false; // Short of the other side's front.
        bool out = false; // Inside the line.
    };
    struct PendingHit {
        double leftMs;
        BulletAttributes record;
    };
    enum MpWarn : int { kWarnReset = -1, kNoWarn, kEnergyFull, kUltimateReady };
    using BuffList = std::vector<Ref<Buff>>;

    // An id without a row is reported, and makes a unit that must be kept out of the battle: see hasConfig().
    Warrior(const String& unitId, const Value& record);
    ~Warrior() override;

    int lv = 0, rank = 0, god = 0;
    int boss = 0; // Its row of the boss table.
    Value bossAttrs; // A copy of that row; always a record, with "sc".
    Value turn; // {id, type, n, t, scene, hprate, hpp, mpp}, or none.
    int key = 0;

    int hp = 0, hpMax = 0; // Below 0 once it is dead.
    int mp = 0, mpMax = 0; // 0 without an ultimate.
    int storeHpPoint = 0, storeMpPoint = 0; // Per mille, kept off the field.
    Attributes initAttrs;
    int range = 0; // Of its common attack.
    int logDamage = 0; // Dealt since it entered.
    int dropNum = 0;

    std::vector<Ref<Skill>> skillList; // By slot; null where there is none.
    std::vector<Ref<Skill>> skillSortList; // What it chooses from.
    Ref<Skill> superSkill;
    std::optional<SkillStep> currSkillStep;
    int autoSuper = 0; // -1 idle, 0 fire, else checks to wait.
    int mpWarnType = kNoWarn; // On show, an MpWarn.

    int fightMs = -1; // Since it entered; -1 off the field.
    int enterIndex = 0;
    double enterTime = 0, moveTime = 0; // Seconds that it waits and walks in at the next ready().
    bool isSceneWin = false; // Has walked off the far end.
    bool isRageLessonDue = false; // A tutorial is to point at it.
    double lastRate = 1; // Its pace.
    double focusRate = 0; // Its weight for the camera.
    double zSpeed = 0; // A tick.
    double yAim = 0;
    int yAimCd = 0;

    bool isGlobal = false;
    int touchType = 0;
    String animationName;

    Ref<Container> icon, iconFlatten, cdSpr; // On the bench strip.
    Ref<Node> iconHead, iconLock;
    Ref<WarriorBar> warriorBar; // The icon's.
    Ref<C_TextPop> textPop;
    Ref<ParticleSprite> pathPs;
    Ref<Node> runPs;
    std::vector<Ref<ParticleSprite>> godPsList;

    // What it is, set-up and stats: Warrior.cpp
    bool hasConfig() const { return m_hasConfig; }
    const WarriorConfig& warriorConfig() const { return static_cast<const WarriorConfig&>(*m_config); }
    const String& id() const { return m_config->id; }
    const String& res() const { return m_config->res; }
    bool isAvatar() const { return id().starts_with(AVATAR_TYPE); }
    bool isDragon() const { return id().starts_with(DRAGON_TYPE); }
    bool isBall() const { return id().starts_with(BALL_TYPE); }
    bool isSuper() const; // Casts an ultimate that freezes the battle.
    bool isExtra() const;
    double bossScale() const { return bossAttrs["sc"].toNumber(1); }
    double hpRate() const { return hpMax > 0 ? static_cast<double>(hp) / hpMax : 0; }
    double mpRate() const { return mpMax > 0 ? static_cast<double>(mp) / mpMax : 0; }
    int swapCDMS() const; // Its own or the side's, as the battle has it.
    void setSwapCDMS(int ms);
    const Warrior* asWarrior() const override { return this; }

    Value getBossAttrs() const;
    void readyFinalAttrs();
    void addFinalAttrs(const Attributes& stats);
    int getInitKey(std::string_view stat) const override;
    int getKey(Attributes::Stat stat) const; // getKey(&Attributes::hp1)
    int getHpLevel() const;
    double updateRate();
    void readyPassive();
    void updatePassiveBuffs(bool isAdd, Warrior* newcomer = nullptr);
    void askPassiveBuffs();
    void readyHpMp();
    void storeHpMpPoint();
    void ready(); // Onto its line.
    void retreat(Figure figure = Figure::Hide); // Onto the bench.
    void clear() override;

    // Behaviour: WarriorActions.cpp
    void checkAction(); // One tick.
    void checkCurrSkillStep();
    void cooldown();
    void resetCd(double rate = 1);
    int actionCdMs() const { return cd; }
    void resetSkill();
    void checkFocusRate(double add = 0);
    void checkMove(); // Walks.
    void checkMove(int distance); // Is pushed toward the enemy's end.
    void reline(int newLine);
    bool canAction() const;
    bool canSkill() const;
    bool canSuper() const;
    bool canRage() const;
    bool canTurn() const;
    bool canAutoPos() const;
    int getMpWarnType() const; // What is to show.
    int getQuietTime() const;
    bool checkSuperSkill(); // A tap on an own unit ...
    bool checkRage(); // ... and on an enemy.
    void useSuperSkill();
    void resetAutoSuper();
    void cooldownAutoSuper();
    void noAutoSuper() { autoSuper = -1; }

    // Hits: WarriorHits.cpp. A pop is the record of a floating text; "wr" in it is who caused the damage.
    bool addHit(const BulletAttributes& record, double delayS = 0); // False when it misses.
    void beHit(const BulletAttributes& record);
    void checkHits();
    void injured(int damage = 1, const Value& pop = {});
    void addHp(double amount, const Value& pop = {}); // Between 0 and 1: a share of the maximum.
    void addMp(double amount, const Value& pop = {});
    int getAp0() const;
    int getAp1() const;
    int getDp0() const;
    int getDp1() const;
    double getIgnoreDp0() const { return getKey(&Attributes::idp0); }
    double getIgnoreDp1() const { return getKey(&Attributes::idp1); }
    int getMiss() const;
    int getHit() const;
    int getCritLv() const { return getKey(&Attributes::cp1); }
    double getApRate(int kind = -1) const;
    double getDpRate(int kind = -1) const;
    double getFearBase(int kind) const;
    double getFear(int kind) const; // The factor on damage of that kind.
    bool resists(int kind) const; // Wholly.
    void popResistance(int kind);
    bool checkBelong(const Value& condition) const;
    static String fomateDamage(int value);

    // Buffs: WarriorBuffs.cpp
    bool hasBuffTable() const { return m_hasBuffTable; } // Not of units that are only shown, or cleared.
    const BuffList& buffsOf(Buff::Type type) const { return buffs[type]; }
    bool hasBuff(Buff::Type type) const { return !buffs[type].empty(); }
    Buff* getBuff(Buff::Type type, std::string_view buffId = {}) const;
    void addBuffs(const Value& set, const BuffOptions& options = {});
    void addBuff(const Ref<Buff>& buff);
    void addBuff(Buff::Type type, const Value& record) { addBuff(make<Buff>(type, record)); }
    void removeBuff(Removal removal = Removal::All);
    void removeBuff(Buff::Type type);
    void removeBuff(Buff& buff);
    void removeBuffById(const String& buffId);
    bool checkImmune(std::string_view name) const; // Draws once for each "immune" buff.
    bool checkImmune(const Buff& buff) const;
    void checkBuffs();

    // Knock-backs and death: WarriorDeath.cpp
    bool isInvincible(const BaseUnit* searcher = nullptr) const override;
    void breakAction(Break kind);
    void blow(int strength);
    int fall();
    bool finalX(Limits limits); // True when x stays.
    bool isBlowDead() const;
    void dead(Warrior* killer = nullptr);
    void deadClear();
    void drop();
    void refreshHp(Refresh refresh = Refresh::Smooth);
    void refreshMp(Refresh refresh = Refresh::Smooth);

    // Targets: WarriorTargets.cpp. A reach below 0 is its own range; air 0 takes enemies on the ground, 2
    // those in the air, 1 both.
    WarriorList findAimList(
        const WarriorList& units, int reach, int air, Skill::Comparator order = nullptr) const;
    Warrior* findAim(const WarriorList& units, int reach, int air, Skill::Comparator order = nullptr) const;
    int sortOnNear(const Warrior& a, const Warrior& b) const;
    int sortOnFar(const Warrior& a, const Warrior& b) const;
    int sortOnHpLoss(const Warrior& a, const Warrior& b) const;
    int sortOnHpLossRate(const Warrior& a, const Warrior& b) const;
    int sortOnAp0(const Warrior& a, const Warrior& b) const;
    int sortOnAp1(const Warrior& a, const Warrior& b) const;
    int sortOnRnd(const Warrior& a, const Warrior& b) const;

    // Its sprite and texts: WarriorLooks.cpp
    WarriorSprite* warriorSpr(); // Made at first use. Null for a ball and after clear().
    void refreshPos(const SpriteMove& move = {});
    void setTimeScale(double rate);
    void play();
    void stop();
    void toNormal(NormalOptions options = {});
    void showRun(bool isShown);
    void hideRun();
    void readyCheer();
    void showMpWarn(int type);
    void setGod(bool isShown);
    int getOffsetY(double align) const; // Pixels from its feet to that share of its height.
    void addPop(const Value& pop);
    void checkPop(); // Shows the next waiting text when it is due ...
    void flushPops(); // ... or all of them, one after the other.
    void showPop(const String& text, int seconds, bool onlyFirst = false); // A speech bubble.
    void clearTextPop();
    Node* effectSprite() const override { return spr(); }
    Node* healthBar() const override;
    bool isInView(); // And so can be tapped.
    bool isOfPlayer() const override { return team == 1; }

    // Its icon on the bench strip: WarriorIcon.cpp
    Container& getWarriorIcon(); // Made at first use.
    void initIcon(double atX, double atY, double time = 0.5);
    void refreshSwapCD();
    void refreshSwapCD2(); // A tick of its own swap cooldown.

private:
    struct Damage;

    static bool isWatched(); // The player only looks on.
    void init(const Value& record);
    void initSkills(const Value& levels);
    double setPace(double rate);
    int startX() const;
    void placeAtEntry();
    void addEntryBuffs();

    void updateFightMs();
    bool checkSkill();
    void benchCooldown();
    void walk();
    void leaveLine();
    static void chargeDragon();
    bool isFreeOf(std::initializer_list<Buff::Type> types) const;

    void applyHit(const BulletAttributes& record, const Value& pop);
    void purify(const Value& rule);
    void changeEnergy(const BulletAttributes& record);
    Damage countDamage(const BulletAttributes& record, bool isCrit, const Value& pop);
    void markUltimate(const std::array<int, BulletAttributes::kKinds>& byKind, const Value& pop) const;
    std::optional<int> passShields(int damage);
    void stagger();
    void showAbsorbed(const Value& pop);
    void showInjury(int damage, double share, const Value& pop);
    double buffRate(double rate, Buff::Type lowering, Buff::Type raising) const;

    void startBuff(Buff& buff);
    void newBuff(const Ref<Buff>& buff);
    void deleteBuffType(Buff::Type type);
    void checkSpecialBuffs();
    void runAttachedSkill(Buff& buff);

    bool turnOnDeath();
    void knockBack();
    void fadeBody();
    void offerHelp();

    int tauntOrder(const Warrior& a, const Warrior& b) const;
    int distanceTo(const Warrior& other) const;

    WarriorSprite* madeSprite() const; // Null unless it is made already.
    void enter(double delay = 0);
    void cheer();
    void playMovement(const String& name);
    void stopMovement(const String& name);
    void playVoice(int kind) const;
    void refreshBlendMode();
    void fadeHidden(double alpha);
    void popMessage(int message, uint32_t color, int offsetY = 0);
    void showOverHead(const Value& pop);
    void clearLooks();

    void returnIcon();
    void dropIcon();
    void greyIcon();
    Ref<Node> showOnIcon(const String& effect, double seconds = 0);
    void addShade();
    static FightDrag* touchLayer(); // Null without a battle screen.
    void leaveDragTargets();
    void clearIcon();

    bool m_hasConfig = false;
    bool m_hasBuffTable = false;
    bool m_isCleared = false;
    int cd = 0; // Milliseconds to its next action; on the bench, to its turn.
    int m_swapCDMS = 0;
    std::optional<Attributes> finalAttrs;
    Value readyBuffs;
    std::array<BuffList, Buff::kTypeCount> buffs;
    std::vector<PendingHit> hits;
    std::optional<std::deque<Value>> popList; // None before it has entered.
    int popCd = 0;
};
