#include "ui/rooms/room_invite_ui.h"

#include <algorithm>
#include <utility>

#include "app/rooms/room_events.h"
#include "app/rooms/room_invites.h"
#include "app/rooms/rooms.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/text/list_orders.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/friends.h"
#include "net/messages/pvp.h"
#include "ui/base/stands_for.h"
#include "ui/base/tab_pages.h"
#include "ui/players/worn_name.h"

namespace game {

FIELDS(RoomInviteItem, icon_item, friend_name, level_text, rank_icon_item, pvp_2v2_win_num_txt, invite_button,
       state_text);
FIELDS(RoomInviteUI, close_button,
       In(tabs_gob, friend_button, recently_button, guild_button, playwith_button), roomFriendListAdapter,
       no_friend_text);

namespace {

constexpr int32_t offline = 0, online = 1;
constexpr int32_t not_joined = -1;

// Players who can join at once come first.
std::vector<PlayerCard> CardsOf(std::vector<S2C_FriendVO> players) {
    std::ranges::stable_sort(players,
                             [](const auto& a, const auto& b) { return ListOrders::RoomSortState(a, b); });
    std::vector<PlayerCard> cards;
    for (const S2C_FriendVO& player : players) cards.push_back(CardOf(player));
    return cards;
}

}  // namespace

// ---- one of them

void RoomInviteItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(invite_button, [this] {
        RoomInvites::Instance().Invite(card_.session_id);
        ShowState();
    });
}

void RoomInviteItem::SetData(const Invitee& invitee) {
    card_ = invitee.card;
    StandsFor::On(this)->Set(card_.session_id);
    icon_item->SetData(card_);
    ShowPlayerName(friend_name, card_.name, card_.ornaments);
    level_text->SetValue(TextOf("LEVEL_SHORT", {std::to_string(card_.level)}));
    level_text.SetActive(!invitee.wins);  // the rank takes its place: it decides who can be a team
    rank_icon_item.SetActive(card_.rank.has_value());
    if (card_.rank) rank_icon_item->SetRankLine(*card_.rank);
    has_joined_ = invitee.wins && *invitee.wins != not_joined;
    pvp_2v2_win_num_txt->SetValue(has_joined_    ? TextOf("SYSTEM_TIPS_1015", {std::to_string(*invitee.wins)})
                                  : invitee.wins ? TextOf("ROOM_INVITE_NO_RUN")
                                                 : "");
    ShowState();
}

void RoomInviteItem::OnStep() {
    BasicUIScreen::OnStep();
    ShowState();
}

void RoomInviteItem::ShowState() {
    using enum RoomInvites::State;
    using namespace engine;
    const RoomInvites& invites = RoomInvites::Instance();
    const RoomInvites::State state = invites.StateOf(card_.session_id);
    const bool can_come = state == Free && card_.online == online;
    invite_button.SetActive(can_come);
    invite_button->SetInteractable(RoomInvites::CanInviteNow());
    state_text.SetActive(!can_come);
    // Who is here has joined, though the list may not know it yet.
    pvp_2v2_win_num_txt.SetActive(has_joined_ || state != InRoom);
    if (can_come) return;
    const auto show = [this](std::string text, const Color& color) {
        state_text->SetValue(std::move(text));
        state_text->SetColor(color);
    };
    if (state == InRoom) return show(TextOf("ROOM_INVITE_IS_HERE"), look::good);
    if (state == Refused) return show(TextOf("ROOM_INVITE_REFUSED"), look::bad);
    if (state == Invited)
        return show(Concat(TextOf("SYSTEM_TIPS_39"), invites.SecondsLeft(card_.session_id), 's'), look::gold);
    show(TextOf(card_.online == offline ? "ROOM_INVITE_OFFLINE" : "ROOM_INVITE_PLAYING"), look::note);
}

// ---- all of them

void RoomInviteUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&RoomInviteUI::Close>(this));
    Listen(EVENT_DEFINE::UPDATE_RRIEND, Bind<&RoomInviteUI::RefreshFriend>(this));
    Listen(EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER, Bind<&RoomInviteUI::RefreshGuildList>(this));
    Listen(S2C_MESSAGE_TYPE::GET_RECENTLY_FRIEND_LIST, Bind<&RoomInviteUI::GetRecentlyFriendList>(this));
    Listen(S2C_MESSAGE_TYPE::PVP_2V2_FRIEND_INFOS, Bind<&RoomInviteUI::TakeTeamRecords>(this));
    current_page_ = -1;
    const auto tabs = TabPages::On(this);
    tabs->chosen = Bind<&RoomInviteUI::Turn>(this);
    tabs->SetTabs({{.button = friend_button},
                   {.button = playwith_button},
                   {.button = recently_button},
                   {.button = guild_button}});
}

