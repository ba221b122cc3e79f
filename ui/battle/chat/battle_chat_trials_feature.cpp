// For --screen: what players say to each other in battles.
#include "app/feature.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "ui/battle/chat/chat_events.h"
#include "ui/battle/chat/quick_chat_message_ui.h"
#include "ui/battle/chat/user_emoji_list_ui.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/hud/player_info_ui.h"
#include "ui/battle/notices/final_damage_ui.h"
#include "ui/battle/shops/wish_list_ui.h"

namespace game {

namespace {

void ShowTalk(UserQuickChatEmojiShowUI& screen) {
    constexpr int32_t thanks = 1400003;
    const int32_t me = BattleUserDBManager::Instance().current_session_id;
    screen.GetItemBySessionid(me)->ShowAnimation(me, thanks);
}
void ShowMessages(QuickChatMessageUI& screen) {
    int32_t phrase = 0;
    for (const int32_t player : BattleUserDBManager::Instance().userDB.sites) {
        if (const PlayerInGameVO* mate = PlayerInGameManager::GetPlayer(player))
            screen.AddMessageById(mate->name, ++phrase, player);
    }
}
void ShowEmojis(UserEmojiListUI& screen) {
    constexpr int32_t fireworks = 100701;
    Store<Offers>().gve_emoji_config_manual_list = {1400001, 1400002, 1400003, 1400012};
    Store<Backpack>().UpdatePackageBase({.item_package = {{.pid = fireworks, .num = 3}}});
    screen.SetEmojiList();
}
void ShowPlayers(BattleUI& hud) {
    hud.player_info_ui->Open();
    hud.final_damage_ui->Open(150);
}
// Opens the screen again, with the phrases of a new player.
void ShowMyPhrases(QuickChatUI& screen) {
    UserDBManager::Instance().LoadQuickChatData();
    screen.Close();
    screen.Open();
    screen.EditClick();
    EVENT_DEFINE::QUICK_CHAT_REMOVE.Raise(UserDBManager::Instance().quick_chat_list[3]);
}
void ShowPhrases(UserEmojiListUI& screen) {
    UserDBManager::Instance().LoadQuickChatData();
    screen.SetMessageList();
    screen.SetPage(1);
}
void ShowWishes(BattleUI& hud) {
    hud.wishListUI->Open();
}

constexpr TrialRow trials[] = {
    Trial<UserQuickChatEmojiShowUI, ShowTalk>("gve/quick_chat", "gve_won"),
    Trial<QuickChatMessageUI, ShowMessages>("gve/quickChatMessageUI", "gve_robots"),
    Trial<BattleUI>("gve/mates", "gve_robots"),
    Trial<BattleUI, ShowPlayers>("gve/player_info_ui", "gve_robots"),
    Trial<BattleUI, ShowPlayers>("pvp/player_info_ui", "pvp_robots"),
    Trial<UserEmojiListUI, ShowEmojis>("gve/emojis", "gve_won"),
    Trial<UserEmojiListUI, ShowPhrases>("gve/phrases", "gve_won"),
    Trial<BattleUI, ShowWishes>("gve/wishes", "workshop"),
    Trial<QuickChatUI, ShowMyPhrases>("gve/quickChatUI", "gve_won"),
};

}  // namespace

namespace features {
extern const Feature battle_chat_trials{.trials = trials};
}

}  // namespace game
