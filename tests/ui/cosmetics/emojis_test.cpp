#include <gmock/gmock.h>

#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/progress/progress_events.h"
#include "app/trials/hear.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/templates/view_template.h"
#include "net/messages/profile.h"
#include "tests/ui/screen_test.h"
#include "ui/cosmetics/user_emoji_ui.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class EmojisTest : public ScreenTest {
  protected:
    // The first four are his own.
    EmojisTest() {
        all.resize(6);
        Store<Offers>().UpdateEmoji({.expression_list = {all.begin(), all.begin() + 4}});
        Store<Offers>().gve_emoji_config_is_manual = false;
        editor.Close();
    }
    static void TellConfig(const std::vector<int32_t>& manual) {
        Store<Offers>().UpdateEmojiConfig({.gve_expression_config_info = {.manual_expression_list = manual}});
        EVENT_DEFINE::EMOJI_CONFIG_UPDATE.Raise();
    }
    void SendById(int32_t type, Payload data) override {
        if (type == C2S_MESSAGE_TYPE::SET_EXPRESSION_INFO)
            told.push_back(data.Get<C2S_ExpressionConfigInfo>());
    }

    std::vector<int32_t> all = ItemConfigManager::Instance().GetEmojiIdsByType(1);
    std::vector<C2S_ExpressionConfigInfo> told;
    UserEmojiUI& editor = engine::MakeView<UserEmojiUI>(SceneObject::Make("view", root));
};

TEST_F(EmojisTest, WhatIsChosenIsSentWhenThePlayerLeaves) {
    TellConfig({all[0], all[1]});
    editor.Open(true);
    EXPECT_EQ(editor.Choozen_Emoji_Id, all[0]) << "his own come first";
    EXPECT_FALSE(editor.Change(2, all[1])) << "it's there already";
    EXPECT_FALSE(editor.Change(2, all[5])) << "he hasn't got it";
    editor.UpdateSelectEmoji(all[3]);
    TellConfig({all[0], all[1]});  // late
    Press(editor.config[2]->btn_add);
    EXPECT_TRUE(editor.config[2]->btn_cross.Active());
    Press(editor.config[0]->btn_change);
    EXPECT_TRUE(editor.config[0]->btn_change.Active()) << "once is enough";
    editor.UpdateSelectEmoji(all[0]);
    WaitForNextTap();
    Press(editor.config[0]->btn_cross);
    TellConfig({all[2]});  // late
    editor.Close();
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].config_type, 1);
    EXPECT_FALSE(told[0].is_automatic);
    EXPECT_THAT(told[0].expression_list, ElementsAre(0, all[1], all[3], 0, 0, 0));

    editor.Open(true);
    editor.Close();
    EXPECT_THAT(told.back().expression_list, IsEmpty()) << "nothing has changed";
}

TEST_F(EmojisTest, WhoComesBackBeforeTheAnswerGoesOnWithWhatHeHasChosen) {
    TellConfig({all[0]});
    for (const size_t place : {1, 2, 3}) {
        editor.Open(true);
        if (place == 3) TellConfig({all[0], all[1]});  // about the first change
        ASSERT_TRUE(editor.Change(place, all[place]));
        editor.Close();
    }
    EXPECT_THAT(told.back().expression_list, ElementsAre(all[0], all[1], all[2], all[3], 0, 0));
    for (size_t answers = 0; answers < told.size(); ++answers)
        game::Hear(S2C_MESSAGE_TYPE::GET_EXPRESSION_INFO, {});
    TellConfig({all[5]});
    EXPECT_THAT(Store<Offers>().gve_emoji_config_manual_list, ElementsAre(all[5])) << "all is answered";
}

TEST_F(EmojisTest, TheFirstOfHisOwnIsSeenAlsoWhenTheyAreToldLate) {
    TellConfig({});
    Store<Offers>().UpdateEmoji({});
    editor.Open(true);
    Store<Offers>().UpdateEmoji({.expression_list = {all[2], all[3]}});
    EVENT_DEFINE::EMOJI_SHOP_UPDATE.Raise();
    EXPECT_EQ(editor.Choozen_Emoji_Id, all[2]);
}

TEST_F(EmojisTest, WhoWasNeverToldOfHisEmojisChangesNothing) {
    editor.Open(true);
    editor.Close();
    EXPECT_THAT(told, IsEmpty());
}

TEST_F(EmojisTest, TheOtherSetIsAnotherOne) {
    TellConfig({all[0]});
    editor.Open(true);
    ASSERT_TRUE(editor.Change(5, all[1]));
    editor.OnClickSet(false);
    editor.UpdateSelectEmoji(all[1]);
    Press(editor.config[0]->btn_add);
    editor.Close();
    ASSERT_EQ(told.size(), 2u);
    EXPECT_THAT(told[0].expression_list, ElementsAre(all[0], 0, 0, 0, 0, all[1]));
    EXPECT_TRUE(told[1].is_automatic);
    EXPECT_THAT(told[1].expression_list, ElementsAre(all[1], 0, 0, 0, 0, 0));
}

}  // namespace
}  // namespace game
