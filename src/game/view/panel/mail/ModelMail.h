#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The mails of the last list. Each is the server's record with `index` (its id), `status` (0 new, 1 read or
// claimed), `timer` (seconds), `selectindex` (its place) and, with attachments, `showicon`.
class ModelMail final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelMail";
    static constexpr int kNew = 0, kDone = 1;

    Value awards = Value::list();
    Value current_gift; // {data: the mail tapped last}
    String index; // Of the mail whose attachments were shown last.
    bool isAward = false; // The detail shows attachments.
    int selectindex = 0; // Of the mail tapped last. Replies find theirs by its id, and not by this.

    void setMails(const Value& byId); // Without the attachments that are claimed or expired.
    void update_AwardsItem(const String& id, int status);
    void sort(); // New ones first, and of each kind the latest.
    Value remove(const String& id); // Gives it; none for an unknown one.

    static bool hasGifts(const Value& gifts);
    static String titleOf(const Value& mail);
    static String senderOf(const Value& mail);
    static bool isExpired(const Value& mail);
    static std::vector<String> unitsOf(const Value& gifts); // In the order of showing,
    static std::vector<String> itemsOf(const Value& gifts); // and so is all that is no unit.
    static String iconOf(const Value& gifts);

private:
    int find(const String& id) const;
    void number();
};
