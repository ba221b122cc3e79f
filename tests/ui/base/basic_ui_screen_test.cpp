#include "ui/base/basic_ui_screen.h"

#include <gmock/gmock.h>

#include "app/text/text_of.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/shared_events.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/templates/view_template.h"
#include "net/messages/items.h"
#include "net/messages/mail.h"
#include "net/messages/pvp.h"
#include "tests/battle/sample_tables.h"
#include "tests/ui/let_server_answer.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

namespace {

using testing::ElementsAre;

EVENT(SHOP_CHANGED)
EVENT(SHOP_CLOSED)

class ShopUI : public BasicUIScreen {
  public:
    using BasicUIScreen::LockUntilAnswer;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override { ListenForLife(SHOP_CLOSED, Bind<&ShopUI::Note>(this)); }
    void OnShow() override {
        BasicUIScreen::OnShow();
        Listen(buy_button, Bind<&ShopUI::Buy>(this));
        Listen(SHOP_CHANGED, Bind<&ShopUI::Refresh>(this));
        Listen(sound_toggle, Bind<&ShopUI::Turn>(this));
    }
    void Note() { done.push_back("closed"); }
    void Buy() { done.push_back("buy"); }
    void Refresh() { done.push_back("refresh"); }
    void Turn(bool on) { done.push_back(on ? "on" : "off"); }

