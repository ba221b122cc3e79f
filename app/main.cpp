#include <iostream>
#include <optional>

#include "app/screen_preview.h"
#include "app/test_lists.h"
#include "app/test_scene.h"
#include "app/test_screens.h"
#include "app/test_world.h"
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
#include "engine/templates/flat_figure.h"
#include "ui/canvases/canvas_scenes.h"
#include "ui/main/hero_preview_manager.h"

namespace {

using namespace engine;

struct Options {
    bool headless = false;
    int width = 1280;
    int height = 720;
    std::string scene = "test";
    std::string screen;      // an address, in place of the scene
    std::string screenshot;  // a PNG file, written at the end
    std::string icons;       // a file for engine::Icons
    game::HostSettings hosts;
};

constexpr std::string_view usage =
    "client [--headless] [--size 1280x720] [--scene test|world|lists] [--screen ADDRESS] [--screenshot "
    "FILE]\n"
    "       [--content FOLDER] [--icons FILE]\n"
    "       [--host URL] [--user-center URL] [--lobby ADDRESS:PORT] [--download-page URL]\n"
    "  --headless    without a display; ends by itself\n"
    "  --size        of the window or the picture\n"
    "  --screen      shows one screen, and again whenever its layout file has changed: test/login, "
    "test/mail\n"
    "  --screenshot  saves what is seen at the end\n"
    "  --content     where the files are that come with the client\n"
    "  --icons       where the icons are\n"
    "  --host        where tables and pictures come from, and word of the other servers. Without these "
    "options\n"
    "                all of them are those of the local server\n";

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
        if (++i == words.size()) return false;
        const char* value = words[i];
        if (word == "--size") {
            if (!ReadSize(value, options)) return false;
        } else if (word == "--scene") {
            options.scene = value;
        } else if (word == "--screenshot") {
            options.screenshot = value;
        } else if (word == "--screen") {
            options.screen = value;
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

    runtime.DefineScene("test", game::BuildTestScene);
    runtime.DefineScene("world", game::BuildTestWorld);
    runtime.DefineScene("lists", game::BuildTestLists);
    runtime.DefineScene("screen", [&](Scene&) { game::BuildScreenPreview(options.screen); });
    game::DefineTestScreens();
    game::DefineCanvasScenes(runtime);
    game::DefineHallPets();
    FlatFigure::DefineBelow("spine_heros/");
    const std::shared_ptr<Operation> loaded =
        runtime.LoadScene(options.screen.empty() ? options.scene : "screen");
    runtime.Frame();
    if (!loaded->Succeeded()) Throw(ErrorKind::Argument, loaded->Problem());
    if (options.headless) {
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
    game::HostSettings::Set(options.hosts);
    try {
        Run(options);
        return 0;
    } catch (const std::exception& problem) {
        LogError(problem.what());
        return 1;
    }
}
