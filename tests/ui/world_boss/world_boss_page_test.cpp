#include <gmock/gmock.h>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "tests/app/road/client_test.h"
#include "tools/local_server/new_day.h"
#include "ui/canvases/hall_screens.h"
#include "ui/scripts/hosted_screen_ui.h"

namespace game {
namespace {

using testing::HasSubstr;
using WorldBossPageTest = ClientTest;

// Whoever has stopped short of a prize sees how little was missing.
TEST_F(WorldBossPageTest, TellsTheNextPrize) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const struct {
        int64_t best;
        const char* next;
    } cases[] = {
        {0, "伤害达到 50,000 可得"}, {198'750, "伤害达到 200,000 可得"}, {9'000'000, "最高的奖励已经拿到"}};
    for (const auto& [best, next] : cases) {
        SCOPED_TRACE(best);
        BattleReadyManager::Instance().SaveBossDamage(best, Store<UserCurrentDBVO>().session_id);
        Game::Instance()->SetState("GAME_STATE_WORLD_BOSS_PREPAER");
        const auto page = [] { return HallScreens::Held<HostedScreenUI>(); };
        ASSERT_TRUE(Await([&] { return page().Active() && page()->start_button->Visible(); }));
        EXPECT_THAT(page()->desc_text->Value(), HasSubstr(next));
        BattleReadyManager::Instance().SaveBossDamage(0, Store<UserCurrentDBVO>().session_id);
        Servers().Game().Do([] { --Servers().Service().Remember<KnownDay>().day; });
        EXPECT_TRUE(Await([&] {
            return page()->desc_text->Value().find(cases[0].next) != std::string::npos;
        })) << "midnight";
        Game::Instance()->SetState("GAME_STATE_MAIN");
        ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN") && !page().Active(); }));
    }
}

}  // namespace
}  // namespace game
