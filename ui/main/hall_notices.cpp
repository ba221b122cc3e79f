#include "ui/main/hall_notices.h"

#include <string>

#include "app/chat/chat_sender.h"
#include "app/stores/people/friends.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "ui/base/player_name.h"
#include "ui/main/hall_events.h"

namespace game {

FIELDS(NewsTipUI, tips, btn_open, btn_close);
FIELDS(OnlineRemindUI, iconItem, player_name, chat_button, close_button);
FIELDS(MainBattleUI, messageTipUI, visitorTipUI, fansTipUI, online_remind_ui);

// ---- news

struct NewsTipUI::News {
    std::string_view text;
    tolvi::Event<> page;  // leads there
    size_t (*count)();
    void (*forget)();
};
const NewsTipUI::News NewsTipUI::messages = {"SYSTEM_TIPS_177", EVENT_DEFINE::JUMP_TO_MESSAGE,
                                             []() { return Store<Friends>().message_leave_ids.Count(); },
                                             []() { Store<Friends>().message_leave_ids.Clear(); }};
const NewsTipUI::News NewsTipUI::visitors = {"SYSTEM_TIPS_176", EVENT_DEFINE::JUMP_TO_VISITOR,
                                             []() { return Store<Friends>().visitor_session_ids.Count(); },
                                             []() { Store<Friends>().visitor_session_ids.Clear(); }};
const NewsTipUI::News NewsTipUI::fans = {"SYSTEM_TIPS_179", EVENT_DEFINE::JUMP_TO_FANS,
                                         []() { return Store<Friends>().fan_session_ids.Count(); },
                                         []() { Store<Friends>().fan_session_ids.Clear(); }};

void NewsTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_open, Bind<&NewsTipUI::OpenPage>(this));
    btn_open.SetActive(news_.page.IsHeard());
    Listen(btn_close, Bind<&NewsTipUI::Close>(this));
}

void NewsTipUI::Follow() {
    const size_t count = news_.count();
    if (count == told_) return;
    told_ = count;
    Object().SetActive(count > 0);
    tips->SetValue(TextOf(news_.text, {std::to_string(count)}));
}

void NewsTipUI::Close() {
    Object().SetActive(false);
    news_.forget();
}

// The page shows which entries are new, and clears them.
void NewsTipUI::OpenPage() {
    Object().SetActive(false);
    news_.page.Raise();
}

// ---- friends

void OnlineRemindUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(chat_button, [this] { AskToChat(card_); });
    Listen(close_button, Bind<&OnlineRemindUI::Close>(this));
}

void OnlineRemindUI::OnStep() {
    close_time_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (close_time_ <= 0) Close();
}

void OnlineRemindUI::Open(const S2C_OnlineRemind& remind) {
    card_ = CardOf(remind);
    iconItem->SetData(card_);
    ShowPlayerName(player_name, remind.name);
    close_time_ = 5;
    Object().SetActive(true);
}

void OnlineRemindUI::Close() {
    Object().SetActive(false);
}

// ---- all of them

void MainBattleUI::OnShow() {
    BasicUIScreen::OnShow();
    online_remind_ui->Close();
    messageTipUI->Renew();
    visitorTipUI->Renew();
    fansTipUI->Renew();
    Listen(S2C_MESSAGE_TYPE::PUSH_ONLINE_REMIND,
           [this](const S2C_OnlineRemind& remind) { online_remind_ui->Open(remind); });
}

void MainBattleUI::OnStep() {
    messageTipUI->Follow();
    visitorTipUI->Follow();
    fansTipUI->Follow();
}

}  // namespace game
