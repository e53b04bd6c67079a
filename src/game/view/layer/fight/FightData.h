#pragma once

#include "platform/value/Callback.h"
#include "platform/value/Value.h"

#include <optional>
#include <set>

// Describes one battle before it runs: who fights whom, where, and the seed that makes it repeat. The server
// describes some battles itself; the others are built from a stage and the player's line-up, and building
// changes neither.
class FightData final : public Object {
public:
    static constexpr const char* kTutorial = "CGUIDE";
    static constexpr const char* kStandIn = "A900"; // The figure of units that lack their own.

    FightData();
    ~FightData() override;

    String id; // Of the stage.
    int type = 0; // Battle mode.
    String name, name1, name2; // Title, and the two texts that fill a title with gaps.
    int seed = 0; // 0: the battle draws one.
    int autoFight = 0; // 1 offers to fight by itself.
    int power1 = 0; // Of the own side; 0 when the server describes the battle.
    Value extraAvatar; // A hero who joins: {a: unit record, scene, t: seconds}.
    Value extraDragon; // Ids of dragons that the stage lends.
    // [{line: [{map, team1, bench1, team2, bench2}]}], each team a list of unit records.
    Value scene = Value::list();

    // By the id of a stage. Null, after a toast, when there is none.
    static Ref<FightData> getTestData(const String& id, int type);
    static constexpr int kWaves = -2, kEven = 0; // Three waves; `num` against `num`. Other signs count lines.
    static Ref<FightData> getRandomData(int sign, int num = 0);
    void setPVEData(const Value& stage);
    void setFightData(const Value& description); // As the server gives it.

    String getName() const;
    Value getScene(int index) const { return scene[index]; } // None past the last.
    int getLineLength() const; // At least 1.
    Value getLine(int sceneIndex, int line) const { return scene[sceneIndex]["line"][line]; }

    // Loads the skeletons and voices of all units and the first maps, then calls back; never inside this
    // call.
    void checkLoad1(const Callback<void()>& fun);
    bool checkLoad(); // Whether all skeletons are there; the first call sends for those that are not.
    void readyMaps(int wave) const; // Workers decode what its maps will show.

    void clear();

private:
    std::vector<Value> records() const; // Of all units.
    std::vector<String> skeletons() const; // Each once, and only those that exist.
    std::set<String> mapPictures(int wave) const;
    void loadAll();
    void arrived(const String& name);

    std::optional<std::vector<String>> loadObj; // Awaited by checkLoad.
    std::vector<String> m_awaited; // Skeletons and pictures that checkLoad1 still loads.
    Callback<void()> m_loaded;
};
