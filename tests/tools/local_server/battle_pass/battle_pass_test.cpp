#include "tools/local_server/battle_pass/battle_pass.h"

#include <gmock/gmock.h>
#include <limits>

#include "config/managers/levels/pvp_seasons.h"
#include "config/managers/lookup.h"
#include "config/managers/table_dates.h"
#include "config/records/campaign.h"
#include "net/messages/draws.h"
#include "net/messages/recharge.h"
#include "net/messages/shared_records.h"
#include "net/messages/story.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/battle_pass/refusals.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/recharge/orders.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

class BattlePass : public ServerTest {
  protected:
    using Info = S2C_BattlePassSimpleInfo;

    Info Pass() { return Ask<S2C_BattlePassInfo>(ask::BATTLEPASS_INFO).simple_info; }
    void ComeTo(int32_t crowns, bool is_senior = false) {
        const int32_t season = PresentSeason(service.tables);
        players.Change(anna, own_pass, [&](OwnPass& pass, Player&) {
            pass.season = season;
            pass.info.exp = crowns;
            pass.info.is_senior = is_senior;
        });
    }
    void Fight(bool is_won) {
        const std::string uid =
            Ask<S2C_StrHolder>(ask::SINGLE_PROLOGUE_START_CHALLENGE, C2S_PrologueStartChallenge{.level = 1})
                .value;
        for (int times = 0; times < 2; ++times) {  // the first answer was lost
            AskAll(ask::SINGLE_PROLOGUE_CHALLENGE_RESULT,
                   C2S_PrologueChallengeResult{.battle_uid = uid, .result = {.is_win = is_won}});
        }
    }
    int64_t Jade() const { return Anna().character.resources.at(1); }
    void SetJade(int64_t jade) {
        players.Change(anna, [&](Player& player) { player.character.resources.at(1) = jade; });
    }
    // Why something is refused; No when it isn't.
    Refused WhyNot(int32_t request, const Payload& data = C2S_EmptyVO()) {
        const S2C_MessageVO last = AskAll(request, data).back();
        if (last.type < 1'000'000) return Refused::No;
        return static_cast<Refused>(last.GetData<S2C_Lobby_Error>().error_code);
    }
    void Pay(const std::string& product) {
        players.Change(anna, orders, [&](Orders& all, Player&) {
            all.open.push_back({.trade_no = "1", .product = product, .is_paid = true});
        });
        AskAll(ask::RECHARGE_QUERY_INVENTORY_RELEASE, C2S_RechargeMoneyReleaseInventory());
    }
};

TEST_F(BattlePass, VictoriesLeadAlongItSoFarADay) {
    Fight(false);
    EXPECT_EQ(Pass().exp, 0);
    int32_t last = 0;
    for (const int32_t expected : {60, 80, 100, 120, 140, 160, 180, 200, 200}) {
        Fight(true);
        EXPECT_EQ(Pass().exp, last = expected) << "each counts once, the first one of a day more";
    }
    EXPECT_EQ(Pass().every_day_exp, 200);
    players.Change(anna, own_pass, [](OwnPass& pass, Player&) { --pass.day; });  // it was yesterday
    EXPECT_EQ(Pass().every_day_exp, 0);
    Fight(true);
    EXPECT_EQ(Pass().exp, last + 60);
    players.Change(anna, own_pass, [](OwnPass& pass, Player&) { --pass.season; });
    EXPECT_EQ(Pass().exp, 0) << "each season has a pass of its own";
    EXPECT_EQ(Pass().self_selected_hero, -1);
}

TEST_F(BattlePass, SeasonsFollowEachOtherWithTheirPrizes) {
    const auto& table = service.tables.Get<PVPLevelCampaignConfigVO>();
    const auto season_in = [&](int32_t year, int32_t month) {
        const PvpSeason* season = SeasonAt(table.pvp_season, SecondsOf({year, month, 1}));
        return season ? season->season_id : 0;
    };
    EXPECT_EQ(season_in(2027, 3), 1);
    for (int32_t year = 2027; year < 2070; ++year) {
        const int32_t id = 2 * (year - 2027) + 2;
        EXPECT_EQ(season_in(year, 4), id - 1) << "until the next one has begun, a second later";
        EXPECT_EQ(season_in(year, 5), id);
        EXPECT_EQ(season_in(year, 12), id + 1);
        EXPECT_EQ(RowAt(table.pvp_season, id - 1)->season_id, id);
        for (const auto* prizes : {&table.season_rank_award, &table.season_rank_award_world})
            EXPECT_EQ(AllWhere(*prizes, &SeasonRankAward::season, id).size(), 6u);
    }
}

TEST_F(BattlePass, WhatWasNotTakenComesByLetter) {
    constexpr size_t custom_hero = 1;
    ComeTo(900, true);
    AskAll(ask::BATTLEPASS_RECEIVE, C2S_BattlePassReceive{.receive_index = 1, .is_senior = false});
    players.Change(anna, own_pass, [](OwnPass& pass, Player&) { --pass.season; });
    EXPECT_EQ(Pass().exp, 0);
    EXPECT_FALSE(Pass().is_senior);
    const std::vector<S2C_MailVO> letters = players.Find(anna, mailbox).mails;
    const auto letter = std::ranges::find(letters, "PASS_MAIL_TITLE", &S2C_MailVO::title);
    ASSERT_NE(letter, letters.end());
    int64_t jade = 0;
    for (const S2C_UserResourcesVO& one : letter->resources) jade += one.type == 1 ? one.count : 0;
    EXPECT_EQ(jade, 50 + 100 + 120) << "all but the 30 that she has taken";
    EXPECT_EQ(std::ranges::count(letter->item_rewards, 600300, &S2C_ItemReward::id), custom_hero)
        << "she hasn't chosen another one";
}

