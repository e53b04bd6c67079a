/*
 * Keeps accounts, uids and roles in one value tree and stores it as a single AMF3 file. keepIn()
 * loads the file and remembers its path; until then save() does nothing and the ledger lives in
 * memory only. roles() hands out a shared record, so what a caller sets in it is part of the next
 * save().
 */
#include "standin/Ledger.h"

#include "platform/app/Clock.h"
#include "platform/app/Log.h"
#include "platform/file/WholeFile.h"
#include "platform/value/Amf3.h"
#include "platform/value/Digest.h"

#include <cmath>
#include <random>

namespace {

constexpr double kFirstSecondMs = 1'577'836'800'000; // 2020-01-01, 00:00 UTC.

String digest(const Value& salt, const String& password) { return sha256(salt.toText() + password); }

std::filesystem::path freeNameBeside(const std::filesystem::path& file)
{
    for (int number = 1;; ++number) {
        const std::filesystem::path name = file.string() + ".unreadable" + std::to_string(number);
        if (!std::filesystem::exists(name))
            return name;
    }
}

}

void Ledger::addAccount(const String& name, const String& password)
{
    std::random_device chance;
    const String salt = std::to_string(chance()) + std::to_string(chance()) + std::to_string(chance());
    // The salt is drawn anew for each account, so equal passwords get different digests. A name
    // that exists already is replaced.
    m_all["accounts"].set(name, Value::record({ { "salt", salt }, { "digest", digest(salt, password) } }));
}

bool Ledger::isPassword(const String& name, const String& password) const
{
    const Value account = m_all["accounts"][name];
    return account["digest"].textView() == digest(account["salt"], password);
}

String Ledger::uid(const String& account)
{
    const Value uids = m_all["uids"];
    if (!uids.has(account)) {
        // Seconds since 2020, so a ledger that starts empty again still gives numbers beyond the
        // earlier ones. Two accounts in the same second differ through the loop: with 500 taken,
        // the next one gets 501.
        double free = std::floor((Clock::now() - kFirstSecondMs) / 1000);
        for (const auto& [name, taken] : uids.entries())
            free = std::max(free, taken.toNumber(0) + 1);
        uids.set(account, free);
    }
    return uids[account].toText();
}

Value Ledger::roles(const String& account)
{
    // The empty record is put into the tree first; otherwise the caller's changes would have no
    // place there.
    if (!m_all["roles"][account].isRecord())
        m_all["roles"].set(account, Value::record());
    return m_all["roles"][account];
}

void Ledger::keepIn(const std::filesystem::path& file)
{
    m_file = file;
    if (!std::filesystem::exists(file))
        return;
    // A failed read or parse ends as an empty value, which has none of the three records and takes
    // the same way as a file of the wrong form.
    const Bytes content = readWholeFile(file).value_or(Bytes());
    const Value all = readAmf3(content).value_or(Value());
    if (all["accounts"].isRecord() && all["uids"].isRecord() && all["roles"].isRecord()) {
        m_all = all;
        return;
    }
    const auto aside = freeNameBeside(file);
    // Once the old file is out of the way, the next save() can write a new one under its name.
    std::filesystem::rename(file, aside); // Throws rather than write over it.
    logLine("standin", "the players' file cannot be read and was set aside as " + aside.string());
}

void Ledger::save() const
{
    if (m_file.empty())
        return;
    const auto content = writeAmf3(m_all);
    if (!content || !writeWholeFile(m_file, *content, FileAccess::OwnerOnly))
        logLine("standin", "the players' file could not be written");
}
