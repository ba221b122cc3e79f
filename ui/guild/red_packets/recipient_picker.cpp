#include "ui/guild/red_packets/recipient_picker.h"

#include <algorithm>

#include "app/stores/people/people_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/keyboard_focus.h"
#include "net/messages/guild.h"
#include "ui/base/number_text.h"
#include "ui/base/ui_utils.h"

namespace game {

void RedPackSelectMemberItem::ListFields(engine::FieldList& list) {
    GuildMemberItem_V2::ListFields(list);
    list.Add(NAMED_FIELDS(score_text, select_toggle));
}
FIELDS(GuildRedPackSelectMemberUI, btn_close, selectnum_text, intputFind, btn_find, all_select, btn_clear,
       heads, selectMemberListAdapter);

namespace {

int32_t Self() {
    return Store<UserCurrentDBVO>().session_id;
}
const std::vector<UserGuildMemberVO>& Members() {
    return Store<Guild>().guild_info.members;
}

}  // namespace

// ---- one of them

void RedPackSelectMemberItem::OnShow() {
    GuildMemberItem_V2::OnShow();
    Listen(select_toggle, Bind<&RedPackSelectMemberItem::ChangeSelect>(this));
}

void RedPackSelectMemberItem::SetData(const UserGuildMemberVO& member) {
    GuildMemberItem_V2::SetData(member);
    player_ = member.session_id;
    ShowNumber(score_text, member.score);
    const auto* picker = Object().GetAbove<GuildRedPackSelectMemberUI>();
    select_toggle->SetOnSilently(picker && picker->IsChosen(player_));
    engine::Area::Of(Object())->SetOpacity(1);  // members who are away can take it later
}

void RedPackSelectMemberItem::ChangeSelect(bool is_chosen) {
    if (auto* picker = Object().GetAbove<GuildRedPackSelectMemberUI>())
        select_toggle->SetOnSilently(picker->Choose(player_, is_chosen));
}

// ---- all

void GuildRedPackSelectMemberUI::OnCreate() {
    BasicUIScreen::OnCreate();
    heads->sorted = Bind<&GuildRedPackSelectMemberUI::ShowAll>(this);
}

void GuildRedPackSelectMemberUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, [this] {
        Close();
        EVENT_DEFINE::SELECT_MEMBER_CLOSE.Raise();
    });
    Listen(btn_find, Bind<&GuildRedPackSelectMemberUI::OnClickFind>(this));
    intputFind->Object().GetOrAdd<engine::EnterPresses>().button = btn_find;
    Listen(intputFind, Callback<void(const std::string&)>([this](const std::string& text) {
               if (text.empty()) ShowAll();
           }));
    Listen(all_select, Bind<&GuildRedPackSelectMemberUI::ChangeAllMember>(this));
    Listen(btn_clear, Bind<&GuildRedPackSelectMemberUI::OnClear>(this));
    Listen(EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER,
           Bind<&GuildRedPackSelectMemberUI::RefreshUpdateMember>(this));
}

void GuildRedPackSelectMemberUI::Open(const std::vector<int32_t>& chosen, int32_t max) {
    member_max_ = max;
    chosen_ = {Self()};
    for (const int32_t player : chosen) {
        if (!IsFull() && !IsChosen(player)) chosen_.push_back(player);
    }
    Object().SetActive(true);
    intputFind->SetValueSilently("");
    heads->Reset();
    ShowChoice();
    ShowAll();
    if (Members().empty()) Server::Send(C2S_MESSAGE_TYPE::GUILD_MEMBERS);
}

// Drops chosen members who have left the guild.
void GuildRedPackSelectMemberUI::RefreshUpdateMember() {
    std::erase_if(chosen_, [](int32_t player) {
        return player != Self() && !Store<Guild>().guild_info.GetGuildMeberVO(player);
    });
    ShowChoice();
    ShowAll();
}

// ---- who is chosen

bool GuildRedPackSelectMemberUI::IsChosen(int32_t player) const {
    return std::ranges::find(chosen_, player) != chosen_.end();
}

bool GuildRedPackSelectMemberUI::Choose(int32_t player, bool is_chosen) {
    if (is_chosen == IsChosen(player)) return is_chosen;
    const bool may = is_chosen ? !IsFull() : player != Self();
    if (!may) {
        UIUtils::ShowTip(is_chosen ? "SYSTEM_TIPS_749" : "SYSTEM_TIPS_832");
        return !is_chosen;
    }
    if (is_chosen) {
        chosen_.push_back(player);
    } else {
        std::erase(chosen_, player);
    }
    ShowChoice();
    return is_chosen;
}

// Chooses members from the top of the list, as many as there are shares.
void GuildRedPackSelectMemberUI::ChangeAllMember(bool is_chosen) {
    if (!is_chosen) return OnClear();
    if (!selectMemberListAdapter->Data) return;
    for (const UserGuildMemberVO& member : *selectMemberListAdapter->Data) {
        if (!IsFull() && !IsChosen(member.session_id)) chosen_.push_back(member.session_id);
    }
    if (chosen_.size() < Members().size()) UIUtils::ShowTip("SYSTEM_TIPS_749");
    ShowChoice();
    selectMemberListAdapter->ListChanged();
}

void GuildRedPackSelectMemberUI::OnClear() {
    chosen_ = {Self()};
    ShowChoice();
    selectMemberListAdapter->ListChanged();
}

void GuildRedPackSelectMemberUI::ShowChoice() {
    selectnum_text->SetValue(engine::Concat(chosen_.size(), "/", member_max_));
    all_select->SetOnSilently(chosen_.size() >= Members().size());
}

// ---- who is listed

void GuildRedPackSelectMemberUI::ShowAll() {
    find_.clear();
    ShowListed(Then::ToStart);
}

void GuildRedPackSelectMemberUI::OnClickFind() {
    if (intputFind->Trimmed().empty()) return;
    find_ = intputFind->Trimmed();
    ShowListed(Then::ToStart);
}

void GuildRedPackSelectMemberUI::ShowListed(Then then) {
    if (then == Then::ToStart) listed_first_ = chosen_;
    FillLater(selectMemberListAdapter, Bind<&GuildRedPackSelectMemberUI::SetListAdapter>(this), then);
}

// Lists the chosen members first. Those who are chosen later stay where they are touched.
void GuildRedPackSelectMemberUI::SetListAdapter() {
    std::vector<UserGuildMemberVO> members = Members();
    std::erase_if(members, [this](const UserGuildMemberVO& member) {
        return member.name.find(find_) == std::string::npos &&
               std::to_string(member.session_id).find(find_) == std::string::npos;
    });
    heads->ListSort(members);
    std::stable_partition(members.begin(), members.end(), [this](const UserGuildMemberVO& member) {
        return std::ranges::count(listed_first_, member.session_id) > 0;
    });
    selectMemberListAdapter->SetData(std::move(members));
}

}  // namespace game
