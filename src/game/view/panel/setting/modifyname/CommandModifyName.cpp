/*
 * Takes a new name from the panel through three steps: a local check, a question that states the
 * price or that it is free, and the request to the server. The user's data changes only when the
 * reply arrives.
 */
#include "game/view/panel/setting/modifyname/CommandModifyName.h"

#include "game/base/Component.h"
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/view/panel/setting/modifyname/ServerModifyName.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr int kNoCoinsText = 20257, kEmptyText = 20317, kLengthText = 20318, kSameText = 20319;
constexpr int kPaidText = 35113, kFreeText = 35139, kDoneText = 20301;
constexpr int kShortest = 2, kLongest = 8;

// Gives the first reason against the name, or none. The coins come first, so a player who is short
// of them hears that even with an empty field; a price equal to the coins passes.
std::optional<int> objection(const String& name, int price)
{
    if (price > userModel().coin)
        return kNoCoinsText;
    if (name.empty())
        return kEmptyText;
    // Both ends are allowed: 2 and 8 units pass, 1 and 9 do not.
    if (textUnits(name) < kShortest || textUnits(name) > kLongest)
        return kLengthText;
    if (name == userModel().name)
        return kSameText;
    return std::nullopt;
}

}

void CommandModifyName::viewMessage(const String&, const Value& data)
{
    const String name = data["name"].toText();
    const int price = data["coin"].toInt();
    if (const auto text = objection(name, price))
        toast(*text);
    else
        showQuestion(
            price > 0 ? msg(kPaidText, { price }) : msg(kFreeText), { this, [this, name] { send(name); } });
}

void CommandModifyName::send(const String& name)
{
    // The panel may have gone while the question was open; then nothing is sent.
    if (view())
        server<ServerModifyName>()->send_Name("modifyname", Value::record({ { "name", name } }));
}

void CommandModifyName::serverMessage(const String&, const Value& reply)
{
    ModelUser& user = userModel();
    if (const Value count = reply["data"]["change_name_count"];
        !count.isNone()) // Or the next would look free.
        user.attrs.set("change_name_count", count);
    // The name comes back among the request's parameters; if it is missing, the present one stays.
    user.name = reply["params"]["name"].toText(user.name);
    closePanel("PanelModifyName");
    announce(MainEvent::CHANGE_NAME);
    EffectManager::instance().showTexts({ msg(kDoneText) });
    // Must come before UPDATE_HEAD, whose listeners redraw from the user's data.
    user.setData(reply["data"]["syn_data"]);
    announce(MainEvent::UPDATE_HEAD);
}
