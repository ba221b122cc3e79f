#include "app/feature.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/store.h"
#include "battle/loop/battle_user_db_manager.h"
#include "ui/battle/chat/user_emoji_list_ui.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/notices/notice_events.h"

namespace game {

namespace {

void ShowTalk(UserQuickChatEmojiShowUI& screen) {
    constexpr int32_t thanks = 1400003;
    const std::vector<int32_t>& seats = BattleUserDBManager::Instance().userDB.sites;
    if (seats.empty()) return;
    screen.GetItemBySessionid(seats.back())->ShowAnimation(seats.back(), thanks);
    EVENT_DEFINE::SEND_MESSAGE_QUICK_CHAT.Raise("我店里有云中子，快来买",
                                                BattleUserDBManager::Instance().current_session_id);
}
void ShowEmojis(UserEmojiListUI& screen) {
    Store<Offers>().pvp_emoji_config_manual_list = {1400001, 1400002, 1400003, 1400004};
    screen.SetEmojiList();
}
constexpr TrialRow trials[] = {
    Trial<UserQuickChatEmojiShowUI, ShowTalk>("pvp/quick_chat", "pvp_won"),
    Trial<UserEmojiListUI, ShowEmojis>("pvp/emojis", "pvp_won"),
};

}  // namespace

namespace features {
extern const Feature battle_chat{.trials = trials};
}

}  // namespace game
