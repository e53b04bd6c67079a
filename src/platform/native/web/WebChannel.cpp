/*
 * Carries messages between game and helper over a socket that keeps message boundaries, without
 * ever blocking. send() first empties the queue of waiting messages and joins its end if the
 * socket is still full, so order is kept; flush() has to be called again later to move what waits.
 * receive() hands out one message a call and marks the channel broken once the other end is gone
 * or sends something malformed. isWebAddress() is the test for addresses.
 */
#include "platform/native/web/WebChannel.h"

#include <cerrno>
#include <cstring>
#include <strings.h>
#include <sys/socket.h>
#include <sys/uio.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace {

// More than this waits only when the other end has stopped reading; the game's watchdog then ends it.
constexpr std::size_t kMaxWaiting = 1000;

// Goes over the line as raw bytes, 4 + 6 * 4 = 28 of them, followed by the text. Both ends must be
// built with the same layout.
struct Head {
    WebMessageKind kind;
    std::array<std::int32_t, 6> numbers;
};

}

WebDescriptor& WebDescriptor::operator=(WebDescriptor&& other) noexcept
{
    // Without this test, moving a descriptor onto itself would close the file and then keep its
    // number.
    if (this != &other) {
        if (m_number >= 0)
            ::close(m_number);
        m_number = other.release();
    }
    return *this;
}

WebDescriptor::~WebDescriptor()
{
    if (m_number >= 0)
        ::close(m_number);
}

int WebDescriptor::release() { return std::exchange(m_number, -1); }

void WebChannel::send(WebMessage message, WebDescriptor attached)
{
    if (!isOpen() || message.text.size() > kMaxText)
        return;
    flush();
    Outgoing outgoing { std::move(message), std::move(attached) };
    // While anything waits, a new message must not be tried directly, or it would overtake the
    // older ones.
    if (!m_waiting.empty() || !trySend(outgoing)) {
        if (m_waiting.size() < kMaxWaiting)
            m_waiting.push_back(std::move(outgoing));
    }
}

void WebChannel::flush()
{
    while (!m_waiting.empty() && trySend(m_waiting.front()))
        m_waiting.pop_front();
}

// True means the message is done with, whether sent or lost to a broken line; false means the
// socket is full and the message should be kept for another try.
bool WebChannel::trySend(const Outgoing& outgoing)
{
    if (!isOpen())
        return true;
    Head head { outgoing.message.kind, outgoing.message.numbers };
    iovec parts[] = { { &head, sizeof head },
        { const_cast<char*>(outgoing.message.text.data()), outgoing.message.text.size() } };
    msghdr header {};
    header.msg_iov = parts;
    header.msg_iovlen = std::size(parts);

    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(int))] = {};
    // The kernel gives the receiver a descriptor of its own for the same file. Ours stays with the
    // Outgoing and is closed when that is destroyed.
    if (outgoing.attached) {
        header.msg_control = control;
        header.msg_controllen = sizeof control;
        cmsghdr* rights = CMSG_FIRSTHDR(&header);
        rights->cmsg_level = SOL_SOCKET;
        rights->cmsg_type = SCM_RIGHTS;
        rights->cmsg_len = CMSG_LEN(sizeof(int));
        const int number = outgoing.attached.number();
        std::memcpy(CMSG_DATA(rights), &number, sizeof number);
    }
    while (::sendmsg(m_socket.number(), &header, MSG_DONTWAIT | MSG_NOSIGNAL) < 0) {
        if (errno == EINTR)
            continue;
        if (errno == EAGAIN || errno == ENOBUFS)
            return false;
        // Broken for sending only: what the other end said last can still be read.
        return true;
    }
    return true;
}

std::optional<WebMessage> WebChannel::receive(WebDescriptor* attached)
{
    if (!isOpen())
        return std::nullopt;
    // Kept from call to call, so that polling does not allocate 64 KiB each time.
    static thread_local std::vector<char> text(kMaxText);
    Head head {};
    iovec parts[] = { { &head, sizeof head }, { text.data(), text.size() } };
    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(int))] = {};
    msghdr header {};
    header.msg_iov = parts;
    header.msg_iovlen = std::size(parts);
    if (attached) {
        header.msg_control = control;
        header.msg_controllen = sizeof control;
    }

    ssize_t size;
    do
        size = ::recvmsg(m_socket.number(), &header, MSG_DONTWAIT | MSG_CMSG_CLOEXEC);
    while (size < 0 && errno == EINTR);
    if (size < 0 && errno == EAGAIN)
        return std::nullopt;

    // Taken over before the size is judged, so that a descriptor which came with a malformed
    // message is still closed by its owner.
    if (const cmsghdr* rights = attached ? CMSG_FIRSTHDR(&header) : nullptr;
        rights && rights->cmsg_level == SOL_SOCKET && rights->cmsg_type == SCM_RIGHTS) {
        int number = -1;
        std::memcpy(&number, CMSG_DATA(rights), sizeof number);
        *attached = WebDescriptor(number);
    }
    // A closed line reads as size 0, which lands here too. MSG_TRUNC means a text longer than
    // kMaxText.
    if (size < ssize_t(sizeof head) || (header.msg_flags & MSG_TRUNC)) {
        m_isBroken = true; // The other end has gone, or does not speak our language.
        return std::nullopt;
    }
    // The text has no length field: it is what remains after the head, so 33 bytes received make a
    // text of 5.
    return WebMessage { head.kind, head.numbers, std::string(text.data(), std::size_t(size) - sizeof head) };
}

bool isWebAddress(std::string_view address)
{
    if (address.size() > WebChannel::kMaxText)
        return false;
    for (const char c : address) {
        // The cast matters where char is signed: bytes from 0x80 up would be negative there and be
        // refused as blanks.
        if (static_cast<unsigned char>(c) <= ' ' || c == 0x7f)
            return false;
    }
    for (const std::string_view scheme : { "http://", "https://" }) {
        if (address.size() > scheme.size()
            && ::strncasecmp(address.data(), scheme.data(), scheme.size()) == 0)
            return std::string_view("/?#\\:@").find(address[scheme.size()]) == std::string_view::npos;
    }
    return false;
}
