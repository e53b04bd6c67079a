#pragma once

#include "game/view/panel/read/kit/Buttons.h"

// The reader's mascot: it greets, and says something else whenever its head is tapped.
class AutoSay final : public ComponentBase {
public:
    AutoSay();
    void setSkin(Ref<Node> skin) override;

    Ref<ButtonBase> head_mc;
    Ref<NativeClip> say_content;

private:
    void say(int group);
};
