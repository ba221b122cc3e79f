#include "ui/guild/guild_dialogs.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "net/messages/guild.h"
#include "ui/base/number_text.h"
#include "ui/base/player_name.h"
#include "ui/base/text_dialog.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/guild/guild_events.h"

namespace game {

FIELDS(GuildIconItem, btn_check, img_guild_icon);
FIELDS(GuildModifyIconUI, close_button, icon_list, modify_ok_button);
FIELDS(GuildJoinConditionUI, close_button, btn_tip, join_rules, modify_ok_button);
FIELDS(GuildSetting_V2, btn_close, text_guild_name, btn_changeName, btn_in_type_all, btn_in_type_verify,
       btn_in_type_ban, btn_enter);
FIELDS(GuildLevelTipUI, title_text, close_button, guild_person_num_limit, guild_contribution_limit,
       guild_total_contribution);

namespace {

void AskForText(const TextRequest& request, const TextDialog::Ask& ask) {
    HallScreens::Open<TextDialog>([request, ask](TextDialog& dialog) { dialog.OpenToAsk(request, ask); });
}

// Each change sends the whole profile; rules that aren't set get their default.
S2C_GuildInfo Profile() {
    S2C_GuildInfo profile = Store<Guild>().guild_info;
    profile.guild_restrictions_ids = JoinRules::IdsOf(profile.guild_restrictions_ids);
    return profile;
}

}  // namespace

// ---- texts

void GuildModifyNameUI::Open() {
    std::vector<TextRequest::Cost> costs;
    for (const ResourceCountVO& cost : GuildConfigManager::Instance().GetChangeGuildNameNeedResource())
        costs.push_back({cost.type, cost.count});
    const auto rename = [](TextDialog& dialog, const std::string& name) {
        dialog.AskServer(C2S_MESSAGE_TYPE::GUILD_UPDATE_GUILD_NAME, Store<Guild>().Named(name),
                         S2C_MESSAGE_TYPE::GUILD_UPDATE_GUILD_NAME);
    };
    AskForText({.title = TextOf("GUILD_RENAME"),
                .limit = 8,
                .costs = std::move(costs),
                .empty_tip = "SYSTEM_TIPS_234"},
               rename);
}
void GuildModifyDeclareUI::Open() {
    const auto change = [](TextDialog& dialog, const std::string& text) {
        S2C_GuildInfo profile = Profile();
        profile.guild_declare = text;
        dialog.AskServer(C2S_MESSAGE_TYPE::GUILD_UPDATE_DECLARE, Store<Guild>().Changed(profile),
                         S2C_MESSAGE_TYPE::GUILD_UPDATE_DECLARE);
    };
    AskForText({.title = TextOf("GUILD_DECLARE"), .limit = 30, .empty_tip = "SYSTEM_TIPS_200"}, change);
}
void GuildUpdateProclamationUI::Open() {
    const auto proclaim = [](TextDialog& dialog, const std::string& text) {
        dialog.AskServer(C2S_MESSAGE_TYPE::GUILD_UPDATE_PROCLAMATION, Store<Guild>().Proclaimed(text),
                         S2C_MESSAGE_TYPE::GUILD_UPDATE_PROCLAMATION);
    };
    AskForText({.title = TextOf("GUILD_PROCLAIM"), .limit = 60, .empty_tip = "SYSTEM_TIPS_200"}, proclaim);
}

// ---- its emblem

void GuildIconItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_check, [this] { EVENT_DEFINE::CHECK_GUILD_ICON.Raise(guild_icon_); });
    Listen(EVENT_DEFINE::CHECK_GUILD_ICON, Bind<&GuildIconItem::Mark>(this));
}
void GuildIconItem::SetData(const std::string& icon) {
    guild_icon_ = icon;
    SetAddressableRawImage(img_guild_icon, GameUtils::GetGuildIcon(icon));
    const auto* dialog = Object().GetAbove<GuildModifyIconUI>();
    Mark(dialog ? dialog->Selected() : std::string());
}
void GuildIconItem::Mark(const std::string& chosen) {
    btn_check->SetStyle(chosen == guild_icon_ ? Button::Style::Chosen : Button::Style::Row);
}

void GuildModifyIconUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [this] { Object().SetActive(false); });
    Listen(modify_ok_button, Bind<&GuildModifyIconUI::Confirm>(this));
    Listen(EVENT_DEFINE::CHECK_GUILD_ICON,
           Callback<void(const std::string&)>([this](const std::string& icon) { select_icon_ = icon; }));
}
void GuildModifyIconUI::Open() {
    change_.Forget();
    const auto& table = GuildConfigManager::Instance().GetGuildIconConfigVO();
    const Guild& guild = Store<Guild>();
    Object().SetActive(true);
    select_icon_ = guild.HasGuild() ? guild.guild_info.icon : FieldOf(RowAt(table, 0), &GuildIcon::icon);
    std::vector<std::string> icons;
    for (const GuildIcon& row : table) icons.push_back(row.icon);
    FillLater(icon_list, [this, icons] { icon_list->SetData(icons); });
}
void GuildModifyIconUI::Confirm() {
    if (!Store<Guild>().HasGuild()) {
        EVENT_DEFINE::GUILD_ICON_SELECT_FINISH.Raise(select_icon_);
        return Object().SetActive(false);
    }
    S2C_GuildInfo profile = Profile();
    profile.icon = select_icon_;
    LockUntilAnswer(modify_ok_button, {S2C_MESSAGE_TYPE::GUILD_UPDATE_DECLARE});
    change_.Ask(*this, C2S_MESSAGE_TYPE::GUILD_UPDATE_DECLARE, Store<Guild>().Changed(profile),
                S2C_MESSAGE_TYPE::GUILD_UPDATE_DECLARE, [this] { Object().SetActive(false); });
}

