#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/people/guild.h"
#include "net/messages/friends_records.h"
#include "ui/guild/guild_title_mark.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_row.h"

namespace game {

// A friend or a guild member whose home the player can visit.
struct HomeNeighbour {
    PlayerCard card;
    std::string server;  // of a friend
    GuildTitle title = GuildTitle::None;

    static HomeNeighbour Of(const S2C_FriendVO& player);
    static HomeNeighbour Of(const UserGuildMemberVO& member);
    // Players who are online come first.
    static std::vector<HomeNeighbour> Friends();
    static std::vector<HomeNeighbour> GuildMembers();
};

class HomeVistItem : public PlayerRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const HomeNeighbour& neighbour);
    void SetFriendData(const S2C_FriendVO& player) { SetData(HomeNeighbour::Of(player)); }
    void SetGuildData(const UserGuildMemberVO& member) { SetData(HomeNeighbour::Of(member)); }

    Widget<Text> server_text;
    Widget<GuildTitleMark> job_title;
    Widget<Button> vist_button;
};
struct VistListAdapter : ListOf<HomeNeighbour, HomeVistItem> {};

// The face of a neighbour. A touch leads into his home.
class HomeVistFace : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const HomeNeighbour& neighbour);

    Widget<PlayerIconItem> face;
    Widget<Button> vist_button;

  private:
    int32_t session_id_ = PlayerCard::nobody;
};

// Lists the homes that the player can visit.
class HomeVistUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<Button> friend_button, guild_button;  // the tabs
    Widget<VistListAdapter> vistListAdapter;

  private:
    enum Page { friends, guild };
    void SetPage(int page);
    void Fill(Then then);
};

}  // namespace game
