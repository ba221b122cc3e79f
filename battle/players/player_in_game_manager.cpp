#include "battle/players/player_in_game_manager.h"

#include <algorithm>
#include <atomic>

#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/tower_players.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/type_name.h"
#include "engine/core/world.h"

namespace game {

namespace {

struct CurrentManager {
    std::atomic<PlayerInGameManager*> manager{nullptr};
};

std::atomic<PlayerInGameManager*>& Current() {
    return engine::World::Own<CurrentManager>().manager;
}

PlayerInGameManager* ManagerOf(GameMode game_mode) {
    switch (game_mode) {
        case GameMode::tower:
            return &engine::World::Own<TowerPlayerInGameManager>();
        case GameMode::stone:
            return &engine::World::Own<StonePlayerInGameManager>();
        default:
            return nullptr;
    }
}

}  // namespace

void PlayerInGameManager::CreatInstance(GameMode game_mode) {
    ClearCurrent();
    PlayerInGameManager* manager = ManagerOf(game_mode);
    if (!manager) engine::LogError("no players for battles of mode ", static_cast<int32_t>(game_mode));
    Current() = manager;
}

PlayerInGameManager* PlayerInGameManager::Instance() {
    return Current();
}

PlayerInGameVO* PlayerInGameManager::GetPlayer(int32_t session_id) {
    const PlayerInGameManager* current = Current();
    return current ? current->GetPlayerInGameVO(session_id) : nullptr;
}

void PlayerInGameManager::ClearCurrent() {
    if (PlayerInGameManager* current = Current()) current->Clear();
}

void PlayerInGameManager::LogWrongManager(const std::type_info& wanted) {
    engine::LogError("the players of this battle belong to no ", engine::TypeName(wanted));
}

void PlayerInGameManager::AddPlayer(engine::Shared<PlayerInGameVO> player, PlayerRoomInfoVO room_info) {
    const int32_t session_id = player->session_id;
    players_.TrySet(session_id, player);
    player_session_ids.Add(session_id);
    player_info_list.Add(engine::MakeShared<const PlayerRoomInfoVO>(std::move(room_info)));
}

void PlayerInGameManager::StartPlayers() {
    ForEachPlayer([](PlayerInGameVO& player) { player.OtherPlayerAddBuff(); });
}

void PlayerInGameManager::FrameUpdate() {
    if (!is_init_) return;
    ForEachPlayer([&](PlayerInGameVO& player) {
        engine::Guard("player", [&] {
            if (rules_.updates_soul) player.UpdateSoul();
            if (rules_.updates_special_hero_shop) player.UpdateSpecialHeroShop();
            if (rules_.has_timed_pay) player.UpdateDoPay();
            player.UpdateTriggertDisplatch();
        });
    });
}

void PlayerInGameManager::Clear() {
    is_init_ = false;
    const auto players = player_info_list.GetReadOnlyArray();
    for (const RoomInfo& info : players) {
        if (PlayerInGameVO* player = GetPlayerInGameVO(info->session_id)) {
            engine::Guard("player", [&] { player->Clear(); });
        }
    }
    players_.Clear();
    jump_target_ditai_list.Clear();
    player_info_list.Clear();
    player_session_ids.Clear();
    share_equipment_list.Clear();
    share_hero_list.Clear();
    drop_equip_random_value.Clear();
    PlayerInGameManager* self = this;
    Current().compare_exchange_strong(self, nullptr);
}

void PlayerInGameManager::AddTo(StateDigest& digest) const {
    digest.AddList(player_session_ids.GetReadOnlyArray());
    ForEachPlayer([&](const PlayerInGameVO& player) { player.AddTo(digest); });
    digest.AddList(jump_target_ditai_list.GetReadOnlyArray());
}

PlayerInGameVO* PlayerInGameManager::GetPlayerInGameVO(int32_t session_id) const {
    const engine::Shared<PlayerInGameVO>* player = players_.TryGetRefValue(session_id);
    return player ? player->Get() : nullptr;
}

PlayerInGameVO* PlayerInGameManager::GetCurrentPlayerVO() const {
    return GetPlayerInGameVO(BattleUserDBManager::Instance().current_session_id);
}

bool PlayerInGameManager::IsBuleTeam(int32_t session_id) const {
    const PlayerInGameVO* player = GetPlayerInGameVO(session_id);
    return player && player->is_blue_team;
}

PlayerInGameManager::RoomInfo PlayerInGameManager::GetRoomPlayerInfo(int32_t session_id) const {
    for (const RoomInfo& info : player_info_list.GetReadOnlyArray()) {
        if (info->session_id == session_id) return info;
    }
    return nullptr;
}

int32_t PlayerInGameManager::GetHeroInBattleSMID(int32_t ditai_index) const {
    for (const int32_t session_id : player_session_ids.GetReadOnlyArray()) {
        const PlayerInGameVO* player = GetPlayerInGameVO(session_id);
        const auto* hero = player ? player->heroInBattleDitaiIndex.TryGetRefValue(ditai_index) : nullptr;
        if (hero) return *hero;
    }
    return -1;
}

bool PlayerInGameManager::ThisDitaiCanPut(int32_t ditai_index) const {
    return !jump_target_ditai_list.Contains(ditai_index) && GetHeroInBattleSMID(ditai_index) == -1;
}

void PlayerInGameManager::RefreshPopulationData() {
    if (!is_init_) return;
    ForEachPlayer([](PlayerInGameVO& player) {
        player.SetPopulationData();
        player.RefreshScreen();
    });
}

void PlayerInGameManager::UpdateNewWave(int32_t current_wave) {
    ForEachPlayer([&](PlayerInGameVO& player) {
        player.UpdateWave(current_wave);
        player.AddResByWave(current_wave);
    });
}

}  // namespace game
