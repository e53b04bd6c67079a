#pragma once

#include "game/base/Component.h"
#include "game/view/control/C_NativeText.h"

// A dark frame with a native field in it, which stays where the box stood when it reached the stage.
class C_InputBox final : public Component {
public:
    C_InputBox(const Rect& frame, Point fieldSize, int fontSize);

    void init() override;
    void clear() override;

    C_NativeText& field() const { return *m_field; } // Once it is on the stage.
    void allowNamesOnly();

private:
    const Rect m_frame;
    const Point m_fieldSize;
    const int m_fontSize;
    Ref<C_NativeText> m_field;
};
