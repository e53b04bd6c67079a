#pragma once

#include "game/base/ItemBase.h"

class Touch;

// Base of the small square cells. While one is pressed whose record says so, a tooltip describes the record.
class ItemCell : public ItemBase {
public:
    static constexpr double kSize = 92;

    double width() const override { return kSize * scaleX(); }
    double height() const override { return m_boxHeight * scaleY(); }
    void clear() override;

protected:
    void notePress(const Touch& touch);
    bool isTap() const { return !m_wasDragged; } // The finger has never left the place where it began.
    bool isInside(const Touch& touch) const;
    // Opens the tooltip with the press; leaving the cell or letting go closes it for good.
    void describe(const Touch& touch);
    void endDescription();

    double m_boxHeight = kSize;

private:
    Point m_pressedAt;
    bool m_wasDragged = false;
    bool m_isDescribed = false;
};
