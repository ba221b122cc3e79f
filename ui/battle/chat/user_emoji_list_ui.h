#pragma once

#include <array>
#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Says something without words.
class EmojiSendItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t emoji_id);  // 0: none
    void SetCd(bool is_cd) { is_cd_ = is_cd; }

    Widget<Button> send_button;
    Widget<Picture> icon;

  private:
    void Send();

    int32_t emoji_id_ = 0;
    bool is_cd_ = false;
};

// The emojis that the player has chosen for his battles.
class UserEmojiListUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetEmojiList();
    // 0: emojis, 1: phrases.
    void SetPage(int32_t page);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_emoji, btn_quick_chat, btn_close;
    Widget<SceneObject> emoji_obj, quick_chat_obj;
    std::array<Widget<EmojiSendItem>, 6> emoji_send_list;

  private:
    void RefreshCDState(bool is_cd);
    void EndCD() { RefreshCDState(false); }
};

}  // namespace game
