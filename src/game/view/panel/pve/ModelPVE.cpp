#include "game/view/panel/pve/ModelPVE.h"

void ModelPVE::clear() { type = NORMAL; }

int ModelPVE::battleId2Int(std::string_view battleId)
{
    const auto digit = [&](size_t position) {
        const char letter = position < battleId.size() ? battleId[position] : '0';
        return letter >= '0' && letter <= '9' ? letter - '0' : 0;
    };
    return 10 * digit(1) + digit(2);
}

bool ModelPVE::isCombat_B(std::string_view combatId) { return combatId.find("C1") != std::string_view::npos; }
