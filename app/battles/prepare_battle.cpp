/*
 * Fills BattleReadyManager for the next battle and has that battle asked for or started. What is
 * written there comes after a call of NextBattle, made directly or through TakeHeroes. Training
 * goes from a server's answer to the local server and BattleEntry; StartWithCompany runs a routine
 * that watches the room before it asks.
 */
#include "app/battles/prepare_battle.h"

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <utility>

#include "app/battles/battle_entry.h"
#include "app/game.h"
#include "app/rooms/rooms.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "net/messages/story.h"

namespace game {

// A positive level goes before the floor's own battle: 12 is taken as it is, 0 gives way to
// floor.battle_id. The seed is the floor's either way.
void TakeFloor(const S2C_TowerEnterBattleNode& floor, int32_t level) {
    NextBattle();
    BattleReadyManager& ready = BattleReadyManager::Instance();
    ready.tower_battle_info = floor;
    ready.season_heroes = floor.season_heroes;
    ready.SetStoryBossData(level > 0 ? level : floor.battle_id, floor.random_seed);
}

void BeginCampaignLevel(int32_t level) {
    UserDBManager::Instance().SaveLastSkillCardNum();
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    // For other levels the flag keeps what it had.
    if (level == player.prologueLevelEndID)
        DataStateManager::Instance().is_prologue_end_pass = player.IsPassLevel(level);
}

void StartTraining(GameMode mode, int32_t level, int32_t ask_ready) {
    NextBattle().Ask(
        C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK, {.int_value = 1},
        S2C_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK,
        [mode, level, ask_ready](const S2C_PrologueStartMqCheck& start) {
            // Before the question and its answer are forgotten.
            const BattleStartRow row{.ask_ready = ask_ready, .mode = mode};
            const S2C_StartBattleInfo info{.battle_room_id = DEFINE::TRAIN_ROOM_ID, .battle_level = level};
            // This copies season_heroes from the answer too, so it has to run before they are
            // replaced by the whole collection.
            TakeHeroes(start);
            // Who trains may try all heroes, and with them all bonds.
            BattleReadyManager::Instance().season_heroes = Store<HeroCollection>().all_hero_list;
            BattleReadyManager::Instance().SetStoryBossData(info.battle_level, start.prologue_random_seed);
            LocalServerManager::Instance().Init();
            BattleEntry::Instance().Start(row, info);
        });
}

namespace {

engine::Routine Start(int32_t ask_start, Payload wanted) {
    co_await engine::Until([] {
        const RoomView& room = Rooms::Present();
        const auto seats = std::ssize(room.sites);  // none until the server has told of the room
        // A small room lowers the number: 4 wanted with 2 seats wait for 2 members.
        const auto wanted = std::min<std::ptrdiff_t>(wanted_company, seats);
        return wanted_company <= 1 || (seats > 0 && std::ssize(room.members) >= wanted && room.IsAllReady());
    });
    NextBattle().AskById(ask_start, wanted);
}

}  // namespace

void StartWithCompany(int32_t ask_start, Payload wanted) {
    // Kept between calls, so that a new call ends the previous wait and only one of them asks for
    // a battle.
    static int64_t routine = 0;
    Game::Instance()->StopRoutine(routine);
    routine = Game::Instance()->StartRoutine(Start(ask_start, std::move(wanted)));
}

}  // namespace game
