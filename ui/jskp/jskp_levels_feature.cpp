#include "app/battles/local_battles.h"
#include "app/feature.h"
#include "base/string_data.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "ui/scripts/hosted_state.h"

namespace game {

namespace {

std::string Text(std::string_view key) {
    return tolvi::StringData::Instance().GetString(key);
}

// Whose monsters attack which cities.
class GameStateJskpPrepare final : public HostedState {
  public:
    using HostedState::HostedState;

  protected:
    void Exit() override {
        NextBattle();  // who has left wants none
        HostedState::Exit();
    }
    HostedPage Page() const override {
        HostedPage page{.title = Text("FUNCTION_701_NAME"), .backdrop = "backdrop/loading"};
        const JSKPLevelCampaignConfigManager& campaign = JSKPLevelCampaignConfigManager::Instance();
        for (const JSKPLevelInfo& level : campaign.GetLevelInfos()) {
            HostedRow row{.picture = "enemy/warlord",
                          .name = Text(level.name),
                          .note = engine::Concat("第 ", level.level, " 关"),
                          .desc = Text("JSKP_LEVEL_DESC"),
                          .start_text = "攻城",
                          .start = [number = level.level] { FindBattle("jskp")->start(number); }};
            for (const JSKPMonsterInfo& monster : campaign.GetMonsterInfos()) {
                if (Has(level.monster, monster.id)) row.enemies.push_back({monster.icon, Text(monster.name)});
            }
            page.rows.push_back(std::move(row));
        }
        return page;
    }
};

constexpr StateRow states[] = {GameState<GameStateJskpPrepare>("GAME_STATE_JSKP_PREPAER")};

}  // namespace

namespace features {
extern const Feature jskp_levels{.states = states};
}

}  // namespace game
