#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <string_view>

// What the game and its web helper say to each other. Each message has up to six numbers and a text.
enum class WebMessageKind : std::uint32_t {
    // To the helper:
    Open, // Text: address.
    Resize, // Number of the canvas, width, height, thousandths of scale. Carries the canvas's memory.
    Taken, // The newest picture is on show; the canvas's other half may be drawn on.
    Ping,
    Press, // x, y.
    Move, // x, y.
    Release, // x, y.
    Scroll, // x, y, hundredths of a wheel notch to the right and down.
    Key, // WebKey, 1 when pressed, kWebShift and kWebControl.
    Text, // Text: typed characters.
    // To the game:
    Ready, // The engine has started; 1 when its pages are locked into a sandbox.
    Pong, // The page has answered, not just the helper.
    Picture, // Number of the canvas, half (0 or 1), changed area: x, y, width, height.
    Completed,
    Location, // Text: address.
    Failed, // The page could not be loaded.
};

constexpr std::int32_t kWebShift = 1;
constexpr std::int32_t kWebControl = 2;

struct WebMessage {
    WebMessageKind kind {};
    std::array<std::int32_t, 6> numbers {};
    std::string text;
};

// Closes its file descriptor at the end.
class WebDescriptor final {
public:
    WebDescriptor() = default;
    explicit WebDescriptor(int number)
        : m_number(number)
    {
    }
    WebDescriptor(WebDescriptor&& other) noexcept
        : m_number(other.release())
    {
    }
    WebDescriptor& operator=(WebDescriptor&& other) noexcept;
    ~WebDescriptor();

    int number() const { return m_number; }
    int release();
    explicit operator bool() const { return m_number >= 0; }

private:
    int m_number = -1;
};

// One end of the line between game and helper. Neither end ever blocks on it.
class WebChannel final {
public:
    static constexpr std::size_t kMaxText = 65536;

    WebChannel() = default;
    explicit WebChannel(WebDescriptor socket)
        : m_socket(std::move(socket))
    {
    }

    int descriptor() const { return m_socket.number(); }
    bool isOpen() const { return bool(m_socket) && !m_isBroken; }

    void send(WebMessage message, WebDescriptor attached = {});
    void flush(); // Sends what did not fit before.

    // None when nothing has come, or when the other end has gone: see isOpen().
    std::optional<WebMessage> receive(WebDescriptor* attached = nullptr);

private:
    struct Outgoing {
        WebMessage message;
        WebDescriptor attached;
    };
    bool trySend(const Outgoing& outgoing);

    WebDescriptor m_socket;
    std::deque<Outgoing> m_waiting;
    bool m_isBroken = false;
};

// Only such addresses are ever loaded: http or https, with a host, without blanks and control characters.
bool isWebAddress(std::string_view address);

// Bytes of a canvas: two pictures of four bytes a pixel, used in turn.
constexpr std::size_t webCanvasBytes(int width, int height)
{
    return std::size_t(width) * std::size_t(height) * 4 * 2;
}
