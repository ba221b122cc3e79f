#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <string_view>

#include "battle/recordings/battle_replay.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "tools/pack_content/sample_content.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/canvases/hall_screens.h"

namespace game {

// The hud over a recorded battle that goes on below it: whole frames of a screen that shows nothing else,
// from the battle's tables to the last pixel.
class HudBattle {
  public:
    // Where the recording ends, or so many frames before that.
    explicit HudBattle(std::string_view name, GameMode mode = GameMode::single_prologue,
                       int32_t before_end = 1) {
        ReadContent();
        const auto files = engine::Assets::Current().Files().Initialise();
        runtime_.Run([&] { return files->Done(); });
        HallScreens::Define();
        const std::string recording = engine::Concat(ContentFolder(), "/battles/", name, ".json");
        const RecordedBattle battle = RecordedBattle::Read(engine::ReadTextFile(recording).value());
        run_ = ReplayRun::Begin(battle, [](std::string_view path) { return SampleContent().Resource(path); },
                                {.missed_frames = battle.frames - before_end});
        BattleHud::Enter(mode);
        for (int i = 0; i < 60; ++i) Frame();
    }
    ~HudBattle() { BattleHud::Leave(); }

    // Seconds that it took.
    double Frame() {
        run_->PlayOn();
        const auto begin = std::chrono::steady_clock::now();
        runtime_.Frame();
        glFinish();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    }

    // The same for a frame in which the hud of a mode is made.
    double FirstFrame(GameMode mode) {
        BattleHud::Leave();
        runtime_.Frame();
        run_->PlayOn();
        const auto begin = std::chrono::steady_clock::now();
        BattleHud::Enter(mode);
        runtime_.Frame();
        glFinish();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    }

  private:
    engine::Runtime runtime_;
    engine::Display display_{Screen(), runtime_};
    std::unique_ptr<ReplayRun> run_;
};

}  // namespace game
