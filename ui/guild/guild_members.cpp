#include "ui/guild/guild_members.h"

#include <algorithm>
#include <cctype>

#include "app/services/player_actions.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/keyboard_focus.h"
#include "engine/ui/look.h"
#include "net/messages/guild.h"
#include "ui/base/number_text.h"
#include "ui/base/stands_for.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/guild_events.h"
#include "ui/main/hall_events.h"
#include "ui/players/worn_name.h"

namespace game {

FIELDS(GuildMemberItem_V2, is_me, icon_item, player_name, job_title, level, contribution, week_contribution,
       online);
FIELDS(GuildFindResultUI, close_, gridAdapter);
FIELDS(GuildMember_V2, close_button, guild_facts, inputField, find_button, heads,
       guildMemberListBasicGridAdapter, guildFindResultUI, manageMemberUI);

void GuildMemberPageItem::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(open_manager_ui));
    GuildMemberItem_V2::ListFields(list);
    list.Add(NAMED_FIELDS(num, manage_mark));
}
void GuildFindResultItem::ListFields(engine::FieldList& list) {
    GuildMemberItem_V2::ListFields(list);
    list.Add(NAMED_FIELDS(send_apply_button, add_friend_button));
}

namespace {

using engine::Area;

// Puts the title right behind the name, however long that is.
void PutBeside(const Widget<Text>& name, const Widget<GuildTitleMark>& mark) {
    if (!name || !mark) return;
    constexpr float gap = 8;
    const Area& text = *Area::Of(name->Object());
    Area& place = *Area::Of(mark->Object());
    const float start = text.Position().x - text.Pivot().x * text.Size().x;
    const float end = start + std::min(name->PreferredWidth(), text.Size().x);
    place.SetPosition({end + gap + place.Pivot().x * place.Size().x, place.Position().y});
}

}  // namespace

// ---- one

void GuildMemberItem_V2::SetData(const UserGuildMemberVO& member) {
    StandsFor::On(this)->Set(member.session_id);
    is_me.SetActive(member.session_id == Store<UserCurrentDBVO>().session_id);
    icon_item->SetData(CardOf(member));
    ShowPlayerName(player_name, member.name, member.ornament_map);
    level->SetValue(PlayerTexts::Level(member.level));
    job_title->Show(static_cast<GuildTitle>(member.title));
    PutBeside(player_name, job_title);
    ShowNumber(contribution, member.contribution);
    week_contribution->SetValue(
        engine::Concat(TextOf("SYSTEM_TIPS_736"), GameUtils::GetFullValue(member.week_contribution)));
    const bool is_there = member.online != 0;
    online->SetValue(is_there ? PlayerTexts::Online(member.online == 1 ? 1 : 2)
                              : GameUtils::GetOfflineTime(member.offline_time, GameUtils::Most::SevenDays));
    online->SetColor(is_there ? engine::look::good : engine::look::note);
    constexpr float pale = 0.55f;
    Area::Of(Object())->SetOpacity(is_there ? 1 : pale);
}

void GuildMemberPageItem::OnShow() {
    GuildMemberItem_V2::OnShow();
    Listen(open_manager_ui, Bind<&GuildMemberPageItem::OpenMemberManageUI>(this));
}
void GuildMemberPageItem::SetData(const UserGuildMemberVO& member, int32_t index) {
    GuildMemberItem_V2::SetData(member);
    player_ = member.session_id;
    num->SetValue(std::to_string(index));
    const bool may_manage = Store<Guild>().MayManage(member);
    open_manager_ui.SetActive(may_manage);
    manage_mark.SetActive(may_manage);
}
void GuildMemberPageItem::OpenMemberManageUI() {
    const GuildMember_V2* page = Object().GetAbove<GuildMember_V2>();
    const UserGuildMemberVO* member = Store<Guild>().guild_info.GetGuildMeberVO(player_);
    if (page && member && Store<Guild>().MayManage(*member)) page->manageMemberUI->Open(*member);
}

// ---- who was found

void GuildFindResultItem::OnShow() {
    GuildMemberItem_V2::OnShow();
    Listen(send_apply_button, [this] {
        const int32_t player = card_.session_id;
        if (auto* results = Object().GetAbove<GuildFindResultUI>()) results->CloseUI();
        EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO.Raise(player);
    });
    Listen(add_friend_button, [this] { PlayerActions::Instance().Befriend(card_); });
}
void GuildFindResultItem::SetData(const UserGuildMemberVO& member) {
    GuildMemberItem_V2::SetData(member);
    card_ = CardOf(member);
}

void GuildFindResultUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_, Bind<&GuildFindResultUI::CloseUI>(this));
}
void GuildFindResultUI::SetData(const std::vector<UserGuildMemberVO>& members) {
    Object().SetActive(true);
    FillLater(
        gridAdapter, [rows = gridAdapter, members] { rows->SetData(members); }, Then::ToStart);
}

// ---- all

void GuildMember_V2::OnCreate() {
    BasicUIScreen::OnCreate();
    heads->sorted = [this] { UpdateMemberList(Then::ToStart); };
}

void GuildMember_V2::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [] { EVENT_DEFINE::GUILD_TOGUILDMAIN.Raise(); });
    Listen(find_button, Bind<&GuildMember_V2::SendFind>(this));
    inputField->Object().GetOrAdd<engine::EnterPresses>().button = find_button;
    Listen(EVENT_DEFINE::UPDATE_GUILD_INFO, Callback<void()>([this] { guild_facts->ShowFacts(); }));
    Listen(EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER, Bind<&GuildMember_V2::RefreshUpdateMember>(this));
}

void GuildMember_V2::Open(bool is_return) {
    Object().SetActive(true);
    guildFindResultUI->CloseUI();
    manageMemberUI->Close();
    guild_facts->ShowFacts();
    inputField->SetValueSilently("");
    if (is_return) return UpdateMemberList(Then::Stay);
    heads->Reset();
    UpdateMemberList(Then::ToStart);
    Server::Send(C2S_MESSAGE_TYPE::GUILD_MEMBERS);
}

std::vector<UserGuildMemberVO> GuildMember_V2::Sorted() const {
    std::vector<UserGuildMemberVO> members = Store<Guild>().guild_info.members;
    heads->ListSort(members);
    return members;
}

void GuildMember_V2::UpdateMemberList(Then then) {
    FillLater(
        guildMemberListBasicGridAdapter, [this] { guildMemberListBasicGridAdapter->SetData(Sorted()); },
        then);
}

void GuildMember_V2::SendFind() {
    const std::string text = inputField->Trimmed();
    const auto same = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    std::vector<UserGuildMemberVO> found = Sorted();
    std::erase_if(found, [&](const UserGuildMemberVO& member) {
        const std::string& name = member.name;
        const bool is_named =
            std::search(name.begin(), name.end(), text.begin(), text.end(), same) != name.end();
        return text.empty() || (!is_named && std::to_string(member.session_id) != text);
    });
    found.empty() ? UIUtils::ShowTip("SYSTEM_TIPS_239") : guildFindResultUI->SetData(found);
}

}  // namespace game
