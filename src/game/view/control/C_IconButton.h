#pragma once

#include "game/view/control/C_Button.h"

class Image;

// A button with an icon at its left and the label in the space beside it.
class C_IconButton final : public C_Button {
public:
    // gap: between icon and label, 0 centres the label. icongap: before the icon, 0 is 15.
    C_IconButton(const String& iconStr, const String& text, const String& source = {}, bool overShow = true,
        double gap = 0, double icongap = 0);

    void setIcon(const String& name);
    const Ref<Image>& icon() const { return m_icon; }

    void resize() override;
    void setHover(bool isPressed) override;
    void init() override;
    void clear() override;

private:
    const double m_gap, m_iconGap;
    String m_iconStr;
    Ref<Image> m_icon;
};