void RoomInviteUI::Open() {
    const bool is_new = !Object().Active();
    Object().SetActive(true);
    if (!is_new) return;
    const RoomRules* rules = Rooms::Current();
    guild_button.SetActive(rules && rules->invites_guild);
    Server::Send(C2S_MESSAGE_TYPE::GET_FRIEND_LIST);
    SetPage(friends);
}

void RoomInviteUI::Close() {
    Object().SetActive(false);
    EVENT_DEFINE::INVITATION_UI_CLOSE.Raise();
}

void RoomInviteUI::SetPage(Page page) {
    TabPages::On(this)->Select(page);
}

void RoomInviteUI::Turn(int page) {
    static constexpr const char* nobody[] = {"ROOM_INVITE_NO_FRIENDS", "ROOM_INVITE_NO_PARTNERS",
                                             "ROOM_INVITE_NOBODY", "ROOM_INVITE_NO_GUILD"};
    current_page_ = page;
    const bool lacks_guild = page == guild && !Store<Guild>().HasGuild();
    no_friend_text->SetValue(TextOf(lacks_guild ? "ROOM_INVITE_GUILDLESS" : nobody[page]));
    players_.clear();
    Draw();
    if (page == friends) RefreshFriend();
    if (page == recently) {
        no_friend_text.SetActive(false);  // until the answer
        Server::Send(C2S_MESSAGE_TYPE::GET_RECENTLY_FRIEND_LIST);
    }
    if (page == guild) OnClickGuildRole();
}

void RoomInviteUI::RefreshFriend() {
    if (current_page_ != friends) return;
    Fill(CardsOf(Store<Friends>().GetFriends()));
}

void RoomInviteUI::GetRecentlyFriendList(const S2C_FriendList& list) {
    if (current_page_ != recently) return;
    Fill(CardsOf(list.friend_list));
}

void RoomInviteUI::OnClickGuildRole() {
    RefreshGuildList();
    Store<Guild>().AskForMembers();
}

// Only members who could join.
void RoomInviteUI::RefreshGuildList() {
    if (current_page_ != guild || !Store<Guild>().HasGuild()) return;
    std::vector<PlayerCard> players;
    for (const UserGuildMemberVO& member : Store<Guild>().guild_info.members) {
        if (member.online == online && member.session_id != Store<UserCurrentDBVO>().session_id)
            players.push_back(CardOf(member));
    }
    Fill(std::move(players));
}

void RoomInviteUI::Fill(std::vector<PlayerCard> players) {
    players_ = std::move(players);
    const RoomRules* rules = Rooms::Current();
    if (rules && rules->has_teams_of_two && !players_.empty()) {
        std::vector<int32_t> ids;
        for (const PlayerCard& card : players_) ids.push_back(card.session_id);
        Server::Send(C2S_MESSAGE_TYPE::PVP_2V2_FRIEND_INFOS, {.int_arr = std::move(ids)});
    }
    Draw();
}

void RoomInviteUI::TakeTeamRecords(const S2C_PVP2V2Infos& records) {
    for (const auto& [player, record] : records.session_id_to_info)
        wins_[player] = record.joined ? record.win_times : not_joined;
    Draw();
}

void RoomInviteUI::Draw() {
    no_friend_text.SetActive(players_.empty());
    const RoomRules* rules = Rooms::Current();
    const bool has_wins = rules && rules->has_teams_of_two;
    std::vector<Invitee> invitees;
    for (const PlayerCard& card : players_) {
        const auto won = wins_.find(card.session_id);
        Invitee& invitee = invitees.emplace_back();
        invitee.card = card;
        if (has_wins) invitee.wins = won == wins_.end() ? not_joined : won->second;
    }
    FillLater(roomFriendListAdapter,
              [this, invitees = std::move(invitees)] { roomFriendListAdapter->SetData(invitees); });
}

}  // namespace game
