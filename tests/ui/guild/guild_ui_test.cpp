#include "ui/guild/guild_ui.h"

#include <gmock/gmock.h>

#include "app/chat/chat_data_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/function_opening.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "net/messages/guild.h"
#include "net/messages/heroes.h"
#include "tests/app/scripts/test_scripts.h"
#include "tests/battle/test_tables.h"
#include "tests/ui/guild/guild_screen.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/guild/guild_news.h"
#include "ui/rewards/shop_buy_pop_confirm.h"

namespace game {
namespace {

using testing::Contains;
using testing::Not;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

std::vector<S2C_GuildSimpleInfo> SomeGuilds(int32_t count, int32_t first = 1) {
    std::vector<S2C_GuildSimpleInfo> guilds;
    for (int32_t id = first; id < first + count; ++id)
        guilds.push_back({.guild_id = id, .guild_name = "g" + std::to_string(id), .join_condition = id % 5});
    return guilds;
}

class GuildUITest : public GuildScreenTest {};

TEST_F(GuildUITest, ChangesSidesOnlyWhenHeJoinsOrLeaves) {
    Open();
    EXPECT_TRUE(Window().join_guild_UI3.Active());
    EXPECT_FALSE(Main().Visible());
    Belong(GuildTitle::Member);
    EVENT_DEFINE::UPDATE_GUILD_INFO.Raise();
    EXPECT_FALSE(Window().not_have_joined_UI.Active());
    EXPECT_EQ(Main().current_page, GUILD_PAGE::MAIN);
    Touch(Main().btn_guildinfo);
    EVENT_DEFINE::UPDATE_GUILD_INFO.Raise();
    EXPECT_EQ(Main().current_page, GUILD_PAGE::INFO) << "the server tells of something else";
    game::Hear(answer::GUILD_QUIT_GUILD);
    EXPECT_TRUE(Window().join_guild_UI3.Active());
    EXPECT_FALSE(Store<Guild>().HasGuild());
}

// The way back into the window leaves its page as it was.
TEST_F(GuildUITest, WhoIsTakenInWhileHeIsAwayFindsHisGuild) {
    Open();
    HallScreens::Close<GuildUI_V3>();
    Belong(GuildTitle::Member);
    Window().is_init = false;
    Window().Open(true, Main().previous_page);
    Window().is_init = true;
    EXPECT_FALSE(Window().not_have_joined_UI.Active());
}

// He was away when he was expelled, and has found another one.
TEST_F(GuildUITest, InAnotherGuildHeReadsNothingOfTheOldOne) {
    ChatDataManager& chats = ChatDataManager::Instance();
    Belong(GuildTitle::Member);
    chats.JoinGuildChannel();
    ChatLine line;
    line.Create().message = "今晚远征";
    const auto lines = [&] { return chats.GetChatListOfType(ChatChannelType::Chat_Channel_Guild).size(); };
    for (const bool joined : {true, false}) {
        chats.AddCommonMessageData(ChatList::Guild, line);
        game::Hear(answer::GUILD_UPDATE_SYNC, {.joined = true, .guild_info = Store<Guild>().guild_info});
        EXPECT_EQ(lines(), 1u) << "it's the same";
        game::Hear(answer::GUILD_UPDATE_SYNC, {.joined = joined, .guild_info = {.guild_id = 6}});
        EXPECT_EQ(lines(), 0u) << joined;
        EXPECT_EQ(Store<Guild>().HasGuild(), joined);
    }
    EXPECT_FALSE(chats.Hears(ChatChannel::Guild));
}

TEST_F(GuildUITest, TheLastSeasonIsToldOnce) {
    Belong(GuildTitle::Member);
    Store<Guild>().hasGuildRankPopUp = true;
    Store<Guild>().guildRankPopUp = {.pvp_season_rank = 3, .total_count = 100, .guild_name = "夜灯"};
    const auto popup = [] { return HallScreens::Held<GuildNewSeasonRankingUI>(); };
    Open();
    ASSERT_TRUE(Wait([&] { return popup().Active(); }));
    EXPECT_EQ(Asked(ask::GUILD_RANK_POPUP_CONFIRM), 1);
    Touch(popup()->btn_close);
    Window().Close();
    Open();
    EXPECT_FALSE(popup().Active());
}

TEST_F(GuildUITest, EachTitleHasItsTools) {
    struct Case {
        GuildTitle title;
        bool manages, dissolves, leaves_by_menu;
    };
    Belong(GuildTitle::Member);
    Open(GUILD_PAGE::INFO);
    const GuildInfo_V3& page = *Main().guild_info_UI;
    for (const Case& one : {Case{GuildTitle::Member, false, false, false},
                            {GuildTitle::Elder, true, false, true},
                            {GuildTitle::Leader, true, true, false}}) {
        Belong(one.title);
        // Who he is comes after what the guild is.
        EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER.Raise();
        const auto title = static_cast<int32_t>(one.title);
        EXPECT_EQ(page.modify_guild_name_button.Active(), one.manages) << title;
        EXPECT_EQ(page.manager_btton_root.Active(), one.manages) << title;
        EXPECT_EQ(page.member_btton_root.Active(), !one.manages) << title;
        EXPECT_EQ(page.btn_manager_dissolve.Active(), one.dissolves) << title;
        EXPECT_EQ(page.btn_manager_quit_elder.Active(), one.leaves_by_menu) << title;
    }
}

TEST_F(GuildUITest, AfterTheHighestLevelThereIsNoNextOne) {
    Belong(GuildTitle::Member);
    Open(GUILD_PAGE::INFO);
    const auto title = [tip = Main().guild_info_UI->guild_level_tip_ui](int32_t level) {
        Store<Guild>().guild_info.level = level;
        tip->Open();
        return tip->title_text->Value();
    };
    const int32_t highest = GuildConfigManager::Instance().GetGuildLevelNum();
    EXPECT_EQ(title(highest - 1), "下一级");
    EXPECT_EQ(title(highest), "已满级");
}

TEST_F(GuildUITest, TheLeaderDissolvesOnlyAnEmptyGuildAndOnce) {
    Belong(GuildTitle::Leader);
    Open(GUILD_PAGE::INFO);
    const GuildInfo_V3& page = *Main().guild_info_UI;
    Touch(page.btn_guildManager);
    Touch(page.btn_manager_dissolve);
    EXPECT_FALSE(Hall().confirmUI.Active());
    Belong(GuildTitle::Leader, true);
    Touch(page.btn_manager_dissolve);
    ASSERT_TRUE(Hall().confirmUI.Active());
    sent.clear();
    Touch(Hall().confirmUI->btn_confirm);
    EXPECT_EQ(Asked(ask::GUILD_QUIT_GUILD), 1);
    EXPECT_FALSE(page.guildManagerMenuObj.Active());
}

TEST_F(GuildUITest, KeepsWhatWasSentOnceTheServerAgrees) {
    Belong(GuildTitle::Leader);
    Guild& guild = Store<Guild>();
    guild.Named("新的灯");
    EXPECT_EQ(guild.guild_info.guild_name, "夜灯");
    guild.TakeName();
    EXPECT_EQ(guild.guild_info.guild_name, "新的灯");
    S2C_GuildInfo profile = guild.guild_info;
    profile.icon = "guild/wolf-head";
    profile.join_condition = 3;
    guild.Changed(profile);
    guild.TakeProfile();
    EXPECT_EQ(guild.guild_info.icon, "guild/wolf-head");
    EXPECT_EQ(guild.guild_info.join_condition, 3);
}

TEST_F(GuildUITest, AnswersToAnEarlierOrderAreNotAdded) {
    Open();
    GuildJoin_V3& page = *Window().join_guild_UI3;
    const auto names = [&] {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        std::vector<std::string> names;
        for (const GuildItem* row : RowsIn<GuildItem>(page.guildListBasicAdapter->Object()))
            names.push_back(row->guild_name->Value());
        return names;
    };
    EXPECT_EQ(Asked(ask::GUILD_GET_GUILD_LIST), 1);
    page.sort_dropdown->SetValue(1);
    game::Hear(answer::GUILD_GET_GUILD_LIST, {.guild_infos = SomeGuilds(50), .current_index = 50});
    EXPECT_TRUE(names().empty());
    EXPECT_EQ(Asked(ask::GUILD_GET_GUILD_LIST), 1);
    game::Hear(answer::GUILD_GET_GUILD_LIST, {.guild_infos = SomeGuilds(50, 100), .current_index = 50});
    EXPECT_EQ(names().front(), "g100");
    EXPECT_EQ(Asked(ask::GUILD_GET_GUILD_LIST), 0);
    page.guildListBasicAdapter->ScrollTo(49);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    EXPECT_EQ(Asked(ask::GUILD_GET_GUILD_LIST), 1) << "near its end";
    game::Hear(answer::GUILD_GET_GUILD_LIST, {.guild_infos = SomeGuilds(3, 200), .current_index = 100});
    EXPECT_THAT(names(), Contains("g149"));
    page.guildListBasicAdapter->ScrollTo(52);
    EXPECT_THAT(names(), Contains("g202"));
    EXPECT_EQ(Asked(ask::GUILD_GET_GUILD_LIST), 1) << "guilds of this page may be gone";
    game::Hear(answer::GUILD_GET_GUILD_LIST, {.current_index = 100});
    EXPECT_THAT(names(), Contains("g202"));
    EXPECT_EQ(Asked(ask::GUILD_GET_GUILD_LIST), 0);
    page.sort_dropdown->SetValue(0);
    EXPECT_EQ(Asked(ask::GUILD_GET_GUILD_LIST), 1);
    game::Hear(answer::GUILD_GET_GUILD_LIST, {.guild_infos = SomeGuilds(3), .current_index = 3});
    EXPECT_EQ(names().size(), 3u);
    EXPECT_EQ(Asked(ask::GUILD_GET_GUILD_LIST), 0) << "there are no more";
}

TEST_F(GuildUITest, AsksAGuildToTakeHimAndTakesThatBack) {
    Open();
    game::Hear(answer::GUILD_GET_GUILD_LIST, {.guild_infos = SomeGuilds(3)});
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const auto row = [&] {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        return RowIn<GuildItem>(Window().join_guild_UI3->Object(),
                                [](const GuildItem& item) { return item.guild_name->Value() == "g2"; });
    };
    sent.clear();
    Touch(row()->btn_join);
    EXPECT_FALSE(row()->btn_join->Interactable()) << "until the server has answered";
    EXPECT_EQ(Asked(ask::GUILD_APPLY_JOIN_GUILD), 1);
    game::Hear(answer::GUILD_APPLY_JOIN_GUILD, {.int_value = 2});
    EXPECT_FALSE(row()->btn_join.Active());
    Touch(row()->btn_cancel);
    EXPECT_EQ(Asked(ask::GUILD_CANCEL_JOIN_GUILD), 1);
    game::Hear(answer::GUILD_CANCEL_JOIN_GUILD, {.int_value = 2});
    EXPECT_TRUE(row()->btn_join.Active() && row()->btn_join->Interactable());
    Touch(row()->btn_join);
    game::Hear(answer::GUILD_APPLY_JOIN_GUILD, {.int_value = 2});
    ASSERT_TRUE(row()->btn_cancel.Active());
    Strike(engine::Key::Escape);
    EXPECT_EQ(Asked(ask::GUILD_CANCEL_JOIN_GUILD), 0) << "he leaves, and goes on asking";
}

TEST_F(GuildUITest, ItsChatIsSeenOnAllPages) {
    Belong(GuildTitle::Member);
    Open();
    const auto is_in_front = [] {
        return Window().chatMainSmallUI->Visible() &&
               Window().chatMainSmallUI->Object().SiblingIndex() > Main().Object().SiblingIndex();
    };
    Touch(Main().btn_reward);
    Touch(Main().guild_reward_ui->btn_close);
    EXPECT_TRUE(is_in_front()) << "behind a dialog";
    using enum GUILD_PAGE;
    for (const GUILD_PAGE page : {INFO, MEMBER, REDPACK, RANK, SHOP, MAIN}) {
        Main().SetPage(page);
        EXPECT_TRUE(is_in_front()) << static_cast<int32_t>(page);
    }
}

TEST_F(GuildUITest, TheFormTellsWhatIsMissing) {
    Open();
    Touch(Window().btn_create_guild);
    GuildCreate_V3& form = *Window().create_guild_UI3;
    const auto told = [&] {
        sent.clear();
        Touch(form.btn_creat_guild);
        const std::string text = Hall().error_ui.Active() ? Hall().error_ui->desc_text->Value() : "";
        Hall().error_ui->Close();
        return text;
    };
    EXPECT_EQ(told(), TextOf("SYSTEM_TIPS_234"));
    form.guild_name->SetValue("夜灯");
    EXPECT_EQ(form.banner_name->Value(), "夜灯");
    EXPECT_EQ(told(), TextOf("SYSTEM_TIPS_232"));
    EXPECT_EQ(Asked(ask::GUILD_CREAT_GUILD), 0);
    form.guild_recruitment_anifesto->SetValue("灯还亮着");
    EXPECT_EQ(form.anifesroNum->Value(), "26/30");
    EXPECT_EQ(told(), "");
    EXPECT_EQ(Asked(ask::GUILD_CREAT_GUILD), 1);
    EXPECT_FALSE(form.btn_creat_guild->Interactable());
    game::Hear(answer::GUILD_CREATE_GUILD_ERROR, {.error_code = 1008, .args = {"5000"}});
    EXPECT_TRUE(form.btn_creat_guild->Interactable());
}

TEST_F(GuildUITest, SellsGoodsAndCountsThemAnew) {
    Belong(GuildTitle::Member);
    Store<Backpack>().items = {};
    Open(GUILD_PAGE::SHOP);
    sent.clear();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_EQ(Asked(ask::GUILD_SHOP_INFO), 1) << "the answer was lost";
    game::Hear(answer::GUILD_SHOP_INFO,
               {.guild_shop_user_infos = {{.level = 1, .id = 1, .user_purchase_times = 3, .opened = true},
                                          {.level = 1, .id = 10},
                                          {.level = 7, .id = 99, .opened = true}}});
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const std::vector<GuildShopItem*> rows = RowsIn<GuildShopItem>(Main().guild_shop_UI->Object());
    ASSERT_EQ(rows.size(), 3u);
    for (const size_t closed : {1u, 2u}) Touch(rows[closed]->btn_choose);
    EXPECT_FALSE(HallScreens::Held<ShopBuyPopConfirm>().Active());
    Touch(rows[0]->btn_choose);
    ASSERT_TRUE(Wait([] { return HallScreens::Held<ShopBuyPopConfirm>().Active(); }));
    sent.clear();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_EQ(Asked(ask::GUILD_SHOP_INFO), 1) << "he may have bought some";
    sent.clear();
    game::Hear(answer::GUILD_SHOP_BUY);
    EXPECT_EQ(Asked(ask::GUILD_SHOP_INFO), 1);
    sent.clear();
    EVENT_DEFINE::UPDATE_GUILD_INFO.Raise();
    EXPECT_EQ(Asked(ask::GUILD_SHOP_INFO), 1) << "a new week has begun";
}

TEST_F(GuildUITest, TheButtonTellsWhatADayBrings) {
    Belong(GuildTitle::Member);
    EXPECT_EQ(GuildNews::SignLabel(), "签到  公会币 +100");
    const TestTable<GuildConfigManager, GuildConfigVO> other("guild_config", R"({"guild_info": [
        {"guild_level": 1, "daily_resource_rewards": [[0, 600]], "daily_item_rewards": [[100013, 2]]}]})");
    EXPECT_EQ(GuildNews::SignLabel(), "签到  银两 +600  传声号角 +2");
}

