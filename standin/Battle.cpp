#include "standin/Battle.h"

#include <random>

namespace {

void addArtifacts(const Player& player, const Value& hero, const Value& record)
{
    for (const Value& id : hero["gods"].items()) {
        const Value star = player.attrs()["god"][id];
        if (star.isNone())
            continue;
        const double factor = player.constant("god")["attr"][star].toNumber(0);
        for (const auto& [stat, share] : player.tables()["god"][id]["attr"].entries())
            record.set(stat, record[stat].toNumber(0) * (1 + share.toNumber() * factor));
        record.set("god", std::max(record["god"].toInt(), star.toInt()));
    }
}

// Health, attack and defence grow with the level along the unit's three talents.
Value unit(const Player& player, const String& id, const Value& own, int lv)
{
    const Value row = player.tables()[id.starts_with('W') ? "warrior" : "avatar"][id];
    const double body = row["p3"].toNumber(2), blade = row["p1"].toNumber(2), lamp = row["p2"].toNumber(2);
    const Value record = Value::record({ { "id", id }, { "res", row["res"].toText(id) }, { "lv", lv },
        { "star", own["star"].toInt() }, { "rank", own["rank"].toInt() }, { "god", own["god"].toInt() },
        { "boss", 0 }, { "hpp", 1000 }, { "mpp", 0 } });
    const Value skills = Value::list();
    for (int skill = 1; skill < row["skills"].size(); ++skill)
        skills.push(own.isNone() ? Value(lv) : Value(own["skills"][skill - 1].toInt()));
    record.set("skills", skills);
    for (const char* attribute : { "hp1", "hp2", "mp0", "mp1", "mp2", "mp3", "cure", "cp1", "cp2", "cp3",
             "cp4", "cp5", "anti0", "anti1", "suck0", "suck1", "idp0", "idp1" })
        record.set(attribute, 0);
    record.set("hp0", 200 + 26 * body * lv);
    record.set("ap0", 20 + 1.4 * blade * lv);
    record.set("ap1", 20 + 1.4 * lamp * lv);
    record.set("dp0", 0.7 * body * lv);
    record.set("dp1", 0.6 * body * lv);
    record.set("mp0", 1000);
    if (!own.isNone())
        addArtifacts(player, row, record);
    return record;
}

Value ownUnits(const Player& player, const Value& ids)
{
    const Value units = Value::list();
    for (const Value& id : ids.items())
        if (const Value own = player.hero(id.toText()))
            units.push(unit(player, id.toText(), own, own["lv"].toInt()));
    return units;
}

}

int newSeed(Player& player)
{
    const int battles = player.notes["battles"].toInt() + 1;
    player.notes.set("battles", battles);
    return 1000 + battles;
}

Value drawRewards(const Value& chances, int seed)
{
    std::mt19937 generator(static_cast<unsigned>(seed));
    const Value rewards = Value::record();
    for (const Value& entry : chances.items()) {
        if (generator() * 0x1p-32 >= entry[1].toNumber(0))
            continue;
        for (const auto& [id, count] : entry[0].entries())
            rewards.set(id, rewards[id].toInt() + count.toInt());
    }
    return rewards;
}

Value describeBattle(
    const Player& player, int mode, const char* map, const Value& myTeam, const Rivals& rivals, int seed)
{
    const Value enemies = Value::list();
    for (const String& id : rivals.front)
        enemies.push(unit(player, id, {}, rivals.lv));
    for (const Value& enemy :
        enemies.items()) { // One time in three the last to fall is blown off the screen.
        enemy.set("blowDead", 1);
        enemy.set("blowRondom", 666);
    }
    const Value line = Value::record({ { "map", map }, { "team1", ownUnits(player, myTeam[0]) },
        { "bench1", ownUnits(player, myTeam[1]) }, { "team2", enemies }, { "bench2", Value::list() } });
    return Value::record({ { "id", player.constant("pvp_config")["cid"] }, { "type", mode }, { "auto", 1 },
        { "name", "" }, { "name1", player.record()["name"] }, { "name2", "" }, { "seed", seed },
        { "scene", Value::list({ Value::record({ { "line", Value::list({ line }) } }) }) } });
}
