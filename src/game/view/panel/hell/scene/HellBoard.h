#pragma once

#include "game/view/panel/hell/scene/HellMap.h"
#include "platform/display/Container.h"

class Image;
class ItemAvatar;

// Draws a room of the tower, and the figures in it. Positions are the codes of ModelHellScene. It takes no
// touches.
class HellBoard final : public Container {
public:
    static constexpr double kFigureScale = 0.6;

    HellBoard();
    ~HellBoard() override;

    static void readyPictures(); // Workers decode those of all rooms ahead.
    static double offset(); // From the top of the stage; the board lies in its middle.
    // The arm to a corner; dimmed unless it is open.
    static Ref<Image> getRoadImage(int type, bool isInitRole);
    // The handler is dropped when the figure is disposed on its way.
    static void avatarMoveTo(
        ItemAvatar& avatar, double moveTime, Point goal, Callback<void()> completeHandler);

    void showRoom(const HellMap& map, bool isBattle); // Empty; the player's figure is hidden.
    void closeFence();
    Ref<Node> addEffect(const String& id, std::string_view position); // On the ground. May be null.
    Ref<Node> addFlash(const String& id, std::string_view position); // Before the figures.

    // Whoever or whatever waits in the middle, facing the entry; one at a time.
    ItemAvatar& addGuest(const String& unitId, double scale);
    ItemAvatar& addChest(const String& unitId); // On the ground, as it is drawn.
    ItemAvatar* guest() const { return m_guest.get(); }
    void removeGuest();
    void say(const String& text); // The guest does.

    ItemAvatar& placeUser(const String& unitId, std::string_view position); // Facing into the room.
    ItemAvatar* user() const { return m_user.get(); }

private:
    void addOrnaments();

    HellMap m_map;
    Ref<Container> m_ornaments, m_roads, m_figures, m_front;
    Ref<ItemAvatar> m_user, m_guest;
    Ref<Node> m_bubble;
    bool m_hasFence = false;
};
