/*
 * Answers the client's calls from one player's state and serves links, pages and update files from
 * the same HTTP server. A gateway call enters answer(), which records the request, looks for a
 * planned refusal or a kept answer, and otherwise asks result() for the data. result() handles the
 * configuration and update queries itself and hands the rest to the feature methods. A Refusal
 * thrown on the way becomes the return code of the reply. Public methods that touch shared state
 * take the server's lock; the private ones take none and count on their caller for it.
 */
#include "standin/Standin.h"

#include "platform/app/Clock.h"
#include "platform/value/Amf3.h"
#include "platform/value/Digest.h"
#include "platform/value/Encoding.h"
#include "standin/ChatHall.h"
#include "standin/Feature.h"
#include "standin/World.h"

#include <fstream>

namespace {

constexpr const char* kGateway = "/gateway/";
constexpr const char* kContent = "/content/";
constexpr std::string_view kLinks = "/do/";
constexpr int kLoggedOut = 100000;
constexpr size_t kKeptAnswers = 64, kKeptRequests = 4096;

// What these methods begin with is served on a new day too: it ends a battle or a payment, brings what the
// player has caught, written or set up, claims what ends with the day, or is asked for by the client itself,
// which would pass over the refusal.
constexpr std::string_view kServedAnyDay[] { "user.pk_", "user.rank_up", "user.get_coin", "user.appstore_pay",
    "user.barrage_", "user.get_msg_info", "user.do_guide", "user.init_user", "user.thief_gift", "user.chat_",
    "user.pvp_change_team", "user.add_bookmark", "user.grave_hang", "user.change_name",
    "user.get_reward_by_code", "user.everyday_task_done", "user.gold_buy_reward", "user.rank_reward" };

// What begins with these is asked by whoever is not logged in, too, with what is left of an earlier session.
constexpr std::string_view kBeforeLogin[] { "sys.", "user.login", "user.llogin", "user.register",
    "user.default_register" };

// Matches by prefix, so "user.login" in a list also covers longer names that begin with it. Taking
// the array by reference lets the compiler deduce the count.
template <size_t count> bool beginsWithOneOf(const String& method, const std::string_view (&starts)[count])
{
    return std::ranges::any_of(starts, [&](std::string_view start) { return method.starts_with(start); });
}

// A file that cannot be opened gives empty bytes, not an error. Binary mode keeps the size and the
// hash those of the file on disk.
Bytes readFile(const std::filesystem::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    return Bytes(std::istreambuf_iterator<char>(stream), {});
}

// {path: [version, size in KB, SHA-256]}
Value listFiles(const std::filesystem::path& folder, const String& version)
{
    const Value files = Value::record();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file() || entry.path().filename().string().starts_with('.'))
            continue;
        const Bytes bytes = readFile(entry.path());
        // Paths are relative to the folder and have forward slashes on each platform. The size
        // stays a fraction: 512 bytes give 0.5.
        files.set(entry.path().lexically_relative(folder).generic_string(),
            Value::list({ version, static_cast<double>(bytes.size()) / 1024, sha256(bytes) }));
    }
    return files;
}

// The same files always have the same version, so a client that has them is told that nothing changed.
String versionOf(const std::filesystem::path& folder)
{
    std::vector<String> lines;
    for (const auto& [path, entry] : listFiles(folder, "").entries())
        lines.push_back(path.toText() + entry[2].toText());
    // The directory iterator promises no order; without sorting, the same files could hash to a
    // different version.
    std::ranges::sort(lines);
    String all;
    for (const String& line : lines)
        all += line;
    // Six hex digits fit an unsigned long with ease, and the remainder keeps the last part between
    // 1 and 998. A hash that begins with "0003e8" is 1000, 1000 % 998 is 2, so the version is
    // "1.4.3".
    return "1.4." + std::to_string(1 + std::stoul(sha256(all).substr(0, 6), nullptr, 16) % 998);
}

}

// Members are initialised in the order of their declaration: the chat must exist before the
// configuration, because its port is encoded into that reply.
Standin::Standin(int port, const World& world)
    : m_player(world.tables())
    , m_chat(std::make_unique<ChatHall>())
    , m_config(writeAmf3(world.configReply(m_chat->line().port())).value())
    , m_http(port)
{
    // address() asks m_http, which is built last, so this can only be set in the body.
    m_player.serverAddress = address();
    m_http.serveCalls(kGateway, [this](const String&, const Value& request) { return answer(request); });
    m_http.serve(String(kLinks), [this](const ServerRequest& request) { return followLink(request); });
    m_http.serveFolder("/", LANTERNWARD_CONTENT "/pages");
}

// Defined here because the header only declares ChatHall, and unique_ptr needs the full type to
// delete it.
Standin::~Standin() = default;

// Several entries for one method are used up in the order in which they were added. "times" must
// be at least 1, since it is lowered before it is compared with 0.
void Standin::refuse(const String& method, Refusal refusal, int times)
{
    const auto guard = m_http.lock();
    m_refusals.push_back({ method, std::move(refusal), times });
}

void Standin::publish(const std::filesystem::path& folder)
{
    {
        const auto guard = m_http.lock();
        m_update = folder;
    }
    m_http.serveFolder(kContent, folder.string());
}

void Standin::changeUpdateReply(const Value& fields)
{
    const auto guard = m_http.lock();
    // Cloned, so that later changes to the caller's record do not reach the replies.
    m_updateFields = cloneValue(fields);
}

void Standin::changeReplies(ReplyChange change)
{
    const auto guard = m_http.lock();
    m_change = std::move(change);
}

std::set<String> Standin::unknownMethods() const
{
    const auto guard = m_http.lock();
    return m_unknownMethods;
}

