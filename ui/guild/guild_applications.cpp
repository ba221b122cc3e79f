#include "ui/guild/guild_applications.h"

#include <utility>

#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/people/guild.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/guild_lists.h"
#include "ui/guild/guild_news.h"

namespace game {

void GuildMemberApplyItem::ListFields(engine::FieldList& list) {
    PlayerRow::ListFields(list);
    list.Add(NAMED_FIELDS(age_text, btn_refuse, btn_allow));
}
FIELDS(GuildMembershipApplicationUI, btn_close, guildJoinApplyListBasicGridAdapter, nohas_gob,
       In(page_root, btn_left, page_text, btn_right), btn_refuse_all, btn_agree_all);
FIELDS(GuildApplyListUI, btn_close, guildApplyListAdapter, nohas_gob);

namespace {

void Decide(int32_t page, bool agree, const std::vector<int32_t>& players) {
    Server::Send(C2S_MESSAGE_TYPE::GUILD_MANAGE_GUILD_JOIN_APPLY,
                 {.guild_id = Store<Guild>().guild_info.guild_id,
                  .current_page = page,
                  .agree = agree,
                  .player_session_id = players});
}

}  // namespace

// ---- who wants to join

void GuildMemberApplyItem::OnShow() {
    PlayerRow::OnShow();
    Listen(btn_refuse, [this] { ManageGuildApply(false); });
    Listen(btn_allow, [this] { ManageGuildApply(true); });
}

void GuildMemberApplyItem::SetData(const GuildApplyGridItemModel& model) {
    const S2C_GuildApplyInfo& player = model.s2C_GuildApplyInfo;
    page_ = model.page;
    PlayerRow::SetData(CardOf(player));
    // Whoever lets players into the guild reads it of the young ones, too.
    age_text->SetValue(player.age < 0 ? PlayerTexts::Age(player.age)
                                      : std::to_string(player.age) + TextOf("AGE_TIPS_01"));
}

void GuildMemberApplyItem::ManageGuildApply(bool allow) {
    for (const Widget<Button>& button : {btn_refuse, btn_allow})
        LockUntilAnswer(button, {S2C_MESSAGE_TYPE::GUILD_MANAGE_GUILD_JOIN_APPLY});
    Decide(page_, allow, {Player()});
}

void GuildMembershipApplicationUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GuildMembershipApplicationUI::Close>(this));
    Listen(btn_left, [this] {
        if (current_page_ > 1) GetApplyList(--current_page_);
    });
    Listen(btn_right, [this] {
        if (current_page_ < total_page_) GetApplyList(++current_page_);
    });
    Listen(btn_refuse_all, [this] { ManageAll(false); });
    Listen(btn_agree_all, [this] { ManageAll(true); });
    Listen(S2C_MESSAGE_TYPE::GUILD_MANAGE_GUILD_JOIN_APPLY,
           [this](const S2C_GetGuildApplyList& list) { GuildJoinApply(list, Then::Stay); });
    // Some players may have been taken in before the guild was full, so the list is asked for again.
    Listen(S2C_MESSAGE_TYPE::GUILD_MANAGE_GUILD_JOIN_APPLY_ERROR,
           Callback<void()>([this] { GetApplyList(current_page_); }));
    // An answer or news may have been lost with the connection.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS,
           Callback<void()>([this] { GetApplyList(current_page_, Then::Stay); }));
    // Somebody may have applied, or thought better of it. The dots that follow tell whether anybody waits;
    // they alone are no news, as each request for the list brings them, too.
    Listen(S2C_MESSAGE_TYPE::GUILD_UPDATE_SYNC, Callback<void()>([this] { has_news_ = true; }));
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&GuildMembershipApplicationUI::TakeNews>(this));
}

void GuildMembershipApplicationUI::Open() {
    Object().SetActive(true);
    has_news_ = false;
    GuildJoinApply({.total_page = 1, .current_page = 1}, Then::ToStart);
    GetApplyList(1);
}

void GuildMembershipApplicationUI::TakeNews() {
    if (!std::exchange(has_news_, false)) return;
    if (GuildNews::HasApplicants()) return GetApplyList(current_page_, Then::Stay);
    GuildJoinApply({.total_page = 1, .current_page = 1}, Then::Stay);
}

void GuildMembershipApplicationUI::GetApplyList(int32_t page, Then then) {
    page_.Ask(*this, C2S_MESSAGE_TYPE::GUILD_GET_GUILD_APPLY_LIST, {.int_value = page},
              S2C_MESSAGE_TYPE::GUILD_GET_GUILD_APPLY_LIST,
              [this, then](const S2C_GetGuildApplyList& list) { GuildJoinApply(list, then); });
}

void GuildMembershipApplicationUI::GuildJoinApply(const S2C_GetGuildApplyList& list, Then then) {
    constexpr int32_t waiting = 0;  // others have joined a guild, or left one lately
    current_page_ = list.current_page;
    total_page_ = list.total_page;
    applyList_.clear();
    for (const S2C_GuildApplyInfo& player : list.apply_infos) {
        if (player.state == waiting) applyList_.push_back({player, current_page_});
    }
    nohas_gob.SetActive(applyList_.empty());
    // Also when this page is empty, as more players wait on the next one.
    page_root.SetActive(!applyList_.empty() || total_page_ > 1);
    page_text->SetValue(engine::Concat(current_page_, "/", total_page_));
    btn_left->SetInteractable(current_page_ > 1);
    btn_right->SetInteractable(current_page_ < total_page_);
    FillLater(
        guildJoinApplyListBasicGridAdapter,
        [this] { guildJoinApplyListBasicGridAdapter->SetData(applyList_); }, then);
}

void GuildMembershipApplicationUI::ManageAll(bool agree) {
    std::vector<int32_t> players;
    for (const GuildApplyGridItemModel& model : applyList_)
        players.push_back(model.s2C_GuildApplyInfo.session_id);
    for (const Widget<Button>& button : {btn_refuse_all, btn_agree_all})
        LockUntilAnswer(button, {S2C_MESSAGE_TYPE::GUILD_MANAGE_GUILD_JOIN_APPLY});
    Decide(current_page_, agree, players);
}

// ---- where the player wants to join

void GuildApplyListUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GuildApplyListUI::Close>(this));
    Listen(S2C_MESSAGE_TYPE::GUILD_CANCEL_JOIN_GUILD, [this](const S2C_IntHolder& guild) {
        std::erase_if(guildInfoList_,
                      [&](const S2C_GuildSimpleInfo& info) { return info.guild_id == guild.int_value; });
        UpdateGuildList(Then::Stay);
        UIUtils::ShowTip("SYSTEM_TIPS_139");
    });
}

void GuildApplyListUI::Open() {
    Object().SetActive(true);
    guildInfoList_.clear();
    UpdateGuildList(Then::ToStart);
    applications_.Ask(*this, C2S_MESSAGE_TYPE::GUILD_APPLY_GUILD_LIST, {},
                      S2C_MESSAGE_TYPE::GUILD_APPLY_GUILD_LIST,
                      [this](const S2C_UserGetApplyGuildList& list) {
                          guildInfoList_ = list.guild_simple_info_array;
                          UpdateGuildList(Then::ToStart);
                      });
}

void GuildApplyListUI::UpdateGuildList(Then then) {
    nohas_gob.SetActive(guildInfoList_.empty());
    FillLater(
        guildApplyListAdapter, [this] { guildApplyListAdapter->SetData(guildInfoList_); }, then);
}

}  // namespace game
