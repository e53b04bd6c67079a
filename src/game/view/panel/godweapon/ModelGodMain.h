#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

#include <vector>

// Reads the artifacts that the player owns, and their rules.
class ModelGodMain final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelGodMain";

    String select_from; // Where the artifacts' screens were entered: "from_mainscene", "from_role" …
    String godId_Select_Func, godId_Select_Role; // Selected in the hall, and in the hero's view.

    void initData() { godId_Select_Func = godId_Select_Role = {}; }
    void clear() override
    {
        initData();
        m_config = {};
    }

    Value getAllGodConfig(); // Read once, then kept.
    std::vector<String> getAvatarGodsByAId(const String& aid) const; // Those of a hero that the player owns.
    int getGodMaxLvByAId(const String& aid) const; // Their highest star; 0 without any.

private:
    Value m_config;
};
