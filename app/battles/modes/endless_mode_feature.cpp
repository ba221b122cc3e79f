#include <algorithm>
#include <string>

#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/settlement/settlement_parts.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "battle/modes/ready_battle.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "net/messages/endless.h"
#include "ui/endless/endless_levels.h"
#include "ui/main/hall_mode.h"

// Side by side, wave after wave; with it what lets players try it, and its replays.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr BattleStartRow endless_starts[] = {
    {ask::TRAIN_ENDLESS_READY_FINISH, GameMode::endless_train, BattleServer::Here, DEFINE::TRAIN_ROOM_ID},
    {ask::ENDLESS_READY_FINISH, GameMode::endless, BattleServer::ItsOwnAlone},
};
constexpr BattleStartRow endless_replays[] = {{ask::REPLAY_ENDLESS_READY_FINISH, GameMode::endless_replay}};

// On this machine, with copies of the player in the other seats.
void Practise(int32_t level) {
    const auto seed = static_cast<int32_t>(Server::Now() % 99'999 + 1);
    BattleReadyManager::Instance().SetStoryBossData(std::max(level, 1), seed);
    NextBattle().Ask(ask::ENDLESS_START_MQ_CHECK, {.int_value = 1}, answer::ENDLESS_START_MQ_CHECK,
                     [](const S2C_EndlessCarryDataInfo& start) {
                         NextBattle();
                         BattleReadyManager& ready = BattleReadyManager::Instance();
                         ready.endless_data = start;
                         ready.hero_infos = start.gve_hero_list;
                         ready.season_heroes = Store<HeroCollection>().all_hero_list;
                         ready.total_quality = start.total_quality;
                         ready.hero_soul_unlock = start.hero_soul_unblock;
                         ready.hero_soul_battle_attributes_map = start.hero_soul_map;
                         ready.endless_talent_skill_map = start.endless_talent_skill;
                         StartLocalBattle(ask::ENDLESS_START_BATTLE);
                     });
}

// Hardly anybody wins against the abyss. What counts is whether he has come further than ever before.
void TellHowFar(BattleEnd& end) {
    if (!end.report.Is<C2S_SendEndlessGVEBattleResult>()) return;
    const int32_t wave = end.report.Get<C2S_SendEndlessGVEBattleResult>().wave_index;
    const int32_t level = EndlessLevelCampaignConfigManager::Instance().GetBattleToLevel(end.level);
    const int32_t before = EndlessLevels::FurthestWave(level);
    const auto tell = [](std::string_view key, int32_t waves) {
        return TextOf(key, {std::to_string(waves)});
    };
    end.is_record = wave > before;
    if (wave == 0 && before == 0) return;
    end.headline = before == 0      ? tell("ENDLESS_FIRST_TIME", wave)
                   : wave > before  ? tell("ENDLESS_FURTHER", wave - before)
                   : wave == before ? tell("ENDLESS_AS_FAR", wave)
                                    : tell("ENDLESS_LESS_FAR", before - wave);
}

void LeaveEndless(SettlementState& settlement) {
    if (settlement.End().exit != ExitGameType::Exit)
        return settlement.BackToRoom(answer::ENDLESS_GVE_ROOM_INFO, "GAME_STATE_ENDLESS_PREPARE");
    Rooms::Forget();  // with the battle he has left it, too
    settlement.LeadTo("GAME_STATE_ENDLESS_MAIN", {Store<CampaignProgress>().current_endless_level});
}
constexpr std::string_view paid_bands = "ENDLESS_PAID_TODAY";
constexpr SettlementRow endless_settlement{
    .report = HearResult<answer::ENDLESS_GVE_BATTLE_REPORT, &HeldRecords::getEndlessBattleResult>,
    .finish = Finish<ask::ENDLESS_GVE_BATTLE_RESULT, ask::ENDLESS_QUIT_BATTLE>,
    .ask = Ask<ask::ENDLESS_GVE_BATTLE_REPORT>,
    .practice = &practice,
    .level_name = NameOfLevel,
    .headline = TellHowFar,
    .gain = GainOf<S2C_EndlessGVEBattleReport>,
    .open_rewards = OpenRewards<S2C_EndlessGVEBattleReport>,
    .why_nothing = Hint<paid_bands>,
    .open_result = OpenResult<S2C_EndlessGVEBattleReport, &SettlementUI::OpenEndlessResult>,
    .leave = LeaveEndless};

// On the level where he has come furthest.
std::string FurthestWaveText() {
    int32_t furthest = 0;
    for (const S2C_GVELevelInfo& level : Store<CampaignProgress>().endlessInfo.level_infos)
        furthest = std::max(furthest, level.max_stage);
    if (furthest == 0) return {};
    return TextOf("ENDLESS_ROOM_FURTHEST", {std::to_string(furthest)});
}
constexpr HallMode endless_card{.order = 80,
                                .state = "GAME_STATE_ENDLESS_MAIN",
                                .battle = "endless_room",
                                .answer = answer::ENDLESS_GVE_CREATE_ROOM,
                                .function = static_cast<int32_t>(GameMode::endless),
                                .name = "HALL_ENDLESS",
                                .note = "HALL_ENDLESS_NOTE",
                                .progress = FurthestWaveText,
                                .landscape = "backdrop/endless",
                                .figure = "hero/601200",
                                .icon = "infinity",
                                .color = engine::Hex(0xff57ff),
                                .kind = HallMode::Kind::Together};

void HearEndless(GameStateRenderInstance& view) {
    view.HearEnd(EVENT_DEFINE::ENDLESS_BATTLE_RESULT, RoomEnd<ENDLESS_BATTLE_RESULTVO>);
}
void BeginEndless(int32_t) {
    UserDBManager::Instance().SaveLastSkillCardNum();
}
constexpr BattleMode endless_modes[] = {
    {.mode = GameMode::endless, .hear = HearEndless, .begin = BeginEndless, .card = &endless_card},
    {.mode = GameMode::endless_train, .hear = HearEndless, .begin = BeginEndless},
    {.mode = GameMode::endless_replay, .hear = HearEndless, .is_replay = true},
};
constexpr BattleRow endless_battles[] = {
    {"endless", StartTraining<GameMode::endless, 1, ask::TRAIN_ENDLESS_READY_FINISH>},
    {"endless_train", Practise},
    {"endless_room", StartInRoom<1, ask::ENDLESS_GVE_CREATE_ROOM, answer::ENDLESS_GVE_CREATE_ROOM,
                                 ask::ENDLESS_START_BATTLE>},
};
constexpr MessageHandler endless_handlers[] = {
    {answer::ENDLESS_START_BATTLE_INFO, StartBattle<endless_starts>},
    {answer::REPLAY_ENDLESS_START_BATTLE, StartBattle<endless_replays>},
    {answer::ENDLESS_READY_FINISH, TakePlayers<ReadyEndlessBattle>},
    {answer::TRAIN_ENDLESS_READY_FINISH, TakePlayers<ReadyEndlessBattle>},
    {answer::REPLAY_ENDLESS_READY_FINISH, TakeReplay<ReadyEndlessBattle>},
};
constexpr StateRow endless_states[] = {SettledBy<endless_settlement>("GAME_STATE_ENDLESS_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature endless_mode{.states = endless_states,
                                  .handlers = endless_handlers,
                                  .modes = endless_modes,
                                  .battles = endless_battles};
}

}  // namespace game
