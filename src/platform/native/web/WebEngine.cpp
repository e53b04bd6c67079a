/*
 * Runs a web page in a helper process and keeps watch over it. Session::start() spawns the helper
 * with one end of a socket pair; sizes, input and pings go out over it, and poll() reads the
 * answers, turns them into notices and checks that the helper is alive. Pictures do not travel
 * over the socket: the helper draws into shared memory, a Canvas, and only tells which half is
 * ready. A process number of 0 in m_process means not running, and then nothing is sent. WebEngine
 * is a thin shell around a shared Session, so that a notice may destroy the engine in the middle
 * of poll().
 */
#include "platform/native/web/WebEngine.h"

#include "platform/app/Log.h"
#include "platform/native/web/WebChannel.h"

#include <algorithm>
#include <cassert>
#include <chrono>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <optional>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace {

using Time = std::chrono::steady_clock; // A real process is watched here: test time has no say.
using std::chrono::milliseconds;

constexpr int kHelperSocket = 3; // Where the helper finds its end of the line.
constexpr int kFirstFreeDescriptor = 10; // Above all that the helper gets.
// Bounds the shared memory: 8192 by 8192 takes 8192 * 8192 * 4 * 2 bytes, which is 512 MiB.
constexpr int kMaxSide = 8192;
constexpr int kMessagesAPoll = 64; // A helper gone mad must not hold up the game.
constexpr milliseconds kPingEvery { 1000 };
// Holds until the first answer; afterwards answerLimitMs from the options applies.
constexpr milliseconds kStartLimit { 30'000 };

// All that the helper learns of the game's surroundings: display, language, certificates, fonts, proxy.
constexpr const char* kPassedOn[] = { "DISPLAY", "WAYLAND_DISPLAY", "XAUTHORITY", "XDG_RUNTIME_DIR", "HOME",
    "USER", "LANG", "LC_ALL", "LC_CTYPE", "TZ", "SSL_CERT_FILE", "SSL_CERT_DIR", "FONTCONFIG_FILE",
    "FONTCONFIG_PATH", "http_proxy", "https_proxy", "all_proxy", "HTTPS_PROXY", "ALL_PROXY" };

constexpr const char* kSet[] = {
    "PATH=/usr/local/bin:/usr/bin:/bin",
    "GDK_SCALE=1", // One pixel of the page's window is one of ours.
    "GDK_DPI_SCALE=1",
    "GDK_RENDERING=image", // The picture is read, not shown by the display server.
    "GTK_IM_MODULE=gtk-im-context-simple", // The game has the input method.
    "GTK_USE_PORTAL=0", "NO_AT_BRIDGE=1", "GSETTINGS_BACKEND=memory", "GIO_USE_VFS=local",
    "DBUS_SESSION_BUS_ADDRESS=disabled:",
    "FC_LANG=zh-cn", // Han characters in their Chinese form where the page does not say.
};

// Builds the whole environment from nothing: the fixed settings, then those of our variables that
// are on the list and set. A variable on neither list does not reach the helper.
std::vector<std::string> helperEnvironment()
{
    std::vector<std::string> environment(std::begin(kSet), std::end(kSet));
    for (const char* name : kPassedOn) {
        if (const char* value = std::getenv(name))
            environment.push_back(std::string(name) + '=' + value);
    }
    // No proxy reaches a server on this machine.
    const char* spared = std::getenv("no_proxy");
    if (!spared)
        spared = std::getenv("NO_PROXY");
    environment.push_back(std::string("no_proxy=localhost,127.0.0.1,::1,") + (spared ? spared : ""));
    return environment;
}

bool hasDisplay()
{
    const auto isSet = [](const char* name) {
        const char* value = std::getenv(name);
        // A variable that is set but empty counts as missing.
        return value && *value;
    };
    return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY");
}

std::string programBesideOurs()
{
    char path[4096];
    // readlink() does not end the path with a zero, so the size it returns has to delimit it. A
    // program at /opt/game/bin/game looks for /opt/game/bin/lanternward-web.
    const ssize_t size = ::readlink("/proc/self/exe", path, sizeof path);
    const std::string own(path, std::size_t(std::max<ssize_t>(size, 0)));
    return own.substr(0, own.rfind('/') + 1) + "lanternward-web";
}

// The process, leader of a group of its own, or 0.
pid_t startHelper(const std::string& program, int socket)
{
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    for (const int standard : { 0, 1, 2 }) // Its libraries print addresses, which have no place in our log.
        posix_spawn_file_actions_addopen(&files, standard, "/dev/null", O_RDWR, 0);
    // The file actions run in the order they are added. The socket has to be copied to its fixed
    // place before everything above that is closed, as its source lies above. The copy also loses
    // the close-on-exec flag, so it survives into the helper.
    posix_spawn_file_actions_adddup2(&files, socket, kHelperSocket);
    posix_spawn_file_actions_addclosefrom_np(&files, kHelperSocket + 1);
    posix_spawn_file_actions_addchdir_np(&files, "/");

    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t none, all;
    sigemptyset(&none);
    sigfillset(&all);
    // Blocked and ignored signals would otherwise be inherited from the game through exec.
    posix_spawnattr_setsigmask(&attributes, &none);
    posix_spawnattr_setsigdefault(&attributes, &all);
    // A session of its own makes the helper the leader of a process group with its own number,
    // which end() relies on to kill its children too.
    posix_spawnattr_setflags(
        &attributes, POSIX_SPAWN_SETSID | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);

    std::vector<std::string> environment = helperEnvironment();
    std::vector<char*> variables;
    // The pointers reach into the strings of environment, which must neither change nor go away
    // before the spawn.
    for (std::string& variable : environment)
        variables.push_back(variable.data());
    variables.push_back(nullptr);
    char* const arguments[] = { const_cast<char*>(program.c_str()), nullptr };

    pid_t process = 0;
    const int error
        = ::posix_spawn(&process, program.c_str(), &files, &attributes, arguments, variables.data());
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return error ? 0 : process;
}

// A killed process needs a moment to die, and nobody waits for it: it is collected when the next one ends.
void collectEnded(pid_t justKilled = 0)
{
    static std::vector<pid_t> ending;
    if (justKilled)
        ending.push_back(justKilled);
    // WNOHANG makes waitpid() return 0 for a process still dying, which stays on the list. One
    // that has been collected, or cannot be waited for, leaves it.
    std::erase_if(ending, [](pid_t process) { return ::waitpid(process, nullptr, WNOHANG) != 0; });
}

// Memory in which the helper draws. Its size is sealed, so that the helper cannot take it from under our
// feet.
class Canvas final {
public:
    Canvas(int number, int width, int height)
        : m_number(number)
        , m_width(width)
        , m_height(height)
        , m_file(::memfd_create("web picture", MFD_CLOEXEC | MFD_ALLOW_SEALING))
    {
        const std::size_t size = webCanvasBytes(width, height);
        // The file must get its size before the seals, which forbid any later change of it. The
        // last seal forbids adding others. If any step fails, m_memory stays null and half() gives
        // null.
        if (!m_file || ::ftruncate(m_file.number(), off_t(size)) != 0
            || ::fcntl(m_file.number(), F_ADD_SEALS, F_SEAL_SHRINK | F_SEAL_GROW | F_SEAL_SEAL) != 0)
            return;
        // Mapped for reading only on our side; the helper draws through the descriptor it is sent.
        void* memory = ::mmap(nullptr, size, PROT_READ, MAP_SHARED, m_file.number(), 0);
        if (memory != MAP_FAILED)
            m_memory = static_cast<const std::uint8_t*>(memory);
    }
    ~Canvas()
    {
        if (m_memory)
            ::munmap(const_cast<std::uint8_t*>(m_memory), webCanvasBytes(m_width, m_height));
    }
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    int number() const { return m_number; }
    int width() const { return m_width; }
    int height() const { return m_height; }
    const std::uint8_t* half(int index) const
    {
        // For 800 by 600 the whole takes 3,840,000 bytes, so half 1 starts at byte 1,920,000.
        return m_memory ? m_memory + std::size_t(index) * webCanvasBytes(m_width, m_height) / 2 : nullptr;
    }
    // The mapping does not need the descriptor, so the file can be given away while we go on
    // reading.
    WebDescriptor takeFile() { return std::move(m_file); }

private:
    int m_number, m_width, m_height;
    WebDescriptor m_file;
    const std::uint8_t* m_memory = nullptr;
};

std::int32_t rounded(double value)
{
    // Numbers travel as 32-bit integers: the limits of a million either way keep the conversion in
    // range, and infinities and NaN become 0.
    return std::int32_t(std::lround(std::clamp(std::isfinite(value) ? value : 0.0, -1e6, 1e6)));
}

}

