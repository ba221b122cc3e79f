#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/people/guild.h"
#include "engine/ui/input_field.h"
#include "ui/guild/guild_facts.h"
#include "ui/guild/guild_title_mark.h"
#include "ui/guild/member_heads.h"
#include "ui/guild/member_tools.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"
#include "ui/ranks/gold_border.h"

namespace game {

// A member, as the first page of the guild shows him. Other lists derive their rows from it.
class GuildMemberItem_V2 : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const UserGuildMemberVO& member);

    Widget<GoldBorder> is_me;
    Widget<PlayerIconItem> icon_item;
    Widget<Text> player_name;
    Widget<GuildTitleMark> job_title;
    Widget<Text> level, contribution, week_contribution, online;
};
struct GuildMemberListAdapter_V2 : ListOf<UserGuildMemberVO, GuildMemberItem_V2> {};

// A member on the page of all members. The leader and the elders touch him to give him a title, or to expel
// him.
class GuildMemberPageItem : public GuildMemberItem_V2 {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const UserGuildMemberVO& member, int32_t index);

    Widget<Button> open_manager_ui;  // all of the row,
    Widget<Picture> manage_mark;     // and what tells that it can be touched
    Widget<Text> num;

  private:
    void OpenMemberManageUI();

    int32_t player_ = PlayerCard::nobody;
};
struct GuildMemberListGridItemModel_V2 {
    UserGuildMemberVO data;
    int32_t index = 0;  // from 1
};
struct GuildMemberPageAdapter
    : ListOf<GuildMemberListGridItemModel_V2, GuildMemberPageItem, &GuildMemberListGridItemModel_V2::data,
             &GuildMemberListGridItemModel_V2::index> {
    void SetData(const std::vector<UserGuildMemberVO>& members) {
        int32_t index = 0;
        Fill(members, [&](const UserGuildMemberVO& member) {
            return GuildMemberListGridItemModel_V2{member, ++index};
        });
    }
};

// A member whom a search has found.
class GuildFindResultItem : public GuildMemberItem_V2 {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const UserGuildMemberVO& member);

    Widget<Button> send_apply_button, add_friend_button;

  private:
    PlayerCard card_;
};
struct GuildFindGridAdapter : ListOf<UserGuildMemberVO, GuildFindResultItem> {};
class GuildFindResultUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const std::vector<UserGuildMemberVO>& members);
    void CloseUI() { Object().SetActive(false); }

    Widget<Button> close_;
    Widget<GuildFindGridAdapter> gridAdapter;
};

// All members, in an order of the player's choice. When he comes back, the list is as he has left it.
class GuildMember_V2 : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open(bool is_return);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<GuildFacts> guild_facts;
    Widget<engine::InputField> inputField;
    Widget<Button> find_button;
    Widget<MemberHeads> heads;
    Widget<GuildMemberPageAdapter> guildMemberListBasicGridAdapter;
    Widget<GuildFindResultUI> guildFindResultUI;
    Widget<GuildManageMember_V2> manageMemberUI;

  private:
    std::vector<UserGuildMemberVO> Sorted() const;
    void UpdateMemberList(Then then);
    void RefreshUpdateMember() { UpdateMemberList(Then::ToStart); }
    void SendFind();
};

}  // namespace game
