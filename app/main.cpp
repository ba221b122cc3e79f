#include <iostream>
#include <optional>
#include <unistd.h>

#include "app/battles/replay.h"
#include "app/game.h"
#include "app/scenes/scene_contents.h"
#include "app/trials/auto_player.h"
#include "app/trials/screen_preview.h"
#include "app/trials/start_times.h"
#include "app/trials/test_lists.h"
#include "app/trials/test_scene.h"
#include "app/trials/test_world.h"
#include "config/constants/host_settings.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio_device.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/render/display.h"
#include "engine/render/icons.h"
#include "engine/scene/runtime.h"

namespace {

using namespace engine;

struct Options {
    bool headless = false;
    int width = 1280;
    int height = 720;
    std::string scene = "logo";
    std::string screen;  // an address, in place of the scene
    std::string until;   // a state of the game
    bool times = false;
    std::string screenshot;  // a PNG file, written at the end
    std::string icons;       // a file for engine::Icons
    game::ReplayRequest replay;
    game::HostSettings hosts;
};

constexpr std::string_view usage =
    "client [--headless] [--until STATE [--times]] [--size 1280x720] [--screenshot FILE]\n"
    "       [--scene test|world|lists] [--screen ADDRESS]\n"
    "       [--content FOLDER] [--data FOLDER] [--icons FILE]\n"
    "       [--replay NAME|all] [--record NAME|all] [--tables FOLDER]\n"
    "       [--host URL] [--user-center URL] [--lobby ADDRESS:PORT]\n"
    "       [--web-pages URL] [--download-page URL] [--log LEVELS]\n"
    "  --headless    without a display\n"
    "  --until       plays like a new player until the game is there, as GAME_STATE_MAIN, and ends\n"
    "  --times       tells how long the steps on the way there take\n"
    "  --size        of the window or the picture\n"
    "  --scene       something to try the engine with, in place of the game\n"
    "  --screen      shows one screen, and again whenever its layout file has changed: test/login, "
    "test/mail\n"
    "  --screenshot  saves what is seen at the end\n"
    "  --replay      fights a battle of content/battles again, and tells whether it goes as recorded\n"
    "  --record      the same, and keeps how it goes now: for rules that have changed\n"
    "  --tables      where the packed tables are for that\n"
    "  --content     where the files are that come with the client\n"
    "  --data        where the player's own files are\n"
    "  --icons       where the icons are\n"
    "  --host        where tables and pictures come from, and word of the other servers. Without these "
    "options\n"
    "                all of them are those of the local server; --lobby counts until the host has told of "
    "one\n"
    "  --log         the least level that is logged, also for folders of the source: "
    "warning,battle=info,net=error\n";

bool ReadSize(const char* text, Options& options) {
    return std::sscanf(text, "%dx%d", &options.width, &options.height) == 2 && options.width >= 64 &&
           options.height >= 64 && options.width <= 8192 && options.height <= 8192;
}

// False when something is not understood.
bool ReadOptions(std::span<char*> words, Options& options) {
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        if (word == "--headless") {
            options.headless = true;
            continue;
        }
        if (word == "--times") {
            options.times = true;
            continue;
        }
        if (++i == words.size()) return false;
        const char* value = words[i];
        if (word == "--log") {
            if (!SetLogLevels(value)) return false;
        } else if (word == "--size") {
            if (!ReadSize(value, options)) return false;
        } else if (word == "--scene") {
            options.scene = value;
        } else if (word == "--until") {
            options.until = value;
        } else if (word == "--data") {
            SetPersistentFolder(value);
        } else if (word == "--screenshot") {
            options.screenshot = value;
        } else if (word == "--screen") {
            options.screen = value;
        } else if (word == "--replay" || word == "--record") {
            options.replay.name = value;
            if (word == "--record") options.replay.then = game::ReplayRequest::Then::Record;
        } else if (word == "--tables") {
            options.replay.tables = value;
        } else if (word == "--content") {
            SetPackagedFolder(value);
        } else if (word == "--icons") {
            options.icons = value;
        } else if (!options.hosts.ReadOption(word, value)) {
            return false;
        }
    }
    return true;
}

void SaveScreenshot(Host& host, const std::string& file) {
    if (!WriteFile(file, EncodePng(host.Capture()))) Throw(ErrorKind::Io, Concat("cannot write ", file));
}

void Run(const Options& options) {
    const std::unique_ptr<Host> host = options.headless
                                           ? Host::MakeOffscreen(options.width, options.height)
                                           : Host::OpenWindow("Client", options.width, options.height);
    if (!options.icons.empty()) Icons::Shared().Load(options.icons);
    std::optional<AudioDevice> speakers;
    if (!options.headless) speakers.emplace();
    Runtime runtime;
    Display display(*host, runtime);
    // Nothing is loaded before it's known which files there are.
    const std::shared_ptr<Operation> files = Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });

    game::DefineScenes();
    runtime.DefineScene("test", game::BuildTestScene);
    runtime.DefineScene("world", game::BuildTestWorld);
    runtime.DefineScene("lists", game::BuildTestLists);
    runtime.DefineScene("screen", [&](Scene&) { game::BuildScreenPreview(options.screen); });
    const std::string scene = options.screen.empty() ? options.scene : "screen";
    const std::shared_ptr<Operation> loaded = runtime.LoadScene(scene);
    runtime.Frame();
    if (!loaded->Succeeded()) Throw(ErrorKind::Argument, loaded->Problem());
    if (!options.until.empty()) {
        std::optional<game::StartTimes> times;
        if (options.times) times.emplace();
        game::PlayUntil(options.until, times ? &*times : nullptr);
        if (times) std::cout << times->Report();
    } else if (options.headless) {
        // The same picture each time: two seconds that take no longer than they must.
        for (int frame = 1; frame < 120; ++frame) runtime.Frame();
    } else {
        display.Run();
    }
    if (!options.screenshot.empty()) SaveScreenshot(*host, options.screenshot);
}

}  // namespace

int main(int count, char** words) {
    Options options;
    if (!ReadOptions(std::span(words, static_cast<size_t>(count)).subspan(1), options)) {
        std::cerr << usage;
        return 2;
    }
    try {
        if (!options.replay.name.empty()) {
            options.replay.recordings = PackagedFolder() + "/battles";
            return game::RunReplay(options.replay) ? 0 : 1;
        }
        if (MakeFolder(PersistentFolder())) LogToFile(PersistentFolder() + "/log.txt");
        game::HostSettings::Set(options.hosts);
        Run(options);
        if (game::Game::RestartAsked()) execv("/proc/self/exe", words);
        return 0;
    } catch (const std::exception& problem) {
        LogError(problem.what());
        return 1;
    }
}
