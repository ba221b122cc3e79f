#include "app/chat/chat_cd_time.h"
#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_states.h"
#include "app/feature.h"
#include "net/chat_socket_manager.h"
#include "net/messages/chat.h"
#include "net/messages/guild.h"
#include "net/messages/heroes.h"
#include "ui/battle/chat/chat_events.h"
#include "ui/battle/notices/notice_events.h"

namespace game {

namespace {

void BannedByUser(const S2C_ChatBannedByUser& told) {
    ChatDataManager::Instance().SetBannedByUser(told.session_id, told.is_banned);
}

void AddTip(BattleTipsInfo info) {
    ChatDataManager::Instance().SystemTip(info);
}
void AddPhrase(std::string text, int32_t session_id, bool is_only_txt, int32_t emoji_id) {
    ChatDataManager::Instance().QuickChatMessageToChat(std::move(text), session_id, is_only_txt, emoji_id);
}

void Forget() {
    ChatDataManager::Instance().Clear();
}
void Step() {
    ChatSocketManager::Instance().MainThreadUpdate(
        [](const S2C_MessageChatVO& message) { ChatDataManager::Instance().TakeMessage(message); });
    ChatDataManager::Instance().SaveChanges();
    RedpackStates::Instance().Update();
    DispatchStates::Instance().Update();
}

constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::BANNED_BY_USER, BannedByUser>(),
    On<S2C_MESSAGE_TYPE::RED_PACKET_STATE, &RedpackStates::OnGetRedPackState>(),
    On<S2C_MESSAGE_TYPE::HERO_DISPATCH_STATE, &DispatchStates::OnGetDispatchState>(),
};
constexpr EventRow events[] = {
    When<EVENT_DEFINE::BATTLE_TIPS, AddTip>(),
    When<EVENT_DEFINE::QUICK_MESSAGE_TO_CHAT, AddPhrase>(),
};
constexpr StoreRow stores[] = {
    StoreOf<ChatDataManager>(Forget),
    {.each_login = Forget},  // which tells where the server is now
    StoreOf<ChatCDTime>(),
    StoreOf<RedpackStates, RedpackStates::Told>(),
    StoreOf<DispatchStates, DispatchStates::Told>(),
};
constexpr void (*steps[])() = {Step};

}  // namespace

namespace features {
extern const Feature chat{.handlers = handlers, .stores = stores, .events = events, .steps = steps};
}

}  // namespace game
