#pragma once

#include "platform/value/Callback.h"

class Texture;

// Textures of the pictures that come with a library. The asset manager holds those that were used last.

Ref<Texture> builtInTexture(const String& source); // Decodes it here and now; null for other names.
// Has a worker decode it, so that no frame waits for it later. False, and no call, when there is nothing to
// wait for.
bool loadBuiltInTexture(const String& source, const Callback<void()>& done);
