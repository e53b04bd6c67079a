/*
 * Plays a speech bubble with a random text from a group of book_said, first when the skin is set
 * and then on each tap of the head.
 */
#include "game/view/panel/read/AutoSay.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "platform/native/NativeClip.h"

namespace {
constexpr int kGreetings = 0, kWhenTapped = 4; // Groups of "book_said".
}

AutoSay::AutoSay()
{
    declare("head_mc", head_mc);
    declare("say_content", say_content);
}

void AutoSay::setSkin(Ref<Node> skin)
{
    ComponentBase::setSkin(std::move(skin));
    // Halts the bubble on its last frame, so that one text plays through once.
    say_content->setFrameCallback(say_content->lastFrame(), { say_content.get(), &NativeClip::stop });
    head_mc->addEventListener(ComponentEvent::TRIGGERED, { this, [this](Event&) { say(kWhenTapped); } });
    say(kGreetings);
}

void AutoSay::say(int group)
{
    constexpr bool kOfValues = true;
    const Value id = Tools::getRandomElement(systemConstant("book_said")[group], kOfValues);
    // When no text is drawn the bubble is hidden.
    say_content->setVisible(!id.isNone());
    say_content->part<NativeText>("say_txt")->setText(id.isNone() ? "" : msg(id));
    say_content->playFrom(1);
}
