#pragma once

#include "game/view/control/C_NativeText.h"

// Where players type what they say to others. It stands on the native layer as long as it lives. It shows a
// hint until it takes the focus, and each focus empties it.
class TalkField final : public Object {
public:
    TalkField(const Rect& box, int maxChars, String hint); // In the stage's units.
    ~TalkField() override;

    C_NativeText& field() const { return *m_field; }
    void moveTo(const Rect& box);
    void showHint();
    bool showsHint() const;
    bool isBlank() const; // The hint is not.
    void takeFocusBack(); // What was typed stays, blanks apart.

private:
    void focused(Event&);

    const Ref<C_NativeText> m_field;
    const String m_hint;
};
