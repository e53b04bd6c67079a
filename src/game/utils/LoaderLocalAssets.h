#pragma once

#include "platform/value/Scope.h"
#include "platform/value/Value.h"

#include <optional>
#include <vector>

// Loads the libraries of pictures, fonts and symbols, one after the other. Names are given.
class LoaderLocalAssets final : public Object {
public:
    static LoaderLocalAssets& getInstance();

    void loadArray(std::vector<String> paths);

    Callback<void()> mComplete; // After each library, and after one that cannot be used.
    int mArrIndex = 0; // Those that are done,
    int mArrMax = 0; // of so many.

private:
    void loadNext();
    void fileLoaded(std::optional<Bytes>& file);
    void libraryLoaded(bool isUsable);

    std::vector<String> m_paths;
    Ref<Cancelable> m_load;
};
