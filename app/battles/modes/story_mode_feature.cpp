#include "app/battles/battle_handlers.h"
#include "app/battles/clear_battle.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/kept_line_ups.h"
#include "app/battles/lobby_start.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/scenes/scene_dialogs.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/lobby_reports.h"
#include "app/settlement/settlement_parts.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/base_defence_data.h"
#include "battle/modes/ready_battle.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/core/main_thread.h"
#include "net/messages/story.h"
#include "ui/battle/units/battle_units.h"
#include "ui/main/hall_mode.h"
#include "ui/story/story_next_level_ui.h"

// The story. Its screens are in ui/story.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

const StoryLevelInfo* StoryLevel(int32_t level) {
    return StoryLevelCampaignConfigManager::Instance().GetLevelInfo(level);
}

// ---- the way in

constexpr BattleStartRow story_starts[] = {{ask::STORY_READY_FINISH, GameMode::story}};

void StartStory(int32_t level) {
    const StoryDBManager& story = StoryDBManager::Instance();
    BattleReadyManager::Instance().SetStoryBossData(
        level > 0 ? level : std::max(story.GetStorySelectLevel(), 1), story.infos.random_seed);
    NextBattle().Ask(ask::STORY_START_MQ_CHECK, {}, answer::STORY_START_MQ_CHECK,
                     [](const S2C_StoryStartMqCheck& start) {
                         TakeHeroes(start);
                         StartLocalBattle(ask::STORY_START_BATTLE);
                     });
}

// The battle goes on here, for those who may skip.
bool Skip() {
    const StoryDBManager& story = StoryDBManager::Instance();
    if (story.IsCanPassFight()) return true;
    SceneDialogs::ShowError(TextOf("SYSTEM_TIPS_1003", {std::to_string(story.GetNoblelevelByPassFight())}));
    return false;
}
constexpr LobbyStart story_lobby{
    .ask =
        [] {
            const int32_t level = BattleUserDBManager::Instance().userDB.battle_level;
            Server::Send(ask::STORY_START_CHALLENGE,
                         {.chapter = FieldOf(StoryLevel(level), &StoryLevelInfo::chapter),
                          .level = level,
                          .actions = LobbyStart::Commands()});
        },
    .answer = answer::STORY_START_CHALLENGE,
    .refusal = answer::STORY_START_CHALLENGE_ERROR,
    .battle_uid = LobbyStart::TextOf,
    .skip = Skip};

void BeginStory(int32_t level) {
    Store<CampaignProgress>().currentStorySelectLevel() = level;
    Store<CampaignProgress>().SaveGveData();
}

C2S_StoryChallengeResult ResultOfStory(bool is_won) {
    return {.battle_uid = BattleReadyManager::Instance().battle_uid, .is_win = is_won};
}

// He may close the game while the story tells how it ended.
BattleEnd StoryEnd(const ExitGameType& exit) {
    if (exit == ExitGameType::Win) {
        engine::MainThread::Post([] {
            LobbyReports::Instance().Hold(ask::STORY_CHALLENGE_RESULT, ResultOfStory(true),
                                          {answer::STORY_CHALLENGE_RESULT});
        });
    }
    return DefenceEnd(exit, std::max(StoryGameDataInBattleManager::Instance().current_blue_hp(), 0));
}

// ---- the way back, or on to the next level

// Nobody walks on behind the banner, nor on the field of the next level.
bool ClearField(const BattleEnd&) {
    RunInBattle([] { EVENT_DEFINE::KILL_ALL_ENEMY.Raise(); });
    BattleUnits::Instance().FallAll();
    return false;
}

void ReportStory(SettlementState& settlement) {
    settlement.Listen(answer::STORY_CHALLENGE_RESULT, [&] { settlement.GettedResult({}); });
    settlement.SendDamageToServer(ask::STORY_CHALLENGE_RESULT, ResultOfStory(settlement.End().IsWon()),
                                  {answer::STORY_CHALLENGE_RESULT});
}

void GoOn(SettlementState& settlement) {
    const StoryDBManager& story = StoryDBManager::Instance();
    const int32_t next = settlement.End().level + 1;
    const StoryLevelInfo* level = StoryLevel(next);
    if (!level) return;
    if (story.infos.used_stamina < level->stamina)
        return StoryBattleSceneCanvasUI::Instance()->storyPowerUI->Open("SYSTEM_TIPS_976");
    BattleReadyManager& ready = BattleReadyManager::Instance();
    ready.SetStoryBossData(next, story.infos.random_seed);
    ready.story_battle_is_continue = true;
    story.SendIntoBattle(next);
}