// ---- who may join

void GuildJoinConditionUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [this] { Object().SetActive(false); });
    Listen(btn_tip, &GuildJoinConditionUI::OnTip);
    Listen(modify_ok_button, Bind<&GuildJoinConditionUI::Confirm>(this));
}
void GuildJoinConditionUI::Open() {
    change_.Forget();
    const UserGuildVO& guild = Store<Guild>().guild_info;
    Object().SetActive(true);
    join_rules->SetData(guild.join_condition, guild.guild_restrictions_ids);
}
void GuildJoinConditionUI::OnTip() {
    UIUtils::ShowError(TextOf("SYSTEM_TIPS_718"), {}, "SYSTEM_TIPS_26");
}
void GuildJoinConditionUI::Confirm() {
    if (!Store<Guild>().HasGuild()) return Object().SetActive(false);
    S2C_GuildInfo profile = Profile();
    profile.join_condition = join_rules->JoinCondition();
    profile.guild_restrictions_ids = join_rules->Rules();
    LockUntilAnswer(modify_ok_button, {S2C_MESSAGE_TYPE::GUILD_UPDATE_DECLARE});
    change_.Ask(*this, C2S_MESSAGE_TYPE::GUILD_UPDATE_DECLARE, Store<Guild>().Changed(profile),
                S2C_MESSAGE_TYPE::GUILD_UPDATE_DECLARE, [this] { Object().SetActive(false); });
}

void GuildSetting_V2::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GuildSetting_V2::Close>(this));
    Listen(btn_changeName, &GuildModifyNameUI::Open);
    Listen(btn_enter, Bind<&GuildSetting_V2::Confirm>(this));
    Listen(EVENT_DEFINE::UPDATE_GUILD_INFO, Bind<&GuildSetting_V2::SetData>(this));
    for (int32_t place = 0; place < 3; ++place) {
        const Widget<Toggle> toggle = Toggles()[static_cast<size_t>(place)];
        // The chosen toggle stays on when it's touched again.
        Listen(toggle, Callback<void(bool)>([this, place](bool) { Choose(place); }));
    }
}
void GuildSetting_V2::Open() {
    Object().SetActive(true);
    SetData();
}
void GuildSetting_V2::SetData() {
    ShowPlayerName(text_guild_name, Store<Guild>().guild_info.guild_name);
    Choose(Store<Guild>().guild_info.join_condition - 1);
}
void GuildSetting_V2::Choose(int32_t place) {
    int32_t next = 0;
    for (const Widget<Toggle>& toggle : Toggles()) toggle->SetOnSilently(next++ == place);
}
int32_t GuildSetting_V2::GetInTypeToggle() const {
    const std::array<Widget<Toggle>, 3> toggles = Toggles();
    const auto on = std::ranges::find_if(toggles, [](const Widget<Toggle>& toggle) { return toggle->On(); });
    return on == toggles.end() ? 0 : static_cast<int32_t>(on - toggles.begin());
}
void GuildSetting_V2::Confirm() {
    S2C_GuildInfo profile = Profile();
    profile.join_condition = GetInTypeToggle() + 1;
    LockUntilAnswer(btn_enter, {S2C_MESSAGE_TYPE::GUILD_UPDATE_DECLARE});
    Server::Send(C2S_MESSAGE_TYPE::GUILD_UPDATE_DECLARE, Store<Guild>().Changed(profile));
}

// ---- its level

void GuildLevelTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&GuildLevelTipUI::Close>(this));
}
void GuildLevelTipUI::Open() {
    const UserGuildVO& guild = Store<Guild>().guild_info;
    const GuildConfigVO& table = GuildConfigManager::Instance().GetGuildConfigVO();
    const GuildInfo* next = NearestRow(table.guild_info, guild.level);
    Object().SetActive(true);
    title_text->SetValue(
        TextOf(RowAt(table.guild_info, guild.level) ? "GUILD_NEXT_LEVEL" : "SYSTEM_TIPS_231"));
    guild_person_num_limit->SetValue(std::to_string(FieldOf(next, &GuildInfo::guild_pop)));
    guild_contribution_limit->SetValue(
        std::to_string(FieldOf(next, &GuildInfo::guild_contribute_daily_limit)));
    ShowNumber(guild_total_contribution, guild.contribution);
}

}  // namespace game