TEST_F(GuildUITest, TellsWhoStillNeedsHelp) {
    const RunningTestScripts scripts;  // only they can give it
    Belong(GuildTitle::Member);
    for (const char* task : {"earlier", "latest"}) {
        ChatLine line;
        ChatMessageVO& call = line.Create();
        call.session_id = somebody;
        call.message = task;
        ChatVO& sender = call.chat_vo.Create();
        sender.name = task;
        sender.dispatch_info.Create().uid = task;
        ChatDataManager::Instance().AddCommonMessageData(ChatList::Dispatch, line);
    }
    Open();
    EXPECT_FALSE(Main().dispatch_gob.Active()) << "the server hasn't told yet";
    const auto told = [](const char* task, int32_t state) {
        game::Hear(answer::HERO_DISPATCH_STATE, {.list = {{.uid = task, .state = state}}});
        return Main().dispatch_gob.Active() ? Main().dispatch_note->Value() : "";
    };
    EXPECT_THAT(told("latest", 1), testing::HasSubstr("latest"));
    EXPECT_EQ(told("latest", 2), "");
    EXPECT_THAT(told("earlier", 1), testing::HasSubstr("earlier"));
}

TEST_F(GuildUITest, TellsHowTheWarStands) {
    Belong(GuildTitle::Member);
    Open();
    const auto told = [](int32_t phase, int32_t part) {
        Store<Guild>().guild_info.phase = phase;
        Store<Guild>().guild_info.guild_warfare_status = part;
        Main().RefreshGuildWarState(false);
        return Main().text_guildwar_desc->Value();
    };
    EXPECT_EQ(told(1, 1), TextOf("SYSTEM_TIPS_947"));
    EXPECT_EQ(told(4, 3), TextOf("SYSTEM_TIPS_958"));
    EXPECT_EQ(told(5, 0), TextOf("SYSTEM_TIPS_946"));
    for (const auto& [phase, part] : {std::pair(2, 0), {0, 1}, {6, 1}, {3, 4}})
        EXPECT_EQ(told(phase, part), "");
    Main().RefreshGuildWarState(true);
    EXPECT_EQ(Main().text_guildwar_desc->Value(), TextOf("SYSTEM_TIPS_962"));
}

