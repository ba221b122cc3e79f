#include "app/text/text_of.h"
#include "battle/commands/chatter.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/chat/quick_chat_ui.h"
#include "ui/battle/chat/user_emoji_list_ui.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/equipment/pvp_drop_equipment_ui.h"

namespace game {
namespace {

TEST_F(WorkshopTest, APhraseIsSaidToTheMates) {
    UserDBManager& user = UserDBManager::Instance();
    user.LoadQuickChatData();
    const std::vector<std::string> before = user.quick_chat_list;
    ASSERT_EQ(before.size(), QuickChatUI::slots);
    const QuickChatUI& editor = *Hud().quickChatUI;
    Hud().quickChatUI->Open();
    Press(editor.btn_edit);
    Press(editor.edit_item_list[1]->btn_close);
    WaitForNextTap();  // in the same place
    Press(editor.edit_item_list[1]->btn_write);
    EXPECT_TRUE(editor.edit_item_list[1]->btn_write.Active()) << "nothing was chosen for it";
    GoOn();
    const auto* offered = RowIn<QuickChatItem>(editor.gridAdapter->Object());
    ASSERT_TRUE(offered);
    Press(offered->btn_select);
    const std::string chosen = editor.Selected();
    Press(editor.edit_item_list[1]->btn_write);
    Press(editor.edit_item_list[2]->btn_close);
    EXPECT_EQ(user.quick_chat_list, before) << "until he saves it";
    Press(editor.btn_edit_ok);
    std::vector<std::string> wanted = before;
    wanted[1] = chosen;
    wanted.erase(wanted.begin() + 2);
    EXPECT_EQ(user.quick_chat_list, wanted);
    WaitForNextTap();
    Press(editor.btn_edit);
    Press(editor.edit_item_list[0]->btn_close);
    Press(editor.btn_edit_cancel);
    EXPECT_EQ(editor.edit_item_list[0]->message_text->Value(), TextOf(wanted[0]));
    Hud().quickChatUI->Close();

    Hud().userEmojiListUI.SetActive(true);
    Press(Hud().userEmojiListUI->btn_quick_chat);
    Press(Hud().userEmojiListUI->quickChatListUI->items[1]->choose_button);
    GoOn();
    const auto own = Hud().userEmojiShowUI->GetItemBySessionid(Me().session_id);
    ASSERT_TRUE(own->quickChatDialogItem->dialog_gob.Active());
    EXPECT_EQ(own->quickChatDialogItem->dialog_text->Value(), TextOf(chosen));
}

TEST_F(WorkshopTest, PanelsOpenInFrontOfThePlayers) {
    ASSERT_TRUE(Hud().userEmojiShowUI.Active());
    const auto place = [](const auto& view) { return view->Object().SiblingIndex(); };
    EXPECT_LT(place(Hud().userEmojiShowUI), place(Hud().pvpDropEquipment));
}

TEST_F(DuelTest, WhoFightsADuelIsThere) {
    const auto players = RowsIn<UserQuickChatEmojiShowItemUI>(BattleHud::Current()->Object());
    ASSERT_FALSE(players.empty());
    for (const auto* player : players) EXPECT_FALSE(player->offline_gob.Active());
}

TEST_F(DuelTest, AnOpponentIsNotHeard) {
    constexpr int32_t some_phrase = 1;
    const auto players = RowsIn<UserQuickChatEmojiShowItemUI>(BattleHud::Current()->Object());
    const auto opponent = std::ranges::find_if(players, [](const UserQuickChatEmojiShowItemUI* player) {
        return player->SessionId() != 0 && player->SessionId() != Me().session_id;
    });
    ASSERT_NE(opponent, players.end());
    InGameShopManager::SendQuickChat((*opponent)->SessionId(), some_phrase);
    GoOn();
    EXPECT_FALSE((*opponent)->quickChatDialogItem->dialog_gob.Active());
}

}  // namespace
}  // namespace game
