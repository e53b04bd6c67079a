#pragma once

#include "game/base/PanelBase.h"

// Base of the pop-ups that show a hero before and after its growth. Any touch closes them.
class PanelRoleResult : public PanelBase {
public:
    PanelRoleResult() { PanelBase::setType(PANEL_THREE); }
    void clear() override;

protected:
    static constexpr double kWidth = 500;

    enum class JobBadges : uint8_t { Shown, Hidden };
    void initResult(const String& titlePicture, double height, JobBadges badges);
    void closeUnbuilt(); // When there is nothing to compare.
    void addArrow(Point middle);

private:
    void touched(Event& event);

    bool m_isBuilt = false;
};