TEST(GuildNewSeasonRankingTest, ManyGuildsShareThePlainBadges) {
    struct Case {
        int32_t total;
        int32_t last[4];  // places of the badges 4, 3, 2 and 1
    };
    for (const Case& one :
         {Case{100, {1, 10, 25, 50}}, {1000, {10, 100, 250, 500}}, {37, {1, 3, 9, 18}}, {0, {1, 3, 7, 15}}}) {
        for (int32_t i = 0; i < 4; ++i) {
            EXPECT_EQ(GuildNewSeasonRankingUI::RankingCalculator(one.last[i], one.total), 4 - i) << one.total;
            EXPECT_EQ(GuildNewSeasonRankingUI::RankingCalculator(one.last[i] + 1, one.total), 3 - i)
                << one.total;
        }
    }
    EXPECT_EQ(GuildNewSeasonRankingUI::RankingCalculator(0, 100), 0);
}

using GuildRowTest = RowTest;

TEST_F(GuildRowTest, GuildsKeepNothingOfOthers) {
    const std::vector<S2C_GuildSimpleInfo> guilds = {
        {.guild_id = 1, .guild_name = "长夜灯", .icon = "guild/lion", .level = 3, .member_count = 12},
        {.guild_id = 2, .is_applyed = true, .fight_power = 5000}};
    ExpectNothingLeft<GuildItem>(std::vector<GuildItemModel>{{guilds[0], 1}, {guilds[1], 7}, {guilds[1]}});
}

TEST_F(GuildRowTest, GoodsKeepNothingOfOthers) {
    ExpectNothingLeft<GuildShopItem>(
        std::vector<GuildShopItemModel>{{{.level = 1, .id = 1, .opened = true}},
                                        {{.level = 1, .id = 2, .user_purchase_times = 5, .opened = true}},
                                        {{.level = 1, .id = 10}},
                                        {{.level = 9, .id = 77}}});
}

TEST_F(GuildRowTest, RewardsKeepNothingOfOthers) {
    ExpectNothingLeft<GuildRewardItem>(std::vector<GuildRewardItemModel>{{1}, {10}});
}

}  // namespace
}  // namespace game
