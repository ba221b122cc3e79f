#include <algorithm>
#include <boost/system/system_error.hpp>
#include <csignal>
#include <cstdint>
#include <cstdio>
#include <exception>
#include <iterator>
#include <memory>
#include <poll.h>
#include <random>
#include <string>
#include <sys/resource.h>
#include <sys/signalfd.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "engine/core/memory.h"
#include "tools/local_server/local_server.h"

namespace {

constexpr const char* usage =
    "serve [--http PORT] [--game PORT] [--speaks tcp|websocket|kcp] [--age YEARS] [--while PROCESS]\n"
    "      [--art FOLDER] [--films FOLDER] [--speed TIMES] [--seed NUMBER] [--for players|developers]\n"
    "      CONTENT PLAYERS\n"
    "Serves the sources in the folder CONTENT until it's told to end, or that process has ended and nobody\n"
    "else is in the game. Keeps accounts in a database beside the file PLAYERS: for players.json that is\n"
    "players.db, which takes over the accounts of the file at the first start. Prints the options with\n"
    "which a client finds it. Port 0 is any free one, and --http 18080+ the first free one from there on.\n"
    "Battles in rooms run so many TIMES as fast. After the same seed, battles deal the same cards again.\n"
    "Developers can have any goods.\n";

struct Options : game::LocalServer::Options {
    bool or_next = false;  // when the HTTP port is taken
    pid_t process = 0;     // ends with this one; 0: runs until a signal
};

// Returns false if an option is unknown or its value invalid.
bool ReadOptions(int count, char** words, Options& options) {
    using far_end::GameServer;
    int at = 1;
    for (; at + 1 < count && std::string_view(words[at]).starts_with("--"); at += 2) {
        const std::string_view option = words[at];
        const std::string_view value = words[at + 1];
        if (option == "--http") {
            options.http_port = std::atoi(words[at + 1]);
            options.or_next = value.ends_with('+');
        } else if (option == "--game") {
            options.game_port = std::atoi(words[at + 1]);
        } else if (option == "--age") {
            options.age = std::atoi(words[at + 1]);
        } else if (option == "--speed") {
            options.speed = std::atoi(words[at + 1]);
        } else if (option == "--seed") {
            options.seed = std::atoi(words[at + 1]);
        } else if (option == "--for" && (value == "players" || value == "developers")) {
            options.for_developers = value == "developers";
        } else if (option == "--art") {
            options.art = value;
        } else if (option == "--films") {
            options.films = value;
        } else if (option == "--while") {
            options.process = std::atoi(words[at + 1]);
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

std::unique_ptr<game::LocalServer> Start(Options options) {
    for (;; ++options.http_port) {
        try {
            return std::make_unique<game::LocalServer>(options);
        } catch (const boost::system::system_error& problem) {
            if (problem.code() != boost::system::errc::address_in_use || !options.or_next) throw;
        }
    }
}

void PrintHosts(const game::HostSettings& hosts) {
    std::printf("--host %s --user-center %s --lobby %s:%d --web-pages %s --download-page %s\n",
                hosts.content_host.c_str(), hosts.user_center.c_str(), hosts.lobby_server.c_str(),
                hosts.lobby_port, hosts.web_pages.c_str(), hosts.download_page.c_str());
    std::fflush(stdout);
}

// Also those who still stand on the start screen, and don't count as online.
int64_t CountPlayers(game::LocalServer& server) {
    int64_t count = 0;
    server.Game().Do([&] {
        count = std::ranges::count_if(server.GetPlayers().Ids(),
                                      [&](int32_t player) { return server.Service().IsHeard(player); });
    });
    return count;
}

// Waits for a signal, or for the end of the process for which the server runs. If others are still playing
// then, it goes on until they have left.
void Wait(const sigset_t& signals, pid_t process, game::LocalServer& server) {
    constexpr int second = 1000, patience = 10;
    pollfd ends[] = {{signalfd(-1, &signals, SFD_CLOEXEC), POLLIN, 0}, {-1, POLLIN, 0}};
    if (process != 0) {
        ends[1].fd = static_cast<int>(syscall(SYS_pidfd_open, process, 0));
        if (ends[1].fd < 0) return;
    }
    while (poll(ends, std::size(ends), -1) < 0) {
    }
    // The player of the process that has ended still counts as online, hence 1.
    if (ends[0].revents != 0 || CountPlayers(server) <= 1) return;
    for (int alone = 0; alone < patience; ++alone) {
        if (poll(ends, 1, second) > 0) return;
        if (CountPlayers(server) > 0) alone = 0;
    }
}

// Each connection takes a file, and so does whatever is saved: the usual thousand is soon taken.
void AllowManyFiles() {
    rlimit files{};
    if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

}  // namespace

int main(int count, char** words) {
    Options options;
    options.http_port = 18080;
    options.game_port = 11869;
    options.seed = static_cast<int32_t>(std::random_device()() % 99'999 + 1);
    if (!ReadOptions(count, words, options)) {
        std::fputs(usage, stderr);
        return 2;
    }
    engine::KeepLittleMemory();
    AllowManyFiles();
    // Blocked in all threads, so that only Wait receives them.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        const std::unique_ptr<game::LocalServer> server = Start(options);
        PrintHosts(server->Hosts());
        Wait(ends, options.process, *server);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "serve: %s\n", error.what());
        return 1;
    }
}
