#pragma once

#include "platform/value/Object.h"

// Base of the models that the registry holds by id. Each declares its own IDENTITY, the id under which it stands.
class ModelBase : public Object {
public:
    static constexpr std::string_view IDENTITY = "ModelBase";

    virtual void clear() { }
    virtual Ref<ModelBase> clone() { return Ref<ModelBase>(this); }
};
