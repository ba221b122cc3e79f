#include <algorithm>
#include <array>
#include <chrono>
#include <gmock/gmock.h>
#include <map>
#include <thread>
#include <vector>

#include "app/scripts/script_events.h"
#include "app/trials/auto_fighter.h"
#include "base/game_event_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "engine/core/text.h"
#include "net/messages/battle.h"
#include "net/messages/rooms.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "tests/support/allocations.h"
#include "ui/battle/battle_stage.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/settlement/settlement_ui.h"

namespace game {
namespace {

// Before it begins: the player reads why, and the next try works.
TEST_F(BattleRoadTest, ABattleThatNobodyPreparesIsTold) {
    const struct {
        const char* mode;
        int32_t request;
    } cases[] = {
        {"tower", C2S_MESSAGE_TYPE::TOWER_GET_BATTLE_INFO},
        {"stone", C2S_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO},
        {"story", C2S_MESSAGE_TYPE::STORY_START_MQ_CHECK},
        {"pve", C2S_MESSAGE_TYPE::WORLD_BOSS_START_MQ_CHECK},
        {"single_prologue", C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK},
        {"jskp", C2S_MESSAGE_TYPE::ZOMBIE_START_MQ_CHECK},
        {"gve_room", C2S_MESSAGE_TYPE::CREATOR_ROOM},
        {"gve_room", C2S_MESSAGE_TYPE::START_BATTLE},
    };
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    for (const auto& prepared : cases) {
        for (const Fate fate : {Fate::Lost, Fate::Refused}) {
            SCOPED_TRACE(engine::Concat(prepared.mode, ' ', prepared.request, ' ', static_cast<int>(fate)));
            Spoil({"", prepared.request, fate, 1});
            StartBattle({prepared.mode, 1});
            EXPECT_TRUE(Await([] { return !Message().empty(); }));
            if (fate == Fate::Lost) {
                EXPECT_EQ(Message(), "战斗无法开始，请重试");
            }
            // Who has opened a room is in it, unless the server says that there is none.
            const bool has_room = prepared.request == C2S_MESSAGE_TYPE::START_BATTLE && fate == Fate::Lost;
            EXPECT_TRUE(IsThere(has_room ? "GAME_STATE_GVE_PREPAER" : "GAME_STATE_MAIN"));
            Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
        }
    }
    EXPECT_TRUE(PlayBattle("tower"));
}

using Fate = BattleRoadTest::Fate;
constexpr int32_t tower_floor = C2S_MESSAGE_TYPE::TOWER_GET_BATTLE_INFO;
constexpr int32_t room = C2S_MESSAGE_TYPE::START_BATTLE;
constexpr int32_t players = C2S_MESSAGE_TYPE::READY_FINISH;

// Either it begins all the same, once, or the player reads in the hall why it doesn't.
class TroubledStartRoadTest : public TroubledBattleRoadTest {};

TEST_P(TroubledStartRoadTest, LeadsOn) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Spoil(GetParam());
    StartBattle({GetParam().mode, 1});
    ASSERT_TRUE(Await([&] {
        Meddle();
        // Frames run ahead of the server: the client would lose patience with one that only is slow.
        if (GetParam().goes_well) std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return CurrentState::Is("GAME_STATE_PLAYING") || !Message().empty();
    }));
    ASSERT_EQ(Message().empty(), GetParam().goes_well) << Message();
    // A slow client may be led back into the battle before it has told its end, and loses it once more.
    ASSERT_TRUE(ComeBack("GAME_STATE_MAIN", [] {
        if (!GetParam().goes_well || !CurrentState::Is("GAME_STATE_PLAYING")) return;
        RunInBattle([mode = BattleUserDBManager::Instance().userDB.current_game_mode] {
            BaseGameDataInBattleManager::Of(mode)->Gameover(false);
        });
    }));
    while (!Message().empty()) Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
}
INSTANTIATE_TEST_SUITE_P(When, TroubledStartRoadTest,
                         testing::ValuesIn(std::to_array<BattleRoadTest::Trouble>({
                             {"its floor is cut off", tower_floor, Fate::CutOff, 1, false},
                             {"its floor is told twice", tower_floor, Fate::AnsweredTwice, 1},
                             {"its floor is told late", tower_floor, Fate::AnsweredLate, 1},
                             {"its room is cut off", room, Fate::CutOff, 1, false, "gve_room"},
                             {"its room begins twice", room, Fate::AnsweredTwice, 1, true, "gve_room"},
                             {"its room begins late", room, Fate::AnsweredLate, 1, true, "gve_room"},
                             {"its players never come", players, Fate::Lost, 100, false, "gve_room"},
                             {"its players come twice", players, Fate::AnsweredTwice, 1, true, "gve_room"},
                             {"its players come late", players, Fate::AnsweredLate, 1, true, "gve_room"},
                         })),
                         TroubledStartRoadTest::NameOf);

// What is lost with a connection is said again on the next one.
class LostConnectionRoadTest : public TroubledBattleRoadTest {};

TEST_P(LostConnectionRoadTest, LeadsBackIntoTheHall) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Spoil(GetParam());
    ASSERT_TRUE(PlayBattle(GetParam().name));
    EXPECT_EQ(BattleUserDBManager::Instance().userDB.current_game_mode, GameMode::no_in_game);
}
INSTANTIATE_TEST_SUITE_P(In, LostConnectionRoadTest,
                         testing::ValuesIn(std::to_array<BattleRoadTest::Trouble>({
                             {"stone", C2S_MESSAGE_TYPE::STONE_STORY_BATTLE_RESULT, Fate::CutOff, 1},
                             {"story", C2S_MESSAGE_TYPE::STORY_START_CHALLENGE, Fate::CutOff, 1},
                             {"pve", C2S_MESSAGE_TYPE::WORLD_BOSS_START_CHALLENGE, Fate::CutOff, 1},
                             {"single_prologue", C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_START_CHALLENGE,
                              Fate::CutOff, 1},
                             {"jskp", C2S_MESSAGE_TYPE::ZOMBIE_CHALLENGE_RESULT, Fate::CutOff, 1},
                         })),
                         LostConnectionRoadTest::NameOf);

