#include "ui/home/home_vist_ui.h"

#include <algorithm>
#include <functional>

#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"
#include "ui/home/home_events.h"

namespace game {

void HomeVistItem::ListFields(engine::FieldList& list) {
    PlayerRow::ListFields(list);
    list.Add(NAMED_FIELDS(server_text, job_title, vist_button));
}
FIELDS(HomeVistFace, face, vist_button);
FIELDS(HomeVistUI, friend_button, guild_button, vistListAdapter, close_button);

namespace {

void Visit(int32_t player) {
    constexpr int32_t nothing = -1;  // is to open there
    EVENT_DEFINE::HOME_SHOW_VIST_PLAYER.Raise(player, nothing);
}

}  // namespace

// ---- who they are

HomeNeighbour HomeNeighbour::Of(const S2C_FriendVO& player) {
    return {.card = CardOf(player), .server = UserDBManager::Instance().GetServerName(player.server_id)};
}
HomeNeighbour HomeNeighbour::Of(const UserGuildMemberVO& member) {
    HomeNeighbour neighbour{.card = CardOf(member), .title = static_cast<GuildTitle>(member.title)};
    neighbour.card.vip = member.noble_level;
    return neighbour;
}

std::vector<HomeNeighbour> HomeNeighbour::Friends() {
    std::vector<HomeNeighbour> all;
    for (const S2C_FriendVO& player : Store<game::Friends>().GetFriends()) all.push_back(Of(player));
    std::ranges::stable_sort(all, std::greater(), [](const HomeNeighbour& one) { return one.card.online; });
    return all;
}
std::vector<HomeNeighbour> HomeNeighbour::GuildMembers() {
    std::vector<UserGuildMemberVO> members = Store<Guild>().guild_info.members;
    std::ranges::stable_sort(members, &UIUtils::SortJob_Down);
    std::vector<HomeNeighbour> all;
    for (const UserGuildMemberVO& member : members) all.push_back(Of(member));
    return all;
}

// ---- one of them

void HomeVistItem::OnShow() {
    PlayerRow::OnShow();
    Listen(vist_button, [this] { Visit(Player()); });
}

void HomeVistItem::SetData(const HomeNeighbour& neighbour) {
    PlayerRow::SetData(neighbour.card);
    server_text->SetValue(neighbour.server);
    job_title->Show(neighbour.title);
    guild_name.SetActive(neighbour.title == GuildTitle::None);  // mates know theirs
}

void HomeVistFace::OnShow() {
    BasicUIScreen::OnShow();
    Listen(vist_button, [this] { Visit(session_id_); });
}

void HomeVistFace::SetData(const HomeNeighbour& neighbour) {
    session_id_ = neighbour.card.session_id;
    face->SetData(neighbour.card);
    face->click_btn.SetActive(false);
}

// ---- all

void HomeVistUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HomeVistUI::Close>(this));
    for (const tolvi::Event<>& changed :
         {EVENT_DEFINE::UPDATE_RRIEND, EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER})
        Listen(changed, Callback<void()>([this] { Fill(Then::Stay); }));
    const auto tabs = TabPages::On(this);
    tabs->chosen = Bind<&HomeVistUI::SetPage>(this);
    tabs->SetTabs({{.button = friend_button}, {.button = guild_button}});
}

void HomeVistUI::Open() {
    Object().SetActive(true);
    TabPages::On(this)->Select(TabPages::none);
    TabPages::On(this)->Select(friends);
}

void HomeVistUI::SetPage(int page) {
    if (page == friends) Server::Send(C2S_MESSAGE_TYPE::GET_FRIEND_LIST);
    if (page == guild) Store<Guild>().AskForMembers();
    Fill(Then::ToStart);
}

void HomeVistUI::Fill(Then then) {
    const bool are_friends = TabPages::On(this)->Selected() == friends;
    FillLater(
        vistListAdapter,
        [list = vistListAdapter, all = are_friends ? HomeNeighbour::Friends()
                                                   : HomeNeighbour::GuildMembers()] { list->SetData(all); },
        then);
}

}  // namespace game
