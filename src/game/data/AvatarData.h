#pragma once

#include "game/data/WarriorData.h"

// A hero of the player: also counts artifacts, worn equipment, dragons and relics.
class AvatarData final : public WarriorData {
public:
    int exp = 0; // Within the level.
    std::vector<int> s_rank; // Tier of each equipment slot.

    explicit AvatarData(const Value& raw);

    Ref<WarriorData> clone() const override;
    void initAttributes(bool isClear = true) override;
    std::vector<Ref<EquipData>> getEquips(const Value& tag = {}) const override;
    String getAttrs() const override;

    int rankQuality() const; // Of the tier that belongs to the rank.
    String bigRes() const; // The large portrait.
    int getLvMax() const;
    int getEquipCountMax() const { return static_cast<int>(s_rank.size()); }
    int getRankMax() const;
    String getRankName(bool isAll = false, bool isUp = false, bool isColor = false, int size = 20,
        bool isEnter = false) const;
    Attributes getGodAttributes() const; // Factors, not rounded.
    Attributes getGodAttrById(const String& godId) const; // Nothing calls it: ModelGodMain has the rule.
    bool getRankUpIsOk() const;

protected:
    std::vector<int> getEquipTiers() const override;
    Value toRaw() const override;

private:
    static bool getEquipIsUp(const EquipData& equip);
    Attributes getEquipAndForgeAndDragonAndGod() const;
};
