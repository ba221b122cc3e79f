#include <gtest/gtest.h>
#include <map>
#include <string>

#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/draws.h"
#include "net/messages/endless.h"
#include "net/messages/guild.h"
#include "net/messages/gve.h"
#include "net/messages/heroes.h"
#include "net/messages/honours.h"
#include "net/messages/mail.h"
#include "net/messages/mgve.h"
#include "net/messages/profile.h"
#include "net/messages/pvp.h"
#include "net/messages/recharge.h"
#include "net/messages/rooms.h"
#include "net/messages/shared_records.h"
#include "net/messages/tower.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/battle_pass/battle_pass.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/collection/collected.h"
#include "tools/local_server/endless/abyss.h"
#include "tools/local_server/mgve/mgve_runs.h"
#include "tools/local_server/pvp/team_run.h"
#include "tools/local_server/settings/gift_codes.h"
#include "tools/local_server/tower/team_climbs.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;

// Anna can pay for everything, and has earned all that is asked for here.
class AskedAgain : public ServerTest {
  protected:
    AskedAgain() {
        players.BindPhone(anna, "13800000001");
        service.Remember<GiftCodes>().codes = {{.code = "MIST", .resources = {{.type = 0, .count = 500}}}};
        const int32_t season = PresentSeason(service.tables);
        players.Change([&](Changes& all) {
            Player& player = all.Of(anna);
            for (int64_t& resource : player.character.resources) resource = 1'000'000;
            player.character.level = 30;
            player.character.peerage_info.peerage_level = 5;
            constexpr int32_t sweep = 100'426;  // pays for a day in the abyss
            player.items.item_package.push_back({.id = "sweep", .pid = sweep, .num = 9});
            all.Of(anna, own_pass) = {.season = season, .day = Calendar::Today()};
            all.Of(anna, own_pass).info.exp = 900;
            all.Of(anna, illustrated_book).exp = 200;
            all.Of(anna, mgve_runs) = {.week = Calendar::ThisWeek(), .best = {.wave_index = 9}};
            all.Of(anna, abyss_records).Of(1).furthest_alone = 30;
            all.Of(anna, own_climb).home.score = 500;
            CountForRun(service.For(anna), all, true);
        });
        AskAll(ask::GET_USER_DATA, C2S_GetUserInfo());  // brings the first letters
        AskAll(ask::CREATOR_ROOM, C2S_CreatorRoom{.level = 4});
        AskAll(ask::START_BATTLE, C2S_StartBattle());
        AskAll(ask::READY_FINISH, C2S_EmptyVO());
    }

    // By number: resources, items, and the rest.
    std::map<int32_t, int64_t> Wealth() const {
        constexpr int32_t experience = -1, things = -2, of_heroes = -3;
        const Player player = Anna();
        std::map<int32_t, int64_t> all;
        int64_t& learned = all[of_heroes];
        for (size_t type = 0; type < player.character.resources.size(); ++type)
            all[static_cast<int32_t>(type)] = player.character.resources[type];
        for (const S2C_Item& item : player.items.item_package) all[item.pid] = item.num;
        for (const auto& [hero, info] : player.heroes.gve_card_package) {
            all[hero] = info.hero_card_num;
            learned += info.level * 10'000 + info.exp;
        }
        all[experience] = player.heroes.exp_pool;
        all[things] = std::ssize(player.accessories.accessorys) + std::ssize(player.ornaments.ornaments) +
                      std::ssize(player.heroes.hero_have_skin_ids);
        return all;
    }
};

// An answer can be lost, a button pressed twice, and a client be one that nobody has seen.
TEST_F(AskedAgain, WhatComesOnceComesOnceAndIsPaidOnce) {
    const struct {
        const char* name;
        int32_t request;
        Payload record;
    } requests[] = {
        {"a battle", ask::BATTLE_RESULT,
         C2S_SendGVEBattleResult{
             .is_win = true, .wave_index = 13, .heroes = {{anna, {.heroes = {{.hero_id = 603'600}}}}}}},
        {"letters", ask::MAIL_ONE_KEY_RECEIVE, C2S_EmptyVO()},
        {"a gift code", ask::CDK_EXCHANGE, C2S_CdkExchange{.cdk_code = "MIST"}},
        {"for a telephone", ask::RECEIVE_BIND_REWARDS, C2S_EmptyVO()},
        {"a trophy", ask::RECEIVE_ACHIEVEMENT_HONOR_REWARDS,
         C2S_ReceiveAchievementHonorRewards{.honor_id = 2, .level = 1}},
        {"of the pass", ask::BATTLEPASS_RECEIVE, C2S_BattlePassReceive{.receive_index = 1}},
        {"all of the pass", ask::BATTLEPASS_ONE_KEY_RECEIVE, C2S_EmptyVO()},
        {"of the book", ask::ILLUSTRATED_DRAW_BOX, C2S_IntHolder{1}},
        {"for points of the tower", ask::TOWER_RECEIVE_SCORE_REWARDS, C2S_IntHolder{1}},
        {"for a wave", ask::MGVE_RECEIVE_WAVE_REWARDS, C2S_IntHolder{4}},
        {"for a duel", ask::PVP_2V2_RECEIVE_AWARD, C2S_IntHolder{1}},
        {"a day in the abyss", ask::EGVE_REWARD_SWEEP_POWER, C2S_IntHolder{1}},
        {"a skin", ask::GVE_SHOP_SKIN_BUY, C2S_GveShopBuy{.shop_id = 604'301, .num = 1}},
        {"a name", ask::UPDATE_USER_NAME, C2S_UpdateUserName{.name = "雾中灯"}},
        {"a guild", ask::GUILD_CREAT_GUILD,
         C2S_CreatGuild{.guild_name = "夜灯",
                        .guild_declare = "来吧",
                        .guild_icon = "guild/lion",
                        .join_condition = 1,
                        .guild_restrictions_ids = {6, 1}}},
        {"its signature", ask::GUILD_SIGNIN, C2S_EmptyVO()},
        {"its room", ask::GUILD_MEMBER_EXPAND, C2S_IntHolder{}},
        {"its name", ask::GUILD_UPDATE_GUILD_NAME, C2S_UpdateGuildName{.guildName = "晨灯"}},
    };
    for (const auto& [name, request, record] : requests) {
        const auto before = Wealth();
        AskAll(request, record);
        const auto after = Wealth();
        EXPECT_NE(after, before) << name;
        AskAll(request, record);
        EXPECT_EQ(Wealth(), after) << name << ", at once";
    }
    const auto after_all = Wealth();
    for (const auto& [name, request, record] : requests) {
        AskAll(request, record);
        EXPECT_EQ(Wealth(), after_all) << name << ", later";
    }
}

}  // namespace
}  // namespace game