TEST_F(BattlePass, RewardsComeOnce) {
    ComeTo(150);
    const int64_t jade = Jade();
    const auto receive = [&](int32_t level, bool is_senior) {
        return WhyNot(ask::BATTLEPASS_RECEIVE,
                      C2S_BattlePassReceive{.receive_index = level, .is_senior = is_senior});
    };
    EXPECT_EQ(receive(1, false), Refused::No);
    EXPECT_EQ(receive(1, false), Refused::No) << "who hasn't heard the answer asks again";
    EXPECT_EQ(Jade(), jade + 30);
    EXPECT_EQ(receive(2, false), refused::NotEarnedYet);
    EXPECT_EQ(receive(0, true), refused::NotEarnedYet) << "not paid";
    for (const int32_t nowhere : {-1, 40, std::numeric_limits<int32_t>::max()})
        EXPECT_EQ(receive(nowhere, true), refused::NotEarnedYet);

    ComeTo(150, true);
    EXPECT_EQ(WhyNot(ask::BATTLEPASS_ONE_KEY_RECEIVE), Refused::No);
    EXPECT_EQ(Jade(), jade + 30 + 100);
    EXPECT_EQ(AskAll(ask::BATTLEPASS_ONE_KEY_RECEIVE, C2S_EmptyVO()).size(), 1u) << "nothing is left";
    EXPECT_EQ(Pass().receive_states, std::vector{0b1111});
}

TEST_F(BattlePass, TheHeroIsChosenBeforeHeComes) {
    constexpr int32_t level = 9, hero = 600600;
    ComeTo(900, true);
    const C2S_BattlePassReceive wanted{.receive_index = level, .is_senior = true};
    EXPECT_EQ(WhyNot(ask::BATTLEPASS_RECEIVE, wanted), refused::HeroToBeChosen);
    AskAll(ask::BATTLEPASS_ONE_KEY_RECEIVE, C2S_EmptyVO());
    const auto choose = [&](int32_t index) {
        return Ask<S2C_BattlePassInfo>(ask::BATTLEPASS_SELF_SELECTED_HERO,
                                       C2S_BattlepassSelfSelectedHero{.index_id = index})
            .simple_info.self_selected_hero;
    };
    EXPECT_EQ(choose(3), -1) << "there are three";
    EXPECT_EQ(choose(0), 0);
    EXPECT_EQ(choose(1), 1);
    ASSERT_FALSE(Anna().heroes.gve_card_package.Has(hero));
    EXPECT_EQ(WhyNot(ask::BATTLEPASS_RECEIVE, wanted), Refused::No);
    EXPECT_TRUE(Anna().heroes.gve_card_package.Has(hero));
    EXPECT_EQ(choose(2), 1) << "he has come";
}

TEST_F(BattlePass, CrownsAreBoughtUpToItsEnd) {
    SetJade(250);
    EXPECT_EQ(WhyNot(ask::BATTLEPASS_LEVEL_BUY), Refused::No);
    EXPECT_EQ(WhyNot(ask::BATTLEPASS_LEVEL_BUY), Refused::No);
    EXPECT_EQ(WhyNot(ask::BATTLEPASS_LEVEL_BUY), refused::TooDear);
    EXPECT_EQ(Jade(), 50);
    EXPECT_EQ(Pass().exp, 200);
    EXPECT_EQ(Pass().every_day_exp, 0) << "victories bring as many as before";
    SetJade(250);
    ComeTo(5900);
    EXPECT_EQ(WhyNot(ask::BATTLEPASS_LEVEL_BUY), refused::PassIsComplete);
    EXPECT_EQ(Jade(), 250);
}

TEST_F(BattlePass, ItOpensWhenItIsPaidFor) {
    EXPECT_EQ(WhyNot(ask::BATTLEPASS_BUY, C2S_IntHolder{.int_value = 1}), refused::NotPaid);
    EXPECT_FALSE(Pass().is_senior);
    const auto hold_back = [&] {
        return Ask<S2C_RechargeCheckVO>(ask::RECHARGE_MONEY_QUERY,
                                        C2S_RechargeMoneyQuery{.attach = "sid=1&rid=battlepass_pay&type=5"})
            .error_code;
    };
    EXPECT_EQ(hold_back(), 0);
    SetJade(0);
    Pay("battlepass_pay");
    EXPECT_TRUE(Pass().is_senior);
    EXPECT_EQ(Jade(), 450);
    AskAll(ask::RECHARGE_QUERY_INVENTORY_RELEASE, C2S_RechargeMoneyReleaseInventory());
    EXPECT_EQ(Jade(), 450);
    EXPECT_EQ(hold_back(), static_cast<int32_t>(refused::PassIsOpen)) << "nobody pays twice";
}

}  // namespace
}  // namespace game
