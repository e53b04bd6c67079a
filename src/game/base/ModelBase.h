#pragma once

#include "platform/value/Object.h"

// Base of the models that the registry holds by id. Each declares its own IDENTITY, the id under which it
// stands. A logout destroys each feature's model and builds it anew at the same address. So pointers and
// counted references to a model stay good; weak ones, and all that point to something inside it, do not.
class ModelBase : public Object {
public:
    static constexpr std::string_view IDENTITY = "ModelBase";

    virtual void clear() { }
    virtual Ref<ModelBase> clone() { return Ref<ModelBase>(this); }
};
