/*
 * Entries live in a map in memory, and changed keys are remembered until they are on disk. A
 * change asks for a write after the present handler; that write locks the folder, reads the file
 * anew, puts in the changed keys, then packs, seals and replaces the whole. A failed write keeps
 * its changes and is tried again a second later. The cipher key has a file of its own beside the
 * store; without it everything stays in memory.
 */
#include "platform/store/Store.h"

#include "platform/app/Log.h"
#include "platform/app/Loop.h"
#include "platform/file/Files.h"
#include "platform/file/FolderLock.h"
#include "platform/file/WholeFile.h"
#include "platform/store/Cipher.h"

#include <unistd.h>

namespace fs = std::filesystem;

namespace {

constexpr double kRetryMs = 1000;

using Entries = std::map<String, Bytes, std::less<>>;

// Low byte first: 300 becomes 2C 01 00 00. Four bytes suffice, as seal refuses 1 GiB and more.
void appendLength(Bytes& bytes, size_t length)
{
    for (int shift = 0; shift < 32; shift += 8)
        bytes.push_back(static_cast<uint8_t>(length >> shift));
}

Bytes packEntries(const Entries& entries)
{
    Bytes bytes;
    for (const auto& [key, content] : entries) {
        appendLength(bytes, key.size());
        bytes.insert(bytes.end(), key.begin(), key.end());
        appendLength(bytes, content.size());
        bytes.insert(bytes.end(), content.begin(), content.end());
    }
    return bytes;
}

// Takes a length and that many bytes off the front of the view. The part is not a copy and lives
// only as long as the bytes behind it. On too few bytes the view stays as it was.
std::optional<ByteView> takePart(ByteView& bytes)
{
    if (bytes.size() < 4)
        return {};
    const size_t length = bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<size_t>(bytes[3]) << 24;
    if (length > bytes.size() - 4)
        return {};
    const ByteView part = bytes.subspan(4, length);
    bytes = bytes.subspan(4 + length);
    return part;
}

// All or nothing: a key without content spoils the whole, whereas no bytes at all are a valid
// empty store.
std::optional<Entries> unpackEntries(ByteView bytes)
{
    Entries entries;
    while (!bytes.empty()) {
        const auto key = takePart(bytes);
        const auto content = takePart(bytes);
        if (!key || !content)
            return {};
        entries.emplace(textOf(*key), Bytes(content->begin(), content->end()));
    }
    return entries;
}

std::optional<CipherKey> readKey(const fs::path& path)
{
    const auto file = readWholeFile(path);
    CipherKey key;
    if (!file || file->size() != key.size())
        return {};
    std::copy(file->begin(), file->end(), key.begin());
    return key;
}

void setAside(const fs::path& path)
{
    std::error_code error;
    fs::rename(path, fs::path(path) += ".damaged", error);
    if (!error)
        logLine("store", path.filename().string() + " was damaged; it is kept aside and a new one begun");
}

// Two first runs at the same moment must end up with one key.
std::optional<CipherKey> makeKey(const fs::path& path)
{
    const auto key = createKey();
    // Written in full under a name with the process number first, so that no other copy reads half
    // a key.
    const fs::path own = fs::path(path) += "." + std::to_string(::getpid());
    if (!key || !writeWholeFile(own, *key, FileAccess::OwnerOnly))
        return {};
    std::error_code error;
    // A link fails if the path is taken, where a rename would replace the file. So the first
    // process wins, and the second reads the winner's key below.
    fs::create_hard_link(own, path, error);
    if (error && !fs::exists(path))
        fs::rename(own, path, error); // No hard links here.
    fs::remove(own, error);
    return readKey(path);
}

}

struct Store::State {
    fs::path folder;
    std::optional<CipherKey> key;
    Entries entries;
    std::set<String, std::less<>> changed; // Keys whose entries are still to be written.
    bool isCleared = false; // Nothing that was stored before is kept.
    bool isWaiting = false; // A write is coming up.
    bool hasFailed = false;

    fs::path file() const { return folder / "store"; }

    void open()
    {
        openKey();
        if (!key)
            logLine("store", "no key could be made; nothing is kept for now");
        entries = read().value_or(Entries());
    }

    void openKey()
    {
        std::error_code error;
        fs::create_directories(folder, error);
        fs::permissions(folder, fs::perms::owner_all, error);
        const fs::path keyFile = folder / "key";
        key = readKey(keyFile);
        // A key file that can't be used must leave its place, or the link in makeKey would fail on
        // it. A store sealed with the old key won't open with the new one, and read sets it aside
        // too.
        if (!key && fs::exists(keyFile, error))
            setAside(keyFile);
        if (!key)
            key = makeKey(keyFile);
    }

