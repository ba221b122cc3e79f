#include "ui/chat/chat_calls_ui.h"

#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_events.h"
#include "engine/templates/fields.h"
#include "ui/chat/line_texts.h"

namespace game {

FIELDS(ChatCallsUI, pageUI);

void ChatCallsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::REFRESH_ALL_CHAT, Bind<&ChatCallsUI::RefreshChat>(this));
}

void ChatCallsUI::Open(ChatChannelType calls) {
    calls_ = calls;
    has_news_ = is_empty_ = true;
    Object().SetActive(true);
}

void ChatCallsUI::OnStep() {
    BasicUIScreen::OnStep();
    if (!has_news_ || !pageUI->IsReady()) return;
    has_news_ = false;
    pageUI->SetEmptyText(LineTexts::Nothing(calls_));
    const auto& lines = ChatDataManager::Instance().GetChatListOfType(calls_);
    std::exchange(is_empty_, false) ? pageUI->Show(lines) : pageUI->Follow(lines);
}

}  // namespace game