class WebEngine::Session final {
public:
    Session(Options options, Notices notices)
        : m_options(std::move(options))
        , m_notices(std::move(notices))
        , m_address(m_options.address)
    {
    }
    ~Session() { end(); }

    WebStart start();
    void end();
    void poll();
    void send(WebMessage message)
    {
        // Input that arrives before the start or after the end is dropped without a word.
        if (m_process)
            m_channel.send(std::move(message));
    }
    void resize(int width, int height, double scale);

    bool isRunning() const { return m_process != 0; }
    int descriptor() const { return m_process ? m_channel.descriptor() : -1; }
    const std::string& address() const { return m_address; }
    const WebPicture& picture() const { return m_picture; }

private:
    void handle(const WebMessage& message);
    void show(const WebMessage& message);
    void watch();
    void fail(WebFailure failure);

    const Options m_options;
    const Notices m_notices;
    std::string m_address;

    pid_t m_process = 0;
    WebChannel m_channel;
    std::unique_ptr<Canvas> m_shown, m_next; // The next one has another size and no picture yet.
    int m_canvases = 0;
    WebPicture m_picture;

    bool m_isReady = false;
    bool m_hasAnswered = false; // The first page takes longer, as the engine has to start.
    std::optional<Time::time_point> m_unanswered; // When the first ping without an answer was sent.
    Time::time_point m_lastPing;
};

