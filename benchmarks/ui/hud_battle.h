#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <string_view>

#include "app/text/game_utils.h"
#include "app/trials/new_player_data.h"
#include "base/string_data.h"
#include "battle/recordings/battle_replay.h"
#include "config/managers/table_loaders.h"
#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "tools/pack_content/sample_content.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

// The hud over a recorded battle that goes on below it: whole frames of a screen that shows nothing else,
// from the battle's tables to the last pixel.
class HudBattle {
  public:
    // Where the recording ends.
    explicit HudBattle(std::string_view name) {
        ReadContent();
        const auto files = engine::Assets::Current().Files().Initialise();
        runtime_.Run([&] { return files->Done(); });
        const std::string recording = engine::Concat(ContentFolder(), "/battles/", name, ".json");
        const RecordedBattle battle = RecordedBattle::Read(engine::ReadTextFile(recording).value());
        run_ = ReplayRun::Begin(battle, [](std::string_view path) { return SampleContent().Resource(path); },
                                {.missed_frames = battle.frames - 1});
        BattleHud::Enter(GameMode::single_prologue);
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

  private:
    static engine::Host& Screen() {
        static const std::unique_ptr<engine::Host> host = engine::Host::MakeOffscreen(1280, 720);
        return *host;
    }
    static void ReadContent() {
        const auto file = [](std::string_view name) {
            return std::make_shared<const engine::Bytes>(SampleContent().Resource(name));
        };
        engine::SetPackagedFolder(ContentFolder());
        tolvi::StringData::Instance().LoadDataFromBytes(file("string/string_map.json"),
                                                        file("string/string_cn.bytes"));
        GameUtils::Init();
        for (const TableLoader& table : TableLoaders()) table.manager().Read(*file(table.file));
        BecomeNewPlayer(*file("new_player.bytes"));
    }

    engine::Runtime runtime_;
    engine::Display display_{Screen(), runtime_};
    std::unique_ptr<ReplayRun> run_;
};

}  // namespace game
