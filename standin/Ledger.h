#pragma once

#include "platform/value/Value.h"

#include <filesystem>

// All accounts, and one role for each account and zone. Passwords stand in it as salted digests only.
class Ledger {
public:
    bool hasAccount(const String& name) const { return m_all["accounts"].has(name); }
    int accountCount() const { return m_all["accounts"].size(); }
    void addAccount(const String& name, const String& password);
    bool isPassword(const String& name, const String& password) const;

    // The same in every zone. Clients keep line-ups and the like under it, so nobody else ever gets it, even
    // when the file was deleted.
    String uid(const String& account);
    Value roles(const String& account); // By zone: {record, notes}. Shared, so changes stay.

    // Reads what the file holds; one that cannot be read is set aside. From then on save() writes it.
    void keepIn(const std::filesystem::path& file);
    void save() const;

private:
    Value m_all = Value::record(
        { { "accounts", Value::record() }, { "uids", Value::record() }, { "roles", Value::record() } });
    std::filesystem::path m_file;
};
