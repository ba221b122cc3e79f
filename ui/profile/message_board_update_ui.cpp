#include "ui/profile/message_board_update_ui.h"

#include "app/stores/server.h"
#include "app/text/player_texts.h"
#include "base/string_data.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "engine/templates/fields.h"
#include "net/messages/profile.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(MessageBoardUpdateUI, input_message, numText, btn_ok, btn_close, MaxNum);

void MessageBoardUpdateUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&MessageBoardUpdateUI::Close>(this));
    Listen(btn_ok, Bind<&MessageBoardUpdateUI::ModifOk>(this));
    Listen(input_message, Bind<&MessageBoardUpdateUI::inputEndValue>(this));
}

void MessageBoardUpdateUI::Open(const std::string& introduction) {
    Object().SetActive(true);
    input_message->SetLimit(MaxNum);
    input_message->SetValueSilently(PlayerTexts::IsTold(introduction) ? introduction : "");
    input_message->Focus();
    inputEndValue(input_message->Value());
}

// Shows how many characters are left.
void MessageBoardUpdateUI::inputEndValue(const std::string& value) {
    const auto length = static_cast<int32_t>(engine::Utf16Units(value));
    numText->SetValue(engine::Concat(MaxNum - length, '/', MaxNum));
}

void MessageBoardUpdateUI::ModifOk() {
    const std::string text = input_message->Value();
    if (text.empty()) return UIUtils::ShowTip("SYSTEM_TIPS_200");
    if (tolvi::StringData::Instance().CheckHasBadWord(text)) return UIUtils::ShowTip("SYSTEM_TIPS_94");
    Modifyed(text);
}

void MessageBoardUpdateUI::Modifyed(const std::string& text) {
    Server::Send(C2S_MESSAGE_TYPE::USER_UPDATE_INTRODUCTION, {.introduction = text});
    Close();
}

}  // namespace game
