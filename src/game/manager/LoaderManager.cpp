/*
 * Loads files by url and hands each result to all who asked for it. m_pool holds the known
 * sources, m_live those that were started and not yet removed, and m_followers the requests for
 * files under way. Single requests wait in m_waiting once LOADER_COUNT is reached, while groups
 * start their files at once. When a file is done, finish answers its followers, then the groups,
 * and then lets waiting requests start.
 */
#include "game/manager/LoaderManager.h"

#include "game/utils/Tools.h"
#include "platform/app/Log.h"
#include "platform/app/Loop.h"
#include "platform/file/Files.h"

namespace {

enum class Reading { None, Picture, Text, Plain };

// The extension alone decides how a file is read. Any that is not listed ends as a failure without
// being opened.
Reading readingOf(const String& url)
{
    const String extension = Tools::getExtensionFromUrl(url);
    if (extension == "png" || extension == "jpg")
        return Reading::Picture;
    if (extension == "xml")
        return Reading::Text;
    for (const std::string_view plain : { "amf3", "atf", "atf3", "mod" })
        if (extension == plain)
            return Reading::Plain;
    return Reading::None;
}

}

LoaderManager& LoaderManager::instance()
{
    static const Ref<LoaderManager> manager = make<LoaderManager>();
    return *manager;
}

// The source may still be loading, so callers have to look at its state.
Ref<LoaderManager::Source> LoaderManager::getSource(const String& url) const
{
    const auto source = m_pool.find(url);
    return source == m_pool.end() ? nullptr : source->second;
}

// Asking

void LoaderManager::load(const String& url, std::string_view type, Loaded fun, const Value& tag)
{
    Request request { url, String(type), std::move(fun), tag };
    // A file that is there is answered at once, before load returns. Callers must be ready for
    // both cases.
    if (const Ref<Source> source = getSource(url); source && source->state == State::Complete) {
        request.fun(*source);
    } else if (source) {
        m_followers.push_back(std::move(request));
    } else if (liveLoaders() < LOADER_COUNT) {
        // Queued before the start, so that the request is found however soon the file is done.
        m_followers.push_back(std::move(request));
        start(url, type);
    } else {
        m_waiting.push_back(std::move(request));
    }
}

void LoaderManager::loadQueue(
    const String& name, std::vector<Group::File> urls, GroupLoaded fun, const Value& tag)
{
    const auto group = make<Group>();
    group->name = name;
    group->urls = std::move(urls);
    group->tag = tag;
    const bool isThere = std::all_of(group->urls.begin(), group->urls.end(), [this](const Group::File& file) {
        const Ref<Source> source = getSource(file.url);
        return source && source->state == State::Complete;
    });
    // Also the case for an empty list, which is answered straight away.
    if (isThere) {
        fun(*group);
        return;
    }
    Waiting waiting { group, std::move(fun), {} };
    for (const Group::File& file : group->urls)
        if (const Ref<Source> source = getSource(file.url); !source || source->state != State::Complete)
            waiting.left.insert(file.url);
    // Must come before the files start, or a quick one would finish without being counted for this
    // group.
    m_groups.push_back(std::move(waiting));
    for (const Group::File& file : group->urls)
        if (!getSource(file.url))
            start(file.url, file.type);
}

// Loading

void LoaderManager::start(const String& url, std::string_view type)
{
    const auto source = make<Source>();
    source->url = url;
    source->type = type;
    m_pool[url] = source;
    m_live[url] = source;

    // Holds the source itself, so it lives until the reading ends even if clear drops the url
    // meanwhile.
    const auto finish = [this, source](bool isThere) {
        source->state = isThere ? State::Complete : State::Failed;
        this->finish(source);
    };
    switch (readingOf(url)) {
    case Reading::Picture:
        Files::loadImage(url, [source, finish](Ref<Bitmap> picture) {
            source->picture = std::move(picture);
            finish(source->picture != nullptr);
        });
        break;
    case Reading::Text:
        Files::loadText(url, [source, finish](std::optional<String>& text) {
            if (text)
                source->text = std::move(*text);
            // Judged by whether there is a text at all, so an empty file counts as read.
            finish(text.has_value());
        });
        break;
    case Reading::Plain:
        Files::loadBytes(url, [source, finish](std::optional<Bytes>& bytes) {
            if (bytes)
                source->bytes = std::move(*bytes);
            finish(bytes.has_value());
        });
        break;
    case Reading::None:
        // Posted and not called directly, so the failure arrives after the caller has finished its
        // own bookkeeping.
        Loop::instance().post([finish] { finish(false); });
        break;
    }
}

void LoaderManager::finish(const Ref<Source>& source)
{
    if (source->state == State::Failed) {
        logLine("assets", "cannot read " + source->url);
        // The url may have been cleared and started anew in the meantime. Comparing the source
        // keeps a late failure from dropping the newer one. A failed url leaves the pool, so the
        // next load tries again.
        if (getSource(source->url) == source)
            m_pool.erase(source->url);
        if (const auto live = m_live.find(source->url); live != m_live.end() && live->second == source)
            m_live.erase(live);
    }

    // Taken out of m_followers first, as a callback may call load and change that list. Failures
    // are answered too, so callbacks have to check the state.
    std::vector<Request> answered;
    std::erase_if(m_followers, [&](Request& request) {
        if (request.url != source->url)
            return false;
        answered.push_back(std::move(request));
        return true;
    });
    for (const Request& request : answered) {
        // All requests share one source, so the tag holds only during the callback.
        source->tag = request.tag;
        request.fun(*source);
    }
    answerGroups(*source);
    startWaiting();
}

void LoaderManager::answerGroups(const Source& source)
{
    std::vector<Waiting> answered;
    std::erase_if(m_groups, [&](Waiting& waiting) {
        if (!waiting.left.erase(source.url))
            return false;
        // One failure marks the group, but it still waits for its other files.
        waiting.group->hasFailed |= source.state == State::Failed;
        if (!waiting.left.empty())
            return false;
        // Groups with the same name and callback that this file completes together are answered
        // once; the further ones are dropped.
        const bool isRepeated = std::any_of(answered.begin(), answered.end(), [&](const Waiting& other) {
            return other.group->name == waiting.group->name && other.fun == waiting.fun;
        });
        if (!isRepeated)
            answered.push_back(std::move(waiting));
        return true;
    });
    for (const Waiting& waiting : answered)
        waiting.fun(*waiting.group);
}

void LoaderManager::startWaiting()
{
    // More than one, as the file of the first may have come in meanwhile and need no loader.
    while (!m_waiting.empty() && liveLoaders() < LOADER_COUNT) {
        // Moved out before the call, since load may run a callback that comes back here. The
        // request goes through load again because its file may be known by now.
        Request request = std::move(m_waiting.front());
        m_waiting.pop_front();
        load(request.url, request.type, std::move(request.fun), request.tag);
    }
}

// Releasing

void LoaderManager::removeLoader(const String& url)
{
    if (const Ref<Source> source = getSource(url)) {
        source->picture = nullptr;
        source->text.clear();
        source->bytes = {};
    }
    if (m_live.erase(url))
        startWaiting();
}

// Forgets the url, so the next load reads it anew. A reading under way still runs to its end and
// answers its followers.
void LoaderManager::clear(const String& url) { m_pool.erase(url); }
