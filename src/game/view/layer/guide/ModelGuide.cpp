#include "game/view/layer/guide/ModelGuide.h"

#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/ModelManager.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

void save(const String& group, int code)
{
    DispatchManager::instance().dispatch(
        MainEvent::SAVE_GUIDE, Value::record({ { "gid", group }, { "code", code } }));
}

}

Guide::Guide(String group, int id, int step, int ms)
    : group(std::move(group))
    , id(id)
    , step(step)
    , ms(ms)
{
}

int ModelGuide::checkGuide(const String&, int, bool) { return isGuide() ? kNotNow : kDone; }

Ref<Guide> ModelGuide::newGuide(const String& group, int id, int step, int ms) const
{
    return make<Guide>(group, id, step, ms);
}

Value ModelGuide::stepRecord(const Guide& at, int idAdd, int stepAdd) const
{
    const Value steps = ModelManager::instance().getModel<ModelGame>()->cfg_Guide[at.group][at.id + idAdd];
    const Value entry = steps[idAdd ? 0 : at.step + stepAdd];
    return entry.isList() ? entry[1] : entry; // Timed steps are pairs of seconds and record.
}

bool ModelGuide::startGuide(const Ref<Guide>& next)
{
    if (!next || stepRecord(*next).isNone())
        return false;
    guide = next;
    m_isWaiting = false;
    return true;
}

bool ModelGuide::nextGuide(bool autoNextId)
{
    if (!guide)
        return false;
    if (!stepRecord(*guide, 0, 1).isNone()) {
        ++guide->step;
        return true;
    }
    if (!autoNextId)
        return false;
    if (stepRecord(*guide, 1).isNone()) {
        finishGuide();
        return false;
    }
    ++guide->id;
    guide->step = 0;
    save(guide->group, guide->id);
    return true;
}

void ModelGuide::skipGuide()
{
    guide = nullptr;
    m_isWaiting = false;
    DispatchManager::instance().dispatch(MainEvent::CLOSE_GUIDE);
}

void ModelGuide::finishGuide()
{
    const Ref<Guide> finished = guide;
    skipGuide();
    if (finished)
        save(finished->group, -1);
}

void ModelGuide::wait(bool) { m_isWaiting = isGuide(); }

void ModelGuide::noWait() { m_isWaiting = false; }
