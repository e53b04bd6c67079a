// Draws one web page for the game, which starts this program and holds the other end of its line.

#include "platform/native/web/helper/PageHost.h"

#include <csignal>
#include <cstdio>
#include <glib-unix.h>
#include <poll.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace {

constexpr int kGameSocket = 3;

struct Line {
    WebChannel channel;
    PageHost* host = nullptr;
};

// The game has gone, even if this process is too busy to notice: nothing of the group may stay behind.
void endWithGame()
{
    pollfd socket { kGameSocket, 0, 0 };
    while (::poll(&socket, 1, -1) <= 0 || !(socket.revents & (POLLHUP | POLLERR | POLLNVAL)))
        continue;
    ::kill(0, SIGKILL);
}

gboolean readLine(gint, GIOCondition, gpointer data)
{
    auto* line = static_cast<Line*>(data);
    line->channel.flush();
    WebDescriptor attached;
    while (const std::optional<WebMessage> message = line->channel.receive(&attached))
        line->host->handle(*message, std::move(attached));
    return line->channel.isOpen();
}

}

int main()
{
    struct stat status { };
    if (::fstat(kGameSocket, &status) != 0 || !S_ISSOCK(status.st_mode) || ::getpgrp() != ::getpid()) {
        std::fputs("This program is started by the game.\n", stderr);
        return 2;
    }
    gdk_set_allowed_backends("x11,wayland");
    if (!gtk_init_check(nullptr, nullptr))
        return 1;
    std::thread(endWithGame).detach();

    Line line { WebChannel(WebDescriptor(kGameSocket)) };
    PageHost host(line.channel);
    line.host = &host;
    line.channel.send({ WebMessageKind::Ready, { host.isSandboxed() } });
    g_unix_fd_add(kGameSocket, GIOCondition(G_IO_IN | G_IO_HUP), readLine, &line);
    gtk_main();
}
