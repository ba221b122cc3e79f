#include "ui/guild/guild_lists.h"

#include <algorithm>

#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/keyboard_focus.h"
#include "net/messages/guild.h"
#include "ui/base/number_text.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/guild_events.h"

namespace game {

FIELDS(GuildItem, btn_checked, medal, guild_rank, guild_icon, guild_name, guild_level, guild_member,
       guild_activity, btn_join, btn_cancel);
FIELDS(GuildListPage, guildListBasicAdapter, no_guild, info_panel);

void GuildFindResult::ListFields(engine::FieldList& list) {
    GuildListPage::ListFields(list);
    list.Add(NAMED_FIELDS(btn_close));
}
void GuildJoin_V3::ListFields(engine::FieldList& list) {
    GuildListPage::ListFields(list);
    list.Add(NAMED_FIELDS(sort_dropdown, input_guild_id, btn_find_guild_by_id, btn_apply_list, findResultUI,
                          applyListUI));
}

// ---- one

void GuildItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_checked, [this] {
        if (GuildListPage* page = Object().GetAbove<GuildListPage>()) page->CheckGuild(guild_info_);
    });
    Listen(btn_join, [this] {
        LockUntilAnswer(btn_join, {S2C_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD});
        Server::Send(C2S_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild_info_.guild_id});
    });
    Listen(btn_cancel, [this] {
        LockUntilAnswer(btn_cancel, {S2C_MESSAGE_TYPE::GUILD_CANCEL_JOIN_GUILD});
        Server::Send(C2S_MESSAGE_TYPE::GUILD_CANCEL_JOIN_GUILD, {.guild_id = guild_info_.guild_id});
    });
    if (const GuildListPage* page = Object().GetAbove<GuildListPage>())
        Listen(page->Chosen(), Bind<&GuildItem::Mark>(this));
}

void GuildItem::SetData(const GuildApplyListItemModel& model) {
    SetData(GuildItemModel{model.guild_vo});
}
void GuildItem::SetData(const GuildItemModel& model) {
    guild_info_ = model.guild_vo;
    ShowRank(medal, guild_rank, std::max(model.rank, RankLine::unranked));
    guild_rank.SetActive(model.rank > 0);
    medal.SetActive(model.rank > 0 && model.rank <= 3);
    SetAddressableRawImage(guild_icon, GameUtils::GetGuildIcon(guild_info_.icon));
    ShowPlayerName(guild_name, guild_info_.guild_name);
    guild_level->SetValue(PlayerTexts::Level(guild_info_.level));
    guild_member->SetValue(engine::Concat(guild_info_.member_count, "/", guild_info_.max_member_count));
    ShowNumber(guild_activity, guild_info_.fight_power);
    btn_join.SetActive(!guild_info_.is_applyed);
    btn_cancel.SetActive(guild_info_.is_applyed);
    const GuildListPage* page = Object().GetAbove<GuildListPage>();
    Mark(page ? page->Current() : S2C_GuildSimpleInfo());
}

void GuildItem::Mark(const S2C_GuildSimpleInfo& chosen) {
    btn_checked->SetStyle(chosen.guild_id == guild_info_.guild_id ? Button::Style::Chosen
                                                                  : Button::Style::Row);
}

// ---- a page of them

void GuildListPage::OnCreate() {
    BasicUIScreen::OnCreate();
    // The server's cursor begins at 0, while 0 means "no more" to the list: so it's moved by one.
    guilds_.ask = [this](int64_t next) { AskFrom(static_cast<int32_t>(next) - 1); };
    guildListBasicAdapter->drawn = Bind<&PagedItems<S2C_GuildSimpleInfo>::OnDrawn>(&guilds_);
}

void GuildListPage::OnShow() {
    BasicUIScreen::OnShow();
    Listen(S2C_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD, [this](const S2C_IntHolder& guild) {
        SetApplied(guild.int_value, true);
        if (ShowsTips()) UIUtils::ShowTip("SYSTEM_TIPS_344");
    });
    Listen(S2C_MESSAGE_TYPE::GUILD_CANCEL_JOIN_GUILD, [this](const S2C_IntHolder& guild) {
        SetApplied(guild.int_value, false);
        if (ShowsTips()) UIUtils::ShowTip("SYSTEM_TIPS_139");
    });
}

void GuildListPage::Restart() {
    info_panel->Close();
    no_guild->SetValue("");
    guilds_.Start();
    FillLater(guildListBasicAdapter, Bind<&GuildListPage::Fill>(this));
}

