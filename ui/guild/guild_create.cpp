#include "ui/guild/guild_create.h"

#include <algorithm>

#include "app/stores/belongings/backpack.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "config/managers/lobby/guild_rules.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "net/messages/guild.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/guild_events.h"
#include "ui/rewards/resources_cost_tip_ui.h"

namespace game {

FIELDS(GuildCreate_V3, guild_banner, img_guild_icon, banner_name, btn_guild_icon, guild_name,
       guild_recruitment_anifesto, anifesroNum, join_rules, viplevelText, costItem, restop, btn_creat_guild,
       modifyIconUI);

namespace {

constexpr int32_t longest_declaration = 30;  // in UTF-16 units

const ResourceCountVO* Cost() {
    return RowAt(GuildConfigManager::Instance().GetCreatGuildNeedResource(), 0);
}

}  // namespace

void GuildCreate_V3::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_creat_guild, Bind<&GuildCreate_V3::CreatGuild>(this));
    Listen(btn_guild_icon, [this] { modifyIconUI->Open(); });
    Listen(guild_name, Callback<void(const std::string&)>(
                           [this](const std::string& name) { banner_name->SetValue(name); }));
    Listen(guild_recruitment_anifesto, Bind<&GuildCreate_V3::inputChangeValue>(this));
    Listen(EVENT_DEFINE::GUILD_ICON_SELECT_FINISH, Bind<&GuildCreate_V3::SetGuildIcon>(this));
    modifyIconUI.SetActive(false);
}

void GuildCreate_V3::Open() {
    constexpr int longest_name = 8;
    Object().SetActive(true);
    unlock_level_ = GuildRules::NobleLevelOfFounders(ShopConfigManager::Instance().GetMoneyRewards());
    SetCreatGuildButton();
    guild_name->SetLimit(longest_name);
    guild_name->SetValueSilently("");
    banner_name->SetValue("");
    guild_recruitment_anifesto->SetLimit(longest_declaration);
    guild_recruitment_anifesto->SetValueSilently("");
    inputChangeValue("");
    join_rules->SetData(1, {});
    SetGuildIcon(FieldOf(RowAt(GuildConfigManager::Instance().GetGuildIconConfigVO(), 0), &GuildIcon::icon));
}

void GuildCreate_V3::SetGuildIcon(const std::string& icon) {
    guild_icon_ = icon;
    SetAddressableRawImage(img_guild_icon, GameUtils::GetGuildIcon(icon));
}

void GuildCreate_V3::SetCreatGuildButton() {
    viplevelText->SetValue(TextOf("SYSTEM_TIPS_127", {std::to_string(unlock_level_)}));
    const ResourceCountVO* cost = Cost();
    costItem.SetActive(cost != nullptr);
    restop.SetActive(cost != nullptr);
    if (!cost) return;
    costItem->SetCostDataWithOut(*cost, false);
    restop->SetHasData(cost->type, false);
}

void GuildCreate_V3::inputChangeValue(const std::string& text) {
    const auto length = static_cast<int32_t>(engine::Utf16Units(text));
    anifesroNum->SetValue(engine::Concat(longest_declaration - length, "/", longest_declaration));
}

std::string GuildCreate_V3::WhyNot() const {
    const auto& texts = tolvi::StringData::Instance();
    const std::string name = guild_name->Value(), declaration = guild_recruitment_anifesto->Value();
    if (name.empty()) return "SYSTEM_TIPS_234";
    if (texts.CheckHasBadWord(name)) return "SYSTEM_TIPS_235";
    if (declaration.empty()) return "SYSTEM_TIPS_232";
    if (texts.CheckHasBadWord(declaration)) return "SYSTEM_TIPS_233";
    return "";
}

void GuildCreate_V3::CreatGuild() {
    if (const std::string why_not = WhyNot(); !why_not.empty())
        return UIUtils::ShowError(TextOf(why_not), {}, "SYSTEM_TIPS_26");
    if (Store<UserCurrentDBVO>().noble_level < unlock_level_)
        return UIUtils::ShowError(TextOf("KEY_ERROR_9618"));
    constexpr auto premium = static_cast<int32_t>(UserResourcesType::gou_yu);
    constexpr auto brick = static_cast<int32_t>(UserResourcesType::brick);
    const ResourceCountVO* cost = Cost();
    const bool is_enough = !cost || Store<Backpack>().CurrentResIsEnough(*cost);
    if (!is_enough && cost->type == premium) return ResourcesCostTipUI::ShowEnoughTips();
    if (!is_enough && cost->type == brick)
        return ResourcesCostTipUI::ShowTips(*cost, Bind<&GuildCreate_V3::Create>(this));
    Create();
}

void GuildCreate_V3::Create() {
    LockUntilAnswer(btn_creat_guild, {S2C_MESSAGE_TYPE::GUILD_CREATE_GUILD});
    Server::Send(C2S_MESSAGE_TYPE::GUILD_CREAT_GUILD, {.guild_name = guild_name->Value(),
                                                       .guild_declare = guild_recruitment_anifesto->Value(),
                                                       .guild_icon = guild_icon_,
                                                       .join_condition = join_rules->JoinCondition(),
                                                       .guild_restrictions_ids = join_rules->Rules()});
}

}  // namespace game
