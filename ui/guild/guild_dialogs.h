#pragma once

#include <array>
#include <string>

#include "app/stores/question.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/message_dialogs.h"
#include "ui/guild/join_rules.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Dialogs with which the leader and the elders change their guild. The TextDialog of the hall asks for texts.
// The store keeps a change once the server has agreed; after a refusal the dialog stays open.
struct GuildModifyNameUI {
    static void Open();
};
struct GuildModifyDeclareUI {
    static void Open();
};
struct GuildUpdateProclamationUI {
    static void Open();
};
using DialogUI = MainConfirmUI;  // whether he really wants to leave

// An emblem to choose. While a guild is being founded, an event tells the choice.
class GuildIconItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void SetData(const std::string& icon);

    Widget<Button> btn_check;
    Widget<Picture> img_guild_icon;

  private:
    void Mark(const std::string& chosen);

    std::string guild_icon_;
};
struct GuildIconGridAdapter : GridOf<std::string, GuildIconItem> {};
class GuildModifyIconUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void Open();
    const std::string& Selected() const { return select_icon_; }

    Widget<Button> close_button;
    Widget<GuildIconGridAdapter> icon_list;
    Widget<Button> modify_ok_button;

  private:
    void Confirm();

    std::string select_icon_;
    Question change_{Question::IfLost::Forget};
};

// The rules for joining the guild.
class GuildJoinConditionUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void Open();
    static void OnTip();

    Widget<Button> close_button, btn_tip;
    Widget<JoinRulesForm> join_rules;
    Widget<Button> modify_ok_button;

  private:
    void Confirm();

    Question change_{Question::IfLost::Forget};
};

// The guild's name and way to join, on a small panel.
class GuildSetting_V2 : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void Open();
    void Close() { Object().SetActive(false); }
    int32_t GetInTypeToggle() const;

    Widget<Button> btn_close;
    Widget<Text> text_guild_name;
    Widget<Button> btn_changeName;
    Widget<Toggle> btn_in_type_all, btn_in_type_verify, btn_in_type_ban;
    Widget<Button> btn_enter;

  private:
    std::array<Widget<Toggle>, 3> Toggles() const {
        return {btn_in_type_all, btn_in_type_verify, btn_in_type_ban};
    }
    void SetData();
    void Choose(int32_t place);
    void Confirm();
};

// Tells what the next level of the guild allows, or the highest one.
class GuildLevelTipUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Text> title_text;
    Widget<Text> guild_person_num_limit, guild_contribution_limit, guild_total_contribution;
    Widget<Button> close_button;
};

}  // namespace game
