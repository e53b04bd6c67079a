#pragma once

#include "game/base/PanelBase.h"

class EquipData;
class SkillData;
class WarriorData;

// The tooltip of the whole game: describes what ModelBag says is being pressed. There is one at a time, and
// it builds itself whenever it is added; the panel manager places it.
class PanelDescription final : public PanelBase {
public:
    // The tag of cells that show it.
    static constexpr std::string_view SHOW_DESCRIPTION = "show_description";
    // Ids of the plain records that it knows.
    static constexpr std::string_view DRAGON = "dragon", BOX = "box", ENERGY = "energy", WAGER = "wager",
                                      AVATAR_TYPE = "avatar_type", HORCRUX = "horcrux";

    static Ref<PanelDescription> instance();

    PanelDescription();
    ~PanelDescription() override;

    std::string_view type() const override { return PANEL_TOP; }
    void init() override;
    void clear() override;
    void REMOVED_FROM_STAGE(Event& event) override;

private:
    void build(const Value& payload);
    void frame(Point size, int bgType);
    void addName(const String& markup, double y);
    void addBand(const String& text, int size, double lineHeight);
    void showUnit(const WarriorData& unit);
    void showItem(const EquipData& item);
    void showSkill(const SkillData& skill);
    void showDragonSkill(const Value& slot);
    void showPicture(const Value& payload, int size);
    void showEnergy();
    void writeEnergy();
    void showHeroType(const WarriorData& hero);
    void showRelics();
    void touched(Event& event);

    std::vector<Ref<C_TextField>> m_energyLines;
};
