#include <string>
#include <vector>

#include "app/states/state_events.h"
#include "app/trials/hear.h"
#include "config/managers/levels/tower_config_manager.h"
#include "tests/ui/seen_rows.h"
#include "tests/ui/tower/tower_screen_test.h"
#include "ui/tower/tower_ui_events.h"

namespace game {
namespace {

struct TowerHomeTest : TowerScreenTest {
    void Tell(const S2C_TowerChallengeInfo& info) {
        if (!screen->homeUI.Active()) screen->Open(TowerUI::HOME);
        TowerDBManager::Instance().UpdateChallengeInfo(info);
        screen->homeUI->TakeSummary(info);
        runtime.Frame();
        sent.clear();
    }
};

TEST_F(TowerHomeTest, ANewClimbIsAsHardAsThePlayerWants) {
    Tell({.unlock_difficultys = {1, 2}});
    EXPECT_FALSE(screen->homeUI->single_continue_challenge_button.Active());
    Press(screen->homeUI->single_new_challenge_button);
    const TowerHomeSelectDifficultyUI& choice = *screen->homeUI->selectDifficultyUI;
    ASSERT_TRUE(choice.Visible());
    EXPECT_TRUE(sent.empty());
    Press(RowsIn<TowerDifficultyItem>(choice.Object()).at(1)->choose_button);
    EXPECT_EQ(sent, std::vector<int32_t>{1814});
    EXPECT_FALSE(choice.Visible());
    EXPECT_FALSE(screen->homeUI->single_new_challenge_button->Interactable()) << "until it is there";
    game::Hear(S2C_MESSAGE_TYPE::TOWER_CREATE_SINGLE_ROOM, {});
    screen->mapUI.SetActive(false);
    screen->prepareUI.SetActive(false);

    Tell({.has_single_progress = true, .unlock_difficultys = {1}});
    Press(screen->homeUI->single_new_challenge_button);
    for (int question = 0; question < 2; ++question) Strike(engine::Key::Escape);
    EXPECT_FALSE(screen->homeUI->continueUI.Active() || screen->homeUI->deleteUI.Active());
    Press(screen->homeUI->single_new_challenge_button);
    EXPECT_TRUE(sent.empty());
    EXPECT_TRUE(screen->homeUI->continueUI.Active());
    Press(screen->homeUI->continueUI->btn_cancel);
    EXPECT_TRUE(sent.empty()) << "asked once more";
    Press(screen->homeUI->deleteUI->btn_confirm);
    EXPECT_EQ(sent, std::vector<int32_t>{1820});
}

TEST_F(TowerHomeTest, CoinsAreCountedAgainAfterAPurchase) {
    Tell({.coin = 400, .unlock_difficultys = {1}});
    EXPECT_EQ(screen->homeUI->coin_text->Value(), "400");
    TowerDBManager::Instance().UpdateBought({.coin = 380});
    game::Hear(S2C_MESSAGE_TYPE::TOWER_BUY_GOODS, {.coin = 380});
    EXPECT_EQ(screen->homeUI->coin_text->Value(), "380");

    const auto& shop = screen->homeUI->shopUI;
    shop->Open();
    TowerDBManager::Instance().UpdateBought({.coin = 360});
    game::Hear(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_INFO, {.coin = 360});
    EXPECT_EQ(shop->coin_text->Value(), "360") << "the answer to a purchase was lost";
}

TEST_F(TowerHomeTest, WhatThePlayerWantsToBuyNextStaysOpen) {
    Tell({.coin = 400, .unlock_difficultys = {1}});
    const auto& shop = screen->homeUI->shopUI;
    const std::vector<int32_t> goods = TowerConfigManager::Instance().GetExchangeShops();
    shop->Open();
    shop->Choose(goods.at(0));
    Press(shop->buyUI->buy_button);
    shop->buyUI->Close();
    shop->Choose(goods.at(1));
    game::Hear(S2C_MESSAGE_TYPE::TOWER_BUY_GOODS, {.coin = 380});
    game::Hear(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_INFO, {.coin = 380});
    EXPECT_TRUE(shop->buyUI.Active()) << "it was about the first ones";
    Press(shop->buyUI->buy_button);
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_FALSE(shop->buyUI.Active()) << "they would be paid twice";
}

TEST_F(TowerHomeTest, EachPurchaseBeginsWithOnePiece) {
    Tell({.coin = 400, .unlock_difficultys = {1}});
    const auto& shop = screen->homeUI->shopUI;
    shop->Open();
    // Of some there are fewer than of those before.
    for (const int32_t goods : TowerConfigManager::Instance().GetExchangeShops()) {
        shop->Choose(goods);
        EXPECT_EQ(shop->buyUI->GetCount(), 1);
        Press(shop->buyUI->max_button);
    }
}

TEST_F(TowerHomeTest, AnAwardIsTakenThoughTheAnswerWasLost) {
    const TowerScoreRewardVO& first = TowerConfigManager::Instance().GetScoreReward()[0];
    S2C_TowerChallengeInfo info{.score = first.type, .unlock_difficultys = {1}};
    Tell(info);
    Press(screen->homeUI->award_btn);
    TowerHomeAwardPageUI& awards = *screen->homeUI->awardPageUI;
    const auto can_take = [&] {
        return RowIn<TowerHomeAwardItem>(awards.Object(), [](const TowerHomeAwardItem& award) {
                   return award.receive_button->Visible() && award.receive_button->Interactable();
               }) != nullptr;
    };
    ASSERT_TRUE(Wait(can_take));
    info.received_score_rewards_ids = {first.id};
    TowerDBManager::Instance().UpdateChallengeInfo(info);
    game::Hear(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_INFO, info);
    runtime.Frame();
    EXPECT_FALSE(can_take());

    awards.Close();
    const Widget<Text>& next = screen->homeUI->nextAwardUI->award_text;
    TowerDBManager::Instance().received_score_rewards_ids = {};
    game::Hear(S2C_MESSAGE_TYPE::TOWER_RECEIVE_SCORE_REWARDS, {});
    const std::string ready = next->Value();
    TowerDBManager::Instance().received_score_rewards_ids = {first.id};
    game::Hear(S2C_MESSAGE_TYPE::TOWER_RECEIVE_SCORE_REWARDS, {.int_arr = {first.id}});
    EXPECT_NE(next->Value(), ready) << "the answer comes when he has closed the page";
}

TEST_F(TowerHomeTest, BeginsWithoutTheWindowsFromWhichThePlayerWasCalledAway) {
    Tell({.has_single_progress = true, .unlock_difficultys = {1}});
    TowerHomeUI& home = *screen->homeUI;
    Press(home.rank_btn);
    EXPECT_TRUE(home.rankUI->Visible());
    screen->Close();
    screen->Open(TowerUI::HOME);
    EXPECT_FALSE(home.rankUI->Visible());
    Tell({.has_single_progress = true, .unlock_difficultys = {1}});
    Press(home.single_new_challenge_button);
    EXPECT_TRUE(home.continueUI->Visible());
    screen->Close();
    screen->Open(TowerUI::HOME);
    EXPECT_FALSE(home.continueUI->Visible());
}

TEST_F(TowerHomeTest, ARankingStandsOnlyUnderItsOwnName) {
    Tell({.unlock_difficultys = {1}});
    Press(screen->homeUI->rank_btn);
    const TowerHomeRankUI& ranks = *screen->homeUI->rankUI;
    game::Hear(S2C_MESSAGE_TYPE::TOWER_RANK_LIST, {});
    EXPECT_TRUE(ranks.board.Active());
    ranks.dropdown->SetValue(1);
    EXPECT_FALSE(ranks.board.Active());
    game::Hear(S2C_MESSAGE_TYPE::TOWER_RANK_LIST, {});
    EXPECT_TRUE(ranks.board.Active());
}

TEST_F(TowerHomeTest, ClimbsOfTwoAreFoundByTheirListAlone) {
    Tell({.team_infos = {{.index = 1, .teammate_state = 1}}, .unlock_difficultys = {1}});
    Press(screen->homeUI->team_challenge_button);
    EXPECT_TRUE(screen->homeUI->single_gob.Active());
    Press(screen->homeUI->team_check_button);
    EXPECT_TRUE(screen->homeUI->archivedUI->items[1]->info_gob.Active());
}

// Each place of the list stands for one climb of two; those that a teammate has left are free.
TEST_F(TowerHomeTest, KeepsClimbsOfTwoInTheirPlaces) {
    Tell({.team_infos = {{.index = 1, .teammate_state = 1}, {.index = 2, .teammate_state = 2}},
          .unlock_difficultys = {1}});
    screen->homeUI->OpenArchives();
    const auto& items = screen->homeUI->archivedUI->items;
    EXPECT_TRUE(items[0]->no_info_gob.Active());
    EXPECT_TRUE(items[1]->info_gob.Active());
    EXPECT_TRUE(items[2]->no_info_gob.Active());

    TowerDBManager::Instance().UpdateTeamTowerInfo({.tower_info = {.difficulty = 1}, .archive_index = 1});
    Press(items[1]->delete_btn);
    Press(screen->homeUI->deleteUI->btn_confirm);
    EXPECT_EQ(sent, std::vector<int32_t>{1837});
    Press(items[0]->creat_archive_btn);
    Press(screen->homeUI->selectDifficultyUI->close_btn);
    game::Hear(S2C_MESSAGE_TYPE::TOWER_TEAM_DELEVE_ARCHIVE);
    EXPECT_TRUE(items[1]->no_info_gob.Active()) << "though another place was touched last";
    EXPECT_EQ(TowerDBManager::Instance().towerInfo.difficulty, 0) << "battles would lead back to it";
    Tell({.team_infos = {{.index = 1, .teammate_state = 1}}, .unlock_difficultys = {1}});
    Press(items[1]->ok_btn);
    EXPECT_EQ(sent, std::vector<int32_t>{1832});

    // Another one has begun since the list was opened.
    screen->homeUI->OpenArchives();
    Tell({.team_infos = {{.index = 0, .teammate_state = 1}}, .unlock_difficultys = {1}});
    EXPECT_TRUE(items[0]->info_gob.Active());
}

TEST_F(TowerHomeTest, ALostConnectionLeadsBackToTheClimbThatIsPlayed) {
    TowerDBManager& tower = TowerDBManager::Instance();
    const auto reconnect = [&] {
        screen->prepareUI->Open();
        sent.clear();
        EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
        return sent;
    };
    tower.UpdateTeamTowerInfo({.archive_index = 2});
    EXPECT_EQ(reconnect(), std::vector<int32_t>{1832});
    tower.UpdateTowerInfo({});
    EXPECT_EQ(reconnect(), std::vector<int32_t>{1819});
}

}  // namespace
}  // namespace game