WebStart WebEngine::Session::start()
{
    assert(!m_process);
    // The address is judged first, so that a bad one is reported as refused even where no engine
    // could run.
    if (!isWebAddress(m_options.address))
        return WebStart::RefusedAddress;
    const std::string program = m_options.program.empty() ? programBesideOurs() : m_options.program;
    if (!hasDisplay() || ::access(program.c_str(), X_OK) != 0)
        return WebStart::NoEngine;

    int ends[2];
    // SOCK_SEQPACKET keeps each message whole and lets a read notice that the other end has
    // closed.
    if (::socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0)
        return WebStart::NoEngine;
    WebDescriptor ours(ends[0]), theirs(ends[1]);
    // The copy lies at 10 or above, so that neither the null devices on 0 to 2 nor the move to 3
    // can overwrite it in the helper. Both theirs and passed close when this method returns; were
    // one left open here, the death of the helper would not show on the line.
    const WebDescriptor passed(::fcntl(theirs.number(), F_DUPFD_CLOEXEC, kFirstFreeDescriptor));
    m_process = passed ? startHelper(program, passed.number()) : 0;
    if (!m_process)
        return WebStart::NoEngine;

    m_channel = WebChannel(std::move(ours));
    // Needs m_process and m_channel in place, or the canvas would not be sent. It goes ahead of
    // the address, so that the helper has somewhere to draw before it loads.
    resize(m_options.width, m_options.height, m_options.scale);
    send({ WebMessageKind::Open, {}, m_options.address });
    m_lastPing = Time::now();
    // The clock for the start runs from here: the first ping counts as unanswered at once.
    m_unanswered = m_lastPing;
    send({ WebMessageKind::Ping });
    return WebStart::Started;
}

