#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/people/guild.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"
#include "ui/ranks/gold_border.h"

namespace game {

// A member, on the first page of the guild and on that of its members.
class GuildMemberItem_V2 : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const UserGuildMemberVO& member, int32_t index);

    Widget<GoldBorder> is_me;
    Widget<PlayerIconItem> icon_item;
    Widget<Text> player_name, level, job_title, contribution, week_contribution, online;
};
struct GuildMemberListGridItemModel_V2 {
    UserGuildMemberVO data;
    int32_t index = 0;  // from 1
};
struct GuildMemberListAdapter_V2
    : GridOf<GuildMemberListGridItemModel_V2, GuildMemberItem_V2, &GuildMemberListGridItemModel_V2::data,
             &GuildMemberListGridItemModel_V2::index> {
    void SetData(const std::vector<UserGuildMemberVO>& members) {
        int32_t index = 0;
        Fill(members, [&](const UserGuildMemberVO& member) {
            return GuildMemberListGridItemModel_V2{member, ++index};
        });
    }
};

// ---- still to come

// All members, in an order of the player's choice. Who comes back finds them as he has left them.
class GuildMember_V2 : public BasicUIScreen {
  public:
    void Open(bool) { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
};
// More room for members.
class GuildMemberExpandUI : public BasicUIScreen {
  public:
    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
};
// Who wants to join the player's guild.
class GuildMembershipApplicationUI : public BasicUIScreen {
  public:
    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
};
// Which guilds the player wants to join.
class GuildApplyListUI : public BasicUIScreen {
  public:
    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
};

}  // namespace game
