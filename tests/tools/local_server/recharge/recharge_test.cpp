#include "net/messages/recharge.h"

#include <gmock/gmock.h>
#include <set>

#include "config/constants/frame_sync_action_type.h"
#include "config/records/items.h"
#include "config/records/shared.h"
#include "config/records/shop.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/draws.h"
#include "net/messages/items.h"
#include "net/messages/rooms.h"
#include "net/messages/story.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/recharge/orders.h"
#include "tools/local_server/recharge/stakes.h"
#include "tools/local_server/running_servers.h"

namespace game {
namespace {

using Nobles = ServerTest;

TEST_F(Nobles, HaveTheirWelfareOnceAWeek) {
    players.Change(anna, [](Player& player) { player.character.peerage_info.peerage_level = 2; });
    const auto come_back = [&] {
        return std::ranges::count(AskAll(C2S_MESSAGE_TYPE::GET_USER_DATA, C2S_GetUserInfo()),
                                  static_cast<int32_t>(S2C_MESSAGE_TYPE::RESOURCES_CHANGE),
                                  &S2C_MessageVO::type);
    };
    EXPECT_EQ(come_back(), 1);
    EXPECT_EQ(come_back(), 0);
}

TEST_F(Nobles, BuyEnergyAndStaminaMoreOftenADay) {
    const auto buy_all = [&](auto pack, int32_t noble_level) {
        players.Change(anna, [&](Player& player) {
            player.character.peerage_info.peerage_level = noble_level;
            std::ranges::fill(player.character.resources, 1'000'000);
        });
        int times = 0;
        while (times < 100 && AskAll(pack, C2S_BuyItmes()).back().type == pack.id) ++times;
        return times;
    };
    EXPECT_EQ(buy_all(C2S_MESSAGE_TYPE::BUY_STORY_STAMINA, 0), 3);
    EXPECT_EQ(buy_all(C2S_MESSAGE_TYPE::BUY_STORY_STAMINA, 2), 2) << "on top";
    EXPECT_EQ(buy_all(C2S_MESSAGE_TYPE::BUY_ENERGY_HOT, 0), 5);
    EXPECT_EQ(buy_all(C2S_MESSAGE_TYPE::BUY_ENERGY_HOT, 2), 2) << "on top";
}

// Neither from the start nor out of a bag that comes with a few levels.
TEST_F(Nobles, GetHeroesAndOrnamentsThatTheyHaveNot) {
    constexpr int32_t ornament_kind = 4, hero_kind = 6;
    const Player self = Anna();
    std::set<int32_t> known;
    for (const int32_t hero : self.heroes.gve_card_package.Keys()) known.insert(hero);
    for (const S2C_AccompanyOrnament& ornament : self.ornaments.ornaments) known.insert(ornament.id);
    for (const auto& [id, lot] : service.tables.Get<ItemConfigVO>().gift_bag) {
        for (const ItemRewardConfigVO& item : lot.item_rewards) known.insert(item.id);
    }
    for (const MoneyRewardVO& level : service.tables.Get<ShopConfigVO>().money_reward) {
        for (const ItemRewardConfigVO& item : level.item_rewards) {
            const int32_t kind = item.id / 100000;
            if (kind == ornament_kind || kind == hero_kind)
                EXPECT_FALSE(known.contains(item.id)) << item.id << " of level " << level.level;
        }
    }
}

// The hall offers it no longer once it's taken; a pass, which brings other things, leaves it.
TEST_F(Nobles, KeepTheOfferOfTheirFirstJadeUntilTheyBuySome) {
    using namespace C2S_MESSAGE_TYPE;
    for (const auto& [product, has_bought] : {std::pair("battlepass_pay", false), {"gems_60", true}}) {
        const Order paid{.trade_no = "1", .product = product, .is_paid = true};
        players.Change(anna, orders, [&](Orders& all, Player&) { all.open.push_back(paid); });
        const auto replies = AskAll(RECHARGE_QUERY_INVENTORY_RELEASE, C2S_RechargeMoneyReleaseInventory());
        const auto offer = std::ranges::find(
            replies, static_cast<int32_t>(S2C_MESSAGE_TYPE::FIRST_RECHARGE_INFO), &S2C_MessageVO::type);
        ASSERT_NE(offer, replies.end());
        EXPECT_EQ(offer->GetData<S2C_FirstRechargeInfo>().has_bought, has_bought) << product;
    }
}

using Minors = ServerTest;

TEST_F(Minors, PayOnlySoMuchAtOnceAndInAMonth) {
    using namespace C2S_MESSAGE_TYPE;
    service.age = 15;
    const auto refusal = [&](const std::string& product) {
        // Clients may say what they like about the price.
        return Ask<S2C_RechargeCheckVO>(RECHARGE_MONEY_QUERY,
                                        C2S_RechargeMoneyQuery{.attach = "rid=" + product, .money = 1})
            .error_code;
    };
    EXPECT_EQ(refusal("gems_980"), 2302);
    for (int64_t spent = 3000; spent <= 18'000; spent += 3000) {
        EXPECT_EQ(refusal("gems_300"), 0);
        players.Change(anna, orders, [](Orders& all, Player&) {
            all.open.push_back({.trade_no = "1", .product = "gems_300", .is_paid = true});
        });
        const auto replies = AskAll(RECHARGE_QUERY_INVENTORY_RELEASE, C2S_RechargeMoneyReleaseInventory());
        const auto account = std::ranges::find(
            replies, static_cast<int32_t>(S2C_MESSAGE_TYPE::UPDATE_ACCOUNT_INFO), &S2C_MessageVO::type);
        ASSERT_NE(account, replies.end());
        EXPECT_EQ(account->GetData<S2C_LoginFinish>().recharged_money, spent);
    }
    EXPECT_EQ(refusal("gems_300"), 2302);
    EXPECT_EQ(refusal("gems_60"), 0);
    players.Change(anna, orders, [](Orders& all, Player&) { --all.month; });
    EXPECT_EQ(refusal("gems_300"), 0) << "a new month";
}

// Whatever a client sends, and in which order.
TEST_F(Minors, PayOnlyForWhatIsHeldBack) {
    using namespace C2S_MESSAGE_TYPE;
    service.age = 15;
    const auto hold = [&] {
        return Ask<S2C_RechargeCheckVO>(RECHARGE_MONEY_QUERY,
                                        C2S_RechargeMoneyQuery{.attach = "rid=gems_300"})
            .error_code;
    };
    std::vector<std::string> numbers;
    for (int order = 0; order < 8; ++order) numbers.push_back(engine::Concat(anna, "-", order));
    players.Change(anna, orders, [&](Orders& all, Player&) {
        for (const std::string& number : numbers)
            all.open.push_back({.trade_no = number, .product = "gems_300"});
        all.open.back().product = "gems_980";
    });
    EXPECT_FALSE(TakePayment(players, numbers[0])) << "nobody has asked for the goods";
    for (int order = 0; order < 6; ++order) {
        EXPECT_EQ(hold(), 0);
        EXPECT_FALSE(TakePayment(players, numbers.back())) << "something else";
        for (int time = 0; time < 2; ++time)
            EXPECT_TRUE(TakePayment(players, numbers[static_cast<size_t>(order)]));
        EXPECT_FALSE(TakePayment(players, numbers[6])) << "one for each question";
    }
    EXPECT_EQ(hold(), 2302) << "nothing of it has been handed over yet";
    EXPECT_FALSE(TakePayment(players, numbers[6]));
    for (const char* nonsense : {"", "x", "-5-1"}) EXPECT_FALSE(TakePayment(players, nonsense));
}

using Cards = ServerTest;

TEST_F(Cards, ThatStayCountOnceInEachBattle) {
    using namespace C2S_MESSAGE_TYPE;
    players.Change(anna, orders, [](Orders& all, Player&) {
        all.bought["battle_resource_card"] = 1;
        all.cards = {1, 2};  // paid for since the last battle
    });
    constexpr auto buy_vip = static_cast<int32_t>(FrameSyncActionType::buy_vip);
    AskAll(CREATOR_ROOM, C2S_CreatorRoom{.level = 3});
    for (const std::vector<int32_t>& expected : {std::vector<int32_t>{buy_vip, 1, 2}, {buy_vip, 1}}) {
        AskAll(START_BATTLE, C2S_StartBattle());
        AskAll(READY_FINISH, C2S_EmptyVO());
        AskAll(READY_FINISH, C2S_EmptyVO());  // he has lost his connection
        service.Tick(service.Now() + std::chrono::milliseconds(33));
        std::vector<std::vector<int32_t>> played;
        for (const D2D_SyncFrameAction& frame : service.rooms.relay.PlayedSince(anna, 0).frames) {
            for (const auto& action : frame.actions) {
                if (action.cmds.args[0] == buy_vip) played.push_back(action.cmds.args);
            }
        }
        EXPECT_THAT(played, testing::ElementsAre(expected));
    }
    const auto alone = Ask<S2C_PrologueStartMqCheck>(SINGLE_PROLOGUE_START_MQ_CHECK, C2S_IntHolder{1});
    EXPECT_EQ(alone.vip_list.at(0).cmds.args, (std::vector{buy_vip, 1}));
}

// Those for one battle cost money.
TEST_F(Cards, ComeBackFromABattleThatTheServerHasNotEnded) {
    using namespace C2S_MESSAGE_TYPE;
    const auto fight = [](GameService& on, const Players& players, int32_t player) {
        const auto ask = [&](int32_t request, const Payload& data) {
            on.Answer(RequestOf(request, data, players.PassFor(player)));
        };
        ask(CREATOR_ROOM, C2S_CreatorRoom{.level = 3});
        ask(START_BATTLE, C2S_StartBattle());
        ask(READY_FINISH, C2S_EmptyVO());
    };
    const auto cards = [&] { return players.Find(anna, orders).cards; };
    players.Change(anna, orders, [](Orders& all, Player&) { all.cards = {2}; });
    fight(service, players, anna);
    EXPECT_THAT(cards(), testing::IsEmpty());
    AskAll(GET_USER_DATA, C2S_GetUserInfo());
    EXPECT_THAT(cards(), testing::IsEmpty()) << "the battle goes on";

    GameService next(players);
    next.tables = ServerTables(SampleContent());
    const auto come_back = [&] {
        next.Answer(RequestOf(GET_USER_DATA, C2S_GetUserInfo(), players.PassFor(anna)));
    };
    players.Change(anna, stake, [](Stake& own, Player&) { own.server = ServerIn(getppid()); });
    come_back();
    EXPECT_THAT(cards(), testing::IsEmpty()) << "another server fights it";
    players.Change(anna, stake, [](Stake& own, Player&) { own.server = ServerIn(); });
    come_back();
    EXPECT_THAT(cards(), testing::ElementsAre(2));

    fight(next, players, anna);
    next.Answer(RequestOf(QUIT_GAME, C2S_SendGVEBattleResult(), players.PassFor(anna)));
    come_back();
    EXPECT_THAT(cards(), testing::IsEmpty()) << "who gives up has had them";
}

}  // namespace
}  // namespace game