void WebEngine::Session::end()
{
    if (!m_process)
        return;
    // The helper is not collected yet, so the number of its group cannot have gone to anybody else.
    ::kill(-m_process, SIGKILL);
    // The number is set to 0 in the same step, which makes a second end() harmless and stops the
    // loop in poll(). The canvases stay, so the last picture can be read as long as the session
    // lives.
    collectEnded(std::exchange(m_process, 0));
    m_channel = {};
}

void WebEngine::Session::resize(int width, int height, double scale)
{
    width = std::clamp(width, 1, kMaxSide);
    height = std::clamp(height, 1, kMaxSide);
    // The shown canvas stays until the first picture for the new size arrives. If another resize
    // comes before that, this canvas is dropped and pictures with its number are ignored by
    // show().
    m_next = std::make_unique<Canvas>(++m_canvases, width, height);
    if (m_process)
        m_channel.send({ WebMessageKind::Resize, { m_canvases, width, height, rounded(scale * 1000) } },
            m_next->takeFile());
}

void WebEngine::Session::poll()
{
    if (m_process)
        m_channel.flush();
    // m_process is tested each time round, as a notice raised by handle() may have ended the
    // session. What is left after 64 messages waits for the next poll.
    for (int i = 0; m_process && i < kMessagesAPoll; ++i) {
        const std::optional<WebMessage> message = m_channel.receive();
        if (!message)
            break;
        handle(*message);
        if (message->kind == WebMessageKind::Picture)
            break; // One a pass, so that nobody misses what changed in between.
    }
    if (m_process)
        watch();
}

void WebEngine::Session::handle(const WebMessage& message)
{
    switch (message.kind) {
    case WebMessageKind::Ready:
        m_isReady = true;
        if (!message.numbers[0])
            logLine("web", "pages run without a sandbox, as bwrap is missing or forbidden here");
        return;
    case WebMessageKind::Pong:
        m_hasAnswered = true;
        m_unanswered.reset();
        return;
    case WebMessageKind::Picture:
        return show(message);
    case WebMessageKind::Completed:
        if (m_notices.completed)
            m_notices.completed();
        return;
    case WebMessageKind::Location:
        // Addresses from the helper pass the same test as our own, and a repeated one raises no
        // notice.
        if (!isWebAddress(message.text) || message.text == m_address)
            return;
        m_address = message.text;
        if (m_notices.locationChanged)
            m_notices.locationChanged(std::string(m_address));
        return;
    case WebMessageKind::Failed:
        if (m_notices.failed)
            m_notices.failed(WebFailure::Page);
        return;
    // Kinds meant for the helper, and values that are no kind at all, are ignored.
    default:
        return;
    }
}

void WebEngine::Session::show(const WebMessage& message)
{
    const auto [number, half, x, y, width, height] = message.numbers;
    // The first picture with the number of the next canvas makes that one the shown canvas and
    // frees the former, along with the memory that earlier WebPicture values point to.
    const bool isFirst = m_next && number == m_next->number();
    if (isFirst)
        m_shown = std::move(m_next);
    if (!m_shown || number != m_shown->number() || half < 0 || half > 1)
        return; // Drawn for a size that is no longer wanted.

    m_picture.pixels = m_shown->half(half);
    m_picture.width = m_shown->width();
    m_picture.height = m_shown->height();
    // A new canvas has no earlier picture to differ from, so all of it counts as changed.
    // Otherwise the helper's area is cut to the picture: with a width of 800, x 780 and width 50
    // become 780 and 20.
    m_picture.changedX = isFirst ? 0 : std::clamp(x, 0, m_picture.width);
    m_picture.changedY = isFirst ? 0 : std::clamp(y, 0, m_picture.height);
    m_picture.changedWidth
        = isFirst ? m_picture.width : std::clamp(width, 0, m_picture.width - m_picture.changedX);
    m_picture.changedHeight
        = isFirst ? m_picture.height : std::clamp(height, 0, m_picture.height - m_picture.changedY);
    // Lets a reader tell a new picture from one it has, and see whether it missed any in between.
    ++m_picture.count;
    send({ WebMessageKind::Taken });
}

