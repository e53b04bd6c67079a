#pragma once

#include "platform/display/Image.h"
#include "platform/native/NativeNodes.h"
#include "platform/sound/Sound.h"

// The main module's entry: takes over from the shell, reads the configuration, lets the channel log in,
// starts the display tree with the game's root, and then answers the application's coming and going.
class Main final : public Object {
public:
    static Main& instance();

    // Called by the shell at each hand-off: screen configuration, native stage, shell configuration, asset
    // manifest, new version, logo, update-app flag, client settings, start music.
    static void enter(std::span<const Value> arguments);

    void init(const Value& screen, NativeSprite& stage, const Value& shell, const Value& manifest,
        const String& version, Ref<Image> logo, bool isUpdateApp, const Value& clientSettings,
        Ref<Sound> music);
    void game_InitLogin(); // Starts the display tree.

private:
    Main() = default;
};