    Widget<Button> buy_button;
    Widget<Toggle> sound_toggle;
    std::vector<std::string> done;
};
FIELDS(ShopUI, buy_button, sound_toggle);

class BasicUIScreenTest : public ScreenTest {
  protected:
    ~BasicUIScreenTest() override {
        battle.curTutorial_type = TutorialType::NONE;
        battle.ClearButtonFunction();
    }
    Callback<void(const std::string&)> Note() {
        return [this](const std::string& text) { shop.done.push_back(text); };
    }
    void ShowAgain() {
        shop.Object().SetActive(false);
        shop.Object().SetActive(true);
    }

    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    ShopUI& shop = engine::MakeView<ShopUI>(SceneObject::Make("shop", root));
};

TEST_F(BasicUIScreenTest, ListensOnlyWhileItIsShown) {
    const auto all_at_once = [&] {
        shop.buy_button->clicked.Raise();
        shop.sound_toggle->SetOn(!shop.sound_toggle->On());
        SHOP_CHANGED.Raise();
    };
    all_at_once();
    EXPECT_THAT(shop.done, ElementsAre("buy", "on", "refresh"));
    // A copy has bindings of its own, and takes none away.
    SceneObject::Copy(shop.Object(), &root).DestroyNow();
    all_at_once();
    EXPECT_EQ(shop.done.size(), 6u);
    shop.Object().SetActive(false);
    all_at_once();
    EXPECT_EQ(shop.done.size(), 6u);
}

TEST_F(BasicUIScreenTest, ListensForLifeAlsoWhileItIsHidden) {
    shop.Object().SetActive(false);
    SHOP_CLOSED.Raise();
    EXPECT_THAT(shop.done, ElementsAre("closed"));
    shop.Object().DestroyNow();
    EXPECT_FALSE(SHOP_CLOSED.IsHeard());
}

TEST_F(BasicUIScreenTest, LocksAButtonUntilThereIsAnAnswer) {
    const auto push = [](int32_t type) {
        S2C_MessageVO message;
        message.type = type;
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    };
    const struct {
        int32_t type;
        bool opens;
    } answers[] = {{501, true}, {1000501, true}, {9999, true}, {502, false}};
    for (const auto& answer : answers) {
        ShopUI::LockUntilAnswer(shop.buy_button, {S2C_MESSAGE_TYPE::MAIL_STATE_UPDATE});
        runtime.Frame();
        Press(shop.buy_button);
        EXPECT_THAT(shop.done, ElementsAre());
        push(answer.type);
        EXPECT_EQ(shop.buy_button->Interactable(), answer.opens) << answer.type;
    }
    // What the screen has said of it meanwhile holds, and nobody waits for ever.
    shop.buy_button->SetInteractable(false);
    push(501);
    EXPECT_FALSE(shop.buy_button->Interactable());
    shop.buy_button->SetInteractable(true);
    ShopUI::LockUntilAnswer(shop.buy_button, {S2C_MESSAGE_TYPE::MAIL_STATE_UPDATE});
    EXPECT_FALSE(shop.buy_button->Interactable());
    for (int second = 0; second < 60; ++second) runtime.Frame(1);
    EXPECT_FALSE(shop.buy_button->Interactable()) << "the line is busy";
    LetServerAnswer();
    runtime.Frame();
    EXPECT_TRUE(shop.buy_button->Interactable());
}

// Another page may have sent the same, and its answer comes first.
TEST_F(BasicUIScreenTest, OnlyItsOwnAnswerUnlocksAButton) {
    const auto buy = [&] {
        ShopUI::LockUntilAnswer(shop.buy_button, {S2C_MESSAGE_TYPE::BUY_ITEM});
        Server::Send(C2S_MESSAGE_TYPE::BUY_ITEM, {.buy_count = 1});
        runtime.Frame();
    };
    buy();
    shop.buy_button->SetWaiting(false);  // it stands for another item now
    buy();
    game::Hear(S2C_MESSAGE_TYPE::BUY_ITEM);
    EXPECT_FALSE(shop.buy_button->Interactable());
    game::Hear(S2C_MESSAGE_TYPE::BUY_ITEM_ERROR, {.error_code = 1901});
    EXPECT_TRUE(shop.buy_button->Interactable());

    buy();
    game::Hear(S2C_MESSAGE_TYPE::GLOBAL_ERROR_MESSAGE, {.error_code = 1});
    EXPECT_TRUE(shop.buy_button->Interactable());
    buy();
    game::Hear(S2C_MESSAGE_TYPE::BUY_ITEM);
    EXPECT_TRUE(shop.buy_button->Interactable()) << "the first one was refused";
}

TEST_F(BasicUIScreenTest, NothingElseKeepsAButtonLocked) {
    const auto buy = [&] {
        ShopUI::LockUntilAnswer(shop.buy_button, {S2C_MESSAGE_TYPE::BUY_ITEM});
        Server::Send(C2S_MESSAGE_TYPE::BUY_ITEM, {.buy_count = 1});
    };
    buy();
    Server::Send(C2S_MESSAGE_TYPE::MAIL_GET_ALL);  // in the same step, as tutorials do
    runtime.Frame();
    game::Hear(S2C_MESSAGE_TYPE::BUY_ITEM);
    EXPECT_TRUE(shop.buy_button->Interactable());

    buy();
    shop.Object().SetActive(false);  // with the press
    runtime.Frame();
    Server::Send(C2S_MESSAGE_TYPE::MAIL_GET_ALL);
    game::Hear(S2C_MESSAGE_TYPE::BUY_ITEM);
    shop.Object().SetActive(true);
    EXPECT_TRUE(shop.buy_button->Interactable());

    // These two have the same number, and nothing else in common.
    ASSERT_EQ(C2S_MESSAGE_TYPE::PVP_INVITE_FRIEND_JOINROOM.id, S2C_MESSAGE_TYPE::PVP_UPDATE_ROOM_INFO.id);
    Server::Send(C2S_MESSAGE_TYPE::PVP_INVITE_FRIEND_JOINROOM, {});
    Server::Send(C2S_MESSAGE_TYPE::PVP_INVITE_FRIEND_JOINROOM, {});
    ShopUI::LockUntilAnswer(shop.buy_button, {S2C_MESSAGE_TYPE::PVP_UPDATE_ROOM_INFO});
    Server::Send(C2S_MESSAGE_TYPE::PVP_START_MATCHING);
    runtime.Frame();
    game::Hear(S2C_MESSAGE_TYPE::PVP_UPDATE_ROOM_INFO, {});
    EXPECT_TRUE(shop.buy_button->Interactable());
}

TEST_F(BasicUIScreenTest, TellsTheTutorialThatWaitsForAButton) {
    TutorialBaseConfigVO table;
    StepVO& step = table.stepbase.Add();
    step.finish_type = "click_button";
    step.finish_value = {"shop/buy_button"};
    ASSERT_TRUE(ReplaceTable<TutorialBaseConfigManager>(table));
    TutorialBaseConfigManager::Instance().InitButtonDict(TutorialType::BASE, false);
    Hear(EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT, Note());

    Press(shop.buy_button);
    EXPECT_THAT(shop.done, ElementsAre("buy")) << "no tutorial runs";
    battle.curTutorial_type = TutorialType::BASE;
    ShowAgain();
    Press(shop.buy_button);
    EXPECT_THAT(shop.done, ElementsAre("buy", "buy", "shop/buy_button"));
    EXPECT_THAT(BasicUIScreen::GetWrappedAction(*shop.buy_button), ElementsAre(Bind<&ShopUI::Buy>(&shop)));
    shop.Object().SetActive(false);
    EXPECT_THAT(BasicUIScreen::GetWrappedAction(*shop.buy_button), ElementsAre());
}

TEST_F(BasicUIScreenTest, ALockedButtonOnlyTellsWhy) {
    TutorialBaseConfigVO table;
    table.basebutton_state = {7};
    BattleFounctionVO& lock = table.battlefunction.Add(7);
    lock.state = static_cast<int32_t>(ButtonFunctionValue::LOCK);
    lock.buttonpath = "shop/buy_button";
    lock.tips = "SYSTEM_TIPS_13";
    ASSERT_TRUE(ReplaceTable<TutorialBaseConfigManager>(table));
    battle.SetBattleFunction(1, false, TutorialType::BASE, false);
    Hear(EVENT_DEFINE::TIPS, Note());
    ShowAgain();
    Press(shop.buy_button);
    EXPECT_THAT(shop.done, ElementsAre(TextOf("SYSTEM_TIPS_13")));
}

TEST_F(BasicUIScreenTest, NamesPlayers) {
    const Widget<Text> name(engine::AddWidget<Text>(root, "name", {}));
    const Widget<Text> game_name(engine::AddWidget<Text>(root, "game_name", {}));
    BasicUIScreen::SetAllName(name, game_name, "晨星", "empty");
    EXPECT_EQ(name->Value() + game_name->Value(), "晨星(晨星)");
    BasicUIScreen::SetAllName(name, game_name, "empty", "Dawn");
    EXPECT_EQ(name->Value() + game_name->Value(), "Dawn(Dawn)");
}

TEST_F(BasicUIScreenTest, ShowsWhatTheServerRefuses) {
    LoadScene("main");
    S2C_MessageVO refusal;
    refusal.type = 1000129;
    refusal.data = S2C_Lobby_Error{.error_code = 4242};
    shop.CommonErrorUI(refusal);
    const MainSceneCanvasUI& canvas = *MainSceneCanvasUI::Instance();
    EXPECT_TRUE(canvas.error_ui->Visible());
    EXPECT_EQ(canvas.error_ui->desc_text->Value(), "KEY_ERROR_4242");
}

}  // namespace

}  // namespace game
