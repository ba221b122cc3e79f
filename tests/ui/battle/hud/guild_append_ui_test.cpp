#include "ui/battle/hud/guild_append_ui.h"

#include "config/constants/system_config_id.h"
#include "config/managers/lobby/system_config_manager.h"
#include "net/messages/battle_records.h"
#include "tests/ui/battle/hud_test.h"

namespace game {
namespace {

struct GuildCase {
    const char* battle;
    bool helps;
};

// Two of one guild fight side by side.
class GuildMatesTest : public HudTest, public testing::WithParamInterface<GuildCase> {
  protected:
    GuildMatesTest() : HudTest(WithMate(Recorded(GetParam().battle)), 30) {}

    static RecordedBattle WithMate(RecordedBattle battle) {
        S2C_ReadyFinishData start = battle.start.Get<S2C_ReadyFinishData>();
        start.players.front().player.guild_id = 5;
        start.players.push_back(start.players.front());
        start.players.back().player.session_id = 2;
        start.sites = {1, 2};
        battle.start = start;
        return battle;
    }
};

TEST_P(GuildMatesTest, ReadOfTheirHelpWhereItCounts) {
    const GuildAppendUI& flag = *BattleHud::Current()->guildAppendUI;
    EXPECT_FALSE(flag.guild_append.Active()) << "these tables have no such help";
    const auto settings = SampleContent().Resource("system_config.bytes");
    auto table = TableOf<SystemConfigVO>(settings);
    SystemVO& row = table.system.Add();
    row.index = static_cast<int32_t>(SYSTEMCONFIG_ID::GUILD_ADDITION);
    row.intvalue = 500;
    ReplaceTable<SystemConfigManager>(table);
    flag.Object().SetActive(false);
    flag.Object().SetActive(true);
    EXPECT_EQ(flag.guild_append.Active(), GetParam().helps);
    if (GetParam().helps) EXPECT_NE(flag.guild_append_tip_desc->Value().find("10%"), std::string::npos);
    SystemConfigManager::Instance().Read(settings);
}

INSTANTIATE_TEST_SUITE_P(Modes, GuildMatesTest,
                         testing::Values(GuildCase{"gve_won", true}, GuildCase{"mgve_won", false}),
                         [](const auto& one) { return std::string(one.param.battle); });

}  // namespace
}  // namespace game
