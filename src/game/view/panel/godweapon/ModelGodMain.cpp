/*
 * Answers what the player owns, what it costs to gain, raise or recast an artifact, and what the
 * screens write about it. The player's part is attrs["god"], stars by artifact id; the rest comes
 * from cfg_God, cfg_Avatar and the "god" constants. recordOf joins the two into a record, which is
 * a snapshot: after a change the screens must ask for new ones. The refusal methods test their
 * rules in order and return the message of the first that fails.
 */
#include "game/view/panel/godweapon/ModelGodMain.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "platform/value/Sort.h"

namespace {

constexpr int kAllStars = 22002, kNoneLeft = 22011, kTooFewStones = 22024, kHeroesHaveAll = 22029,
              kLevelTooLow = 35158;
constexpr int kLevelsPerStar = 10;
constexpr int kStarLimit = 1000; // Against a server's nonsense; far above any table's.

Value owned()
{
    const Value stars = userModel().attrs["god"];
    return stars.isRecord() ? stars : Value();
}

// An artifact that is not owned has 0 stars too, so ownership has to be read from god_own, not
// from the star.
int starOf(const String& gid) { return std::clamp(owned()[gid].toInt(), 0, kStarLimit); }

// At equal stars the owned come first, so an owned artifact with 0 stars stands before one still
// to be gained.
Value sorted(const Value& records)
{
    sortBy(records,
        { { "god_lv", SortAs::Text, SortOrder::Descending },
            { "god_own", SortAs::Text, SortOrder::Descending } });
    return records;
}

String statOf(const Value& record)
{
    const auto stats = record["config"]["attr"].keys();
    return stats.empty() ? String() : stats.front();
}

double baseOf(const Value& record) { return record["config"]["attr"][statOf(record)].toNumber(0); }

}

void ModelGodMain::clear()
{
    // Dropping m_config below makes the next getAllGodConfig read the constants again; the tab
    // numbers and select_id are kept.
    initData();
    playingGet_mc = false;
    m_config = {};
}

// Tables

Value ModelGodMain::getAllGodConfig()
{
    if (m_config.isNone())
        m_config = systemConstant("god");
    return m_config;
}

Value ModelGodMain::getGodConfigById(const String& gid) const
{
    if (const Value row = gameModel().cfg_God[gid]; row.isRecord())
        return row;
    Tools::debug({ "配置里面没有" + gid + "的数据！" });
    return Value::record();
}

Value ModelGodMain::getGodAvtByGId(const String& gid) const { return gameModel().cfg_God[gid]["avatar"]; }

Value ModelGodMain::getConfigGodsByAId(const String& aid) const
{
    return gameModel().cfg_Avatar[aid]["gods"];
}

String ModelGodMain::shownHero(const String& aid)
{
    return aid == "A900" || aid == "A910" ? userModel().leader : aid;
}

// What the player has

Value ModelGodMain::recordOf(const String& gid) const
{
    return Value::record({ { "god_id", gid }, { "god_lv", starOf(gid) },
        { "god_own", checkUserOwnGodById(gid) ? 1 : 0 }, { "config", getGodConfigById(gid) } });
}

Value ModelGodMain::getOwnGodArr() const
{
    const Value records = Value::list();
    for (const String& gid : owned().keys())
        records.push(recordOf(gid));
    return sorted(records);
}

Value ModelGodMain::getUserGodsByAId(const String& aid) const
{
    const Value records = Value::list();
    for (const Value& gid : getConfigGodsByAId(aid).items())
        records.push(recordOf(gid.toText()));
    if (records.isEmpty())
        Tools::debug({ "-----aid:" + aid + "配置中没有添加这个英雄对应的神器！-----" });
    return sorted(records);
}

std::vector<String> ModelGodMain::getAvatarGodsByAId(const String& aid) const
{
    if (aid.starts_with('W'))
        return {};
    std::vector<String> ids;
    for (const Value& gid : getConfigGodsByAId(aid).items()) {
        if (checkUserOwnGodById(gid.toText()))
            ids.push_back(gid.toText());
    }
    return ids;
}

int ModelGodMain::getGodMaxLvByAId(const String& aid) const
{
    int highest = 0;
    for (const String& gid : getAvatarGodsByAId(aid))
        highest = std::max(highest, starOf(gid));
    return highest;
}

