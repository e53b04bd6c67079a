/*
 * Ties a native text field to the test console that EffectManager holds. The field keeps no undo
 * history itself: each operation asks the console for this field's index and hands that index back
 * to it, and a negative index ends the matter there.
 */
#include "game/view/control/C_NativeText.h"

#include "game/manager/EffectManager.h"
#include "game/view/layer/effect/EffectTest.h"

namespace {

// Null when there is no test or it is of another type, which getIndex() turns into -1.
EffectTest* console() { return dynamic_cast<EffectTest*>(EffectManager::instance().getTest()); }

void tellConsole(void (EffectTest::*operation)(int), int box)
{
    // An index of 0 or more comes from getIndex(), which has just found a console, so the pointer
    // needs no test of its own.
    if (box >= 0)
        (console()->*operation)(box);
}

}

C_NativeText::C_NativeText(
    double width, double height, int fontSize, double x, double y, uint32_t color, bool multiline)
    : TextInput(width, height, fontSize, x, y, color, multiline ? Lines::Several : Lines::One)
{
}

void C_NativeText::openUndo() { on(kKeyDown, this, &C_NativeText::undoKey); }

void C_NativeText::undoKey(Event& event)
{
    const auto& key = static_cast<const KeyEvent&>(event);
    if (key.control && key.code == 'Z')
        backUndo();
    else if (key.control && key.code == 'Y')
        nextUndo();
    else if (!key.control && key.code == KeyCode::F1)
        EffectManager::instance().showTest();
}

int C_NativeText::getIndex() const { return console() ? console()->getIndex(this) : -1; }

void C_NativeText::saveUndo() { tellConsole(&EffectTest::saveUndo, getIndex()); }

void C_NativeText::backUndo() { tellConsole(&EffectTest::backUndo, getIndex()); }

void C_NativeText::nextUndo() { tellConsole(&EffectTest::nextUndo, getIndex()); }
