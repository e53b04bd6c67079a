/*
 * Runs the steps that make the app's files and skips those whose inputs have not changed. While a
 * step works, its Workshop notes each file it reads, asks for or lists, with what it found, and
 * each file it writes. These notes are kept in made.json; the next run looks again and makes a
 * step anew when an answer differs or an output is gone. Steps run in parallel and share one store
 * of files already read. Files that no step claims any more are removed at the end.
 */
#include "pack/Workshop.h"

#include "platform/display/ImageFile.h"
#include "platform/file/WholeFile.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"
#include "platform/value/Digest.h"
#include "platform/value/Json.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <map>
#include <set>
#include <thread>

namespace fs = std::filesystem;

namespace {

// Stands where a digest would, so a file that appears or vanishes changes the note.
constexpr const char* kMissing = "missing";

struct KnownFile {
    String digest;
    std::shared_ptr<const Bytes> content;
};

// Files are shared by many steps, and each is read once a run.
struct KnownFiles {
    std::mutex mutex;
    std::map<fs::path, KnownFile> files;
};

KnownFiles& knownFiles()
{
    static KnownFiles known;
    return known;
}

KnownFile knownFile(const fs::path& path)
{
    // The lock is not held while reading, so that threads don't wait for each other's files. Two
    // may read the same file at once; emplace then keeps the first and both get that one.
    auto& [mutex, files] = knownFiles();
    {
        const std::lock_guard lock(mutex);
        if (const auto found = files.find(path); found != files.end())
            return found->second;
    }
    KnownFile file { kMissing, nullptr };
    if (auto content = readWholeFile(path)) {
        file.digest = sha256(*content);
        file.content = std::make_shared<const Bytes>(std::move(*content));
    }
    const std::lock_guard lock(mutex);
    return files.emplace(path, std::move(file)).first->second;
}

std::vector<fs::path> filesIn(const fs::path& folder)
{
    std::vector<fs::path> files;
    std::error_code error;
    // A folder that cannot be opened counts as empty.
    for (const auto& entry : fs::directory_iterator(folder, error))
        if (entry.is_regular_file() && entry.path().filename().string()[0] != '.')
            files.push_back(entry.path().filename());
    // The order of a directory is not fixed, and the digest of a list depends on it.
    std::sort(files.begin(), files.end());
    return files;
}

}

