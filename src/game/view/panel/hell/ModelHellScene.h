#pragma once

#include "game/base/ModelBase.h"
#include "platform/display/Geometry.h"
#include "platform/value/Value.h"

#include <optional>

// The player's run through the hell tower, as the server last told it, and the geometry of a room: a diamond
// whose corners are numbered from 1, clockwise from the upper left.
class ModelHellScene final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelHellScene";

    // Where the player's figure stands
    static constexpr const char* POSITION_CENTER = "500";
    static constexpr const char* POSITION_LEFT_UP = "501";
    static constexpr const char* POSITION_RIGHT_UP = "502";
    static constexpr const char* POSITION_RIGHT_DOWN = "503";
    static constexpr const char* POSITION_LEFT_DOWN = "504";
    static constexpr const char* POSITION_LEFT_UP_HALFWAY = "601";
    static constexpr const char* POSITION_RIGHT_UP_HALFWAY = "602";
    static constexpr const char* POSITION_RIGHT_DOWN_HALFWAY = "603";
    static constexpr const char* POSITION_LEFT_DOWN_HALFWAY = "604";

    // Roads; the first digit is the number of arms.
    static constexpr const char* ROAD_ONE_LEFTUP = "101";
    static constexpr const char* ROAD_ONE_RIGHTUP = "102";
    static constexpr const char* ROAD_ONE_RIGHTDOWN = "103";
    static constexpr const char* ROAD_ONE_LEFTDOWN = "104";
    static constexpr const char* ROAD_TWO_LEFTUP_RIGHTDOWN = "201";
    static constexpr const char* ROAD_TWO_RIGHTUP_LEFTDOWN = "202";
    static constexpr const char* ROAD_THREE_RIGHTUP_LEFTDOWN_LEFTUP = "301";
    static constexpr const char* ROAD_THREE_LEFTUP_RIGHTDOWN_RIGHTUP = "302";
    static constexpr const char* ROAD_THREE_RIGHTUP_LEFTDOWN_RIGHTDOWN = "303";
    static constexpr const char* ROAD_THREE_LEFTUP_RIGHTDOWN_LEFTDOWN = "304";
    static constexpr const char* ROAD_FOUR = "400";

    static constexpr Point kBoardSize { 640, 1138 };

    int maxFloor = 18;
    int currentFloor = 0; // 0: no run has begun.
    int currentEventIndex = 0; // Of the room, among the floor's events.
    bool eventIsComplete = false;
    String currentMapStr;
    Value eventsArr = Value::list();
    String currentPosition;
    Value afOptionArr; // The answers last offered in a quiz.
    Value avatars; // Hero id to {hpp, mpp}, as last told. The line-ups go by the player's `hell` instead.
    Value battle; // Of the floor.
    bool isFirstGo = false; // The next room shown is the first of a run.
    bool isJump = false; // The scene is to open with a paid jump.
    bool isFightFail = false; // The last battle was lost, and nobody has seen to that yet.
    Value fightRewards; // Of the last battle: item id to count.
    Value hell_avatars; // The same after the last battle. Nothing here reads it.

    // Takes what a reply says of the run; also into the player's own record of it.
    void updateData(const Value& data, bool isUpdateSyn = true);
    void replaceRun(const Value& hell); // What is no record changes nothing.

    // An event is its kind, and perhaps "#" and further fields. "" is none.
    String currentEvent() const { return eventsArr[currentEventIndex].toText(); }
    String currentEventType() const;
    String nextEventType() const;
    bool isPass() const; // The tower has been cleared.

    String battleType() const { return battle["type"].toText(); } // "boss" or "pvp"
    Value bossRow() const;
    // The unit in the battle record, given "hpp", "mpp" (-1: as configured) and "message". None without a
    // boss.
    Value bossData() const;

    Value spring() const; // Of the room: ["hp" or "mp", amount].
    String quizHero() const;
    Value quizAnswers(); // The same ones each time that the room is shown.

    static int jumpFloor(); // As high as level and earlier runs allow; 0 is none.

    // The board: ModelHellSceneBoard.cpp. Nothing for unknown codes.
    static int cornerOf(std::string_view position); // 0 for what is no corner.
    static String positionOf(int corner) { return std::to_string(500 + corner); }
    static String halfwayOf(int corner) { return std::to_string(600 + corner); }
    static std::vector<int> cornersOf(std::string_view roadType);
    static std::optional<Point> getRolePositionPoint(std::string_view position);
    static Point getPointMoveCenter(Point currentPoint);
    static std::optional<Point> getFencePoint(std::string_view position);
    static std::optional<Point> getRoadPoint(int type); // 0 is the centre.
    static std::vector<int> getOrnamentByRoad(std::string_view) { return { 1, 2, 3, 4 }; }
    static std::optional<Point> getOrnamentPoint(int ornamentType);
    static std::vector<int> getArrowShowType(std::string_view initPosition, std::string_view roadType);
};