// The lock is held while the callback runs. A reference to the player that is kept beyond it is no
// longer guarded.
void Standin::withPlayer(const std::function<void(Player& player)>& change)
{
    const auto guard = m_http.lock();
    change(m_player);
}

std::vector<Value> Standin::received(const String& method) const
{
    const auto guard = m_http.lock();
    std::vector<Value> found;
    for (const Value& request : m_received)
        if (method.empty() || request["method"] == method)
            found.push_back(cloneValue(request));
    return found;
}

std::optional<Refusal> Standin::expectedRefusal(const String& method)
{
    const auto place = std::ranges::find(m_refusals, method, &Refused::method);
    if (place == m_refusals.end())
        return {};
    // Copied first, because erasing the entry destroys the refusal that it holds.
    const Refusal refusal = place->refusal;
    if (--place->times == 0)
        m_refusals.erase(place);
    return refusal;
}

Value Standin::answer(const Value& request)
{
    const String method = request["method"].toText();
    // At 4096 requests the older 2048 go in one step, so received() then starts later than the
    // first call.
    if (m_received.size() == kKeptRequests)
        m_received.erase(m_received.begin(), m_received.begin() + kKeptRequests / 2);
    m_received.push_back(request);
    // The reply starts out as a success; the handler below overwrites the return code and sets the
    // data when a Refusal arrives.
    const Value reply = Value::record({ { "method", method }, { "return_code", 0 },
        { "params", request["params"] }, { "server_now", Value::date(Clock::now()) } });
    const String id = request["actionid"].toText();
    const String key = method + " " + id;
    // Calls without an id share one key per method, so the kept answer must go or the method would
    // run only once.
    if (id.empty()) // The start-up shell gives none.
        m_answers.erase(key);
    try {
        // Asked before the kept answers, so a repeated action id can be refused too. Nothing is
        // kept for a refused call, and the same id can still run later.
        if (const auto refusal = expectedRefusal(method))
            throw *refusal;
        // A repeat with the same id gets the kept data and does not run the method again. If
        // result() throws, no entry is made.
        if (!m_answers.contains(key)) {
            const Value data = result(method, request);
            // Cleared before the new answer goes in, so the current one is there for the line that
            // reads it below.
            if (m_answers.size() >= kKeptAnswers)
                m_answers.clear();
            // The data can be the player's live record, as after a login. The clone keeps the
            // answer as it was at this call.
            m_answers[key] = cloneValue(data);
        }
        // The change gets its own clone and cannot spoil the kept answer. It also runs for
        // repeats, and a Refusal that it throws leaves the answer kept.
        reply.set("data", m_change ? m_change(method, cloneValue(m_answers[key])) : m_answers[key]);
    } catch (const Refusal& refusal) {
        reply.set("return_code", refusal.code);
        reply.set(
            "data", Value::record({ { "msg", refusal.text }, { "cfg_version", String(World::kVersion) } }));
    }
    return reply;
}

Value Standin::result(const String& method, const Value& request)
{
    if (method == "sys.get_config")
        return readAmf3(m_config).value();
    if (method == "sys.get_update_config")
        return updateReply(request);
    const Feature::Method run = Feature::find(method);
    if (!run) {
        m_unknownMethods.insert(method);
        throw Refusal { kOwnText, "替身服务器不会：" + method };
    }
    const String session = request["sessionid"].toText();
    // A session id that is sent must be the player's current one, and on a new day only the listed
    // methods are served before the next login.
    if (!session.empty() && !beginsWithOneOf(method, kBeforeLogin)
        && (session != m_player.record()["sessionid"].toText() || mustLogInAgain(method)))
        throw Refusal { kLoggedOut };
    const Value data
        = m_player.attempt([&] { return Feature::call(run, method, m_player, request["params"]); });
    // Reached only when the method succeeded, since a Refusal leaves by the throw above.
    m_chat->follow(m_player);
    m_player.ledger.save();
    return data;
}

// Only the login tells the client the counts of a day, so it also begins the new one.
bool Standin::mustLogInAgain(const String& method) const
{
    return m_player.isNewDay() && !beginsWithOneOf(method, kServedAnyDay);
}

// A link of a page to "/do/NAME" calls the method "page.NAME", which gives the path to go on to.
ServerReply Standin::followLink(const ServerRequest& request)
{
    // "/do/shop" looks up "page.shop". Action ids play no part here, so a link followed twice runs
    // its method twice.
    const Feature::Method run = Feature::find("page." + request.path.substr(kLinks.size()));
    if (!run)
        return ServerReply::text("", 404);
    try {
        const Value path = m_player.attempt([&] { return run(m_player, decodeForm(request.query)); });
        m_player.ledger.save();
        // Status 303 makes the browser fetch the next page with GET.
        return { .status = 303, .body = {}, .location = address(path.toText()) };
    } catch (const Refusal& refusal) {
        return ServerReply::text(refusal.text, 403);
    }
}

Value Standin::updateReply(const Value& request) const
{
    const Value settings = Value::record({ { "review", 0 }, { "cnd_url", address() + kContent },
        { "app_update_download",
            Value::record(
                { { "local", address() + "/download/" }, { "qz88", address() + "/download/" } }) } });
    const Value has = request["params"]["v"];
    const Value data
        = Value::record({ { "client_cfg", settings }, { "v", has }, { "full", 0 }, { "cfg", {} } });
    // Without a published folder the client gets its own version back and an empty file list.
    if (!m_update.empty()) {
        const String version = versionOf(m_update);
        data.set("v", version);
        if (has != version)
            data.set("cfg", listFiles(m_update, version));
    }
    // Applied last, so these fields win over the computed ones too.
    for (const auto& [key, value] : m_updateFields.entries())
        data.set(key, value);
    return data;
}
