#include <algorithm>
#include <iostream>
#include <optional>
#include <unistd.h>

#include "app/battles/replay.h"
#include "app/game.h"
#include "app/options.h"
#include "app/scenes/scene_contents.h"
#include "app/trials/auto_fighter.h"
#include "app/trials/auto_player.h"
#include "app/trials/company.h"
#include "app/trials/screen_preview.h"
#include "app/trials/start_times.h"
#include "app/trials/wanderer.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "base/storage/save_queue.h"
#include "config/constants/host_settings.h"
#include "engine/assets/assets.h"
#include "engine/audio/sound_device.h"
#include "engine/audio/speakers.h"
#include "engine/core/crash.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/log_file.h"
#include "engine/core/memory.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/shared_file.h"
#include "engine/render/display.h"
#include "engine/render/icons.h"
#include "engine/scene/runtime.h"
#include "engine/video/video_player.h"

namespace {

using namespace engine;
using game::Options;

void SaveScreenshot(Host& host, const std::string& file) {
    if (!WriteFile(file, EncodePng(host.Capture()))) Throw(ErrorKind::Io, Concat("cannot write ", file));
}

// As the content calls it.
std::string GameName() {
    const std::string text = ReadTextFile(PackagedFolder() + "/name.txt").value_or("");
    return text.substr(0, text.find('\n'));
}

// Each time from the hall into the battle and back.
void FightInARow(const Options& options) {
    constexpr int settles = 60;  // frames
    for (int round = 0; round <= options.rounds; ++round) {
        if (round > 0) {
            game::StartBattle(options.battle);
            game::PlayUntil("GAME_STATE_PLAYING");
            game::HurryBattle();
        }
        game::PlayUntil("GAME_STATE_MAIN");
        for (int frame = 0; frame < settles; ++frame) Runtime::Current().Frame();
        std::cout << "after " << round << " battles: " << (HeldMemory() >> 10) << " KB held, "
                  << (UsedMemory() >> 10) << " KB of it in use\n"
                  << std::flush;
    }
}

// What the hall teaches ends in a battle, and goes on after it.
void FollowTutorials(const Options& options, Host& host) {
    game::BeLed(options.lessons);
    for (int battle = 1; battle <= std::max(options.rounds, 1); ++battle) {
        // The hall leads into the first two, and then to the page of the tower.
        if (battle > 1) game::StartBattle({.name = "single_prologue", .level = 2});
        game::PlayUntil("GAME_STATE_PLAYING");
        game::PlayUntil("GAME_STATE_MAIN");
        if (!options.lessons.empty()) SaveScreenshot(host, Concat(options.lessons, "/hall_", battle, ".png"));
    }
}

void Play(const Options& options, Runtime& runtime, Display& display) {
    std::optional<game::StartTimes> times;
    if (options.joins) {
        game::PlayUntil("GAME_STATE_MAIN");
        return game::PlayAlong();
    }
    if (options.rounds > 0 && !options.battle.name.empty()) {
        FightInARow(options);
    } else if (!options.battle.name.empty()) {
        game::PlayUntil("GAME_STATE_MAIN");
        if (options.times) times.emplace(game::StartTimes::Way::ThroughBattle);
        game::StartBattle(options.battle);
        game::PlayUntil("GAME_STATE_PLAYING", times ? &*times : nullptr);
        if (options.headless) {
            game::HurryBattle();
        } else if (options.until.empty() && game::IsFoughtAlone()) {
            game::PlayUntil("GAME_STATE_MAIN");
        }
    }
    if (options.tutorials && options.headless && options.battle.name.empty() && !options.until.empty()) {
        FollowTutorials(options, display.Screen());
    }
    if (!options.until.empty()) {
        if (options.times && !times) times.emplace(game::StartTimes::Way::IntoHall);
        game::PlayUntil(options.until, times ? &*times : nullptr);
        if (times) std::cout << times->Report();
        game::PressAll(options.press);
    } else if (options.wander > 0) {
        game::PlayUntil("GAME_STATE_MAIN");
        game::Wander(options.wander);
    } else if (options.headless) {
        // The same picture each time: two seconds that take no longer than they must, and what is to be
        // loaded.
        for (int frame = 1; frame < 120; ++frame) {
            runtime.Frame();
            if (Assets::Current().IsLoading()) runtime.Run([] { return !Assets::Current().IsLoading(); });
        }
    } else {
        display.Run();
    }
}

void Run(const Options& options) {
    const std::unique_ptr<Host> host = options.headless
                                           ? Host::MakeOffscreen(options.width, options.height)
                                           : Host::OpenWindow(GameName(), options.width, options.height);
    if (!options.icons.empty()) Icons::Shared().Load(options.icons);
    UseSoundDevices(!options.headless);
    std::optional<Speakers> speakers;
    if (const std::string& file = Device().speakers; !file.empty()) {
        speakers.emplace(file);
    } else if (!options.headless) {
        speakers.emplace();
    }
    Runtime runtime;
    Display display(*host, runtime);
    // Nothing is loaded before it's known which files there are.
    const std::shared_ptr<Operation> files = Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });

    game::DefineScenes();
    if (!options.screen.empty()) game::CheckScreen(options.screen);
    runtime.DefineScene("screen", [&](Scene&) { game::BuildScreenPreview(options.screen); });
    const std::string scene = options.screen.empty() ? options.scene : "screen";
    if (scene != Options().scene) {  // the game loads its own
        if (!options.replay.tables.empty()) game::ReadContent(options.replay.tables);
        if (!options.art.empty()) game::UseArt(options.art);
        VideoPlayer::game_waits = options.headless;
    }
    const std::shared_ptr<Operation> loaded = runtime.LoadScene(scene);
    runtime.Frame();
    if (!loaded->Succeeded()) Throw(ErrorKind::Argument, loaded->Problem());
    try {
        Play(options, runtime, display);
    } catch (...) {
        // The picture tells why it didn't go on.
        if (!options.screenshot.empty()) SaveScreenshot(*host, options.screenshot);
        throw;
    }
    if (!options.screenshot.empty()) SaveScreenshot(*host, options.screenshot);
}

}  // namespace

int main(int count, char** words) {
    KeepLittleMemory();
    TellOfCrashes();
    Options options;
    try {
        options = Options::Read({words + 1, words + count});
    } catch (const Error& problem) {
        std::cerr << problem.what() << '\n';
        return 2;
    }
    if (options.help) {
        std::cout << Options::Help();
        return 0;
    }
    std::optional<LogFile> log_file;
    try {
        if (!options.replay.name.empty()) {
            options.replay.recordings = PackagedFolder() + "/battles";
            return game::RunReplay(options.replay) ? 0 : 1;
        }
        if (MakeFolder(PersistentFolder())) log_file.emplace(PersistentFolder() + "/log.txt");
        game::HostSettings::Set(options.hosts);
        game::TutorialDBManager::is_on = options.tutorials;
        Run(options);
        if (game::Game::RestartAsked()) {
            log_file.reset();
            // Nothing that would save them at the end of the process is called.
            tolvi::SaveQueue::Instance().Finish();
            engine::FinishSharedFiles();
            execv("/proc/self/exe", words);
        }
        return 0;
    } catch (...) {
        LogCaught("client");
        return 1;
    }
}
