#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "app/settlement/settlement_state.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "net/messages/battle_records.h"
#include "net/messages/raid_records.h"
#include "net/messages/rooms_records.h"
#include "net/messages/tower_records.h"
#include "ui/rewards/reward_tips.h"
#include "ui/settlement/settlement_ui.h"

// What the SettlementRows of several modes are made of.
namespace game {

// ---- where it was fought

// As the tables call the level.
std::string NameOfLevel(const BattleEnd& end);
std::string NameOfPractice(const BattleEnd& end);

// ---- what the answer says: S2C_GVEBattleResult, and others with the same fields

template <class Result>
std::vector<ItemAnyInfo> RewardsOf(const Payload& result) {
    return SettlementState::OwnRewards(result.Get<Result>().users_reward);
}
template <class Result>
std::string FactsOf(const Payload& result, GameMode mode) {
    const std::vector<S2C_UserReward>& players = result.Get<Result>().users_reward;
    const auto own =
        std::ranges::find(players, Store<UserCurrentDBVO>().session_id, &S2C_UserReward::session_id);
    return own == players.end() ? std::string() : RewardTips::FactsOf(*own, mode);
}
template <class Result>
std::vector<S2C_HeroLevelUpInfo> LevelUpsOf(const Payload& result) {
    return result.Get<Result>().hero_level_up_info;
}
template <class Result, void (SettlementUI::*open)(const Result& result)>
void OpenResult(SettlementUI& screen, const SettlementState& settlement) {
    (screen.*open)(settlement.Result().Get<Result>());
}

// ---- battles on this machine, of which the lobby hears from the player

C2S_TowerBattleResult ResultOf(const BattleEnd& end);
// The server numbers the battle only when it hears what was played. Earlier ones may still be answered.
template <class Battle, class Result>
void ReportNumbered(SettlementState& settlement, Request<Battle> question,
                    const std::type_identity_t<Battle>& battle, Reply<S2C_StrHolder> number,
                    Request<Result> request, Reply<S2C_GVEBattleResult> told) {
    const auto uid = std::make_shared<std::string>();
    settlement.Listen(told, [&settlement, uid](const S2C_GVEBattleResult& answer) {
        if (!answer.room_uuid.empty() && answer.room_uuid != *uid) return;
        Store<HeldRecords>().getGveBattleResult = answer;
        settlement.CheckVersion(answer.game_params);
        settlement.TakeResult(answer);
    });
    settlement.HearRefusal(question);
    settlement.HearRefusal(request);
    LobbyReports::Instance().SendNumbered(
        question, battle, number, request, {.result = settlement.End().report.Get<C2S_SendGVEBattleResult>()},
        {told}, [uid](const std::string& battle_uid) { *uid = battle_uid; });
}
// Helps those who have lost.
template <const std::string_view& key>
std::string_view Hint(const BattleEnd&) {
    return key;
}
// For all who draw cards.
inline constexpr std::string_view together_hint = "SETTLEMENT_HINT_TOGETHER";
// For winners of what is only rewarded some times a day.
inline constexpr std::string_view paid_today = "SETTLEMENT_PAID_TODAY";

// ---- battles of players who have met in a room: their server knows the result, and the lobby tells it

// To the battle's server: how it ended, or that the player has left it.
template <auto result, auto flight>
void Finish(const BattleEnd& end) {
    Server::SendById(end.exit == ExitGameType::Exit ? flight : result, end.report);
}
// The same when something has ended it for the player alone, on whichever thread:
// EVENT_DEFINE::FORCE_BATTLE_RESULT.
void FinishForced(GameMode mode, int32_t request, const Payload& result);
template <GameMode mode, auto request, class Result>
void FinishForced() {
    FinishForced(mode, request, Result());
}
C2S_GetBattleResult OfRoom();
template <auto request>
void Ask() {
    Server::Send(request, OfRoom());
}
// What the lobby tells of the battle, which others look for among the held records.
template <auto told, auto held>
void HearResult(SettlementState& settlement) {
    using Result = std::remove_cvref_t<decltype(Store<HeldRecords>().*held)>;
    settlement.Listen(told, [&settlement](const Result& result) {
        Store<HeldRecords>().*held = result;
        if constexpr (requires { result.week_challenge_times; })
            Store<CampaignProgress>().gveLevelInfo.week_challenge_times = result.week_challenge_times;
        if (!std::is_same_v<Result, S2C_RaidBattleResult>) settlement.CheckVersion(result.game_params);
        settlement.TakeResult(result);
    });
}

// ---- practice: nobody has anything to win

void OpenPractice(SettlementUI& screen, const SettlementState& settlement);
inline constexpr SettlementRow practice{
    .shown = SettlementRow::Shown::ToWhoStayed, .level_name = NameOfPractice, .open_result = OpenPractice};

// A player who has learned everything goes on with the first level of all.
void ChooseFirstLevel();

}  // namespace game
