#include <csignal>
#include <cstdio>
#include <exception>
#include <string>

#include "tools/local_server/local_server.h"

namespace {

constexpr const char* usage =
    "serve [--http PORT] [--game PORT] [--speaks tcp|websocket|kcp] [--age YEARS] CONTENT PLAYERS\n"
    "Serves the sources in the folder CONTENT and keeps accounts in the file PLAYERS, until it's told to "
    "end.\n";

// False when something is not understood.
bool ReadOptions(int count, char** words, game::LocalServer::Options& options) {
    using test::GameServer;
    int at = 1;
    for (; at + 1 < count && std::string_view(words[at]).starts_with("--"); at += 2) {
        const std::string_view option = words[at];
        const std::string_view value = words[at + 1];
        if (option == "--http") {
            options.http_port = std::atoi(words[at + 1]);
        } else if (option == "--game") {
            options.game_port = std::atoi(words[at + 1]);
        } else if (option == "--age") {
            options.age = std::atoi(words[at + 1]);
        } else if (option == "--speaks" && value == "tcp") {
            options.speaks = GameServer::Speaks::Tcp;
        } else if (option == "--speaks" && value == "websocket") {
            options.speaks = GameServer::Speaks::WebSocket;
        } else if (option == "--speaks" && value == "kcp") {
            options.speaks = GameServer::Speaks::Kcp;
        } else {
            return false;
        }
    }
    if (at + 2 != count) return false;
    options.content = words[at];
    options.players = words[at + 1];
    return true;
}

}  // namespace

int main(int count, char** words) {
    game::LocalServer::Options options{.http_port = 18080, .game_port = 11869};
    if (!ReadOptions(count, words, options)) {
        std::fputs(usage, stderr);
        return 2;
    }
    // The threads of the server leave these to sigwait.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        const game::LocalServer server(options);
        std::printf("serving at %s\n", server.Hosts().content_host.c_str());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&ends, &signal);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "serve: %s\n", error.what());
        return 1;
    }
}