bool ModelGodMain::checkUserOwnGodById(const String& gid) const { return owned().has(gid); }

int ModelGodMain::checkOwnGodNum() const { return owned().size(); }

int ModelGodMain::getStoneNumGet()
{
    // price is a pair [item id, costs]; price_up has the same form.
    return std::max(userModel().getItemCountById(getAllGodConfig()["price"][0].toText()), 0);
}

int ModelGodMain::getStoneNumStar()
{
    return std::max(userModel().getItemCountById(getAllGodConfig()["price_up"][0].toText()), 0);
}

int ModelGodMain::pageOf(const Value& records, const String& gid)
{
    for (int page = 0; page < records.size(); ++page) {
        if (records[page]["god_id"].textView() == gid)
            return page;
    }
    return 0;
}

// Rules

bool ModelGodMain::checkCanGoCast() { return checkOwnGodNum() < getAllGodConfig()["price"][1].size(); }

bool ModelGodMain::checkOwnAvtHaveAllGods() const
{
    for (const String& hero : userModel().avatars.keys()) {
        for (const Value& gid : getConfigGodsByAId(hero).items()) {
            if (!checkUserOwnGodById(gid.toText()))
                return false;
        }
    }
    return true;
}

// The costs go by the number already owned: with 3 artifacts the next one costs entry 3 of the
// list, the fourth.
int ModelGodMain::summonCost() { return getAllGodConfig()["price"][1][checkOwnGodNum()].toInt(); }

int ModelGodMain::maxStar() { return getAllGodConfig()["price_up"][1].size(); }

int ModelGodMain::starCost(const Value& record)
{
    // Entry god_lv pays for the step from that star to the next. A fraction is rounded up: 30 ×
    // 1.25 = 37.5 costs 38.
    const double base = getAllGodConfig()["price_up"][1][record["god_lv"]].toNumber(0);
    // 50 × 1.1 is a little more than 55.
    return numberToInt(std::ceil(roundTo(base * record["config"]["price_up"].toNumber(0), 6)));
}

int ModelGodMain::recastPrice(const Value& record)
{
    // The price depends on the stars of the artifact given away: a factor of 1.5 and a coin value
    // of 2000 make 3000.
    const double factor = getAllGodConfig()["recast"][record["god_lv"]].toNumber(0);
    return numberToInt(roundTo(factor * record["config"]["coin"].toNumber(0), 6));
}

std::optional<String> ModelGodMain::summonRefusal()
{
    // With none left summonCost() is 0 and the stone count is at least 0, so this test lets it
    // through and the next one gives the right reason.
    if (summonCost() > getStoneNumGet())
        return msg(kTooFewStones);
    if (!checkCanGoCast())
        return msg(kNoneLeft);
    if (checkOwnAvtHaveAllGods())
        return msg(kHeroesHaveAll);
    return {};
}

std::optional<String> ModelGodMain::starRefusal(const Value& record)
{
    const int star = record["god_lv"].toInt();
    if (star >= maxStar())
        return msg(kAllStars);
    // Integer division: level 25 gives 2, so star 2 is refused with level 30 in the message, while
    // star 1 passes this test.
    if (userModel().lv / kLevelsPerStar <= star)
        return msg(kLevelTooLow, { (star + 1) * kLevelsPerStar });
    if (starCost(record) > getStoneNumStar())
        return msg(kTooFewStones);
    return {};
}

// Texts

String ModelGodMain::getAttarsInfo(double base, double multiplier)
{
    // A share becomes a percentage with one decimal: 0.05 × 1.2 gives 6.0%.
    return fixedText(base * multiplier * 100, 1) + "%";
}

String ModelGodMain::statName(const Value& record) { return ModelDragon::desc_msg(statOf(record)); }

String ModelGodMain::bonusText(const Value& record, int star)
{
    return getAttarsInfo(baseOf(record), starFactor(star));
}

String ModelGodMain::gainText(const Value& record)
{
    // The gain is the difference of two factors: base 0.05 with 1.2 now and 1.5 next gives 0.05 ×
    // 0.3, or 1.5%.
    const int star = record["god_lv"].toInt();
    return getAttarsInfo(baseOf(record), starFactor(star + 1) - starFactor(star));
}
