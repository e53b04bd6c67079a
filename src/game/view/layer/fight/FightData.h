#pragma once

#include "platform/value/Callback.h"
#include "platform/value/Value.h"

// Describes one battle before it runs: who fights whom, where, and the seed that makes it repeat. The server
// describes some battles itself; the others are built from a stage and the player's line-up.
class FightData final : public Object {
public:
    static constexpr const char* kTutorial = "CGUIDE";

    String id; // Of the stage.
    int type = 0; // Battle mode.
    String name, name1, name2; // Title, and the two texts that fill a title with gaps.
    int seed = 0; // 0: the battle draws one.
    int autoFight = 0; // 1 offers to fight by itself.
    // [{line: [{map, team1, bench1, team2, bench2}]}], each team a list of unit records.
    Value scene = Value::list();

    static Ref<FightData> getTestData(const String& id, int type); // By the id of a stage.
    static Ref<FightData> getRandomData(int type);
    void setPVEData(const Value& stage);
    void setFightData(const Value& description); // As the server gives it.

    // Loads the skeletons of all units, then calls back; never inside this call.
    void checkLoad1(const Callback<void()>& fun);

    void clear() { scene = Value::list(); }

private:
    void loadNext();

    std::vector<String> m_skeletons; // Still to load.
    Callback<void()> m_loaded;
};