int CountObjects(std::span<SceneObject* const> objects) {
    int count = 0;
    for (const SceneObject* object : objects) count += 1 + CountObjects(object->Children());
    return count;
}

TEST_F(BattleRoadTest, LeavesNothingBehind) {
    const auto count = [&] {
        const std::filesystem::directory_iterator threads("/proc/self/task");
        return std::map<std::string, int64_t>{
            {"threads", std::distance(begin(threads), end(threads))},
            {"objects of the hall", CountObjects(runtime.FindScene("main")->Roots())},
            {"objects that stay", CountObjects(runtime.KeptScene().Roots())},
            {"handled messages", UDPNetManager::Instance().HandledTypes()},
            {"heard events", tolvi::GameEventManager::Instance().HeardEvents()}};
    };
    // What is kept for the next one is there by the first, and the day has no more rewards.
    constexpr int battles = 7, first = 4;
    constexpr size_t most = 60'000;  // bytes a battle, with what this test remembers of it
    // Without levels, each of which would open more of the hall. Other tests need them.
    struct WithoutLevels {
        ~WithoutLevels() { players.BeginWith(players.Start(), levels); }

        Players& players;
        const std::vector<PlayerLevel> levels = players.Levels();
    } const without_levels{Servers().GetPlayers()};
    without_levels.players.BeginWith(without_levels.players.Start());
    Start();
    ASSERT_EQ(Play(), "");
    std::map<std::string, int64_t> before;
    size_t held = 0;
    std::vector<size_t> kept;  // more bytes after each battle
    for (int battle = 1; battle <= battles; ++battle) {
        ASSERT_TRUE(Settle());
        ASSERT_TRUE(PlayBattle("stone"));
        ASSERT_TRUE(Settle());
        if (battle == first) before = count();
        const size_t now = test::HeldMemory();
        if (battle > first) kept.push_back(now - std::min(now, held));
        held = now;
    }
    // Threads take a moment to end, and some may have been counted that did.
    const auto left_behind = [&] {
        std::map<std::string, int64_t> more;
        for (const auto& [what, number] : count()) {
            if (number > before.at(what)) more[what] = number - before.at(what);
        }
        return more;
    };
    Await([&] { return left_behind().empty(); });
    EXPECT_THAT(left_behind(), testing::IsEmpty());
    // A new character may need another page of the font's atlas, but not in most battles.
    std::ranges::sort(kept);
    EXPECT_LT(kept[kept.size() / 2], most);
}

}  // namespace
}  // namespace game
