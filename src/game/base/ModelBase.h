#pragma once

#include "platform/value/Object.h"

// Base of the models that the registry holds by id. Each declares its own IDENTITY, the id under which it
// stands. A logout clears each feature's model and assigns a new one to it. So whoever holds a model keeps
// it, while what it held is gone. Its callbacks live on: clear() ends those that must not meet the next
// player.
class ModelBase : public Object {
public:
    static constexpr std::string_view IDENTITY = "ModelBase";

    ModelBase() = default;
    ModelBase& operator=(const ModelBase&) { return *this; } // Who holds a model is no part of its value.

    virtual void clear() { }
    virtual Ref<ModelBase> clone() { return Ref<ModelBase>(this); }
};
