#include "ui/chat/chat_emoji_ui.h"

#include <string>
#include <utility>
#include <vector>

#include "app/chat/chat_events.h"
#include "config/managers/items/emoji_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"

namespace game {

FIELDS(ChatEmojiTagItem, ok_button, rawImage);
FIELDS(ChatEmojiItem, rawImage, choose_button);
FIELDS(ChatEmojiUI, close_button, tagItem, emojiPageUI);

void ChatEmojiItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] {
        if (auto* picker = Object().GetAbove<ChatEmojiUI>(); picker && emoji_) picker->SelectIcon(*emoji_);
    });
}
void ChatEmojiItem::SetData(const EmojiGifVO* emoji) {
    emoji_ = emoji;
    ShowAsset(rawImage, emoji->preview);
}

void ChatEmojiUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&ChatEmojiUI::Close>(this));
    Listen(EVENT_DEFINE::REFRESH_CHAT_EMOJI_TAG, Bind<&ChatEmojiUI::SetTagItem>(this));
    SetTagItem(0);
}

void ChatEmojiUI::SetTagItem(int32_t page) {
    std::vector<std::string> icons;
    for (const EmojiDataVO& about : EmojiConfigManager::Instance().GetEmojiConfigData())
        icons.push_back(about.icon);
    tags_.Show(tagItem, icons, [page](ChatEmojiTagItem& tag, const std::string& icon, int place) {
        ShowAsset(tag.rawImage, icon);
        tag.ok_button->SetStyle(place == page ? Button::Style::Chosen : Button::Style::Row);
        tag.ok_button->clicked.Clear();
        tag.ok_button->clicked.Add([place] { EVENT_DEFINE::REFRESH_CHAT_EMOJI_TAG.Raise(place); });
    });
    FillLater(
        emojiPageUI,
        [this, page] {
            std::vector<const EmojiGifVO*> emojis;
            if (const EmojiDataVO* about = EmojiConfigManager::Instance().GetEmojiPageConfigData(page)) {
                for (const EmojiGifVO& emoji : about->emoji_list) emojis.push_back(&emoji);
            }
            emojiPageUI->SetData(std::move(emojis));
        },
        Then::ToStart);
}

void ChatEmojiUI::SelectIcon(const EmojiGifVO& emoji) {
    if (const auto then = chosen) then(emoji);
}

}  // namespace game
