#pragma once

#include "pack/Source.h"

#include <map>
#include <set>

// What a motion can move.
struct PuppetMembers {
    std::map<String, int, std::less<>> joints;
    std::vector<int> parents; // Of all joints; -1 at the top.
    std::set<int> plumb; // Joints that keep their direction whatever they hang on.
    std::map<String, std::vector<String>, std::less<>> plates; // With the names of their faces.
    std::map<String, bool, std::less<>> hidden; // Plates that show only when a motion says so.
    std::set<String, std::less<>> allPlates; // Those that this figure lacks included.
};

// Where something stands on top of its rest. The turn is in degrees, clockwise.
struct Placement {
    double x = 0, y = 0, turn = 0, wide = 1, tall = 1;
};

// As packages hold it, without the tail that says nothing.
Value transform(const Placement& placement);

// An action out of a motion:
//   {"seconds": 0.8, "loop": true, "fade": 0.1, "ease": "easeInOut", "poses": [
//       [0, {"arm": -20, "body": {"y": -3}}],
//       [0.4, {"arm": 10}, "easeOutBack"],
//       [0.8, "rest"]]}
// A pose names joints (a turn in degrees, or {turn, x, y, scale, wide, tall}) and plates ({alpha, tint,
// face}). What the first pose leaves out stands at rest there; later ones leave it on its way. A loop comes
// back to its first pose. The easing of a pose is that of the way to the next one.
Value readMotion(const Source& source, const Value& motion, const String& name, const PuppetMembers& members);
