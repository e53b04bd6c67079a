#pragma once

#include "game/base/ModelBase.h"

#include <map>

// The registry of models by id.
class ModelManager {
public:
    static ModelManager& instance();

    // A taken id keeps its model; callers go on with the one that is returned.
    Ref<ModelBase> registerModel(std::string_view id, Ref<ModelBase> model);
    template <class Model> Ref<Model> registerModel()
    {
        return refCast<Model>(registerModel(Model::IDENTITY, make<Model>()));
    }
    void unregister(std::string_view id); // Clears the model first.

    ModelBase* getModel(std::string_view id) const;
    // Null while the model is not registered.
    template <class Model> Model* getModel() const { return dynamic_cast<Model*>(getModel(Model::IDENTITY)); }

private:
    std::map<String, Ref<ModelBase>, std::less<>> m_models;
};
