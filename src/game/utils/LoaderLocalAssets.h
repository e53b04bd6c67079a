#pragma once

#include "game/utils/LoaderNetAssets.h"

// Loads libraries of the assets, whose fonts and pictures are then found by name in the ResourceLibrary.
// mComplete comes after each; a file that is missing or no library ends in mIO_ERROR.
class LoaderLocalAssets final : public LoaderNetAssets {
public:
    static constexpr std::string_view EVENT_COMPLETE = "EVENT_COMPLETE"; // Never raised.

    static LoaderLocalAssets& getInstance();

protected:
    void begin(const String& address) override;
    void finish(Bytes bytes) override;
};
