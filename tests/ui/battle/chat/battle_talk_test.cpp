#include "app/chat/chat_events.h"
#include "app/text/text_of.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "tests/ui/battle/hud_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/battle/chat/quick_chat_message_ui.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/field/camera_events.h"
#include "ui/chat/chat_battle_bg_ui.h"

namespace game {
namespace {

// A room of four, whose others are robots.
class BattleTalkTest : public HudTest {
  protected:
    BattleTalkTest() : HudTest(Recorded("gve_robots"), 300) {}

    static const QuickChatMessageItem* Line() {
        return BattleHud::Current()->quickChatMessageUI->Object().GetBelow<QuickChatMessageItem>();
    }
};

TEST_F(BattleTalkTest, AMateWithoutABubbleIsHeardAllTheSame) {
    constexpr int32_t kind = 1, phrase = 1, unknown = 999;
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const int32_t mate = battle.sites[0] == Me().session_id ? battle.sites[1] : battle.sites[0];
    const Widget<UserQuickChatEmojiShowUI>& bubbles = BattleHud::Current()->userEmojiShowUI;
    const auto say = [&](int32_t id) {
        EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID.Raise(mate, id, kind);
        GoOn();
    };
    say(phrase);
    EXPECT_TRUE(bubbles->GetItemBySessionid(mate)->quickChatDialogItem->dialog_gob.Active());
    EXPECT_EQ(Line(), nullptr) << "once is enough";

    battle.sites.resize(5);  // for which there are no bubbles
    bubbles->SetData();
    say(unknown);
    EXPECT_EQ(Line(), nullptr);
    say(phrase);
    ASSERT_NE(Line(), nullptr);
    EXPECT_EQ(Line()->message_text->Value(), TextOf("PHRASE_1"));
    GoOn(5 * 30);
    EXPECT_EQ(Line(), nullptr);

    battle.is_blue_team = !battle.is_blue_team;
    say(phrase);
    EXPECT_EQ(Line(), nullptr) << "that was for the others";
}

// Of a room of four, whose last seats are empty.
TEST_F(BattleTalkTest, FewPlayersHaveNumbersAndSeeWhoTalks) {
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    battle.current_game_mode = GameMode::endless;
    UserQuickChatEmojiShowUI& bubbles = *BattleHud::Current()->userEmojiShowUI;
    for (const size_t players : {3, 2}) {
        battle.sites.resize(players);
        bubbles.SetData();
        for (const int32_t player : battle.sites) {
            const Widget<UserQuickChatEmojiShowItemUI> bubble = bubbles.GetItemBySessionid(player);
            bubble->SetMicState(1);
            EXPECT_TRUE(bubble->voice_gob.Active()) << player;
        }
        EXPECT_EQ(bubbles.GetItemBySessionid(battle.sites[0])->txt_index->Value(), "1");
        EXPECT_EQ(bubbles.GetItemBySessionid(battle.sites[1])->txt_index->Value(), "2");
    }
}

TEST_F(BattleTalkTest, AnEmojiIsAnsweredAsLongAsItIsSeen) {
    constexpr int32_t kind = 0, thanks = 1400003, phrase = 1, is_phrase = 1;
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const int32_t mate = sites[0] == Me().session_id ? sites[1] : sites[0];
    const auto bubble = BattleHud::Current()->userEmojiShowUI->GetItemBySessionid(mate);
    const auto show = [&](int32_t id, int32_t what) {
        EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID.Raise(mate, id, what);
        GoOn();
    };
    show(thanks, kind);
    EXPECT_TRUE(bubble->btn_reply.Active());
    show(phrase, is_phrase);
    EXPECT_FALSE(bubble->btn_reply.Active()) << "he says something else";
    show(thanks, kind);
    GoOn(4 * 30);
    EXPECT_FALSE(bubble->obj_emoji.Active());
    EXPECT_FALSE(bubble->btn_reply.Active());
}

// A list beside the faces takes only their names away.
TEST_F(BattleTalkTest, WhoTalksAndWhoIsWatchedStaysMarkedBesideAList) {
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const int32_t mate = sites[0] == Me().session_id ? sites[1] : sites[0];
    const UserQuickChatEmojiShowItemUI& face =
        *BattleHud::Current()->userEmojiShowUI->GetItemBySessionid(mate);
    BattleHud::Current()->userEmojiShowUI->GetItemBySessionid(mate)->SetMicState(1);
    EVENT_DEFINE::CHOOSE_SHOW_ICON.Raise(mate);
    for (const bool has_list : {true, false}) {
        (has_list ? EVENT_DEFINE::GOLD_BOSS_COMMING : EVENT_DEFINE::GOLD_BOSS_DEAD).Raise();
        GoOn();
        EXPECT_EQ(face.name_text.Active(), !has_list);
        EXPECT_TRUE(face.voice_gob.Active());
        EXPECT_TRUE(face.obj_choosed.Active());
    }
    // As while the player looks at another room of a raid.
    for (const bool are_seen : {false, true}) BattleHud::Current()->userEmojiShowUI.SetActive(are_seen);
    EXPECT_TRUE(face.voice_gob.Active());
}

TEST_F(BattleTalkTest, WhatIsSaidInTheChatPassesOverTheField) {
    ChatLine line;
    line.Create().chat_vo.Create().name = "ben";
    EVENT_DEFINE::SEND_BATTLE_CHAT_TIPS.Raise(line);
    GoOn();
    EXPECT_EQ(RowsIn<ChatBattleItem>(BattleHud::Current()->Object()).size(), 1u);
}

}  // namespace
}  // namespace game
