#pragma once

#include "platform/display/Container.h"

class PlacedLine;

// What the arena's screen and its rows share.
namespace ArenaParts {

Value seats(); // [front, bench] of both line-ups.
void askToBuy(Callback<void()> onYes); // More challenges.

void addNumber(PlacedLine& line, int number, uint32_t color = 0xFFFFFF); // In the font of numbers.

// Of an entry {name, lv, vip_lv, power}. Long names take the smaller font.
void addName(Container& parent, const Value& player, const Rect& box, int smallSize);
void addLevel(Container& parent, const Value& player, Point middle);
void addPower(Container& parent, const Value& player, const Rect& box, std::string_view align);
// A tap on it shows the line-up; as the player's own only if the uid says so.
void addHead(Container& parent, const Value& player, const Value& uid, Point corner, double scale);

}