void WebEngine::Session::watch()
{
    // A line that closes before Ready means the engine could not start, which gets the same answer
    // as a missing one; after Ready it means that a running engine has ended.
    if (!m_channel.isOpen())
        return fail(m_isReady ? WebFailure::Ended : WebFailure::NoEngine);
    const Time::time_point now = Time::now();
    const milliseconds limit = m_hasAnswered ? milliseconds(m_options.answerLimitMs) : kStartLimit;
    if (m_unanswered && now - *m_unanswered > limit)
        return fail(WebFailure::Ended);
    // The interval is at most half the answer limit: a limit of 1000 ms gives a ping every 500 ms,
    // one of 5000 ms every 1000 ms.
    if (now - m_lastPing >= std::min(kPingEvery, milliseconds(m_options.answerLimitMs) / 2)) {
        m_lastPing = now;
        // With a ping still out no other is sent, so m_unanswered keeps the time of the oldest one
        // and the limit is measured from there.
        if (!m_unanswered) {
            m_unanswered = now;
            send({ WebMessageKind::Ping });
        }
    }
}

void WebEngine::Session::fail(WebFailure failure)
{
    // Ended before the notice, so that its receiver finds the engine stopped and may destroy it.
    end();
    if (m_notices.failed)
        m_notices.failed(failure);
}

WebEngine::WebEngine(Options options, Notices notices)
    : m_session(std::make_shared<Session>(std::move(options), std::move(notices)))
{
}

// Ends the session explicitly, because a poll() under way may hold it beyond this point. With the
// process gone, that poll() stops without raising another notice.
WebEngine::~WebEngine() { m_session->end(); }

WebStart WebEngine::start() { return m_session->start(); }

bool WebEngine::isRunning() const { return m_session->isRunning(); }

void WebEngine::poll()
{
    const std::shared_ptr<Session> session = m_session; // A notice may destroy this engine.
    session->poll();
}

int WebEngine::descriptor() const { return m_session->descriptor(); }

const std::string& WebEngine::address() const { return m_session->address(); }

WebPicture WebEngine::picture() const { return m_session->picture(); }

void WebEngine::resize(int width, int height, double scale) { m_session->resize(width, height, scale); }

void WebEngine::press(double x, double y)
{
    m_session->send({ WebMessageKind::Press, { rounded(x), rounded(y) } });
}

void WebEngine::move(double x, double y)
{
    m_session->send({ WebMessageKind::Move, { rounded(x), rounded(y) } });
}

void WebEngine::release(double x, double y)
{
    m_session->send({ WebMessageKind::Release, { rounded(x), rounded(y) } });
}

void WebEngine::scroll(double x, double y, double notchesRight, double notchesDown)
{
    // Wheel notches are sent in hundredths, so half a notch goes out as 50.
    m_session->send({ WebMessageKind::Scroll,
        { rounded(x), rounded(y), rounded(notchesRight * 100), rounded(notchesDown * 100) } });
}

void WebEngine::key(WebKey key, bool isPressed, WebModifiers modifiers)
{
    // The modifiers are joined as bits: shift and control together give 3.
    m_session->send({ WebMessageKind::Key,
        { std::int32_t(key), isPressed,
            (modifiers.shift ? kWebShift : 0) | (modifiers.control ? kWebControl : 0) } });
}

void WebEngine::text(std::string_view typed)
{
    // The channel drops a text of more than 65536 bytes as a whole.
    m_session->send({ WebMessageKind::Text, {}, std::string(typed) });
}
