// A guild, from its founding to its end, through the guild's window and the local server, and every trouble
// on the way.
#include <functional>
#include <string>

#include "app/stores/belongings/backpack.h"
#include "app/stores/people/guild.h"
#include "tests/app/road/troubled_test.h"
#include "tests/support/guest.h"
#include "tests/ui/seen_rows.h"
#include "tools/local_server/guilds/guilds.h"
#include "ui/guild/guild_ui.h"
#include "ui/ranks/rank_ui.h"

namespace game {
namespace {

constexpr int64_t price = 500;
constexpr int32_t first_signature = 300;  // coins, of the day and of the week
constexpr int64_t silver_of_week = 600;

class GuildRoadTest : public TroubledTest {
  protected:
    ~GuildRoadTest() override {
        Servers().GetPlayers().Change([](Changes& all) {
            all.Of(guilds) = {};
            if (const int32_t self = Store<UserCurrentDBVO>().user_id; all.Has(self)) {
                all.Of(self, guild_deeds) = {};
                all.Of(self).items = {};
            }
        });
    }

    void OpenWindow() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        Servers().GetPlayers().Change(Store<UserCurrentDBVO>().user_id,
                                      [](Player& player) { player.character.resources[0] = 100'000; });
        const MainUI& hall = *MainSceneCanvasUI::Instance()->mainUI;
        ASSERT_TRUE(Await([&] { return !hall.all_button_shield->Visible(); }));
        Touch(hall.guild_button);
        ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GUILD"); }));
    }
    static GuildUI_V3& Window() { return *HallScreens::Held<GuildUI_V3>(); }
    static GuildMainUI_V3& Main() { return *Window().guild_main_UI3; }
    static int64_t SilverOnServer() {
        return Servers().GetPlayers().Find(Store<UserCurrentDBVO>().user_id)->character.resources[0];
    }
    // What both sides know of his guild; 0 for none, -1 while they don't agree.
    static int32_t AgreedGuild() {
        const Guilds all = Servers().GetPlayers().Find(guilds);
        const GuildRecord* his = all.Of(Store<UserCurrentDBVO>().user_id);
        const int32_t known = Store<Guild>().HasGuild() ? Store<Guild>().guild_info.guild_id : 0;
        return known == (his ? his->info.guild_id : 0) ? known : -1;
    }
    // As long as the client waits for its server, nothing can be pressed.
    void TouchSoon(const Widget<Button>& button) {
        ASSERT_TRUE(Await([&] {
            return button && button->Visible() && button->Interactable() && IsReached(button->Object());
        }));
        Touch(button);
    }

    void WriteForm() {
        TouchSoon(Window().btn_create_guild);
        GuildCreate_V3& form = *Window().create_guild_UI3;
        Type(form.guild_name, "夜灯");
        Type(form.guild_recruitment_anifesto, "灯还亮着");
    }
    void AskToLeave() {
        const GuildInfo_V3& page = *Main().guild_info_UI;
        if (!page.Visible()) TouchSoon(Main().btn_guildinfo);
        if (!page.guildManagerMenuObj.Active()) TouchSoon(page.btn_guildManager);
        TouchSoon(page.btn_manager_dissolve);
        TouchSoon(MainSceneCanvasUI::Instance()->confirmUI->btn_confirm);
    }
};

TEST_F(GuildRoadTest, TwoClientsFromFoundingToDissolving) {
    OpenWindow();
    Guest ben(Servers(), "ben of the guild");
    WriteForm();
    TouchSoon(Window().create_guild_UI3->btn_creat_guild);
    ASSERT_TRUE(Await([] { return Main().Visible() && AgreedGuild() > 0; }));
    EXPECT_EQ(SilverOnServer(), 100'000 - price);

    ben.Ask(C2S_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD, {.guild_id = AgreedGuild()});
    const auto members = [] { return Store<Guild>().guild_info.members.size(); };
    EXPECT_TRUE(Await([&] { return members() == 2; })) << "the client hears of him by itself";
    EXPECT_TRUE(Await([&] { return RowsIn<GuildMemberItem_V2>(Main().member_list->Object()).size() == 2; }));

    TouchSoon(Main().btn_signin);
    EXPECT_TRUE(Await([] { return Store<Guild>().guild_info.signed_; }));
    EXPECT_TRUE(Await(
        [] { return Store<Backpack>().GetItemNumByConfigyID(GuildInfo_V3::guild_coin) == first_signature; }));

    ben.Ask(C2S_MESSAGE_TYPE::GUILD_QUIT_GUILD);
    ASSERT_TRUE(Await([&] { return members() == 1; }));
}

TEST_F(GuildRoadTest, ComesBackToThePageThatHeHasLeft) {
    OpenWindow();
    WriteForm();
    TouchSoon(Window().create_guild_UI3->btn_creat_guild);
    ASSERT_TRUE(Await([] { return Main().Visible() && AgreedGuild() > 0; }));
    TouchSoon(Main().btn_guildrank);
    TouchSoon(Main().guild_rank_UI->gorank_button);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_RANK"); }));
    TouchSoon(HallScreens::Held<RankUI>()->btn_close);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GUILD"); }));
    EXPECT_EQ(Main().current_page, GUILD_PAGE::RANK);
    WaitForNextTap();  // the buttons lie over each other
    TouchSoon(Main().close_button);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

// ---- troubles

struct TroubledStep {
    const char* name;
    int32_t request;
    Trouble trouble;

    friend void PrintTo(const TroubledStep& step, std::ostream* out) { *out << step.name; }
};

class TroubledGuildRoadTest : public GuildRoadTest, public testing::WithParamInterface<TroubledStep> {};

// Whatever happens to the first request, he presses again where he can, and both sides know the same.
TEST_P(TroubledGuildRoadTest, LeavesBothSidesInAgreement) {
    const auto& [name, request, trouble] = GetParam();
    OpenWindow();
    const bool founds = request == C2S_MESSAGE_TYPE::GUILD_CREAT_GUILD.id;
    const bool joins = request == C2S_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD.id;
    const bool leaves = request == C2S_MESSAGE_TYPE::GUILD_QUIT_GUILD.id;
    if (!joins) WriteForm();
    if (!joins && !founds) {
        TouchSoon(Window().create_guild_UI3->btn_creat_guild);
        ASSERT_TRUE(Await([] { return Main().Visible() && AgreedGuild() > 0; }));
    }
    const auto open_guild = [](const GuildItem& row) {
        return row.btn_join.Active() && row.guild_name->Value() == "长夜灯";
    };
    const auto press = [&] {
        if (founds) {
            TouchSoon(Window().create_guild_UI3->btn_creat_guild);
        } else if (joins) {
            const engine::SceneObject& list = Window().join_guild_UI3->Object();
            ASSERT_TRUE(Await([&] { return RowIn<GuildItem>(list, open_guild); }));
            TouchSoon(RowIn<GuildItem>(list, open_guild)->btn_join);
        } else if (leaves) {
            AskToLeave();
        } else {
            TouchSoon(Main().btn_signin);
        }
    };
    const auto is_done = [&] {
        if (leaves) return AgreedGuild() == 0 && Window().join_guild_UI3.Active();
        if (AgreedGuild() <= 0 || !Main().Visible()) return false;
        return founds || joins || Store<Guild>().guild_info.signed_;
    };

    const auto asked = Spoil(request, trouble);
    press();
    ASSERT_TRUE(Await([&] { return asked->Has(GetParam().request); }));
    if (trouble == Trouble::Refused) {
        ASSERT_TRUE(Await([] { return !Message().empty(); }));
        Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
        if (founds && !Window().create_guild_UI3.Active()) WriteForm();
        press();
    } else if (trouble != Trouble::AskedTwice) {
        const auto times = [&] { return asked->Times(C2S_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION); };
        const int before = times();
        LoseConnection();
        ASSERT_TRUE(Await([&] { return times() > before; })) << "after the connection is back";
        if (trouble == Trouble::RequestLost) press();
    }
    EXPECT_TRUE(Await(is_done));
    const bool signs = !founds && !joins && !leaves;
    if (!joins) {
        EXPECT_EQ(SilverOnServer(), 100'000 - price + (signs ? silver_of_week : 0)) << "once";
    }
    if (signs) {
        EXPECT_TRUE(Await([] {
            return Store<Backpack>().GetItemNumByConfigyID(GuildInfo_V3::guild_coin) == first_signature;
        }));
    }
}
constexpr int32_t found = C2S_MESSAGE_TYPE::GUILD_CREAT_GUILD.id;
constexpr int32_t join = C2S_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD.id;
constexpr int32_t sign = C2S_MESSAGE_TYPE::GUILD_SIGNIN.id;
constexpr int32_t leave = C2S_MESSAGE_TYPE::GUILD_QUIT_GUILD.id;
INSTANTIATE_TEST_SUITE_P(When, TroubledGuildRoadTest,
                         testing::Values(TroubledStep{"FoundingIsLost", found, Trouble::RequestLost},
                                         TroubledStep{"ItsAnswerIsLost", found, Trouble::AnswerLost},
                                         TroubledStep{"FoundingIsRefused", found, Trouble::Refused},
                                         TroubledStep{"FoundingIsAskedTwice", found, Trouble::AskedTwice},
                                         TroubledStep{"JoiningIsLost", join, Trouble::RequestLost},
                                         TroubledStep{"TheWelcomeIsLost", join, Trouble::AnswerLost},
                                         TroubledStep{"JoiningIsRefused", join, Trouble::Refused},
                                         TroubledStep{"JoiningIsAskedTwice", join, Trouble::AskedTwice},
                                         TroubledStep{"ASignatureIsLost", sign, Trouble::RequestLost},
                                         TroubledStep{"ItsThanksAreLost", sign, Trouble::AnswerLost},
                                         TroubledStep{"ASignatureIsAskedTwice", sign, Trouble::AskedTwice},
                                         TroubledStep{"LeavingIsLost", leave, Trouble::RequestLost},
                                         TroubledStep{"TheGoodbyeIsLost", leave, Trouble::AnswerLost},
                                         TroubledStep{"LeavingIsRefused", leave, Trouble::Refused},
                                         TroubledStep{"LeavingIsAskedTwice", leave, Trouble::AskedTwice}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace game
