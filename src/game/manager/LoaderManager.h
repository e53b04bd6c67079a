#pragma once

#include "platform/display/Bitmap.h"
#include "platform/value/Event.h"

#include <deque>
#include <map>

// Loads files that the asset manager does not keep, each once, however many ask for it.
class LoaderManager final : public Object {
public:
    static constexpr int LOADER_COUNT = 15; // Loaders that may live before single files have to wait.
    static constexpr std::string_view LOADER_IMG = "LOADER_IMG";
    static constexpr std::string_view LOADER_XML = "LOADER_XML";
    static constexpr std::string_view LOADER_ATF = "LOADER_ATF";
    static constexpr std::string_view LOADER_MOD = "LOADER_MOD";

    enum class State { Loading, Complete, Failed };

    // A file. Where its content is depends on the extension.
    struct Source final : Object {
        String url;
        String type;
        State state = State::Loading;
        Ref<Bitmap> picture; // png, jpg
        String text; // xml
        Bytes bytes; // amf3, atf, atf3, mod
        Value tag; // The caller's data.
    };
    using Loaded = Callback<void(Source&)>;

    struct Group final : Object {
        struct File {
            String url;
            std::string_view type;
        };
        String name;
        std::vector<File> urls;
        Value tag;
        bool hasFailed = false; // At least one file is missing; the others are there.
    };
    using GroupLoaded = Callback<void(Group&)>;

    static LoaderManager& instance();

    Ref<Source> getSource(const String& url) const; // Null for what nobody asked for.

    // Always answers; a failure is logged and forgotten, so that the next request tries again.
    // Nothing in the game calls it: skeletons, the only files loaded here, come as groups.
    void load(const String& url, std::string_view type, Loaded fun, const Value& tag = {});
    // Answers once all files are in or have failed. Of equal callbacks waiting under one name only one is
    // called.
    void loadQueue(const String& name, std::vector<Group::File> urls, GroupLoaded fun, const Value& tag = {});

    void removeLoader(const String& url); // Gives the content back; the file still counts as loaded.
    void clear(const String& url); // Forgets the file, so that it is loaded anew.
    int liveLoaders() const { return static_cast<int>(m_live.size()); }

private:
    struct Request {
        String url, type;
        Loaded fun;
        Value tag;
    };
    struct Waiting {
        Ref<Group> group;
        GroupLoaded fun;
        std::set<String> left; // Files that are not in.
    };

    void start(const String& url, std::string_view type);
    void finish(const Ref<Source>& source);
    void answerGroups(const Source& source);
    void startWaiting();

    std::map<String, Ref<Source>> m_pool;
    std::map<String, Ref<Source>> m_live; // Started and not yet released.
    std::deque<Request> m_waiting; // Until a loader is free.
    std::vector<Request> m_followers; // Their file is on its way.
    std::vector<Waiting> m_groups;
};
