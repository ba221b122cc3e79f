#include "app/battles/local_battles.h"
#include "app/feature.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "ui/jskp/jskp_level_ui.h"
#include "ui/jskp/jskp_levels.h"
#include "ui/scripts/hosted_state.h"

namespace game {

namespace {

HostedRow RowOf(const JSKPLevelInfo& level) {
    HostedRow row{.name = TextOf(level.name),
                  .note = engine::Concat("第 ", level.level, " 关"),
                  .desc = TextOf(engine::Concat("JSKP_LEVEL_", level.level, "_DESC")),
                  .start_text = "攻城",
                  .start = [number = level.level] { FindBattle("jskp")->start(number); }};
    for (const JSKPMonsterInfo& monster : JSKPLevelCampaignConfigManager::Instance().GetMonsterInfos()) {
        if (!Has(level.monster, monster.id)) continue;
        row.enemies.push_back({monster.icon, TextOf(monster.name)});
        row.picture = monster.icon;  // the last one is the strongest
    }
    return row;
}

}  // namespace

HostedPage JskpLevels() {
    HostedPage page{.title = TextOf("FUNCTION_701_NAME")};
    for (const JSKPLevelInfo& level : JSKPLevelCampaignConfigManager::Instance().GetLevelInfos())
        page.rows.push_back(RowOf(level));
    return page;
}

namespace {

// The player chooses the cities that his monsters attack.
class GameStateJskpPrepare final : public ScriptedState<JSKPLevelUI> {
  public:
    using ScriptedState::ScriptedState;

  protected:
    void DelayEnter(JSKPLevelUI& screen) override {
        screen.Open(JskpLevels());
        GoBackWith(screen.hosted_back_button);
        TellGuides();
    }
    void Exit() override {
        NextBattle();  // drops the next battle that was planned
        ScriptedState::Exit();
    }
};

constexpr HallScreenRow screens[] = {HallScreen<JSKPLevelUI>("mainui/jskp_levels", "jSKPLevelUIRoot")};
constexpr StateRow states[] = {GameState<GameStateJskpPrepare>("GAME_STATE_JSKP_PREPAER")};

}  // namespace

namespace features {
extern const Feature jskp_levels{.screens = screens, .states = states};
}

}  // namespace game
