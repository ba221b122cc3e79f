#include <memory>

#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/prepare_battle.h"
#include "app/battles/raid_files.h"
#include "app/feature.h"
#include "app/game.h"
#include "app/scenes/scene_dialogs.h"
#include "app/settlement/raid_finale.h"
#include "app/settlement/settlement_parts.h"
#include "app/text/text_of.h"
#include "base/invoke_delegate_manager.h"
#include "battle/commands/quitting_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/state_digest.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/ready_battle.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "config/managers/levels/raid_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "net/messages/raid.h"
#include "net/messages/raid_alone.h"
#include "net/messages/raid_room.h"
#include "ui/battle/raid/raid_battle_canvas.h"
#include "ui/main/hall_mode.h"

// Raids: several rooms fight at the same time, and what one does changes the fights of the others.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- the way in

const RaidPhaseRoom* RoomOf(const S2C_RaidStartBattleInfo& raid) {
    return RaidConfigManager::Instance().GetPhaseRoom({.phase = raid.phase,
                                                       .difficulty = raid.difficulty,
                                                       .room_id = raid.room_index,
                                                       .level = raid.level});
}

void BeginRaid(const S2C_RaidStartBattleInfo& raid) {
    constexpr BattleStartRow start{ask::RAID_READY_FINISH, GameMode::raid, BattleServer::ItsOwnAlone};
    BattleEntry::Instance().Start(start,
                                  {.battle_room_id = raid.room_id,
                                   .ip_address = raid.ip_address,
                                   .port = raid.port,
                                   .battle_level = FieldOf(RoomOf(raid), &RaidPhaseRoom::battle_level)});
}
// Where the rooms meet, everybody sees for a moment that it begins.
void RaidStartBattleInfo(const S2C_MessageVO& message) {
    constexpr float countdown = 4;  // seconds
    const Game* game = Game::Instance();
    if (!game || game->IsState("GAME_STATE_PLAYING")) return;
    const S2C_RaidStartBattleInfo raid = message.GetData<S2C_RaidStartBattleInfo>();
    BattleReadyManager::Instance().raid_battle_info = raid;
    if (!game->IsState("GAME_STATE_RAID")) return BeginRaid(raid);
    EVENT_DEFINE::RAID_BATTLE_TIMING_START.Raise();
    tolvi::InvokeDelegateManager::Instance().InvokeDelegate([raid] { BeginRaid(raid); }, countdown);
}

// The next one on this machine, as the lobby knows it.
struct LoneRaid {
    std::string battle_uid;
};

// The result of a raid only counts under the id that the lobby gives it.
void AskForId(const S2C_RaidStartBattleInfo& raid) {
    NextBattle().Ask(
        ask::RAID_START_CHALLENGE, {.level = raid.level, .phase = raid.phase, .difficulty = raid.difficulty},
        answer::RAID_START_CHALLENGE,
        [level = FieldOf(RoomOf(raid), &RaidPhaseRoom::battle_level)](const S2C_StrHolder& battle) {
            Store<LoneRaid>().battle_uid = battle.value;
            StartTraining(GameMode::raid, level, ask::RAID_READY_FINISH);
        });
}

// Alone with robots, in the first room. Files may take a while, in which the player goes elsewhere.
void StartAlone(int32_t battle) {
    const S2C_RaidStartBattleInfo raid = FindRaid(battle);
    BattleReadyManager::Instance().raid_battle_info = raid;
    const auto is_planned = std::make_shared<bool>(true);
    NextBattle().WhenItEnds([is_planned] { *is_planned = false; });
    LoadRaidFiles(raid, [raid, is_planned](bool success) {
        if (!*is_planned) return;
        if (!success) return SceneDialogs::ShowError("战斗数据加载失败，请重试");
        AskForId(raid);
    });
}

// ---- the way back

// Each room has a digest of its own. What they have decided together is the same in all.
BattleEnd EndOfRaid(const C2S_RaidBattleResult& result) {
    StateDigest decisions;
    RaidSyncMeaasgeManager::Instance().AddTo(decisions);
    engine::LogInfo("the raid is over in frame ", TimeUtils::GetCurrentTimeIndex(), " for all rooms, digest ",
                    decisions.Value());
    BattleEnd end = ResultEnd(result);
    if (RaidGameDataInBattleManager::Instance().IsTimeUp()) end.why_lost = "RAID_LOST_LATE";
    return end;
}

// The other rooms go on without the player. Their server waits for the end of each.
void Quit() {
    BattleSyncFrameManager::Instance().SendPlayerAction(command::quit_game());
    RaidGameDataInBattleManager::Instance().ForceGameOver();
}

