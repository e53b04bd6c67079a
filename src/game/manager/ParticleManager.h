#pragma once

#include "platform/value/Value.h"

// Hands the files of particle effects to the asset manager.
class ParticleManager final {
public:
    static ParticleManager& instance();

    // Queues what the manifest lists under an address that holds one of the texts.
    void initLoad(const Value& _assets, const std::vector<String>& _checkArr);
};
