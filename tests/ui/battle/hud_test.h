#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/recordings/battle_replay.h"
#include "engine/core/text.h"
#include "engine/render/world/camera.h"
#include "tests/support/table_file.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/battle/battle_stage.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"

namespace game {

// A battle of the prologue that goes on frame by frame, with all that a player sees of it, and his hand.
class HudTest : public ScreenTest {
  protected:
    static RecordedBattle Recorded(std::string_view name = "single_prologue") {
        const std::string file = engine::Concat(ContentFolder(), "/battles/", name, ".json");
        return RecordedBattle::Read(engine::ReadTextFile(file).value());
    }

    // So many frames of it are over.
    HudTest(const RecordedBattle& battle, int32_t frames, bool has_training_hud = false) {
        // Only duels end a vote, and some screens are tried with one in other battles.
        PvpRandomEventsManager::Instance().Clear();
        run = ReplayRun::Begin(battle, [](std::string_view path) { return SampleContent().Resource(path); },
                               {.missed_frames = frames});
        BattleStage::Instance().Enter(
            {.battle = run->Start(),
             .cameras = std::make_shared<const MapCameraConfigVO>(
                 TableOf<MapCameraConfigVO>(SampleContent().Resource(
                     engine::Concat("map/camera", BattleUserDBManager::Instance().GetMapKey(), ".bytes"))))});
        // Training has a hud of its own. Here it stands for a real battle with all that one may want to try.
        const auto mode = static_cast<GameMode>(battle.mode);
        BattleHud::Enter(mode == GameMode::train && !has_training_hud ? GameMode::gve : mode);
        // The camera glides to its place.
        for (int frame = 0; frame < 90; ++frame) {
            BattleStage::Instance().Update();
            runtime.Frame(1.0 / 30);
        }
        EXPECT_TRUE(Await([] { return !engine::Assets::Current().IsLoading(); }));
        GoOn();
    }
    ~HudTest() override {
        BattleHud::Leave();
        BattleStage::Instance().Clear();
        runtime.Frame();
    }

    // Until the battle has answered, and everybody has seen it.
    void GoOn(int frames = 4) {
        for (int frame = 0; frame < frames; ++frame) {
            run->PlayOn();
            BattleStage::Instance().Update();
            runtime.Frame(1.0 / 30);
        }
    }

    // The same, while the finger stays there: held down, or just lifted.
    void GoOnAt(engine::Vec2 pixel, bool is_held) {
        for (int frame = 0; frame < 4; ++frame) {
            run->PlayOn();
            BattleStage::Instance().Update();
            is_held ? Hold(pixel) : Hover(pixel);
        }
    }

    // The part of the screen that has this name, as long as it's seen; else null. Tests that only look
    // whether something is there, or touch it, need not know its panel.
    static SceneObject* Seen(std::string_view name) { return BattleHud::Current()->Object().FindBelow(name); }
    using ScreenTest::Press;
    void Press(std::string_view name) {
        runtime.Frame();
        const SceneObject* button = Seen(name);
        ASSERT_TRUE(button) << name;
        Press(*button->Get<Button>());
    }
    // Draws new heroes to choose from.
    void DrawCards() {
        Press("refresh_button");
        GoOn();
    }

    using ScreenTest::PixelOf;
    static engine::Vec2 PixelOf(std::string_view name) { return PixelOf(*engine::Ref(Seen(name))); }
    static engine::Vec2 PixelOf(int32_t pad) {
        return engine::Camera::Main()->ToScreen(BattleField::Instance().FindPad(pad)->place).XY();
    }
    void Drag(engine::Vec2 from, engine::Vec2 to) {
        Hold(from);
        Hold((from + to) / 2);
        Hold(to);
        Hover(to);
        GoOn();
    }
    // The bin is only there while something is pulled.
    void DragIntoBin(engine::Vec2 from) {
        Hold(from);
        Hold(from + engine::Vec2{0, 60});
        const engine::Vec2 bin = PixelOf("rubbish_gob");
        Hold(bin);
        Hover(bin);
        GoOn();
    }
    static const PlayerInGameVO& Me() { return *OwnPlayer::Vo(); }
    static std::vector<int32_t> Bench() {
        const auto bench = Me().hero_backpack.GetReadOnlyArray();
        return {bench.begin(), bench.end()};
    }
    static int32_t FreePad() {
        for (const BattleField::Pad& pad : BattleField::Instance().Pads()) {
            if (PlayerInGameManager::Instance()->ThisDitaiCanPut(pad.index)) return pad.index;
        }
        return -1;
    }
    // Of the bench.
    static SceneObject& Card(int32_t slot) {
        return *engine::Ref(Seen(engine::Concat("heroBackPackItems_", slot + 1)));
    }
    void MergeCard(int32_t slot) { Press(*Card(slot).FindBelow("level_up_button")->Get<Button>()); }

    std::unique_ptr<ReplayRun> run;
};

}  // namespace game
