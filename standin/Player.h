#pragma once

#include "platform/value/Value.h"
#include "standin/Ledger.h"

#include <map>
#include <random>
#include <set>

struct CalendarTime;

constexpr int kOwnText = 10000;

// A request that the server refuses: a message id, or 10000 and up with their own meaning to the client.
struct Refusal {
    int code;
    String text = {}; // For kOwnText: what the client shows.
};

// The player who logged in last, in the form in which the login reply gives it. Whatever changes
// goes through the operations here, so that syn() can tell it to the client.
class Player {
public:
    explicit Player(Value tables);

    // From nothing; features add what a new player has.
    void begin(const String& account, const String& zone);
    void enter(const String& account, const String& zone); // As the ledger has the role, or from nothing.
    CalendarTime dayOf(double ms) const;
    bool isNewDay() const; // One that the daily counts have not begun yet.
    void checkDay(); // Begins it.
    Value attempt(const std::function<Value()>& change); // A Refusal undoes it, and goes on.
    void createRole(const String& name, const String& leader);
    // Of a player without a role: one who is past the tutorial, with every feature open and much to spend.
    void grow();

    const Value& tables() const { return m_tables; }
    Value constant(std::string_view key) const { return m_tables["system_simple"][key]; }
    const Value& record() const { return m_record; }
    Value attrs() const { return m_record["attrs"]; }
    int lv() const { return m_record["lv"].toInt(); }
    Value vip() const { return m_tables["vip"][m_record["vip_lv"]]; } // What the VIP level gives.
    Value hero(const String& id) const
    {
        return m_record["avatars"][id];
    } // Change it, then call heroChanged().
    void heroChanged(const String& id) { m_heroes.insert(id); }

    // An id is a currency, "exp", "vip_exp", "energy", an item or a hero.
    int count(const String& id) const;
    void gain(const String& id, int count);
    void gain(const Value& counts); // By id.
    void pay(const String& id, int count); // Refuses when there is less.
    void pay(const Value& counts);

    int energy() const;
    void spendEnergy(int count);
    int heroNeed(int lv) const; // The experience that takes a hero from this level to the next.
    // To each hero of a line-up.
    void trainTeam(const Value& team, int exp);

    // From 0 to below - 1. Until chance is seeded, each run gives the same numbers.
    int chance(int below);
    void seedChance(unsigned seed) { m_chance.seed(seed); }

    // "syn_data": all that changed since the last time.
    Value syn();

    Ledger ledger;
    bool beginsGrown = false; // For whoever logs in without a role.
    int coinsSpent = 0, recharged = 0; // By all players of this run.
    int nightsPassed = 1; // Since the player's last day, for the features that begin a new one.
    String serverAddress; // For replies that hold an address.
    Value notes = Value::record(); // What a feature keeps between two requests; never sent.

private:
    void noteInLedger();
    void set(const String& key, Value value);
    void gainExp(int exp);
    void gainVipExp(int exp);
    void gainHero(const String& id);
    double energyPeriod() const;
    int energyMax() const;
    void forgetFullTime(); // That went by with a full bar of energy.

    const Value m_tables;
    Value m_record;
    std::minstd_rand m_chance;
    std::set<String> m_fields, m_items, m_heroes; // Changed.
    std::set<String> m_recruits; // Heroes who are new.
};
