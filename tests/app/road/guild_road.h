#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "app/stores/people/guild.h"
#include "tests/app/road/troubled_test.h"
#include "tests/support/guest.h"
#include "tests/ui/seen_rows.h"
#include "tools/local_server/guilds/guilds.h"
#include "ui/guild/guild_ui.h"

namespace game {

// The whole client, and what its player does in the guild's window.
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
        Touch(hall.ButtonNamed("guild_button"));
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
    template <class Control>
    static bool IsReady(const Widget<Control>& control) {
        return control && control->Visible() && control->Interactable() && IsReached(control->Object());
    }
    template <class Control>
    void TouchSoon(const Widget<Control>& control) {
        ASSERT_TRUE(Await([&] { return IsReady(control); }));
        Touch(control);
    }
    template <class Control>
    void TryTouch(const Widget<Control>& control) {
        if (IsReady(control)) Tap(engine::Area::Of(control->Object())->ScreenRect().Center());
    }
    // A step presses what comes next, if it can; one that was lost is done again.
    template <class Step, class Done>
    bool Go(const Step& step, const Done& done) {
        return Await([&] {
            if (!done()) step();
            return done();
        });
    }
    // And again, if the player has to. What the client asks for when the connection is back tells it how
    // things stand.
    template <class Step>
    void GoInTrouble(const TroubledStep& about, int32_t asks_anew, const Step& step) {
        const auto asked = Spoil(about.request, about.trouble);
        const auto go = [&](int times) {
            return Go(step, [&] { return asked->Times(about.request) >= times; });
        };
        ASSERT_TRUE(go(1));
        if (about.trouble == Trouble::Refused) {
            ASSERT_TRUE(Await([] { return !Message().empty(); }));
            Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
            ASSERT_TRUE(go(2));
        } else if (about.trouble != Trouble::AskedTwice) {
            const int before = asked->Times(asks_anew);
            LoseConnection();
            ASSERT_TRUE(Await([&] { return asked->Times(asks_anew) > before; }));
            if (about.trouble == Trouble::RequestLost) {
                ASSERT_TRUE(go(2));
            }
        }
    }

    void WriteForm(bool takes_everybody = true) {
        TouchSoon(Window().btn_create_guild);
        GuildCreate_V3& form = *Window().create_guild_UI3;
        Type(form.guild_name, "夜灯");
        Type(form.guild_recruitment_anifesto, "灯还亮着");
        form.join_rules->player_dropdown->SetValue(takes_everybody ? 0 : 1);
    }
    void Found(bool takes_everybody = true) {
        WriteForm(takes_everybody);
        TouchSoon(Window().create_guild_UI3->btn_creat_guild);
        ASSERT_TRUE(Await([] { return Main().Visible() && AgreedGuild() > 0; }));
    }

    // ---- steps

    void AskToLeave() {
        const GuildInfo_V3& page = *Main().guild_info_UI;
        const MainConfirmUI& question = *MainSceneCanvasUI::Instance()->confirmUI;
        if (question.Visible()) return TryTouch(question.btn_confirm);
        if (!page.Visible())
            return TryTouch(Main().main_gob.Active() ? Main().btn_guildinfo : Main().btn_page_info);
        TryTouch(page.guildManagerMenuObj.Active() ? page.btn_manager_dissolve : page.btn_guildManager);
    }
    void Accept(const Guest& guest) {
        const GuildMembershipApplicationUI& page = *Main().guild_info_UI->guild_membership_application_UI;
        if (!page.Visible()) return TryTouch(Main().btn_apply);
        const auto* row = RowIn<GuildMemberApplyItem>(page.Object(), [&](const GuildMemberApplyItem& item) {
            return item.name_text->Value() == NameOf(guest);
        });
        if (row) TryTouch(row->btn_allow);
    }
    void ChooseTitle(const Guest& guest, Widget<Toggle> GuildManageMember_V2::*title) {
        const GuildManageMember_V2& panel = *Main().guild_member_UI->manageMemberUI;
        if (!IsOpenFor(guest)) return OpenPanel(guest);
        (panel.*title)->On() ? TryTouch(panel.btn_send) : TryTouch(panel.*title);
    }
    void BuyRoom() {
        const GuildInfo_V3& page = *Main().guild_info_UI;
        if (page.guild_member_expandUI->Visible())
            return TryTouch(page.guild_member_expandUI->modify_ok_button);
        if (!page.Visible())
            return TryTouch(Main().main_gob.Active() ? Main().btn_guildinfo : Main().btn_page_info);
        TryTouch(page.memberexpand_button);
    }
    void Expel(const Guest& guest) {
        IsOpenFor(guest) ? TryTouch(Main().guild_member_UI->manageMemberUI->btn_kick_out) : OpenPanel(guest);
    }

    // What both sides take him for; nothing while they don't agree.
    static std::optional<GuildTitle> AgreedTitle(const Guest& guest) {
        const Guilds all = Servers().GetPlayers().Find(guilds);
        const GuildRecord* own = all.Of(Store<UserCurrentDBVO>().user_id);
        const UserGuildMemberVO* member = Store<Guild>().guild_info.GetGuildMeberVO(guest.id);
        const GuildTitle known = member ? static_cast<GuildTitle>(member->title) : GuildTitle::None;
        return own && own->TitleOf(guest.id) == known ? std::optional(known) : std::nullopt;
    }

  private:
    static std::string NameOf(const Guest& guest) {
        return Servers().GetPlayers().Find(guest.id)->character.name;
    }
    static bool IsOpenFor(const Guest& guest) {
        const GuildManageMember_V2& panel = *Main().guild_member_UI->manageMemberUI;
        return panel.Visible() && panel.member_name->Value() == NameOf(guest);
    }
    void OpenPanel(const Guest& guest) {
        const GuildMember_V2& page = *Main().guild_member_UI;
        // Somebody else has just joined, and stands where he stood.
        if (page.manageMemberUI->Visible()) return TryTouch(page.manageMemberUI->btn_close);
        if (!page.Visible())
            return TryTouch(Main().main_gob.Active() ? Main().btn_guildmember : Main().btn_page_member);
        const auto* row = RowIn<GuildMemberPageItem>(page.Object(), [&](const GuildMemberPageItem& item) {
            return item.player_name->Value() == NameOf(guest);
        });
        if (row) TryTouch(row->open_manager_ui);
    }
};

}  // namespace game
