/*
 * Keeps the mail list in order and answers questions about a mail's attachments, texts and age.
 * setMails adds fields to the server's records, then sorts and numbers them; later changes find a
 * mail by its id. Whatever reorders or shortens the list must end in number, so that selectindex
 * stays equal to the place.
 */
#include "game/view/panel/mail/ModelMail.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipConfig.h"
#include "game/data/EquipData.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/Sort.h"

namespace {

constexpr int kNoTitle = 20117, kNoSender = 20118;
constexpr const char* kIconCurrencies[] { "coin", "gold", "exp", "energy" };
constexpr int kItemKinds[] { EquipConfig::AVATAR_FRAGMENT, EquipConfig::EQUIP, EquipConfig::EQUIP_FRAGMENT,
    EquipConfig::CONSUMABLES };

bool isUnit(const String& id) { return EquipData::getType(id) == EquipConfig::AVATAR; }

}

void ModelMail::setMails(const Value& byId)
{
    awards = Value::list();
    for (const auto& [id, mail] : byId.entries()) {
        if (!mail.isRecord())
            continue;
        const bool isGift = hasGifts(mail["gift_dict"]);
        mail.set("index", id.toText());
        // Mails with attachments take their state from status, the others from had_read; from here
        // on both are read from status.
        mail.set("status", mail[isGift ? "status" : "had_read"].toInt());
        // Milliseconds become whole seconds: 5999 gives 5.
        mail.set("timer", std::trunc(mail["begin_time"].toNumber(0) / 1000));
        // Mails without attachments stay in the list even when read or expired.
        if (isGift && (mail["status"] == kDone || mail["is_expire"]))
            continue;
        if (isGift)
            mail.set("showicon", iconOf(mail["gift_dict"]));
        awards.push(mail);
    }
    sort();
}

int ModelMail::find(const String& id) const
{
    for (int place = 0; place < awards.size(); ++place)
        if (awards[place]["index"].textView() == id)
            return place;
    return -1;
}

void ModelMail::update_AwardsItem(const String& id, int status) { awards[find(id)].set("status", status); }

void ModelMail::sort()
{
    sortBy(awards, { { "status", SortAs::Number }, { "timer", SortAs::Number, SortOrder::Descending } });
    number();
}

Value ModelMail::remove(const String& id)
{
    const int place = find(id);
    if (place < 0)
        return {};
    const Value mail = awards[place];
    awards.erase(place);
    number();
    return mail;
}

void ModelMail::number()
{
    for (int place = 0; place < awards.size(); ++place)
        awards[place].set("selectindex", place);
}

bool ModelMail::hasGifts(const Value& gifts)
{
    // One special key is no attachment: a record with it alone gives 1 > 1, so false, and with
    // gold beside it 2 > 1, so true.
    return gifts.isRecord() && gifts.size() > (gifts.has("") ? 1 : 0);
}

String ModelMail::titleOf(const Value& mail)
{
    return mail["title"] ? mail["title"].toText() : msg(kNoTitle);
}

String ModelMail::senderOf(const Value& mail)
{
    return mail["sender"] ? mail["sender"].toText() : msg(kNoSender);
}

bool ModelMail::isExpired(const Value& mail)
{
    // check_time, when set, takes the place of begin_time. The limit is in minutes: 60 lets a mail
    // live 3,600,000 ms from then on, and at exactly that moment it is still valid.
    const double start = mail[mail["check_time"] ? "check_time" : "begin_time"].toNumber();
    return gameModel().serverTime > start + systemConstant("msg_config")[2].toNumber() * 60'000;
}

std::vector<String> ModelMail::unitsOf(const Value& gifts)
{
    std::vector<String> ids = gifts.keys();
    std::erase_if(ids, std::not_fn(isUnit));
    std::ranges::sort(ids, std::greater());
    return ids;
}

std::vector<String> ModelMail::itemsOf(const Value& gifts)
{
    std::vector<std::tuple<ptrdiff_t, int, int, String>> items; // The greatest is the best.
    // The distance from the end is the rank: AVATAR_FRAGMENT gives 4, CONSUMABLES 1 and a kind not
    // listed 0, as find then returns the end. Quality, amount and id settle ties in that order.
    for (const String& id : gifts.keys())
        if (!id.empty() && !isUnit(id))
            items.emplace_back(std::end(kItemKinds) - std::ranges::find(kItemKinds, EquipData::getType(id)),
                make<EquipData>(id, 1)->quality(), gifts[id].toInt(), id);
    std::ranges::sort(items, std::greater());
    std::vector<String> ids;
    for (const auto& item : items)
        ids.push_back(std::get<String>(item));
    return ids;
}

String ModelMail::iconOf(const Value& gifts)
{
    // A currency wins over units and items: exp and a unit together show exp.
    for (const char* currency : kIconCurrencies)
        if (gifts.has(currency))
            return currency;
    std::vector<String> ids = unitsOf(gifts);
    if (ids.empty())
        ids = itemsOf(gifts);
    return ids.empty() ? String() : ids.front();
}
