#include "ui/guild/member_tools.h"

#include <array>
#include <string>

#include "app/stores/belongings/backpack.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "config/managers/lobby/guild_rules.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/guild_events.h"
#include "ui/rewards/resources_cost_tip_ui.h"

namespace game {

FIELDS(GuildManageMember_V2, btn_close, member_name, job_title, toggle_be_elder, toggle_be_member,
       toggle_be_leader, btn_kick_out, btn_send);
FIELDS(GuildMemberExpandUI, close, currentMemberText, nextMemberText, currentDiamondText, curCost,
       modify_ok_button);

// ---- titles

struct GuildManageMember_V2::Choice {
    GuildTitle title;
    Widget<Toggle> toggle;
};
std::array<GuildManageMember_V2::Choice, 3> GuildManageMember_V2::Choices() const {
    return {{{GuildTitle::Member, toggle_be_member},
             {GuildTitle::Elder, toggle_be_elder},
             {GuildTitle::Leader, toggle_be_leader}}};
}

void GuildManageMember_V2::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GuildManageMember_V2::Close>(this));
    Listen(btn_send, Bind<&GuildManageMember_V2::CloseAndSend>(this));
    Listen(btn_kick_out, Bind<&GuildManageMember_V2::KickOut>(this));
    for (const Choice& choice : Choices())
        Listen(choice.toggle,
               Callback<void(bool)>([this, title = choice.title](bool is_on) { Choose(title, is_on); }));
    Listen(S2C_MESSAGE_TYPE::GUILD_CHANGE_MEMBER_LEVEL, Bind<&GuildManageMember_V2::Close>(this));
    Listen(S2C_MESSAGE_TYPE::GUILD_KICK_OUT_OF_GUILD, Bind<&GuildManageMember_V2::Close>(this));
    Listen(EVENT_DEFINE::MEMBER_MANAGE_RESET, Bind<&GuildManageMember_V2::Reset>(this));
    Listen(EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER, Bind<&GuildManageMember_V2::TakeMembers>(this));
}

void GuildManageMember_V2::Open(const UserGuildMemberVO& member) {
    Object().SetActive(true);
    player_ = member.session_id;
    ShowPlayerName(member_name, member.name);
    Reset();
}

// Closes when the member has left the guild, or when the player may not manage him any more.
void GuildManageMember_V2::TakeMembers() {
    const Guild& guild = Store<Guild>();
    const UserGuildMemberVO* member = guild.guild_info.GetGuildMeberVO(player_);
    if (!member || !guild.MayManage(*member)) return Close();
    if (member->title != title_) Reset();
}

void GuildManageMember_V2::Reset() {
    const UserGuildMemberVO* member = Store<Guild>().guild_info.GetGuildMeberVO(player_);
    if (!member) return Close();
    title_ = member->title;
    job_title->SetValue(GameUtils::GetGuildTitleStr(title_));
    toggle_be_member.SetActive(member->Has(GuildTitle::Elder));
    toggle_be_elder.SetActive(member->Has(GuildTitle::Member));
    for (const Choice& choice : Choices()) choice.toggle->SetOnSilently(false);
    btn_send->SetInteractable(true);
    btn_kick_out->SetInteractable(Store<Guild>().MayExpel(*member));
}

// At most one title is chosen.
void GuildManageMember_V2::Choose(GuildTitle title, bool is_on) {
    const bool may = MayGiveTitles(static_cast<GuildTitle>(Store<Guild>().GetMyTitle()));
    if (is_on && !may) UIUtils::ShowTip("SYSTEM_TIPS_824");
    for (const Choice& choice : Choices())
        choice.toggle->SetOnSilently(is_on && may && choice.title == title);
}

void GuildManageMember_V2::CloseAndSend() {
    for (const Choice& choice : Choices()) {
        if (!choice.toggle->On()) continue;
        Lock();
        Store<Guild>().GiveTitle(player_, choice.title);
    }
}

void GuildManageMember_V2::KickOut() {
    Lock();
    Store<Guild>().Expel(player_);
}

void GuildManageMember_V2::Lock() {
    for (const Widget<Button>& button : {btn_send, btn_kick_out})
        LockUntilAnswer(
            button, {S2C_MESSAGE_TYPE::GUILD_CHANGE_MEMBER_LEVEL, S2C_MESSAGE_TYPE::GUILD_KICK_OUT_OF_GUILD});
}

// ---- room

namespace {

const ResourceCountVO* CostOfRoom() {
    const GuildAdd* next = RowAt(GuildConfigManager::Instance().GetGuildConfigVO().guild_add,
                                 Store<Guild>().guild_info.expanded_times);
    return next ? RowAt(next->cost_resource, 0) : nullptr;
}

}  // namespace

void GuildMemberExpandUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close, Bind<&GuildMemberExpandUI::Close>(this));
    Listen(modify_ok_button, Bind<&GuildMemberExpandUI::ModifyOkButtonClick>(this));
    Listen(EVENT_DEFINE::UPDATE_GUILD_INFO, Bind<&GuildMemberExpandUI::SetData>(this));
}

void GuildMemberExpandUI::Open() {
    Object().SetActive(true);
    SetData();
}

void GuildMemberExpandUI::SetData() {
    const GuildConfigVO& table = GuildConfigManager::Instance().GetGuildConfigVO();
    const UserGuildVO& guild = Store<Guild>().guild_info;
    const ResourceCountVO* cost = CostOfRoom();
    if (!cost) return Close();  // there is no more room to buy
    const auto places = [&](int32_t times) {
        return std::to_string(GuildRules::Places(table, guild.level, times));
    };
    currentMemberText->SetValue(places(guild.expanded_times));
    nextMemberText->SetValue(places(guild.expanded_times + 1));
    currentDiamondText->SetHasData(cost->type, false);
    curCost->SetCostDataWithOut(*cost, false);
}

void GuildMemberExpandUI::ModifyOkButtonClick() {
    constexpr auto premium = static_cast<int32_t>(UserResourcesType::gou_yu);
    const ResourceCountVO* cost = CostOfRoom();
    if (!cost) return Close();
    if (cost->type == premium && !Store<Backpack>().CurrentResIsEnough(*cost))
        return ResourcesCostTipUI::ShowEnoughTips();
    // The pause also follows a quick answer: for some time, servers take the next request for a copy of this
    // one.
    constexpr float pause = 2;  // seconds
    modify_ok_button->SetInteractable(false);
    CallLater(pause, Bind<&GuildMemberExpandUI::UnLockClick>(this));
    LockUntilAnswer(modify_ok_button, {S2C_MESSAGE_TYPE::GUILD_MEMBER_EXPAND});
    Server::Send(C2S_MESSAGE_TYPE::GUILD_MEMBER_EXPAND, {.int_value = Store<Guild>().guild_info.guild_id});
}

}  // namespace game
