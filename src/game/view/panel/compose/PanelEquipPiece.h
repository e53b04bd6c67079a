#pragma once

#include "game/base/PanelBase.h"

class C_Button;
class EquipData;

// Base of the two cards that describe a piece of a hero's equipment.
class PanelEquipPiece : public PanelBase {
protected:
    static constexpr double kWidth = 305, kHeight = 460;
    static constexpr int kFrameType = 0;

    double addPiece(const Ref<EquipData>& piece); // Its picture, name and stats; answers where they end.
    Ref<C_Button> addBottomButton(int label, Callback<void()> onPress);
};