    // What the disk holds now; empty when there is nothing that can be read.
    std::optional<Entries> read() const
    {
        std::error_code error;
        // Without a key the file is left alone, as it may well be whole.
        if (!key || !fs::exists(file(), error))
            return {};
        const auto sealed = readWholeFile(file());
        const auto plain = sealed ? unseal(*sealed, *key) : std::nullopt;
        auto stored = plain ? unpackEntries(*plain) : std::nullopt;
        if (!stored)
            setAside(file());
        return stored;
    }

    // Changes are forgotten only after a success, so a failed write is repeated in full. Of
    // several failures in a row only the first is logged.
    bool write()
    {
        if (changed.empty() && !isCleared)
            return true;
        const bool isWritten = writeChanges();
        if (isWritten) {
            changed.clear();
            isCleared = false;
        } else if (!hasFailed) {
            logLine("store", "changes cannot be written for now");
        }
        hasFailed = !isWritten;
        return isWritten;
    }

    // Another copy of the game may have stored something since: only what changed here is put in.
    bool writeChanges()
    {
        if (!key) // The disk was full at the start.
            openKey();
        if (!key)
            return false;
        // Held over both reading and writing. Otherwise two copies could read the same old file,
        // and the later write would lose the other's change.
        const FolderLock lock(folder);
        const auto stored = read();
        // If the disk holds a and b, another copy has added c, and here a was changed and b
        // erased, the result is the new a and c. With nothing readable on disk, all entries in
        // memory are written.
        Entries merged = isCleared ? Entries() : stored.value_or(entries);
        for (const String& name : changed) {
            if (const auto entry = entries.find(name); entry != entries.end())
                merged[name] = entry->second;
            else
                merged.erase(name);
        }
        if (stored == merged)
            return true;
        const auto sealed = seal(packEntries(merged), *key);
        return sealed && writeWholeFile(file(), *sealed, FileAccess::OwnerOnly);
    }
};

namespace {

// Right after the present handler, so that its changes go to the disk together.
template <class State> void writeSoon(const std::shared_ptr<State>& state)
{
    if (std::exchange(state->isWaiting, true))
        return;
    // Holds the state weakly: a pending write must not keep alive a store that is gone, whose
    // destructor has flushed already.
    const auto write = [weak = std::weak_ptr(state)] {
        const auto state = weak.lock();
        if (!state)
            return;
        // Cleared before the write, so that writeSoon can plan another try if it fails.
        state->isWaiting = false;
        if (!state->write())
            writeSoon(state);
    };
    if (state->hasFailed)
        Timer::once(kRetryMs, write);
    else
        Loop::instance().post(write);
}

}

// When the private folder changes, a new store replaces the old one, which flushes as it is
// destroyed. References from earlier calls end with it.
Store& Store::instance()
{
    static std::unique_ptr<Store> store;
    const fs::path folder = Files::privateFolder();
    if (!store || store->m_state->folder != folder)
        store = std::make_unique<Store>(folder);
    return *store;
}

Store::Store(fs::path folder)
    : m_state(std::make_shared<State>())
{
    m_state->folder = std::move(folder);
    m_state->open();
}

Store::~Store() { flush(); }

std::optional<Bytes> Store::get(std::string_view key) const
{
    const auto found = m_state->entries.find(key);
    return found == m_state->entries.end() ? std::nullopt : std::optional(found->second);
}

void Store::refresh(std::string_view key)
{
    // A change made here and not yet written counts for more than what the disk holds.
    if (m_state->isCleared || m_state->changed.contains(key))
        return;
    const auto stored = m_state->read();
    if (!stored)
        return;
    if (const auto found = stored->find(key); found != stored->end())
        m_state->entries.insert_or_assign(found->first, found->second);
    else if (const auto old = m_state->entries.find(key); old != m_state->entries.end())
        m_state->entries.erase(old);
}

// An entry that stays as it was is written too: another copy may have stored something else meanwhile.
void Store::set(std::string_view key, ByteView content)
{
    m_state->entries.insert_or_assign(String(key), Bytes(content.begin(), content.end()));
    m_state->changed.emplace(key);
    writeSoon(m_state);
}

void Store::erase(std::string_view key)
{
    if (const auto found = m_state->entries.find(key); found != m_state->entries.end())
        m_state->entries.erase(found);
    // Noted even when the key isn't in memory, as another copy may have stored it.
    m_state->changed.emplace(key);
    writeSoon(m_state);
}

void Store::eraseAll()
{
    m_state->entries.clear();
    // Earlier changes no longer matter, as the merge now starts from nothing; later ones are put
    // on top.
    m_state->changed.clear();
    m_state->isCleared = true;
    writeSoon(m_state);
}

bool Store::flush() { return m_state->write(); }
