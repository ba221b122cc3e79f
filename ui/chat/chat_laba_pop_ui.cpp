#include "ui/chat/chat_laba_pop_ui.h"

#include <utility>

#include "app/chat/chat_sender.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "engine/templates/fields.h"
#include "net/messages/chat.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(ChatLabaPopUI, res_text, msg_text, text_num, btn_cancel, btn_ok);

namespace {

constexpr int32_t trumpet = 100013;  // an item
constexpr int longest = 20;

}  // namespace

void ChatLabaPopUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(btn_cancel, Bind<&ChatLabaPopUI::Close>(this));
    Listen(btn_ok, Bind<&ChatLabaPopUI::OkClick>(this));
    Listen(msg_text, Bind<&ChatLabaPopUI::InputEndValue>(this));
    Listen(S2C_MESSAGE_TYPE::USE_SMALL_HORN, Bind<&ChatLabaPopUI::GetHornData>(this));
    Listen(EVENT_DEFINE::ITEM_REFRESHUI, Bind<&ChatLabaPopUI::CountAgain>(this));
}

void ChatLabaPopUI::Open() {
    Object().SetActive(true);
    owned_ = 0;
    CountAgain();
    msg_text->SetLimit(longest);
    msg_text->SetValueSilently("");
    msg_text->Focus();
    InputEndValue("");
}

// With one less, everybody has read the line, though a lost connection may have taken the answer with it.
void ChatLabaPopUI::CountAgain() {
    const int32_t before = std::exchange(owned_, Store<Backpack>().GetItemNumByConfigyID(trumpet));
    res_text->SetValue(std::to_string(owned_));
    if (owned_ < before) Close();
}

// Makes one line of it, whatever the player has pasted, with blanks as wide as characters.
void ChatLabaPopUI::InputEndValue(const std::string& typed) {
    curValue_.clear();
    for (const char sign : typed) {
        if (sign == ' ') {
            curValue_ += "\u3000";
        } else if (sign != '\n' && sign != '\r') {
            curValue_ += sign;
        }
    }
    text_num->SetValue(engine::Concat(engine::Utf16Units(curValue_), '/', longest));
}

void ChatLabaPopUI::OkClick() {
    if (curValue_.empty()) return UIUtils::ShowTip("CHAT_EMPTY_MESSAGE");
    const std::string why_not = ChatSender::WhyNot({.page = ChatChannelType::Chat_Channel_World});
    if (!why_not.empty()) return UIUtils::ShowTip(why_not);
    if (Store<Backpack>().GetItemNumByConfigyID(trumpet) < 1) return UIUtils::ShowTip("KEY_ERROR_2047");
    Server::Send(C2S_MESSAGE_TYPE::USE_SMALL_HORN, {.use_item_id = trumpet, .text_content = curValue_});
    LockUntilAnswer(btn_ok, {S2C_MESSAGE_TYPE::USE_SMALL_HORN});
}

// When the server refuses the text, the panel stays open, so that the player can change it.
void ChatLabaPopUI::GetHornData(const S2C_Lobby_Error& answer) {
    answer.error_code == 0 ? Close() : UIUtils::ShowRefusal(answer);
}

}  // namespace game
