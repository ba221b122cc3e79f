#include "app/tutorials/guide_facts.h"

#include <gtest/gtest.h>

#include "app/stores/belongings/offers.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "tests/ui/battle/prepared_battles.h"

namespace game {
namespace {

struct Case {
    const char* word;
    StepValues values;
    bool holds;
    bool isrun = false;
};

void Check(const std::vector<Case>& cases, const GuideNews& news = {}) {
    for (const auto& [word, values, holds, isrun] : cases)
        EXPECT_EQ(GuideFact(word, values, news, isrun), holds)
            << word << ' ' << testing::PrintToString(values) << (isrun ? " of one that runs" : "");
}
std::string Text(int64_t number) {
    return std::to_string(number);
}

struct GuideFactsTest : WorkshopTest {};

TEST_F(GuideFactsTest, AskAboutThePlayer) {
    Store<UserCurrentDBVO>().level = 10;
    TutorialDBManager::Instance().SetDataStep({0b110});
    Store<CampaignProgress>().IsOpenSpecialChannel = true;
    Store<FunctionOpening>().story_open = true;
    const int64_t now = GameUtils::GetServerCurrentMillSecond(), later = now + 60'000;
    Store<Offers>().UpdateLuckyBox({{.expire_time = 1}, {.expire_time = later}, {.expire_time = 2}});
    Check({{"playerlevel", {">", "10"}, true},
           {"playerlevel", {"<", "10"}, false},
           {"playerlevel", {"=", "3"}, true},
           {"playerlevel", {">", "x"}, false},
           {"playerlevel", {">"}, false},
           {"pvplevel", {"<", "100"}, true},
           {"pvplevel", {">", "100"}, false},
           {"gvepasslevel", {"999"}, false},
           {"gvepasslevel", {}, false},
           {"tutorialfinish", {}, true},
           {"tutorialfinish", {"1", "x", "34"}, true},
           {"tutorialfinish", {"1", "3"}, false},
           {"openstory", {"1"}, true},
           {"openstory", {"0"}, false},
           {"openstory", {"x"}, false},
           {"prologue_state", {"1"}, true},
           {"prologue_state", {"0"}, false},
           {"prologue_state", {"x"}, true},
           {"luckybox", {"4"}, false},
           {"luckybox", {"x"}, false},
           {"luckybox", {"2"}, false}});
    EXPECT_EQ(Store<Offers>().GetLuckyBoxList().size(), 1u) << "the others have expired";
    Check({{"luckybox", {"1"}, true},
           {"into_state", {"HERE"}, true},
           {"into_state", {"THERE"}, false},
           {"playeraction", {"1", "2"}, true},
           {"playeraction", {"3", "2"}, false},
           {"playeraction", {"7", "1"}, true},
           {"playeraction", {"1"}, false}},
          {.curState = "HERE", .playerActionList = {{1, 1}, {3, 2}}});
    EXPECT_EQ(GuideFact("weather", {"rain"}, {}, false), std::nullopt);
}

TEST_F(GuideFactsTest, AskAboutHisBattle) {
    const int32_t gold = Me().gold().ToInt(), soul = Me().soul().ToInt();
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    const std::string skin = Text(hero->skin_id), stars = Text(hero->star);
    Give({101});
    Player().player_skill.next_can_use_time_index = TimeUtils::GetCurrentTimeIndex() + 900;
    Check({{"resources", {"0", ">", Text(gold)}, false},
           {"resources", {"0", ">", Text(gold - 1)}, true},
           {"resources", {"1", "<", Text(soul + 1)}, true},
           {"resources", {"2", "<", "-1"}, false},
           {"resources", {"9", "<", "1"}, true},
           {"resources", {"0", ">"}, false},
           {"backpack_hasequip", {}, true},
           {"playerskill_coolfinish", {}, false},
           {"challenge_coolfinish", {"99"}, false},
           {"challenge_coolfinish", {"-1"}, false},
           {"challenge_coolfinish", {"x"}, false},
           {"onbattlehero", {skin, stars, "1"}, true},
           {"onbattlehero", {skin, Text(hero->star + 1), "1"}, false},
           {"onbattlehero", {skin, "9", "0"}, false},
           {"onbattlehero", {"1", "1", "0"}, true},
           {"onbattlehero", {skin, stars}, false}});
    Give({});
    Player().player_skill.next_can_use_time_index = 0;
    Player().population = 0;
    Check({{"backpack_hasequip", {}, false},
           {"playerskill_coolfinish", {}, true},
           {"populationfull", {}, true}});
    Player().population = 1;
    Check({{"populationfull", {}, false}});
}

// These say when a step begins, and nothing about one that runs.
TEST_F(GuideFactsTest, AskWhatHappens) {
    const int32_t wave =
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode)
            ->current_wave();
    const int32_t alive =
        GVESoldierSystem::Instance().AliveEnemyCount(BattleUserDBManager::Instance().userDB.is_blue_team);
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    GuideNews news{.current_wave = 3, .current_wave_time = now - 75, .enemyShow_type = 4};
    Check({{"wave", {"=", Text(wave)}, true},
           {"wave", {">", Text(wave)}, false},
           {"wave", {">", Text(wave)}, true, true},
           {"wave", {">", "x"}, false, true},
           {"wavetime", {"2", "99"}, true},
           {"wavetime", {"3", "2.5"}, true},
           {"wavetime", {"3", "2.6"}, false},
           {"wavetime", {"4", "0"}, false},
           {"wavetime", {"4", "0"}, true, true},
           {"wavetime", {"3"}, false, true},
           {"enemyshow", {"4"}, true},
           {"enemyshow", {"5"}, false},
           {"enemyshow", {"5"}, true, true},
           {"enemyshow", {}, false, true},
           {"enemycount", {Text(alive)}, true},
           {"enemycount", {Text(alive + 1)}, false},
           {"enemycount", {Text(alive + 1)}, true, true}},
          news);
}

// Somebody new who makes a bond whole.
struct GuideBondsTest : BondsTest {};
TEST_F(GuideBondsTest, FindWhoCompletesABond) {
    Player().hero_shop.Clear();
    Check({{"shopfetter", {}, false}});
    const auto begun = Me().has_compose_fetter_list.Get(), ready = Me().all_ready_fetter_list.Get();
    int32_t missing = -1;
    for (const std::string& bond : *begun) {
        if (ready->contains(bond)) continue;
        const FettersDataVO* row = HeroConfigManager::Instance().GetFettersData(bond);
        for (const int32_t member : row->hero_compose) {
            if (!Me().HasHeroInBattleFiled(member)) missing = member;
        }
    }
    ASSERT_NE(missing, -1);
    const int32_t there = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0])->skin_id;
    for (const int32_t skin : {there, missing, -1, missing}) Player().hero_shop.Add({.hero_skin_id = skin});
    Check({{"shopfetter", {}, true}});
    EXPECT_EQ(GetShopFetterIndex(), std::vector<int32_t>{1}) << "nobody is offered behind a free place";
}

}  // namespace
}  // namespace game
