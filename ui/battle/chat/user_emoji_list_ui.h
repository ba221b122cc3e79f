#pragma once

#include <array>
#include <cstdint>

#include "ui/battle/chat/quick_chat_battle_list_ui.h"

namespace game {

// An emoji; a touch sends it.
class EmojiSendItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t emoji_id);  // 0: none
    void SetCd(bool is_cd) { is_cd_ = is_cd; }

    Widget<Button> send_button;
    Widget<Picture> icon;
    Widget<Text> text_num;  // of those that are used up

  private:
    void Send();

    int32_t emoji_id_ = 0;
    bool is_cd_ = false;
};

// The emojis and phrases that the player has chosen for his battles.
class UserEmojiListUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetEmojiList();
    void SetMessageList() { quickChatListUI->SetMessageList(); }
    // Shows a page; 0: emojis, 1: phrases.
    void SetPage(int32_t page);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_emoji, btn_quick_chat, btn_edit, btn_close;
    Widget<SceneObject> emoji_obj;
    std::array<Widget<EmojiSendItem>, 6> emoji_send_list;
    Widget<QuickChatBattleListUI> quickChatListUI;

  private:
    void RefreshCDState(bool is_cd);
    void EndCD() { RefreshCDState(false); }
};

}  // namespace game
