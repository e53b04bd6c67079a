/*
 * Keeps one model per id for the whole process, handing out shared references on registration and
 * plain pointers on lookup.
 */
#include "game/manager/ModelManager.h"

ModelManager& ModelManager::instance()
{
    static ModelManager manager;
    return manager;
}

Ref<ModelBase> ModelManager::registerModel(std::string_view id, Ref<ModelBase> model)
{
    return m_models.try_emplace(String(id), std::move(model)).first->second;
}

void ModelManager::unregister(std::string_view id)
{
    const auto place = m_models.find(id);
    if (place == m_models.end())
        return;
    const Ref<ModelBase> model = place->second;
    // Clearing comes before erasing, so the model can still be found by its id meanwhile.
    model->clear();
    m_models.erase(String(id));
}

ModelBase* ModelManager::getModel(std::string_view id) const
{
    const auto place = m_models.find(id);
    return place == m_models.end() ? nullptr : place->second.get();
}
