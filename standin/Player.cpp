/*
 * Keeps the present player's record and notes, shares them with the ledger and gathers what has
 * changed for the client. gain() and pay() sort an id into a currency, the bag, a hero, energy or
 * experience, and mark it as changed; syn() turns the marks into a delta and clears them. begin(),
 * enter(), createRole() and grow() end with a syn() whose result is dropped, so the next delta
 * starts empty. Energy is stored as a time from which it grows, not as an amount. attempt() puts
 * record, notes and marks back when a change is refused.
 */
#include "standin/Player.h"

#include "game/utils/RangeKeys.h"
#include "platform/app/Clock.h"
#include "standin/Feature.h"
#include "standin/World.h"

namespace {

constexpr const char* kNobody = "guest"; // Before the first login.
constexpr int kStartGold = 5000, kStartCoins = 200;
constexpr int kGrownLevel = 45, kGrownVipLevel = 5, kGrownHeroLevel = 40;
constexpr int kGrownGold = 2'000'000, kGrownAmount = 30'000;
constexpr const char* kGrownHeroes[] { "A001", "A002", "A003", "A004", "A005", "A006", "A007", "A008", "A009",
    "A010", "A011", "A012", "A013", "A014" };

struct Currency {
    std::string_view id;
    int shortage; // The message that says so.
};
constexpr Currency kCurrencies[] { { "gold", 20256 }, { "coin", 20257 }, { "mark", 10143 }, { "soul", 20748 },
    { "hell_token", 21128 }, { "horcrux_money", 20255 } };
constexpr int kNoItems = 20255;

const Currency* findCurrency(std::string_view id)
{
    const auto place = std::ranges::find(kCurrencies, id, &Currency::id);
    return place == std::end(kCurrencies) ? nullptr : place;
}

int today(const Player& player)
{
    const CalendarTime day = player.dayOf(Clock::now());
    // 5 March 2024 becomes 20240305, which nightsBetween() takes apart again by division and
    // remainder.
    return (day.year * 100 + day.month) * 100 + day.day;
}

// Dates are like those of today().
int nightsBetween(int first, int last)
{
    // Counting from noon to noon and rounding keeps a day of 23 or 25 hours as one: 23 / 24 is
    // 0.96 and rounds to 1.
    const auto noon = [](int date) {
        return Clock::instant({ date / 10'000, date / 100 % 100, date % 100, 12, 0, 0, 0, 0 });
    };
    return static_cast<int>(std::lround((noon(last) - noon(first)) / 86'400'000));
}

// What a level needs: a fixed number for the first ones, then a curve.
int levelNeed(const Value& fixed, const Value& curve, int lv)
{
    // The fixed numbers stand under the level to be reached, not the present one. Without one the
    // curve counts: with 2, 10 and 5, level 3 needs 2 * 9 + 10 * 3 + 5 = 53.
    if (const Value need = fixed[lv + 1])
        return need.toInt();
    return curve[0].toInt() * lv * lv + curve[1].toInt() * lv + curve[2].toInt();
}

}

Player::Player(Value tables)
    : m_tables(std::move(tables))
{
    begin(kNobody, "1-01");
}

void Player::begin(const String& account, const String& zone)
{
    const double now = Clock::now();
    m_record = Value::record({
        { "uid", account == kNobody ? String("10001") : ledger.uid(account) },
        { "zone", zone },
        { "pf", "local" },
        { "session_key", account },
        { "sessionid", "standin" + numberToText(now) },
        { "name", "" },
        { "leader", "" },
        { "lv", 1 },
        { "exp", 0 },
        { "vip_lv", 0 },
        { "vip_exp", 0 },
        { "gold", kStartGold },
        { "coin", kStartCoins },
        { "mark", 0 },
        { "soul", 0 },
        { "hell_token", 0 },
        { "horcrux_money", 0 },
        { "energy", Value::date(now - 1e9) }, // Long enough ago to be full.
        { "add_time", Value::date(now) },
        { "login_time", Value::date(now) },
        { "avatars", Value::record() },
        { "bag", Value::record() },
        { "task", Value::record() },
        { "records", Value::record() },
        { "pf_info", Value::record() },
        { "attrs", Value::record({ { "energy_extra", 0 } }) },
    });
    notes = Value::record({ { "day", today(*this) } });
    // Both values were just replaced, so the ledger has to get the new ones. As they are shared,
    // what the features add next reaches it too.
    noteInLedger();
    Feature::changeAll(*this, &Feature::Share::begin);
    syn();
}

void Player::noteInLedger()
{
    // The guest has no account, so nothing of that player is kept.
    if (const String account = m_record["session_key"].toText(); account != kNobody)
        ledger.roles(account).set(
            m_record["zone"], Value::record({ { "record", m_record }, { "notes", notes } }));
}

void Player::enter(const String& account, const String& zone)
{
    if (const Value role = ledger.roles(account)[zone];
        role["record"].isRecord() && role["notes"].isRecord()) {
        m_record = role["record"];
        notes = role["notes"];
        checkDay();
    } else {
        begin(account, zone);
    }
    // A role without a leader was begun but never created, and counts as none here.
    if (beginsGrown && m_record["leader"].isEmpty())
        grow();
    syn();
}

CalendarTime Player::dayOf(double ms) const { return World::dayOf(m_tables, ms); }

bool Player::isNewDay() const { return notes["day"] != today(*this); }

void Player::checkDay()
{
    if (!isNewDay())
        return;
    // At least one night, even when the clock was set back and the difference is negative. It is
    // set before the features run, since they may read it.
    nightsPassed = std::max(nightsBetween(notes["day"].toInt(), today(*this)), 1);
    notes.set("day", today(*this));
    Feature::changeAll(*this, &Feature::Share::newDay);
}

Value Player::attempt(const std::function<Value()>& change)
{
    // Deep copies, because the change works on the shared values themselves.
    const Value record = m_record.copyValues(), noted = notes.copyValues();
    const auto changed = std::tuple(m_fields, m_items, m_heroes, m_recruits);
    try {
        return change();
    } catch (const Refusal&) {
        m_record = record;
        notes = noted;
        std::tie(m_fields, m_items, m_heroes, m_recruits) = changed;
        // The ledger still holds the values that the failed change has touched; this points it to
        // the restored ones.
        noteInLedger();
        throw;
    }
}

void Player::createRole(const String& name, const String& leader)
{
    m_record.set("name", name);
    m_record.set("leader", leader);
    attrs().set("portrait", leader);
    gain(leader, 1);
    syn();
}

void Player::grow()
{
    createRole("阿灯", "A900");
    m_record.set("lv", kGrownLevel);
    // Experience rather than a level is given, and gainVipExp() raises the level from it.
    gain("vip_exp", m_tables["vip"][kGrownVipLevel]["need_exp"].toInt());
    // This comes on top of what begin() gave: an untouched 5000 gold become 2,005,000.
    for (const Currency& currency : kCurrencies)
        gain(String(currency.id), currency.id == "gold" ? kGrownGold : kGrownAmount);
    for (const char* id : kGrownHeroes)
        gain(id, 1);
    for (const auto& [id, own] : m_record["avatars"].entries())
        own.set("lv", kGrownHeroLevel);
    Feature::changeAll(*this, &Feature::Share::grow);
    syn();
}

int Player::chance(int below)
{
    // With nothing to choose from, the answer is 0 and no number is drawn.
    return below > 0 ? static_cast<int>(m_chance() % static_cast<unsigned>(below)) : 0;
}

int Player::count(const String& id) const
{
    // Only currencies and bag items are counted here, so pay() works for these two kinds of id.
    return findCurrency(id) ? m_record[id].toInt() : m_record["bag"][id].toInt();
}

void Player::set(const String& key, Value value)
{
    m_record.set(key, std::move(value));
    m_fields.insert(key);
}

void Player::gain(const Value& counts)
{
    for (const auto& [id, count] : counts.entries())
        gain(id.toText(), count.toInt());
}

void Player::gain(const String& id, int count)
{
    if (findCurrency(id)) {
        set(id, m_record[id].toInt() + count);
    } else if (id == "exp") {
        gainExp(count);
    } else if (id == "vip_exp") {
        gainVipExp(count);
    } else if (id == "vip_lv") {
        // Here count is the level to reach, not a number of levels. If it needs 500 and the player
        // has 300, 200 are added; one who is past it gets 0.
        const int missing = m_tables["vip"][count]["need_exp"].toInt() - m_record["vip_exp"].toInt();
        gainVipExp(std::max(missing, 0));
    } else if (id == "energy") {
        // Gained energy is kept apart from the part that grows with time, so the maximum does not
        // cut it off.
        m_record["attrs"].set("energy_extra", m_record["attrs"]["energy_extra"].toInt() + count);
        m_fields.insert("energy");
    } else if (id.starts_with('A')) {
        // The count plays no part: a call brings one hero, or the fragments for one.
        gainHero(id);
    } else {
        m_record["bag"].set(id, m_record["bag"][id].toInt() + count);
        m_items.insert(id);
    }
}

void Player::pay(const String& id, int count)
{
    assert(count >= 0);
    // Checked before anything is taken, so a refused payment of a single id changes nothing.
    if (this->count(id) < count) {
        const Currency* currency = findCurrency(id);
        throw Refusal { currency ? currency->shortage : kNoItems };
    }
    if (count > 0)
        gain(id, -count);
    if (id == "coin")
        coinsSpent += count;
}

void Player::pay(const Value& counts)
{
    // Paid one by one: when a later id is refused, the earlier ones are already gone, and only
    // attempt() brings them back.
    for (const auto& [id, count] : counts.entries())
        pay(id.toText(), count.toInt());
}

void Player::gainExp(int exp)
{
    const Value fixed = constant("up_exp"), curve = constant("exp_config");
    const int before = this->lv();
    int lv = before;
    int have = m_record["exp"].toInt() + exp;
    // Each level uses up its need. With needs of 100 and 150, 300 points at level 1 leave 200 at
    // level 2 and 50 at level 3. The fourth number of the curve is the last level.
    for (int need = levelNeed(fixed, curve, lv); have >= need && lv < curve[3].toInt();
         need = levelNeed(fixed, curve, lv)) {
        have -= need;
        ++lv;
    }
    if (lv > before) {
        // Has to run while the record still holds the old level, as energyMax() depends on it.
        // Afterwards a long full bar would fill the larger one at once.
        forgetFullTime(); // What the new levels hold on top of that has yet to come.
        const Value energy = entryInRange(constant("energy_add"), before); // For each level, by the old one.
        gain("energy", (lv - before) * (energy ? energy : constant("energy_config")[5]).toInt());
    }
    set("lv", lv);
    set("exp", std::min(have, levelNeed(fixed, curve, lv))); // It is full at the last level.
}

void Player::gainVipExp(int exp)
{
    const int have = m_record["vip_exp"].toInt() + exp;
    int lv = m_record["vip_lv"].toInt();
    // VIP experience is a running total that levels do not use up, unlike in gainExp(). The check
    // for a next row ends the climb at the last level.
    while (m_tables["vip"].has(lv + 1) && have >= m_tables["vip"][lv + 1]["need_exp"].toInt())
        ++lv;
    set("vip_exp", have);
    set("vip_lv", lv);
}

void Player::gainHero(const String& id)
{
    const Value row = m_tables["avatar"][id];
    if (row.isNone())
        throw Refusal { kNoItems };
    const int star = row["starMin"].toInt();
    if (hero(id)) { // A second one becomes fragments.
        // The item and its number come from the tables, the number by the star with which this
        // hero starts.
        gain(row["starNeed"].toText(), constant("star_fragment")[star][2].toInt());
        return;
    }
    m_record["avatars"].set(id,
        Value::record({ { "lv", 1 }, { "exp", 0 }, { "star", star }, { "rank", 0 }, { "god", 0 },
            { "turn", 0 }, { "turns", Value::list({ 1, 0 }) }, { "skills", Value::list({ 1, 0, 0, 0, 0 }) },
            { "s_rank", Value::list({ 0, 0, 0, 0, 0, 0, 0, 0 }) } }));
    heroChanged(id);
    m_recruits.insert(id);
}

int Player::heroNeed(int lv) const
{
    return levelNeed(constant("avatar_up_exp"), constant("avatar_exp_config"), lv);
}

void Player::trainTeam(const Value& team, int exp)
{
    // The larger of the two counts: with 40 in the table, heroes stop at 40 for a player of level
    // 30, and at 50 for one of level 50.
    const int cap = std::max(lv(), constant("avatar_exp_config")[3].toInt());
    for (const Value& row : team.items())
        for (const Value& id : row.items()) {
            const Value own = hero(id.toText());
            // A line-up may name heroes whom the player does not own; they learn nothing.
            if (own.isNone())
                continue;
            int lv = own["lv"].toInt();
            int have = own["exp"].toInt() + exp;
            for (; lv < cap && have >= heroNeed(lv); ++lv)
                have -= heroNeed(lv);
            own.set("lv", lv);
            // At the cap the experience stops at one full level, so the hero rises with the next
            // gain once the cap is higher.
            own.set("exp", std::min(have, heroNeed(lv)));
            heroChanged(id.toText());
        }
}

// Milliseconds for one point, from a table value in minutes.
double Player::energyPeriod() const { return constant("energy_config")[2].toNumber(1) * 60'000; }

int Player::energyMax() const
{
    return constant("energy_config")[0].toInt() + lv() * constant("energy_config")[1].toInt();
}

int Player::energy() const
{
    // The stored date is when the growing part was at zero. At 6 minutes a point, a date 60
    // minutes ago means 10 points; the extra ones are added after the limit.
    const double grown = (Clock::now() - m_record["energy"].dateMs()) / energyPeriod();
    return std::min(numberToInt(grown), energyMax()) + attrs()["energy_extra"].toInt();
}

void Player::forgetFullTime()
{
    // The earliest date that still matters. With a maximum of 60 and 6 minutes a point, a date
    // 1000 minutes back moves to 360 minutes back, and a later one stays.
    const double full = Clock::now() - energyMax() * energyPeriod();
    set("energy", Value::date(std::max(m_record["energy"].dateMs(), full)));
}

void Player::spendEnergy(int count)
{
    if (energy() < count)
        throw Refusal { kOwnText, "体力不足，歇一会儿再来吧。" };
    // Extra energy goes first. To spend 10 with 4 extra, the date moves on by 6 points, or 36
    // minutes at 6 minutes each.
    const int extra = std::min(count, attrs()["energy_extra"].toInt());
    attrs().set("energy_extra", attrs()["energy_extra"].toInt() - extra);
    // Without this, a date far in the past would still mean a full bar after the shift below, and
    // the energy would cost nothing.
    forgetFullTime();
    set("energy", Value::date(m_record["energy"].dateMs() + (count - extra) * energyPeriod()));
}

Value Player::syn()
{
    const Value delta = Value::record();
    const auto take = [&](std::string_view key) { delta.set(key, m_record[key]); };
    // Each set is emptied as it is read, so a change is told once and a result that is dropped is
    // lost to the client.
    for (const String& key : std::exchange(m_fields, {}))
        take(key);
    // Level and experience go out as a pair, even when only one of them was marked.
    if (delta.has("exp") || delta.has("lv")) {
        take("exp");
        take("lv");
    }
    if (delta.has("vip_exp") || delta.has("vip_lv")) {
        take("vip_exp");
        take("vip_lv");
    }
    if (delta.has("energy"))
        delta.set("energy_extra", attrs()["energy_extra"]);
    if (!m_items.empty())
        delta.set("bag", Value::record());
    // These are the present counts, not differences, so an item that is used up goes out as 0.
    for (const String& id : std::exchange(m_items, {}))
        delta["bag"].set(id, m_record["bag"][id]);
    if (!m_heroes.empty())
        delta.set("avatars", Value::record());
    for (const String& id : std::exchange(m_heroes, {}))
        delta["avatars"].set(id, hero(id));
    if (!m_recruits.empty()) // The client's list of rewards names these.
        delta.set("avatar", Value::record());
    for (const String& id : std::exchange(m_recruits, {}))
        delta["avatar"].set(id, 1);
    return delta;
}
