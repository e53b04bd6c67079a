#pragma once

#include "game/view/control/ItemCell.h"

class AvatarData;
class C_Bar;
class C_Star;
class C_TextField;
class Image;
class ItemAvatar;
class WarriorData;

// The portrait cell of a unit. Its data is a WarriorData, which may be an AvatarData. On the formation screen
// it is a seat with the hero's figure, or with the record {tag "em_null", id} an empty one; there it gets its
// data only after it was added. The tag tells what a tap does.
class ItemIcon : public ItemCell {
public:
    ItemIcon();
    ~ItemIcon() override;
    void init() override;
    void layout() override;
    void clear() override;

    void showStarAndLv(bool isStar = true, bool isLv = true); // Adds the stars and a badge with the level.
    void setLevel(int value); // Where there is a badge.
    void showLevel(bool isShown); // Takes the badge away; nothing brings it back.
    void showStar(bool isShown);
    void showSelect(bool isSelected); // The mark of those that are in the line-up.
    // Hit points and energy as parts of the whole; energy below 0 has no bar. With isCheck they are the
    // record's own.
    void showVrask(double per, double mpp, bool isCheck = false);
    void clearType(); // The badge of the job.
    void showName();

    // Of a seat
    void showEmbattle(bool isHighlighted); // A dragged hero is above it.
    void showInjured();

    std::string_view typeName() const override { return "icon"; }

private:
    enum class Look : uint8_t { Portrait, Seat, EmptySeat };

    WarriorData* unit() const;
    AvatarData* hero() const;
    String tag() const;
    Look look() const;
    bool isFormationRow() const; // Of its list of heroes.

    void initSeat();
    void initPortrait();
    void addJob(double x, double y);
    void placeStars();
    void onTouch(Event& event);
    void tapped();
    void moveHero(std::string_view event, std::optional<int> seat) const;

    Ref<Container> m_portrait;
    Ref<Image> m_job, m_levelBadge, m_mark, m_killed;
    Ref<C_Star> m_stars;
    Ref<C_TextField> m_level, m_markText, m_name;
    Ref<C_Bar> m_hpBar, m_mpBar;
    Ref<ItemAvatar> m_figure;
    bool m_isHighlighted = false;
};
