#pragma once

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
#include "ui/rewards/resources_tip_ui.h"
#include "ui/settlement/settlement_ui.h"

// What the SettlementRows of several modes are made of.
namespace game {

// ---- where it was fought

// As the tables call the level.
std::string NameOfLevel(const BattleEnd& end);
std::string NameOfPractice(const BattleEnd& end);

// ---- what the answer says: S2C_GVEBattleResult, and others with the same fields

// The player's own entry. Null without one.
const S2C_UserReward* OwnReward(const std::vector<S2C_UserReward>& players);
template <class Result>
BattleGain GainOf(const Payload& told) {
    const Result& result = told.Get<Result>();
    const S2C_UserReward* own = OwnReward(result.users_reward);
    if (!own) return {};
    BattleGain gain = BattleGain::Of(*own);
    if constexpr (requires { result.exp; }) gain.exp = result.exp;
    return gain;
}
template <class Result>
void OpenRewards(const Payload& told, GameMode mode) {
    const Result& result = told.Get<Result>();
    if (const S2C_UserReward* own = OwnReward(result.users_reward))
        ResourcesTipUI::OpenFirstReward(*own, result.hero_level_up_info, mode);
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
        settlement.GetedGameVersion(answer.game_params);
        settlement.GettedResult(answer);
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
        if (!std::is_same_v<Result, S2C_RaidBattleResult>) settlement.GetedGameVersion(result.game_params);
        settlement.GettedResult(result);
    });
}

// ---- practice: nobody has anything to win

inline constexpr SettlementRow practice{
    .shown = SettlementRow::Shown::ToWhoStayed, .is_brief = true, .level_name = NameOfPractice};

// A player who has learned everything goes on with the first level of all.
void ChooseFirstLevel();

}  // namespace game
