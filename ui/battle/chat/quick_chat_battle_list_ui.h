#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "ui/battle/chat/quick_chat_ui.h"

namespace game {

// A phrase that the player can say now.
class QuickChatBattleItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const std::string& message_id, int32_t index, bool is_cd);
    void SetCDData(bool is_cd) { is_cd_ing_ = is_cd; }

    Widget<Button> choose_button;

  private:
    void ChooseClick() const;

    std::string message_id_;  // the key of its text
    int32_t index_ = 0;       // the phrase's number
    bool is_cd_ing_ = false;
};

// The phrases that the player has chosen for his battles. After each there is a pause until the next.
class QuickChatBattleListUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetMessageList();
    void Close() { Object().SetActive(false); }

    std::array<Widget<QuickChatBattleItem>, QuickChatUI::slots> items;

  private:
    void SetCD(bool is_cd);
    void EndCD() { SetCD(false); }

    bool is_cd_ing_ = false;
};

}  // namespace game