// Works through all indices even when one throws, and throws the first fault caught once all are
// done.
void inParallel(size_t count, const std::function<void(size_t)>& work)
{
    std::atomic<size_t> next = 0;
    std::exception_ptr fault;
    std::mutex mutex;
    const auto run = [&] {
        for (size_t index; (index = next++) < count;) {
            try {
                work(index);
            } catch (...) {
                const std::lock_guard lock(mutex);
                if (!fault)
                    fault = std::current_exception();
            }
        }
    };
    std::vector<std::jthread> threads;
    // Counts from 1 because the caller works too. Where the number of cores is unknown it is 0,
    // and the caller does everything alone.
    for (size_t i = 1; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(run);
    run();
    // Joins the threads, so that fault can be read without the lock and nothing uses the locals
    // any more.
    threads.clear();
    if (fault)
        std::rethrow_exception(fault);
}

// Serves both to take a note and to check it in a later run, so the answers can be compared as
// texts.
String Workshop::find(const PackFolders& folders, const Note& note)
{
    const fs::path path = folders.content / note.path;
    switch (note.kind) {
    case Note::Kind::Read:
        return knownFile(path).digest;
    case Note::Kind::Has:
        return fs::is_regular_file(path) ? "there" : kMissing;
    case Note::Kind::List:
        String names;
        for (const fs::path& file : filesIn(path))
            names += file.string() + "\n";
        // Covers the names only: a changed file in the folder does not change this, but one added
        // or renamed does.
        return sha256(names);
    }
    return {};
}

String Workshop::note(Note::Kind kind, const fs::path& path)
{
    Note note { kind, path.generic_string(), {} };
    note.found = find(m_folders, note);
    const std::lock_guard lock(m_mutex);
    m_notes.push_back(note);
    return note.found;
}

Source Workshop::read(const fs::path& path)
{
    note(Note::Kind::Read, path);
    // Comes from the same store as the digest just noted, so the note fits the content even if the
    // file changes meanwhile.
    const KnownFile file = knownFile(m_folders.content / path);
    if (!file.content)
        throw SourceFault(m_folders.content / path, 1, "cannot be read");
    return { m_folders.content / path, String(textOf(*file.content)) };
}

// A "no" is noted as well, so the step is made again once the file appears.
bool Workshop::has(const fs::path& path) { return note(Note::Kind::Has, path) != kMissing; }

std::vector<fs::path> Workshop::list(const fs::path& folder)
{
    note(Note::Kind::List, folder);
    return filesIn(m_folders.content / folder);
}

Picture Workshop::draw(const fs::path& path, const Colours& colours, double density)
{
    const Source source = read(path);
    if (path.extension() != ".svg")
        return readPhoto(source, density);
    const String text = fillTokens(source, colours);
    // The name comes from the text with its colours filled in and the density, so a change of
    // either gives another file and an old picture is never taken for the new one.
    const fs::path kept = m_folders.cache / "pictures" / sha256(text + "|1|" + numberToText(density));
    // A kept picture that cannot be unpacked is drawn again and replaced.
    if (const auto file = readWholeFile(kept))
        if (auto picture = Picture::unpack(*file))
            return std::move(*picture);
    Picture picture = renderDrawing(source, text, density);
    (void)writeWholeFile(kept, picture.pack()); // Without it the next run draws again.
    return picture;
}

void Workshop::write(const fs::path& path, ByteView content)
{
    if (!writeWholeFile(m_folders.app / path, content))
        throw SourceFault((m_folders.app / path).string() + " cannot be written");
    // Only what was really written is recorded.
    const std::lock_guard lock(m_mutex);
    m_written.push_back(path.generic_string());
}

namespace {

// What a step looked at and wrote when it was last made.
struct Made {
    std::vector<Workshop::Note> notes;
    std::vector<String> files;
};

using MadeSteps = std::map<String, Made>;

MadeSteps readMade(const fs::path& file, const String& tool)
{
    MadeSteps steps;
    const auto content = readWholeFile(file);
    const auto state = content ? readJson(textOf(*content)) : std::nullopt;
    // Without a readable record each step counts as new, and no leftovers are known to remove.
    if (!state)
        return steps;
    const bool isSameTool = (*state)["tool"].textView() == tool;
    for (const auto& [name, step] : (*state)["steps"].entries()) {
        Made& made = steps[name.toText()];
        for (const Value& path : step["files"].items())
            made.files.push_back(path.toText());
        for (const Value& note : step["notes"].items())
            made.notes.push_back({ static_cast<Workshop::Note::Kind>(note.at(0).toInt()), note.at(1).toText(),
                isSameTool ? note.at(2).toText() : "made by another tool" });
    }
    return steps;
}

void writeMade(const fs::path& file, const String& tool, const MadeSteps& steps)
{
    const Value records = Value::record();
    for (const auto& [name, made] : steps) {
        const Value notes = Value::list(), files = Value::list();
        for (const Workshop::Note& note : made.notes)
            notes.push(Value::list({ static_cast<int>(note.kind), note.path, note.found }));
        for (const String& path : made.files)
            files.push(path);
        records.set(name, Value::record({ { "notes", notes }, { "files", files } }));
    }
    (void)writeWholeFile(file, bytesOf(writeJson(Value::record({ { "tool", tool }, { "steps", records } }))));
}

// The writers lie in the platform's library, so the digest of this program does not know them.
String writerVersions()
{
    String versions;
    for (const int version : { kAmf3WriterVersion, kDeflaterVersion, kJsonWriterVersion, kPngWriterVersion })
        versions += "." + std::to_string(version);
    return versions;
}

bool isCurrent(const Made& made, const PackFolders& folders)
{
    // A step without notes is never current. That holds for one that looked at nothing and for one
    // that failed last time.
    return !made.notes.empty()
        && std::all_of(made.notes.begin(), made.notes.end(),
            [&](const Workshop::Note& note) { return Workshop::find(folders, note) == note.found; })
        && std::all_of(made.files.begin(), made.files.end(),
            [&](const String& path) { return fs::exists(folders.app / path); });
}

void removeLeftovers(const MadeSteps& before, const MadeSteps& now, const PackFolders& folders)
{
    // Gathered over all steps first, as a file may have passed from one step to another and must
    // then stay.
    std::set<String> wanted;
    for (const auto& [name, made] : now)
        wanted.insert(made.files.begin(), made.files.end());
    std::error_code error;
    for (const auto& [name, made] : before)
        for (const String& path : made.files)
            if (!wanted.contains(path))
                fs::remove(folders.app / path, error);
}

}

bool runSteps(const std::vector<Step>& steps, const PackFolders& folders, const String& only)
{
    const auto begin = std::chrono::steady_clock::now();
    const fs::path file = folders.cache / "made.json";
    // The digest of the running program is part of the tool, so a rebuilt program that differs
    // makes the steps anew.
    const String tool = knownFile(fs::read_symlink("/proc/self/exe")).digest + writerVersions();
    const MadeSteps before = readMade(file, tool);

    MadeSteps now;
    std::vector<String> faults;
    std::mutex mutex;
    std::atomic<int> madeCount = 0;
    inParallel(steps.size(), [&](size_t index) {
        const Step& step = steps[index];
        const auto old = before.find(step.name);
        // An empty text is found in every name, so it asks for all steps.
        const bool isAsked = step.name.find(only) != String::npos;
        if (!isAsked || (old != before.end() && isCurrent(old->second, folders))) {
            const std::lock_guard lock(mutex);
            // The old record is carried over, or the files of a step that was not asked for would
            // be removed as leftovers. One without a record stays without and is made when a later
            // run asks for it.
            if (old != before.end())
                now.insert(*old);
            return;
        }
        // Each step has its own, so notes don't mix between threads.
        Workshop workshop(folders);
        String fault;
        try {
            step.make(workshop);
        } catch (const std::exception& error) {
            // Caught here so that the other steps go on and all faults are told together.
            fault = error.what();
        }
        const std::lock_guard lock(mutex);
        ++madeCount;
        if (!fault.empty()) {
            faults.push_back(fault);
            if (old != before.end()) // The files of the last good run stay.
                now[step.name].files = old->second.files;
            return;
        }
        now[step.name] = { workshop.notes(), workshop.written() };
    });
    removeLeftovers(before, now, folders);
    writeMade(file, tool, now);
    // A later run in the same process must read the files afresh.
    knownFiles().files.clear();

    std::sort(faults.begin(), faults.end());
    // Steps that share a broken source report the same fault. Only neighbours are dropped, hence
    // the sorting.
    faults.erase(std::unique(faults.begin(), faults.end()), faults.end());
    for (const String& fault : faults)
        std::fprintf(stderr, "%s\n", fault.c_str());
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - begin;
    std::printf("pack: %d of %zu steps made in %.1f s\n", madeCount.load(), steps.size(), seconds.count());
    return faults.empty();
}
