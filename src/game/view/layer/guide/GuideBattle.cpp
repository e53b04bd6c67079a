#include "game/view/layer/guide/GuideBattle.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"

namespace GuideBattle {

bool isOn() { return false; }
void pause() { }
void resume() { }
void exit() { announce(MainEvent::CLOSE_FIGHT, Value::record({ { "fight", -1 } })); }
std::optional<Rect> bodyOf(const String&, int) { return {}; }
void animate(const String&, int) { }

}
