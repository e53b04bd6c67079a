#pragma once

#include "game/base/Component.h"

#include <map>

class ItemBuild;
class ItemBuildData;
class ItemRole;

// The front layer of the city, with its origin in the upper left corner of the square: buildings and their
// hints (RoleSceneBuildings.cpp), the walking figures, and the thief (RoleSceneThief.cpp).
class RoleScene final : public Component {
public:
    using Buildings = std::vector<Ref<ItemBuildData>>;
    enum class Marker : uint8_t { Hidden, Shown };

    RoleScene();
    ~RoleScene() override;

    void init() override;
    void clear() override;
    void update(); // One step of everything; it also scrolls.

    // The player's figure
    ItemRole& avatar() const { return *m_avatar; }
    void showName(uint32_t color); // As the player is called now.
    void moveTo(double x, double y, Marker marker);
    void setRolePosition(double x, double y);

    // Buildings are made when the player's figure first comes near.
    void initBuild(Buildings buildings);
    void updateBuild(const Ref<ItemBuildData>& record);
    ItemBuild* getBuild(int id) const; // Null before it is made.
    void addSceneGuide(); // Makes the hints anew.

    // The thief
    void addSneak();
    void addSneakReward(); // The box that he left.
    ItemRole* sneak() const { return m_sneak.get(); }
    Callback<void()> onThiefBoxOpened;

private:
    Ref<ItemRole> addWalker(std::string_view type, const String& unit);
    void randomPlayer();
    bool hasRoom() const;
    void scroll();
    static Point randomPlace();
    static uint32_t nameColor(std::string_view type);

    void placeBuilding(const Ref<ItemBuildData>& record);
    void checkSceneGuide();
    bool isBuildInScene(int id) const;
    int getGuideBuildDirection(int id) const;

    void makeSneak();
    Point newSneakPoint() const;
    bool isNearSneak() const;
    void injuredAndRun();
    void flee();
    void catchSneak();
    void offerBox();
    void sneakTouched(Event& event);
    void openBox();
    void boxOpened();
    void unlockHome();

    Ref<Container> m_buildingLayer, m_walkerLayer, m_hintLayer;
    Ref<ItemRole> m_avatar, m_sneak;
    Buildings m_records;
    std::map<int, Ref<ItemBuild>> m_buildings;
    int m_arrivals = 0;
    bool m_isSneakHurt = false;
    Weak<Container> m_lockedHome; // While the box opens.
};
