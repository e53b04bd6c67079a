/*
 * Turns bus events into server requests, and the replies into changes of the user's attributes and
 * of the mining model. init subscribes, the event handlers go through viewDispatch, which picks
 * the sender's method by action name, and serverMessage uses the same name to pick the handler of
 * the reply. A handler stores what came before it announces the event about it, because the
 * listeners read the models and not the reply.
 */
#include "game/view/panel/graveore/CommandGraveOre.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/utils/LocalStore.h"
#include "game/view/control/Popups.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/graveore/PanelClass/PanelGraveOreRobberyInfo.h"
#include "game/view/panel/graveore/PanelGraveOre.h"
#include "game/view/panel/graveore/ServerGraveOre.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/value/Sort.h"

namespace {

constexpr const char* kInfo = "user.grave_info";
constexpr const char* kSearch = "user.grave_search";
constexpr const char* kHangOver = "user.grave_hang_over";
constexpr const char* kReports = "battleinfo";

// A listed key that the reply lacks keeps its old value in the attributes. UPDATE_HEAD comes last,
// when both the attributes and syn_data have been handed over.
void takeState(const Value& data, std::initializer_list<const char*> keys)
{
    for (const char* key : keys)
        if (data.has(key))
            userModel().attrs.set(key, data[key]);
    userModel().setData(data["syn_data"]);
    announce(MainEvent::UPDATE_HEAD);
}

void targetFound(const Value& data)
{
    // The target has to be stored first: the robbery dialog draws it from the attributes as soon
    // as GRAVEORE_STOPFINDINGMC arrives.
    takeState(data, { "grave_battle", "grave_search_count" });
    announce(MainEvent::GRAVEORE_FINDED_UPDATE);
    announce(MainEvent::GRAVEORE_STOPFINDINGMC);
}

void robberiesCounted(int count)
{
    // The count multiplies the loss in getCurGet, so a negative one would add to the yield; it
    // becomes 0.
    model<ModelGraveOre>().beRobberyNum = std::max(count, 0);
    announce(MainEvent::EVENT_FINDING_TO_FINDEND); // A finished mine may show already, with all that it dug.
}

void mineEnded(const Value& data)
{
    closePanel("PanelGraveOreSelectType");
    // The rewards are read from syn_data before takeState applies it, while the user model still
    // holds the state from before the payment.
    showRewardWindow(userModel().getRewards(data["syn_data"]));
    takeState(data, { "grave", "grave_use_count" });
    // The next mine shows its yield before the server is asked again.
    model<ModelGraveOre>().beRobberyNum = 0;
    announce(MainEvent::GRAVEORE_UPDATE_MAINFIND);
}

void reportsCame(const Value& reports)
{
    // Each report is wrapped with its send_t as "index", or 0 where that is missing, and the rows
    // are sorted by it: times 100, 300, 200 come out as 300, 200, 100.
    const Value rows = Value::list();
    for (const Value& report : reports.items())
        rows.push(Value::record({ { "data", report }, { "index", report["send_t"].toNumber(0) } }));
    sortBy(rows, { { "index", SortAs::Number, SortOrder::Descending } });
    // The time kept is that of the last report in the order received, not of the sorted rows. If
    // there is none, the stored time stays as it was.
    if (const Value last = reports[reports.size() - 1]["send_t"]; !last.isNone())
        LocalStore::setObject(LocalStore::GRAVEORE, Value::record({ { "timer", last.toNumber(0) } }));
    announce(MainEvent::GRAVE_GET_BATTLEINFO_OVER, Value::record({ { "data", rows } }));
}

}

void CommandGraveOre::init()
{
    m_listeners.add(MainEvent::EVENT_GRAVE_INFO, { this, &CommandGraveOre::askRobberies });
    m_listeners.add(MainEvent::GRAVEORE_SEARCH, { this, &CommandGraveOre::search });
    m_listeners.add(MainEvent::EVENT_HANG_OVER, { this, &CommandGraveOre::endMine });
    m_listeners.add(MainEvent::GRAVE_GET_BATTLEINFO, { this, &CommandGraveOre::askReports });
    model<ModelPVE>().type = ModelPVE::GRAVEORE;
}

void CommandGraveOre::askRobberies(const Value&) { viewDispatch(kInfo, Value::record()); }

void CommandGraveOre::search(const Value&) { viewDispatch(kSearch, Value::record()); }

void CommandGraveOre::endMine(const Value& data) { viewDispatch(kHangOver, data); }

void CommandGraveOre::askReports(const Value&)
{
    viewDispatch(kReports, Value::record());
    if (const auto panel = view<PanelGraveOre>())
        panel->checkBtnTag();
}

void CommandGraveOre::viewDispatch(const String& action, const Value& data)
{
    ServerGraveOre& sender = *server<ServerGraveOre>();
    if (action == kInfo)
        sender.send_grave_info(action, data);
    else if (action == kSearch)
        sender.send_grave_search(action, data);
    else if (action == kHangOver)
        sender.send_grave_hang_over(action, data);
    else if (action == kReports)
        sender.send_grave_battleInfo(action, data);
}

void CommandGraveOre::serverMessage(const String& action, const Value& reply)
{
    // A reply whose data is not a record is dropped, and no event is announced for it.
    const Value data = reply["data"];
    if (!data.isRecord())
        return;
    if (action == kInfo)
        robberiesCounted(data["robed_count"].toInt());
    else if (action == kSearch)
        targetFound(data);
    else if (action == kHangOver)
        mineEnded(data);
    else if (action == kReports)
        reportsCame(data["msg"]);
}

void CommandGraveOre::serverFailed(const String& action, const Value&)
{
    // Of the failures only a search is handled, and only while its dialog is open, since the
    // dialog would otherwise go on searching.
    const auto search
        = refCast<PanelGraveOreRobberyInfo>(ViewManager::instance().checkExisit("PanelGraveOreRobberyInfo"));
    if (search && action == kSearch)
        search->searchFailed();
}
