#pragma once

#include "game/base/PanelBase.h"

class C_Button;

// What the city's layer needs of the bottom menu. The class registered as "PanelBottom" extends it.
class BottomMenu : public PanelBase {
public:
    virtual bool isShow() const = 0; // Unfolded.
    virtual bool isTag() const = 0; // One of its entries has a red dot.
    virtual C_Button* menu() const = 0; // The button that folds and unfolds it.

    static constexpr int kFold = -1, kUnfold = 1;
    // Nothing when it has that state already. Folding with isCode tells nobody.
    virtual void showEffect(int type, bool isCode) = 0;
};
