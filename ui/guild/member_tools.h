#pragma once

#include <array>
#include <cstdint>

#include "config/constants/guild_title.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/rewards/currency_item.h"

namespace game {

struct UserGuildMemberVO;

// What the player may do about another member: give him a title, or expel him.
class GuildManageMember_V2 : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const UserGuildMemberVO& member);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<Text> member_name, job_title;
    Widget<Toggle> toggle_be_member, toggle_be_elder, toggle_be_leader;
    Widget<Button> btn_kick_out, btn_send;

  private:
    struct Choice;
    std::array<Choice, 3> Choices() const;
    void Reset();
    void TakeMembers();
    void Choose(GuildTitle title, bool is_on);
    void CloseAndSend();
    void KickOut();
    void Lock();

    int32_t player_ = 0;  // the member may leave the guild at any time
    int32_t title_ = 0;
};

// Buys more room for members.
class GuildMemberExpandUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close;
    Widget<Text> currentMemberText, nextMemberText;
    Widget<CurrencyItem> currentDiamondText, curCost;
    Widget<Button> modify_ok_button;

  private:
    void SetData();
    void ModifyOkButtonClick();
    void UnLockClick() { modify_ok_button->SetInteractable(true); }
};

}  // namespace game
