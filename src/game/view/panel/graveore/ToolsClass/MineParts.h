#pragma once

#include "game/view/control/Place.h"
#include "game/view/panel/graveore/ModelGraveOre.h"

// What the tomb's screens share.
namespace MineParts {

constexpr uint32_t kBrown = 0x5D2800, kRedBrown = 0xB31806;
constexpr int kNoBattlesText = 22738, kSearchOverText = 22736, kRobText = 22710;

void advanceTutorial(); // If it is the tomb's.
void endMine(); // Collects it, or gives it up.
void showFormation(int signType); // 0 for a mine's teams, 1 for a robbery.

Ref<C_TextField> addTitleBar(Container& pop, double popWidth, const String& title);

// The views of a mine: three rows of a label and a value, and a button below. A row gives the group for its
// value, whose zero is the left end of the line's middle.
Ref<Container> addRow(Container& view, int row, int labelText);
void addText(Container& value, const String& text);
// Side by side, smaller and then in two lines when there are many. Gives their width.
double addAmounts(Container& value, const ModelGraveOre::Amounts& amounts, uint32_t color = 0xFFFFFF,
    const String& unit = {});
Ref<C_Button> addButton(Container& view, int text, Callback<void()> onPress);

}
