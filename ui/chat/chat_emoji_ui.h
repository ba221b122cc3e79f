#pragma once

#include <cstdint>

#include "config/records/resources.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A tab for a page of emojis.
class ChatEmojiTagItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<Button> ok_button;
    Widget<Picture> rawImage;
};

class ChatEmojiItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const EmojiGifVO* emoji);

    Widget<Picture> rawImage;
    Widget<Button> choose_button;

  private:
    const EmojiGifVO* emoji_ = nullptr;
};
struct ChatEmojiPageUI : GridOf<const EmojiGifVO*, ChatEmojiItem> {};

// The emojis for the chat.
class ChatEmojiUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    // Called with the emoji that the player has chosen; the panel closes then.
    Callback<void(const EmojiGifVO& emoji)> chosen;
    void SelectIcon(const EmojiGifVO& emoji);

    Widget<Button> close_button;
    engine::Template<ChatEmojiTagItem> tagItem;
    Widget<ChatEmojiPageUI> emojiPageUI;

  private:
    void SetTagItem(int32_t page);

    RowPool<ChatEmojiTagItem> tags_;
};

}  // namespace game