// Another battle's answer may still be on its way.
void ReportAlone(SettlementState& settlement) {
    const std::string uid = BattleReadyManager::Instance().battle_uid;
    settlement.Listen(answer::RAID_CHALLENGE_RESULT, [&settlement, uid](const S2C_GVEBattleResult& told) {
        if (told.room_uuid == uid) settlement.GettedResult(told);
    });
    settlement.SendDamageToServer(
        ask::RAID_CHALLENGE_RESULT,
        {.battle_uid = uid, .result = settlement.End().report.Get<C2S_RaidBattleResult>()},
        {answer::RAID_CHALLENGE_RESULT});
}

// Rooms depend on each other, so who has done well reads why it was for nothing.
void TellWhyLost(BattleEnd& end) {
    if (end.exit != ExitGameType::Lose) return;
    const bool is_others = BattleUserDBManager::Instance().userDB.is_other_room_lose;
    const std::string_view where = is_others ? "RAID_LOST_THERE" : "RAID_LOST_HERE";
    end.headline = TextOf(end.why_lost.empty() ? where : end.why_lost);
}

void LeaveAlone(SettlementState& settlement) {
    settlement.LeadTo("GAME_STATE_RAID");
}
// One room of a raid, whose others may still fight: the way on is where all of them meet.
void LeaveRaid(SettlementState& settlement) {
    settlement.BackToRoom(answer::RAID_ROOM_INFO, "GAME_STATE_RAID_PREPARE");
}
void OpenRaid(SettlementUI& screen, const SettlementState& settlement) {
    screen.OpenRaidResult(settlement.End().IsWon());
}
// Who was too slow may be strong enough, but has to know what the phase asks for.
std::string_view HintForRaid(const BattleEnd& end) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const RaidPhases* phase =
        RaidConfigManager::Instance().GetRaidPhaseByPhaseId(battle.phase, battle.level, battle.difficulty);
    return end.why_lost.empty() || !phase ? together_hint : std::string_view(phase->phase_desc);
}
constexpr SettlementRow alone{.shown = SettlementRow::Shown::ToWhoStayed,
                              .finale = PlayRaidFinale,
                              .report = ReportAlone,
                              .level_name = NameOfLevel,
                              .headline = TellWhyLost,
                              .open_result = OpenRaid,
                              .advice = HintForRaid,
                              .leave = LeaveAlone};
constexpr SettlementRow raid_settlement{
    .finale = PlayRaidFinale,
    .report = HearResult<answer::RAID_BATTLE_REPORT, &HeldRecords::getRaidBattleResult>,
    .finish = Finish<ask::RAID_BATTLE_END, ask::RAID_BATTLE_END>,
    .ask = Ask<ask::RAID_BATTLE_REPORT>,
    .practice = &alone,
    .level_name = NameOfLevel,
    .headline = TellWhyLost,
    .open_result = OpenRaid,
    .advice = HintForRaid,
    .leave = LeaveRaid};

// ---- all of it

constexpr HallMode raid_card{.order = 95,
                             .state = "GAME_STATE_RAID",
                             .function = static_cast<int32_t>(GameMode::raid),
                             .name = "HALL_RAID",
                             .note = "HALL_RAID_NOTE",
                             .landscape = "backdrop/raid",
                             .figure = "hero/601100",
                             .icon = "dragon-head",
                             .color = engine::Hex(0xff7a62),
                             .kind = HallMode::Kind::Together};
constexpr BattleMode raid_modes[] = {
    {.mode = GameMode::raid,
     .hear = [](GameStateRenderInstance& view) { view.HearEnd(EVENT_DEFINE::RAID_BATTLE_RESULT, EndOfRaid); },
     .begin = [](int32_t) { BattleReadyManager::Instance().battle_uid = Store<LoneRaid>().battle_uid; },
     .leave = Quit,
     .card = &raid_card},
};
constexpr StoreRow stores[] = {StoreOf<LoneRaid>()};
constexpr EventRow raid_events[] = {
    When<EVENT_DEFINE::FORCE_BATTLE_RESULT,
         FinishForced<GameMode::raid, ask::RAID_BATTLE_END, C2S_RaidBattleResult>>()};
constexpr BattleRow raid_battles[] = {{"raid", StartAlone}};
constexpr MessageHandler raid_handlers[] = {
    {answer::RAID_START_BATTLE, RaidStartBattleInfo},
    {answer::RAID_READY_FINISH, TakePlayers<ReadyRaidBattle>},
};
constexpr CanvasRow canvases[] = {SceneCanvas<RaidBattleSceneCanvasUI>("battle", 1)};
constexpr StateRow raid_states[] = {SettledBy<raid_settlement>("GAME_STATE_RAID_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature raid_mode{.canvases = canvases,
                               .states = raid_states,
                               .handlers = raid_handlers,
                               .modes = raid_modes,
                               .battles = raid_battles,
                               .stores = stores,
                               .events = raid_events};
}

}  // namespace game
