#pragma once

#include "platform/display/Container.h"

#include <map>

class C_Button;
class Slider;
class Warrior;
class WarriorSprite;

// The developers' view of all heroes and monsters: their animations, their bones, and who is banned from
// random test battles. It remembers its place as long as the battle screen lives.
class WarriorViewer final : public Object {
public:
    static constexpr int kAllUnits = 0; // A tap bans a unit or lets it in again.
    static constexpr int kOneUnit = 5; // Large, with the bone tools.
    static constexpr int kRepeatedUnit = 6;
    static constexpr int PAGE_NUM = 24;

    static inline int choiceType = kAllUnits;

    WarriorViewer();
    ~WarriorViewer() override;

    // WarriorViewer.cpp
    void open(Container& parent);
    void clear();
    void refreshShow();
    void pageNum(int page = 0, const String& id = {}, const String& anm = {});
    void pageOn(int page) { pageNum(page); }
    void checkPrev();
    void checkNext();
    void checkRandom();
    void checkReset();
    void setChoice(int type);
    void allBanOn();
    void allBanOff();
    void showActionRandom();
    void showActionNext();
    void saveAnimationName();
    void changeAnimationName();

    // The bone tools: WarriorViewerBones.cpp
    void addBonesUI(WarriorSprite& figure);
    void allDonesRandom();
    void changeBone(const String& name = {}); // Without a name: up to three by chance.

private:
    struct Command;
    struct BoneSlider {
        Ref<Slider> slider;
        String bone; // Empty for the weight.
    };

    String currentId() const;
    String sourceCaption() const;
    void forEachFigure(const std::function<void(WarriorSprite&)>& act) const;
    void browseTo(int index);
    void banAll(bool isBanned);
    void addPage(int page, const String& id);
    void addFigure(const String& id, const String& anm, int team, Point place, double scale);
    void addCaption(const Warrior& unit, Point place, int size, double iconScale, double iconGap);
    void addPageButtons();
    void addActionButtons();
    void addRow(
        Point place, std::initializer_list<Command> commands, const char* skin, double width, double scale);
    void addSlider(const String& bone, Point place, double width);
    void slide(const String& bone, double value);
    void addAnimationButtons(WarriorSprite& figure);
    WarriorSprite* firstFigure() const;

    Weak<Container> m_parent;
    Ref<Container> m_showSpr;
    std::vector<Ref<Warrior>> m_showWarriorList;
    int m_checkIndex = 0;
    int m_showPage = 0;
    Weak<C_Button> m_sourceButton;
    String m_animationName; // The unit whose animations others may borrow.
    std::vector<BoneSlider> m_slidersDic;
    std::map<String, double> m_bonesScale;
};