void OfferNextLevel(SettlementState& settlement) {
    auto* canvas = StoryBattleSceneCanvasUI::Instance();
    if (!canvas) return settlement.TakeOffer(false);
    canvas->OpenNextLevel(settlement.End().level);
    const Widget<StoryNextLevelUI> screen = canvas->storyNextLevelUI;
    const Widget<StoryVeil> veil = canvas->bg_animation;
    settlement.Listen(screen->button_next, [&] { GoOn(settlement); });
    settlement.Listen(screen->button_close, [&, screen, veil] {
        screen.SetActive(false);
        veil->Part();
        settlement.TakeOffer(false);
    });
    settlement.Listen(EVENT_DEFINE::STORY_INTO_BATTLE, engine::Callback<void()>([&, screen] {
                          screen.SetActive(false);
                          settlement.TakeOffer(true);
                          BattleEntry::Instance().GoOn(GameMode::story,
                                                       BattleReadyManager::Instance().battle_level,
                                                       ask::STORY_CONTINUE_READY_FINISH);
                      }));
}

void LeaveStory(SettlementState& settlement) {
    YVKBridgeManager::Instance().LoadModStory();
    settlement.LeadTo("GAME_STATE_STORY_PREPAER", {settlement.End().level});
}

// Only a victory costs stamina, but there must be enough for one.
std::string_view HintForStory(const BattleEnd&) {
    const StoryLevelInfo* level = StoryLevel(BattleUserDBManager::Instance().userDB.battle_level);
    const bool can_begin =
        StoryDBManager::Instance().infos.used_stamina >= FieldOf(level, &StoryLevelInfo::stamina);
    if (!can_begin) return "";
    const bool has_stones = !HallMode::IsClosed("GAME_STATE_STONE_PREPARE");
    return has_stones ? "SETTLEMENT_HINT_STORY" : "SETTLEMENT_HINT_STORY_EARLY";
}

constexpr SettlementRow story_settlement{
    .shown = SettlementRow::Shown::ToWhoStayed,
    .finale = ClearField,
    .report = ReportStory,
    .offer_next = OfferNextLevel,
    .level_name =
        [](const BattleEnd& end) { return TextOf(FieldOf(StoryLevel(end.level), &StoryLevelInfo::name)); },
    .advice = HintForStory,
    .leave = LeaveStory};

// ---- all of it

std::string StoryLevelText() {
    const int32_t level = StoryDBManager::Instance().GetStoryMaxLevel();
    if (level <= 0) return {};
    return StoryLevel(level) ? TextOf("HALL_STORY_LEVEL", {std::to_string(level)})
                             : TextOf("HALL_STORY_DONE");
}
bool CanGoOnWithStory() {
    const StoryDBManager& story = StoryDBManager::Instance();
    const StoryLevelInfo* next = StoryLevel(story.GetStoryMaxLevel());
    return next && next->stamina <= story.infos.used_stamina;
}

const char* WhyStoryIsOff() {
    const FunctionOpening& functions = Store<FunctionOpening>();
    const bool is_told = !functions.GetClientParam().empty();
    return is_told && !functions.IsOpenStoryFunction() ? "SYSTEM_TIPS_1016" : nullptr;
}

constexpr HallMode story_card{.order = 30,
                              .state = "GAME_STATE_STORY_PREPAER",
                              .function = 7,
                              .name = "FUNCTION_7_NAME",
                              .note = "HALL_STORY_NOTE",
                              .progress = StoryLevelText,
                              .is_due = CanGoOnWithStory,
                              .why_off = WhyStoryIsOff,
                              .landscape = "backdrop/story",
                              .figure = "hero/601100",
                              .icon = "black-book",
                              .color = engine::Hex(0xffcf54)};

constexpr BattleMode story_modes[] = {
    {.mode = GameMode::story,
     .hear = [](GameStateRenderInstance& view) { view.HearEnd(EVENT_DEFINE::STORY_BATTLE_RESULT, StoryEnd); },
     .begin = BeginStory,
     .lobby = []() -> const LobbyStart& { return story_lobby; },
     .line_up = StoryLineUp,
     .keep_line_up = KeepStoryLineUp,
     .leave = [] { StoryGameDataInBattleManager::Instance().ExitGame(); },
     .tells_story = true,
     .card = &story_card},
};
constexpr BattleRow story_battles[] = {{"story", StartStory}};
constexpr MessageHandler story_handlers[] = {
    {answer::STORY_START_BATTLE_INFO, StartBattle<story_starts>},
    {answer::STORY_READY_FINISH, TakePlayers<ReadyRoomBattle>},
    {answer::STORY_CONTINUE_READY_FINISH, TakePlayers<ReadyRoomBattle>},
};
constexpr StateRow story_states[] = {SettledBy<story_settlement>("GAME_STATE_STORY_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature story_mode{
    .states = story_states, .handlers = story_handlers, .modes = story_modes, .battles = story_battles};
}

}  // namespace game
