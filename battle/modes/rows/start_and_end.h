#pragma once

#include <algorithm>
#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/event.h"
#include "base/serialization/record_fields.h"
#include "base/storage/json_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_start.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/ready_battle.h"
#include "engine/core/callback.h"
#include "net/messages/payload.h"

// How the battles of a mode begin and end, for whoever takes them all alike: recordings, and tests.
namespace game {

namespace detail {

template <class Ready>
Ready RecordOf(void (*)(const Ready&, int32_t));

// What a recording has of it.
template <class Ready>
struct WithStart {
    Ready start;

    static const tolvi::RecordType Type;
};
template <class Ready>
constexpr tolvi::Field start_field[] = {
    {"start", offsetof(WithStart<Ready>, start), tolvi::value_type<Ready>}};
template <class Ready>
const tolvi::RecordType WithStart<Ready>::Type = tolvi::MakeRecordType<WithStart<Ready>>("RecordedBattle",
                                                                                         start_field<Ready>);

template <class Ready>
BattleStart StartOf(GameMode mode, const Ready& ready) {
    int32_t random_event = 0;
    if constexpr (requires { ready.reandom_seed; }) random_event = RandomEventOf(mode, ready.reandom_seed);
    return {.game_mode = mode,
            .battle_level = BattleLevelOf(ready),
            .random_event = random_event,
            .season_heroes = ready.season_heroes};
}

template <class Ready>
int32_t FirstPlayer(const Ready& ready) {
    if constexpr (requires { ready.player; }) {
        return ready.player.session_id;
    } else {
        if (ready.players.empty()) return 0;
        const auto& first = ready.players[0];
        if constexpr (requires { first.player; }) {
            return first.player.session_id;
        } else {
            return first.session_id;
        }
    }
}

template <class... Told>
std::function<void()> Hear(const tolvi::Event<Told...>& event, Verdict (*read)(const Told&...),
                           VerdictHandler hear) {
    const engine::Callback<void(Told...)> handler(
        [read, hear = std::move(hear)](Told... told) { hear(read(told...)); });
    event.Listen(handler);
    return [&event, handler] { event.Ignore(handler); };
}

}  // namespace detail

// The function that takes the players of such a battle: .recorded = recorded_start<ReadyTowerBattle>
template <auto ready>
inline constexpr RecordedStart recorded_start{
    [](std::string_view recording) -> Payload {
        using Ready = decltype(detail::RecordOf(ready));
        auto read = tolvi::JsonManager::StringToVO<detail::WithStart<Ready>>(recording);
        return read ? std::move(read->start) : Ready();
    },
    [](GameMode mode, const Payload& start) {
        return detail::StartOf(mode, start.Get<decltype(detail::RecordOf(ready))>());
    },
    [](const Payload& start, const std::vector<D2D_SyncFrameAction>& played, int32_t frames) {
        auto record = start.Get<decltype(detail::RecordOf(ready))>();
        record.all_frame = played;
        record.current_frame = frames;
        ready(record, detail::FirstPlayer(record));
    }};

// The event that tells of its end, and how to read it: .hear_end = HearEnd<EVENT_DEFINE::PVE_BATTLE_RESULT,
// BossVerdict>
template <const auto& event, auto read>
std::function<void()> HearEnd(VerdictHandler hear) {
    return detail::Hear(event, read, std::move(hear));
}

// Where a base is defended.
inline Verdict DefenceVerdict(const ExitGameType& result, const int32_t& hp) {
    return {.result = result, .hp = hp};
}
template <class Result>
Verdict ResultVerdict(const Result& result) {
    return {.result = result.is_win ? ExitGameType::Win : ExitGameType::Lose, .wave = result.wave_index};
}
// Where players may leave before the end.
template <class Told>
Verdict RoomVerdict(const Told& told) {
    Verdict verdict = ResultVerdict(told._result);
    if (told.is_quit) verdict.result = ExitGameType::Exit;
    return verdict;
}
// Where two sides fight.
inline Verdict DuelVerdict(const C2S_PVPBattleStatistics& told) {
    const bool is_blue = BattleUserDBManager::Instance().userDB.is_blue_team;
    BaseGameDataInBattleManager& battle =
        *BaseGameDataInBattleManager::Of(BattleConfigManager::Instance().game_mode());
    return {.result = told.is_blue_win_team == is_blue ? ExitGameType::Win : ExitGameType::Lose,
            .hp = *battle.SideHp(is_blue),
            .wave = battle.current_wave()};
}

}  // namespace game
