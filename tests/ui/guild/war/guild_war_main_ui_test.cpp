#include "ui/guild/war/guild_war_main_ui.h"

#include <algorithm>
#include <vector>

#include "app/stores/people/guild.h"
#include "app/stores/people/guild_war_events.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "net/messages/guild_war.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/guild/war/guild_war_offers.h"
#include "ui/guild/war/war_state_events.h"

namespace game {
namespace {

using Status = GuildWarTeamStatus;
using Step = OwnWarTeam::Step;

constexpr int32_t own_guild = 40, other_guild = 50;
constexpr int32_t home = 17, near = 7, far = 2;  // cities

// Two guilds fight; the player, of the second one, has a team of each kind.
class GuildWarMainUITest : public ScreenTest {
  protected:
    GuildWarMainUITest() {
        Store<Guild>().guild_info.guild_id = own_guild;
        map.guild_id = own_guild;
        map.phase = static_cast<int32_t>(GuildWarPhaseType::group);
        map.guild_warfare_status = static_cast<int32_t>(GuildWarfarePhaseStatus::fight);
        map.qualification_flag = true;
        map.end_time = now + 60'000;
        map.guild_warfare_group_city_infos = {
            {home, own_guild}, {near, own_guild}, {far, other_guild, now + 30'000}};
        map.guild_warfare_guild_infos = {{.guild_id = other_guild, .guild_name = "山海客", .score = 90},
                                         {.guild_id = own_guild, .guild_name = "夜灯", .score = 120}};
        for (const Status status : {Status::Resting, Status::Guarding, Status::Travelling, Status::Reviving,
                                    Status::Fighting, Status::Waiting}) {
            map.ready_squad_infos.push_back({.hero_map = {{600100, 1}},
                                             .team_hp = 100,
                                             .current_team_hp = 50,
                                             .location_city_id = status == Status::Resting ? home : near,
                                             .route_list = {near, far},
                                             .revive_time = now + 15'000,
                                             .team_status = static_cast<int32_t>(status)});
        }
    }
    ~GuildWarMainUITest() override { GuildWarDBManager::Instance().Clear(); }

    // What comes from the server reaches first the store, and then whoever is shown.
    void TellMap() const {
        GuildWarDBManager::Instance().UpdateMapData(map);
        game::Hear(S2C_MESSAGE_TYPE::GUILD_WAR_PREPARE_INFO, map);
    }
    GuildWarMainUI& Open() {
        GuildWarMainUI& panel = GuildWarMainUI::MakeOn(root);
        TellMap();
        panel.Open();
        runtime.Frame();
        sent.clear();
        return panel;
    }
    static std::vector<WarTeamCard*> Cards(const GuildWarMainUI& panel) {
        return RowsIn<WarTeamCard>(*panel.teams_gob);
    }

    S2C_GuildWarfarePrepareInfo map;
};

TEST_F(GuildWarMainUITest, EachTeamOffersWhatMakesSenseNow) {
    const GuildWarMainUI& panel = Open();
    struct Case {
        const char* deed;
        int32_t city;
        const char* offer;  // "": there is nothing to be done
        std::string price;
    };
    const GuildConfigManager& table = GuildConfigManager::Instance();
    const std::string haste = std::to_string(GuildWarDBManager::Instance().GetTeamTravelSpeedUpCost(2)),
                      revival = std::to_string(RowAt(table.GetTeamResurrectionCost(), 0)->count);
    const Case cases[] = {{"GUILD_WAR_TEAM_RESTS", 0, "GUILD_WAR_SEND", ""},
                          {"GUILD_WAR_TEAM_GUARDS", near, "GUILD_WAR_SEND", ""},
                          {"GUILD_WAR_TEAM_TRAVELS", far, "GUILD_WAR_ARRIVE", haste},
                          {"GUILD_WAR_TEAM_REVIVES", 0, "GUILD_WAR_REVIVE", revival},
                          {"GUILD_WAR_TEAM_FIGHTS", near, "", ""},
                          {"GUILD_WAR_TEAM_WAITS", near, "GUILD_WAR_SEND", ""}};
    const std::vector<WarTeamCard*> cards = Cards(panel);
    ASSERT_EQ(cards.size(), std::size(cases));
    for (size_t i = 0; i < cards.size(); ++i) {
        const WarTeamCard& card = *cards[i];
        const auto& [deed, city, offer, price] = cases[i];
        EXPECT_EQ(card.deed_text->Value(), TextOf(deed, {WarCityName(city)}));
        EXPECT_EQ(card.action_button.Active(), *offer != '\0') << deed;
        if (*offer) {
            EXPECT_EQ(card.action_button->Label(), TextOf(offer));
        }
        EXPECT_EQ(card.cost_item.Active(), !price.empty()) << deed;
        if (!price.empty()) {
            EXPECT_EQ(card.cost_item->count_text->Value(), price);
        }
        EXPECT_FLOAT_EQ(card.hp_bar->Value(), 0.5f);
    }

    GuildWarDBManager::Instance().phaseParams.free_resurrection_times = 1;
    EVENT_DEFINE::GUILD_WAR_PHASE_PARAMS_UPDATE.Raise();
    EXPECT_EQ(cards[3]->action_button->Label(), TextOf("GUILD_WAR_REVIVE_FREE"));
    EXPECT_FALSE(cards[3]->cost_item.Active());

    EXPECT_FALSE(cards[5]->time_text.Active());
    GuildWarDBManager::Instance().UpdateCityGuildData(
        {.city_id = near, .guild_id = other_guild, .protection_time = now + 30'000});
    EXPECT_TRUE(cards[5]->time_text.Active()) << "others were faster: for how long he has to wait";
}

TEST_F(GuildWarMainUITest, ATeamIsSentToTheNextCityThatIsTouched) {
    const GuildWarMainUI& panel = Open();
    Press(Cards(panel)[0]->action_button);
    EXPECT_TRUE(sent.empty()) << "it isn't known yet where";
    EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(far);
    EXPECT_EQ(std::ranges::count(sent, C2S_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION_MULTI.id), 1);
    EXPECT_FALSE(panel.city_card.Active());

    EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(far);
    EXPECT_TRUE(panel.city_card.Active()) << "nobody waits for a city";
    EXPECT_EQ(panel.city_card->owner_text->Value(), "山海客");
}

TEST_F(GuildWarMainUITest, EscapeTakesBackWhatIsLookedAtBeforeItLeaves) {
    const GuildWarMainUI& panel = Open();
    int left = 0;
    Hear(EVENT_DEFINE::GUILD_WAR_CLOSE, Callback<void()>([&left] { ++left; }));
    EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(far);
    Strike(engine::Key::Escape);
    EXPECT_FALSE(panel.city_card.Active());
    const engine::Widget<Button>& send = Cards(panel)[0]->action_button;
    Press(send);
    EXPECT_EQ(send->Label(), TextOf("GUILD_WAR_STAY"));
    Strike(engine::Key::Escape);
    EXPECT_EQ(send->Label(), TextOf("GUILD_WAR_SEND"));
    EXPECT_EQ(left, 0);
    Strike(engine::Key::Escape);
    EXPECT_EQ(left, 1);
}

// An answer doesn't say which city it's about.
TEST_F(GuildWarMainUITest, ALateAnswerIsNotTakenForAnotherCity) {
    const GuildWarMainUI& panel = Open();
    const WarCityCard& card = *panel.city_card;
    const auto answer = [](int32_t seconds) {
        game::Hear(S2C_MESSAGE_TYPE::GUILD_WAR_CITY_INFO, {.team_reach_seconds = {{0, seconds}}});
    };
    EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(far);
    EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(near);
    answer(90);
    EXPECT_TRUE(RowsIn<WarReachRow>(card.Object()).empty());
    answer(15);
    const std::vector<WarReachRow*> rows = RowsIn<WarReachRow>(card.Object());
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_NE(rows[0]->reach_text->Value().find("00:15"), std::string::npos);
    EXPECT_EQ(std::ranges::count(sent, C2S_MESSAGE_TYPE::GUILD_WAR_CITY_INFO.id), 2);
}

TEST_F(GuildWarMainUITest, TheGuildWithTheMostPointsComesFirst) {
    const GuildWarMainUI& panel = Open();
    const std::vector<WarGuildRow*> rows = RowsIn<WarGuildRow>(panel.Object());
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0]->guild_name->Value(), "夜灯");
    EXPECT_EQ(rows[0]->row_button->CurrentStyle(), engine::Button::Style::Chosen);
    EXPECT_EQ(rows[1]->row_button->CurrentStyle(), engine::Button::Style::Row);
}

TEST_F(GuildWarMainUITest, TellsHowAPhaseHasEndedUntilTheNextOneBegins) {
    const GuildWarMainUI& panel = Open();
    const WarResultCard& result = *panel.result_card;
    const auto tell = [&](GuildWarPhaseType phase, GuildWarfarePhaseStatus status) {
        map.phase = static_cast<int32_t>(phase);
        map.guild_warfare_status = static_cast<int32_t>(status);
        TellMap();
        return panel.result_card.Active();
    };
    using enum GuildWarfarePhaseStatus;
    map.guild_warfare_guild_infos[0].score = 200;
    EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(far);
    EXPECT_FALSE(tell(GuildWarPhaseType::group, fight));
    EXPECT_TRUE(panel.city_card.Active());
    EXPECT_TRUE(tell(GuildWarPhaseType::group, show));
    EXPECT_EQ(result.place_text->Value(), TextOf("GUILD_WAR_RESULT_PLACE", {"2"}));
    EXPECT_EQ(result.guild_name->Value(), "夜灯");
    const GuildWarRankRewardVO* reward =
        GuildConfigManager::GetRankReward(GuildConfigManager::Instance().GetGuildConfigVO(), map.phase, 2);
    ASSERT_TRUE(reward);
    EXPECT_EQ(result.rewardIcons->Count,
              std::ssize(RewardLists::GetAnyInfoList(reward->resource_rewards, reward->item_rewards)));
    Press(result.close_button);
    EXPECT_FALSE(tell(GuildWarPhaseType::group, show)) << "he has read it";

    EXPECT_FALSE(tell(GuildWarPhaseType::final, fight));
    EXPECT_FALSE(panel.city_card.Active()) << "it has other cities";
    EXPECT_TRUE(tell(GuildWarPhaseType::final, show));
    EXPECT_TRUE(tell(GuildWarPhaseType::rank, show)) << "of the whole war";
    EXPECT_FALSE(tell(GuildWarPhaseType::qualifying, prepare));
}

TEST_F(GuildWarMainUITest, TellsWhoHasTakenACity) {
    const GuildWarMainUI& panel = Open();
    const auto lines = [&] {
        std::vector<std::string> lines;
        for (const WarNewsRow* row : RowsIn<WarNewsRow>(panel.news->Object()))
            lines.push_back(row->news_text->Value());
        return lines;
    };
    const auto take = [](int32_t city, int32_t guild) {
        GuildWarDBManager::Instance().UpdateCityGuildData({.city_id = city, .guild_id = guild});
    };
    EXPECT_TRUE(lines().empty()) << "nothing has changed since he came";
    take(far, own_guild);
    take(near, other_guild);
    EXPECT_EQ(lines(), (std::vector{TextOf("GUILD_WAR_NEWS_OURS", {"", WarCityName(far)}),
                                    TextOf("GUILD_WAR_NEWS_STOLEN", {"山海客", WarCityName(near)})}));

    map.guild_warfare_guild_infos[0].guild_id = 60;
    for (S2C_GuildWarfareGroupCityInfo& city : map.guild_warfare_group_city_infos)
        city.guild_id = city.city_id == near ? 60 : own_guild;
    TellMap();
    EXPECT_EQ(lines().size(), 2u) << "a guild that comes late takes no city";
    ++map.phase;
    map.guild_warfare_group_city_infos[0].guild_id = 60;
    TellMap();
    EXPECT_TRUE(lines().empty()) << "each phase begins anew";
}

// Nobody is left without a word of what there is to do.
TEST_F(GuildWarMainUITest, AlwaysSaysWhatThePlayerCouldDo) {
    const GuildWarMainUI& panel = Open();
    const auto hint = [&](GuildWarfarePhaseStatus status, std::vector<Status> teams) {
        map.guild_warfare_status = static_cast<int32_t>(status);
        map.ready_squad_infos.clear();
        for (const Status team : teams)
            map.ready_squad_infos.push_back(
                {.hero_map = {{600100, 1}}, .team_status = static_cast<int32_t>(team)});
        TellMap();
        return panel.hint_text->Value();
    };
    using enum GuildWarfarePhaseStatus;
    EXPECT_EQ(hint(prepare, {Status::Resting}), TextOf("GUILD_WAR_HINT_PREPARES"));
    EXPECT_EQ(hint(fight, {Status::Fighting, Status::Resting}), TextOf("GUILD_WAR_HINT_SEND"));
    EXPECT_EQ(hint(fight, {Status::Travelling}), TextOf("GUILD_WAR_HINT_BUSY"));
    EXPECT_EQ(hint(fight, {Status::Travelling, Status::Reviving}), TextOf("GUILD_WAR_HINT_REVIVE"));
    EXPECT_EQ(hint(fight, {Status::Guarding}), TextOf("GUILD_WAR_HINT_GO_ON"));
    EXPECT_EQ(hint(fight, {}), TextOf("GUILD_WAR_HINT_WATCHES"));
    EXPECT_TRUE(panel.no_team_text.Active());
    EXPECT_EQ(hint(show, {Status::Guarding}), TextOf("GUILD_WAR_HINT_OVER", {"夜灯"}));
}

TEST_F(GuildWarMainUITest, AScreenOfScriptsCanTakeItsPlace) {
    TellMap();
    sent.clear();
    engine::Sandbox scripts;
    scripts.Offer(guild_war_offers);
    EXPECT_TRUE(scripts.Run(R"(
        local teams = GuildWar.GetTeamList()
        assert(GuildWar.IsGuildCanMove() and #teams == 6 and teams[1].location_city_id == 17)
        assert(GuildWar.GetCityDict()[2].guild_id == 50 and GuildWar.GetHeroTeamInfo(600200) == nil)
        assert(not pcall(GuildWar.ShowTip, "nobody is on the map"))
        GuildWar.SendOperateTeamMove(2, {[1] = 7})
    )",
                            "war"));
    EXPECT_EQ(sent, std::vector{C2S_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION_MULTI.id});
}

}  // namespace
}  // namespace game