void GuildListPage::Take(const std::vector<S2C_GuildSimpleInfo>& guilds, int32_t cursor) {
    constexpr size_t page = 50, most = 500;
    const bool is_first = Guilds().empty();
    const size_t count = Guilds().size() + guilds.size();
    // Nothing follows a short first page, or an empty one, whatever the cursor says.
    const bool is_last = cursor < 1 || guilds.empty() || count < page || count >= most;
    if (!guilds_.Take(guilds, is_last ? 0 : int64_t{cursor} + 1)) return;
    no_guild->SetValue(Guilds().empty() ? TextOf("GUILD_LIST_EMPTY") : "");
    FillLater(guildListBasicAdapter, Bind<&GuildListPage::Fill>(this), is_first ? Then::ToStart : Then::Stay);
    if (is_first && !Guilds().empty()) CheckGuild(Guilds().front());
}

void GuildListPage::Fill() {
    guildListBasicAdapter->SetData(Guilds(), HasRanks());
}

void GuildListPage::CheckGuild(const S2C_GuildSimpleInfo& info) {
    current_guild_info_ = info;
    info_panel->SetData(RankGuildItemModel{info});
    Chosen().Raise(info);
}

void GuildListPage::SetApplied(int32_t guild, bool is_applied) {
    const auto found = std::ranges::find(guilds_.Items(), guild, &S2C_GuildSimpleInfo::guild_id);
    if (found == guilds_.Items().end()) return;
    found->is_applyed = is_applied;
    FillLater(guildListBasicAdapter, Bind<&GuildListPage::Fill>(this));
}

// ---- those that were found

void GuildFindResult::OnCreate() {
    GuildListPage::OnCreate();
    ListenForLife(
        S2C_MESSAGE_TYPE::GUILD_FIND_GUILD_BY_ID_OR_NAME,
        [this](const S2C_FindGuildByIdOrName& found) { Take(found.guild_infos, found.current_index); });
}
void GuildFindResult::OnShow() {
    GuildListPage::OnShow();
    Listen(btn_close, Bind<&GuildFindResult::Close>(this));
}
void GuildFindResult::Open(const std::string& text) {
    find_str_ = text;
    Object().SetActive(true);
    Restart();
}
void GuildFindResult::AskFrom(int32_t cursor) {
    Server::Send(C2S_MESSAGE_TYPE::GUILD_FIND_GUILD_BY_ID_OR_NAME,
                 {.guild_id_or_name = find_str_, .current_index = cursor});
}
tolvi::Event<S2C_GuildSimpleInfo> GuildFindResult::Chosen() const {
    return EVENT_DEFINE::CHECK_GUILD_FIND;
}

// ---- all of them

void GuildJoin_V3::OnCreate() {
    GuildListPage::OnCreate();
    ListenForLife(S2C_MESSAGE_TYPE::GUILD_GET_GUILD_LIST,
                  [this](const S2C_GetGuildList& list) { Take(list.guild_infos, list.current_index); });
    std::vector<std::string> orders;
    for (const std::string_view key : {"GUILD_ORDER_POWER", "GUILD_ORDER_LEVEL", "GUILD_ORDER_MEMBERS"})
        orders.push_back(TextOf(key));
    sort_dropdown->SetOptions(orders);
}
void GuildJoin_V3::OnShow() {
    GuildListPage::OnShow();
    Listen(sort_dropdown, Bind<&GuildJoin_V3::SortDropDownChange>(this));
    Listen(input_guild_id, Bind<&GuildJoin_V3::ChangeValue>(this));
    Listen(btn_find_guild_by_id, Bind<&GuildJoin_V3::FindGuildButtonClick>(this));
    input_guild_id->Object().GetOrAdd<engine::EnterPresses>().button = btn_find_guild_by_id;
    Listen(btn_apply_list, [this] { applyListUI->Open(); });
}
void GuildJoin_V3::Open() {
    Object().SetActive(true);
    findResultUI->Close();
    applyListUI->Close();
    input_guild_id->SetValueSilently("");
    Restart();
}
void GuildJoin_V3::AskFrom(int32_t cursor) {
    enum Order : int32_t { members = 2, fight_power = 4, level = 5 };
    constexpr int32_t orders[] = {fight_power, level, members};  // in the order of the options
    Server::Send(C2S_MESSAGE_TYPE::GUILD_GET_GUILD_LIST,
                 {.current_index = cursor, .sort_type = orders[std::clamp(sort_dropdown->Value(), 0, 2)]});
}
tolvi::Event<S2C_GuildSimpleInfo> GuildJoin_V3::Chosen() const {
    return EVENT_DEFINE::CHECK_GUILD;
}
void GuildJoin_V3::SortDropDownChange(int) {
    Restart();
}
void GuildJoin_V3::FindGuildButtonClick() {
    const std::string text = input_guild_id->Trimmed();
    if (text.empty()) return UIUtils::ShowTip("SYSTEM_TIPS_343");
    if (tolvi::StringData::Instance().CheckHasBadWord(text)) return UIUtils::ShowTip("SYSTEM_TIPS_94");
    findResultUI->Open(text);
}
void GuildJoin_V3::ChangeValue(const std::string& text) {
    if (text.empty()) Restart();
}

}  // namespace game
