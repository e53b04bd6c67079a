/*
 * Serves the requests that recruit heroes and raise their stars, equipment, ranks, skills and
 * experience, and keeps the store of skill points. Handlers for a recruited hero fetch its record
 * through ownHero and change it in place; the answers carry what player.syn() gives. Equipment and
 * rank lean on one another: the slots must be a tier ahead before a paid rankUp lets the rank
 * follow. Skill points are stored with the time they were counted from, so settlePoints has to run
 * before they are read, spent or added to.
 */
#include "platform/app/Clock.h"
#include "standin/Battle.h"
#include "standin/Feature.h"

// Recruiting heroes, and every way in which they grow.
namespace {

constexpr int kTopStar = 20137, kTopRank = 10029, kEquipmentLacking = 10191, kNoMaterials = 20255,
              kAtHeroLevel = 20768, kNoMoreToday = 30083;
constexpr double kGraceMs = 2000; // The client's countdown is in whole seconds.
constexpr int kFragments = 0, kGold = 3; // Columns of "star_fragment".

Value synced(Player& player) { return Value::record({ { "syn_data", player.syn() } }); }

// For changing it.
Value ownHero(Player& player, const Value& id)
{
    const Value own = player.hero(id.toText());
    if (own.isNone())
        throw Refusal { kOwnText, "这位英雄还没有招募。" };
    player.heroChanged(id.toText());
    // This is the player's own record and not a copy, so what a caller sets on it needs no writing
    // back.
    return own;
}

Value configOf(const Player& player, const Value& id) { return player.tables()["avatar"][id]; }

void addOne(const Value& holder, const Value& key) { holder.set(key, holder[key].toInt() + 1); }

// Takes the price of reaching one star. The row with that star's number holds it, and a star
// without a row lies past the top, which is how the upper limit is found.
void payStar(Player& player, const Value& id, int star)
{
    const Value row = player.constant("star_fragment")[star];
    if (row.isNone())
        throw Refusal { kTopStar };
    player.pay(configOf(player, id)["starNeed"].toText(), row[kFragments].toInt());
    player.pay("gold", row[kGold].toInt());
}

Value recruit(Player& player, const Value& params)
{
    const Value id = params["aid"];
    if (configOf(player, id).isNone() || player.hero(id.toText()))
        throw Refusal { kOwnText, "这位英雄不能招募。" };
    // The price covers the stars from 0 up to and including starMin: with a starMin of 2, rows 0,
    // 1 and 2 are paid.
    for (int star = 0; star <= configOf(player, id)["starMin"].toInt(); ++star)
        payStar(player, id, star);
    player.gain(id.toText(), 1);
    return synced(player);
}

Value starUp(Player& player, const Value& params)
{
    const Value own = ownHero(player, params["aid"]);
    // Raised first because payStar wants the star to be reached: a hero going from 2 to 3 stars
    // pays row 3.
    addOne(own, "star");
    payStar(player, params["aid"], own["star"].toInt());
    return synced(player);
}

// Equipment and ranks

bool isComplete(const Value& own, int slot) { return own["s_rank"][slot].toInt() > own["rank"].toInt(); }

// The tier is the one the slot stands at now, so the row tells what it takes to leave that tier.
Value materialsOf(const Player& player, const Value& id, int slot, int tier)
{
    return player.tables()["equip"][configOf(player, id)["equip"][slot]][tier]["need"];
}

// Lifts one slot by one tier, or returns false with nothing paid. Callers turn false into their
// own refusal; a hero who is not recruited still throws, from ownHero.
bool tryToMake(Player& player, const Value& id, int slot)
{
    const Value own = ownHero(player, id);
    // A negative slot is what equipUp passes when the item is not among this hero's equipment. A
    // slot already ahead of the rank has to wait for rankUp: at rank 2, tier 2 can be raised and
    // tier 3 cannot.
    if (slot < 0 || isComplete(own, slot))
        return false;
    const Value need = materialsOf(player, id, slot, own["s_rank"][slot].toInt());
    // The whole list is checked before the payment, so a shortage of the last material does not
    // cost the first ones.
    for (const auto& [item, count] : need.entries())
        if (player.count(item.toText()) < count.toInt())
            return false;
    player.pay(need);
    addOne(own["s_rank"], slot);
    return true;
}

Value equipUp(Player& player, const Value& params)
{
    if (!tryToMake(player, params["aid"], configOf(player, params["aid"])["equip"].indexOf(params["eid"])))
        throw Refusal { kNoMaterials };
    return synced(player);
}

Value equipUpAll(Player& player, const Value& params)
{
    const Value made = Value::list();
    // The order in "equip_up" matters when slots need the same material: the earlier slot uses it
    // up, and a later one is then skipped without failing the request.
    for (const Value& slot : player.constant("equip_up").items())
        if (tryToMake(player, params["aid"], slot.toInt()))
            made.push(slot);
    if (made.isEmpty())
        throw Refusal { kNoMaterials };
    return Value::record({ { "syn_data", player.syn() }, { "e_index", made } });
}

// Also starts the skills that the rank unlocks. Only those still at level 0 get their first level,
// so skills that were already raised keep theirs, and calling it again with the same rank does no
// harm.
void setRank(const Player& player, const Value& own, int rank)
{
    own.set("rank", rank);
    for (const auto& [skill, needed] : player.constant("skill_unlock_rank").entries())
        if (rank >= needed.toInt() && own["skills"][skill].toInt() == 0)
            own["skills"].set(skill, player.constant("skill_init_lv")[skill]);
}

Value rankUp(Player& player, const Value& params)
{
    const Value own = ownHero(player, params["aid"]);
    const int rank = own["rank"].toInt();
    if (rank >= player.constant("rank_max").toInt())
        throw Refusal { kTopRank };
    if (params.has("sign")) { // The end of a trial, which is fought in place of paying.
        // A won trial adds 1 and a lost one adds 0. The checks of equipment, level and gold below
        // are passed over, but the top rank above holds for trials too.
        setRank(player, own, rank + (params["sign"] == kWin));
        return synced(player);
    }
    // After the rise the same slots count as incomplete again: tier 3 is ahead of rank 2, but not
    // of rank 3.
    for (int slot = 0; slot < own["s_rank"].size(); ++slot)
        if (!isComplete(own, slot))
            throw Refusal { kEquipmentLacking };
    // Rows are looked up by the rank being left, so a hero at rank 2 pays row 2 to reach rank 3.
    const Value row = player.tables()["rank"][configOf(player, params["aid"])["ranks"]][rank];
    if (own["lv"].toInt() < row["lv"].toInt())
        throw Refusal { kOwnText, "英雄的等级还不够。" };
    player.pay("gold", row["gold"].toInt());
    player.pay(row["need"]);
    setRank(player, own, rank + 1);
    return synced(player);
}

// Skills

int pointsCap(const Player& player)
{
    return player.constant("skill_point")["max"].toInt() + player.vip()["skill_point_add"].toInt();
}

// Brings the stored points up to now: those that came back with time, and those of new team levels.
Value settlePoints(Player& player)
{
    const Value rules = player.constant("skill_point"), stored = player.attrs()["skill_point_add"];
    const double period = rules["add_interval"].toNumber(1) * 60'000, now = Clock::now();
    const int cap = pointsCap(player);
    // The grace lets a point count that the client already shows. With a period of 6 minutes,
    // 358.5 seconds plus 2 give one point. The stored time may then lie a little ahead of now, and
    // the lower bound of 0 keeps that from taking points away.
    const int grown = std::max(numberToInt((now + kGraceMs - stored["t"].dateMs()) / period), 0);
    const int levelBefore = player.notes["skillPointLevel"].toInt();
    // Adds the gift for each team level since the last settling. The limit is tested before a gift
    // and does not cut it: with a limit of 20 and gifts of 5, 18 points become 23, and the next
    // level adds nothing.
    const auto granted = [&](int points) {
        for (int lv = levelBefore; lv < player.lv(); ++lv)
            if (rules["lv_recover"] && points < rules["lv_add_max"].toInt())
                points += rules["lv_add"].toInt();
        return points;
    };
    const int before = stored["n"].toInt();
    // Points above the cap, such as bought ones, are kept, though time adds no more to them. Both
    // ways are tried because recovery can cost a gift: with the limit and gift at 20 and 5, 19
    // points become 24, but one recovered point makes 20 and ends the gifts. The larger result
    // stands.
    const int points = std::max(granted(before), granted(std::max(before, std::min(before + grown, cap))));
    player.notes.set("skillPointLevel", player.lv());
    const bool startsAnew = points >= cap || levelBefore < player.lv();
    // Below the cap the time moves on by whole recovered points, so a point that is half recovered
    // is not lost. At the cap, or after a new level, counting starts from now.
    stored.set("t", Value::date(startsAnew ? now : stored["t"].dateMs() + grown * period));
    stored.set("n", points);
    return stored;
}

int skillCost(const Player& player, int lv)
{
    // Bands must stand in rising order, since only the upper end of a range is read and the first
    // that fits wins: "1-10" gives 10. Text without a dash is read whole, as find's npos plus 1 is
    // 0. A band with 100 and 50 asks 450 at level 4.
    for (const Value& band : player.constant("skill_up").items()) {
        const String range = band[0].toText();
        if (lv <= Value(range.substr(range.find('-') + 1)).toInt())
            return band[1][0].toInt() * lv + band[1][1].toInt();
    }
    throw Refusal { kAtHeroLevel };
}

Value raiseSkill(Player& player, const Value& params)
{
    // Settled before the checks, so points that came back since the last request can be spent. The
    // result is the stored record itself, and lowering "n" below changes the player's store.
    const Value own = ownHero(player, params["aid"]), points = settlePoints(player);
    const int lv = own["skills"][params["index"]].toInt();
    if (lv <= 0)
        throw Refusal { kOwnText, "这个技能还没有学会。" };
    // A skill may reach the hero's level but not pass it.
    if (lv >= own["lv"].toInt())
        throw Refusal { kAtHeroLevel };
    if (points["n"].toInt() <= 0)
        throw Refusal { kOwnText, "技能点不足，歇一会儿就会恢复。" };
    player.pay("gold", skillCost(player, lv));
    points.set("n", points["n"].toInt() - 1);
    addOne(own["skills"], params["index"]);
    return Value::record({ { "syn_data", player.syn() }, { "skill_point_add", points } });
}

Value buyPoints(Player& player, const Value&)
{
    const Value rules = player.constant("skill_point"), points = settlePoints(player);
    const int made = player.attrs()["skill_point_buy"].toInt();
    if (made >= rules["buy_count"].toInt() + player.vip()["skill_point_buy"].toInt())
        throw Refusal { kNoMoreToday };
    // The list is read by the purchases already made today: with three prices, the fourth purchase
    // has made at 3 and goes over to the formula, with 3 as its factor.
    player.pay("coin",
        made < rules["price"].size() ? rules["price"][made].toInt()
                                     : rules["price_c"][0].toInt() * made + rules["price_c"][1].toInt());
    // The cap is not applied here; settlePoints leaves a surplus alone.
    points.set("n", points["n"].toInt() + rules["buy_add"].toInt());
    player.attrs().set("skill_point_buy", made + 1);
    return Value::record(
        { { "syn_data", player.syn() }, { "skill_point_add", points }, { "skill_point_buy", made + 1 } });
}

// Experience

// A bar that is exactly full stays on its level, as the client shows it beforehand.
void addExp(const Player& player, const Value& own, int64_t exp)
{
    // Heroes may rise to the team's level, or to the configured one if that is higher.
    const int cap = std::max(player.lv(), player.constant("avatar_exp_config")[3].toInt());
    int lv = own["lv"].toInt();
    // With 100 needed, 100 stays as a full bar on the level, while 101 gives the next level with
    // 1.
    for (exp += own["exp"].toInt(); lv < cap && exp > player.heroNeed(lv); ++lv)
        exp -= player.heroNeed(lv);
    own.set("lv", lv);
    // At the cap, the experience beyond a full bar is dropped.
    own.set("exp", std::min<int64_t>(exp, player.heroNeed(lv)));
}

Value feed(Player& player, const Value& params)
{
    const Value effect = player.tables()["consumables"][params["cid"]]["effect"];
    for (const auto& [id, count] : params["info"].entries()) {
        // Tested before the payment, so that a count of zero or less does not reach pay.
        if (effect[0] != "exp" || count.toInt() <= 0)
            throw Refusal { kOwnText, "这样东西不能给英雄用。" };
        player.pay(params["cid"].toText(), count.toInt());
        // Multiplied in 64 bits, as a large count of a rich item could overflow an int.
        addExp(player, ownHero(player, id), int64_t { effect[1].toInt() } * count.toInt());
    }
    return synced(player);
}

// Players

void fillPoints(Player& player)
{
    player.attrs().set(
        "skill_point_add", Value::record({ { "n", pointsCap(player) }, { "t", Value::date(Clock::now()) } }));
    // Notes the level along with the points; otherwise settlePoints would grant gifts for levels
    // the player already had.
    player.notes.set("skillPointLevel", player.lv());
}

void startDay(Player& player) { player.attrs().set("skill_point_buy", 0); }

// The client adds the points of a new level at once.
void notice(Player& player, const Deed&)
{
    if (player.notes["skillPointLevel"].toInt() < player.lv())
        settlePoints(player);
}

void begin(Player& player)
{
    fillPoints(player);
    startDay(player);
}

// The leader can grow in every way at once; the others stand at all ranks, with what they can make or lack.
void grow(Player& player)
{
    constexpr int kLeaderRank = 5, kLowestRank = 2, kLeaderStars = 3, kHighestStar = 5, kSkillLevel = 20;
    constexpr std::pair<const char*, int> kStock[] { { "I4001", 120 }, { "I4002", 60 }, { "I4003", 25 },
        { "I4004", 8 }, { "I4301", 60 }, { "I2900", 120 }, { "I2001", 64 }, { "I2002", 12 }, { "I2003", 160 },
        { "I2015", 12 }, { "I2016", 6 }, { "I2017", 4 }, { "I2018", 2 } };
    const Value leader = player.record()["leader"];
    int place = 0;
    for (const auto& [id, own] : player.record()["avatars"].entries()) {
        // The place counts heroes other than the leader, from 1. Places 1 and 2 get rank 6, place
        // 3 gets 5, place 6 gets 4, and from place 12 on it stays at 2.
        const int rank = id == leader ? kLeaderRank : std::max(kLeaderRank + 1 - ++place / 3, kLowestRank);
        setRank(player, own, rank);
        own.set("star",
            id == leader ? kLeaderStars : std::max(own["star"].toInt(), kHighestStar - (place + 1) % 4));
        for (int slot = 0; slot < own["s_rank"].size(); ++slot) {
            // The first slots, as many as the place's remainder by 4, are a tier ahead: at place
            // 6, slots 0 and 1 are complete and the others still to be made.
            own["s_rank"].set(slot, rank + (slot < place % 4));
            if (id == leader)
                player.gain(materialsOf(player, id, slot, rank));
        }
        // Comes after setRank, which has given the unlocked skills their first level; those still
        // at 0 stay locked.
        for (const auto& [skill, lv] : own["skills"].entries())
            own["skills"].set(skill, lv.toInt() > 0 ? kSkillLevel : 0);
    }
    for (const auto& [item, count] : kStock)
        player.gain(item, count);
    fillPoints(player);
}

const Feature kHeroes { {
                            { "user.avatar_unlock", recruit },
                            { "user.avatar_star_up", starUp },
                            { "user.equip_up", equipUp },
                            { "user.equip_up_all", equipUpAll },
                            { "user.rank_up", rankUp },
                            { "user.skill_point_use", raiseSkill },
                            { "user.skill_point_buy", buyPoints },
                            { "user.consumables_add_exp", feed },
                        },
    { .begin = begin, .grow = grow, .newDay = startDay, .notice = notice } };

}
