#include "ui/battle/hud/guild_append_ui.h"

#include "net/messages/battle_records.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/hud/own_player.h"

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
    EXPECT_EQ(flag.guild_append.Active(), GetParam().helps);
    EXPECT_EQ(OwnPlayer::Vo()->GetBuffValue(TriggerBuffType::add_final_damage_percentage).ToInt(),
              GetParam().helps ? 6 : 0);
    if (GetParam().helps) EXPECT_NE(flag.guild_append_tip_desc->Value().find("6%"), std::string::npos);
}

INSTANTIATE_TEST_SUITE_P(Modes, GuildMatesTest,
                         testing::Values(GuildCase{"gve_won", true}, GuildCase{"mgve_won", false}),
                         [](const auto& one) { return std::string(one.param.battle); });

}  // namespace
}  // namespace game
