#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "app/battles/battle_entry.h"
#include "base/ordered_map.h"
#include "net/messages/envelopes.h"
#include "net/messages/shared_records.h"
#include "net/socket_utils.h"

// What modes make their MessageHandlers of.
namespace game {

namespace detail {

void StartBattleBy(std::span<const BattleStartRow> rows, const S2C_MessageVO& message);
int32_t OwnSessionId();
// The landscape has the looks that the players have brought, by session id.
void EnterBattle(const std::vector<int32_t>& season_heroes,
                 const tolvi::OrderedMap<int32_t, int32_t>& map_skins);

template <class Record>
tolvi::OrderedMap<int32_t, int32_t> MapSkinsOf(const Record& record) {
    tolvi::OrderedMap<int32_t, int32_t> map_skins;
    const auto add = [&](const auto& player) {
        if constexpr (requires { player.map_skin; }) map_skins[player.session_id] = player.map_skin.id;
    };
    if constexpr (requires { record.players; }) {
        for (const auto& entry : record.players) {
            if constexpr (requires { entry.player; }) {
                add(entry.player);
            } else {
                add(entry);
            }
        }
    }
    return map_skins;
}

template <class Record>
void Enter(const Record& record, int32_t session_id, void (*ready)(const Record& record, int32_t own)) {
    ready(record, session_id);
    EnterBattle(record.season_heroes, MapSkinsOf(record));
}
template <class Record>
void TakePlayers(const S2C_MessageVO& message, void (*ready)(const Record& record, int32_t own)) {
    // Servers pack what this machine tells as it is.
    if (message.data.Is<Record>()) {
        Enter(message.GetData<Record>(), OwnSessionId(), ready);
    } else if (message.data.Is<S2C_GzipCompressedData>()) {
        Enter(SocketUtils::ReadClassDataByGzip<Record>(message.GetData<S2C_GzipCompressedData>()),
              OwnSessionId(), ready);
    }
}
template <class Record>
void TakeReplay(const S2C_MessageVO& message, void (*ready)(const Record& record, int32_t own)) {
    if (!message.data.Is<Record>()) return;
    Record record = message.GetData<Record>();
    record.all_frame.clear();
    record.current_frame = 0;
    Enter(record, record.players.empty() ? 0 : record.players[0].player.session_id, ready);
}

}  // namespace detail

// A battle begins, by the first of these rows whose room fits:
//
//     constexpr BattleStartRow tower_starts[] = {{ask::TOWER_READY_FINISH, GameMode::tower}};
//     ... {answer::TOWER_START_BATTLE_INFO, StartBattle<tower_starts>},
template <const auto& rows>
void StartBattle(const S2C_MessageVO& message) {
    detail::StartBattleBy(rows, message);
}

// Its players come, with a record that one of battle/modes/ready_battle.h takes:
//
//     {answer::TOWER_READY_FINISH, TakePlayers<ReadyTowerBattle>},
template <auto ready>
void TakePlayers(const S2C_MessageVO& message) {
    if (BattleEntry::Instance().IsWaitingForPlayers()) detail::TakePlayers(message, ready);
}
// The same of a battle of before, as its first player saw it. Its frames come one by one, like those of a new
// one.
template <auto ready>
void TakeReplay(const S2C_MessageVO& message) {
    if (BattleEntry::Instance().IsWaitingForPlayers()) detail::TakeReplay(message, ready);
}

}  // namespace game
