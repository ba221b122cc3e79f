#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/input_field.h"
#include "ui/guild/guild_banner.h"
#include "ui/guild/guild_dialogs.h"
#include "ui/rewards/currency_item.h"

namespace game {

// The form for a new guild.
class GuildCreate_V3 : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetGuildIcon(const std::string& icon);

    Widget<GuildBanner> guild_banner;  // the banner as it will look
    Widget<Picture> img_guild_icon;
    Widget<Text> banner_name;
    Widget<Button> btn_guild_icon;
    Widget<engine::InputField> guild_name, guild_recruitment_anifesto;
    Widget<Text> anifesroNum;  // how much more he can write
    Widget<JoinRulesForm> join_rules;
    Widget<Text> viplevelText;
    Widget<CurrencyItem> costItem, restop;  // the price, and how much of that the player has
    Widget<Button> btn_creat_guild;
    Widget<GuildModifyIconUI> modifyIconUI;

  private:
    void SetCreatGuildButton();
    void inputChangeValue(const std::string& text);
    // Why the guild can't be founded, as the key of a text and that of its title; nothing when it can.
    std::string WhyNot() const;
    void CreatGuild();
    void Create();

    std::string guild_icon_;
    int32_t unlock_level_ = 0;  // of nobles
};

}  // namespace game
