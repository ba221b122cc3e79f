#include "app/battles/local_battles.h"
#include "app/feature.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/state_events.h"
#include "app/states/way_back.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/core/text.h"
#include "net/messages/story.h"
#include "ui/base/ui_utils.h"
#include "ui/rewards/buy_energy_ui.h"
#include "ui/scripts/hosted_state.h"
#include "ui/story/story_next_level_ui.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
using engine::Concat;

// ---- the levels

void OfferStamina() {
    UIUtils::ShowTip("SYSTEM_TIPS_976");
    BuyEnergyUI::Offer(false);
}

HostedRow RowOf(const StoryLevelInfo& level) {
    const StoryDBManager& story = StoryDBManager::Instance();
    HostedRow row{.state = story.StoryIsPassLevel(level.level)   ? HostedRow::State::Done
                           : story.StoryIsOpenLevel(level.level) ? HostedRow::State::Open
                                                                 : HostedRow::State::Locked,
                  .name = TextOf("STORY_LEVEL", {std::to_string(level.level), TextOf(level.name)}),
                  .note = StoryNextLevelUI::HeroesFor(level.level),
                  .desc = TextOf(level.desc),
                  .rewards = StoryLevelRewards::Of(level),
                  .start_text = "挑战",
                  .cost = level.stamina,
                  .start = [number = level.level, cost = level.stamina] {
                      if (StoryDBManager::Instance().infos.used_stamina < cost) return OfferStamina();
                      BattleReadyManager::Instance().battle_level = number;
                      EVENT_DEFINE::YVK_START_BATTLE_STORY.Raise();
                  }};
    for (const int32_t id : level.enemyinfo) {
        const StoryEnemyVO* enemy = StoryLevelCampaignConfigManager::Instance().GetEnemyInfo(id);
        if (!enemy) continue;
        row.enemies.push_back({enemy->icon, TextOf(enemy->name)});
        row.picture = enemy->icon;  // the last one is the worst
    }
    return row;
}

class GameStateStoryPrepare final : public HostedState {
  public:
    using HostedState::HostedState;

  protected:
    void Init() override {
        if (!WayBack::IsTaken()) to_current_level_ = 0;
    }
    // Arguments: the level to begin with, or none.
    void InitWith(const tolvi::StateData& data) override {
        to_current_level_ = data.Count() > 0 ? data.Get<int32_t>(0) : 0;
    }
    void Enter() override {
        HostedState::Enter();
        YVKBridgeManager::Instance().OpenModStory(to_current_level_);
        Listen(EVENT_DEFINE::YVK_START_BATTLE_STORY, Bind<&GameStateStoryPrepare::OnStartBattle>());
        const engine::Callback<void()> ask_for_progress([] { Server::Send(ask::STORY_INFO); });
        Listen(EVENT_DEFINE::RECONNECT_SUCCESS, ask_for_progress);
        ask_for_progress();
    }
    void Exit() override {
        NextBattle();  // drops the next battle that was planned
        HostedState::Exit();
    }
    HostedPage Page() const override {
        const StoryDBManager& story = StoryDBManager::Instance();
        HostedPage page{.title = "主线",
                        .backdrop = "backdrop/story",
                        .purse = Concat(story.infos.used_stamina, '/', story.GetMaxStamina()),
                        .refill = [] { BuyEnergyUI::Offer(false); }};
        const int32_t chosen = to_current_level_ > 0 ? to_current_level_ : story.GetStorySelectLevel();
        for (const StoryLevelInfo& level : StoryLevelCampaignConfigManager::Instance().GetLevelInfos()) {
            // After the last victory there's no next one.
            if (level.level <= chosen) page.chosen = static_cast<int>(page.rows.size());
            page.rows.push_back(RowOf(level));
        }
        return page;
    }

  private:
    static void OnStartBattle() { FindBattle("story")->start(BattleReadyManager::Instance().battle_level); }

    int32_t to_current_level_ = 0;
};

constexpr CanvasRow canvases[] = {SceneCanvas<StoryBattleSceneCanvasUI>("battle", 1)};
constexpr DeveloperRow developer[] = {{"关卡", "主线", [](const std::string&) {
                                           EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_STORY_PREPAER");
                                       }}};
constexpr StateRow states[] = {GameState<GameStateStoryPrepare>("GAME_STATE_STORY_PREPAER")};
constexpr Way ways[] = {{"tutorial_goto_button"}, {"button_close"}};

}  // namespace

namespace features {
extern const Feature story{
    .canvases = canvases, .states = states, .ways = ways, .developer = game::developer};
}

}  // namespace game
