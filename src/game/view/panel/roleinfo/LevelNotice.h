#pragma once

#include "game/base/PanelBase.h"

// What the notices of a new team level and a new VIP level share: a frame with a light behind it and a title
// on its edge, which any touch closes.
class LevelNotice : public PanelBase {
protected:
    static constexpr double kWidth = 450;

    void initNotice(const String& title, double height);

private:
    void frameTouched(Event& event);
};
