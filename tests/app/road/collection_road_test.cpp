// From the mark in the hall to what it leads to, as a new player finds it after his first victory.
#include "app/stores/belongings/illustrated_book.h"
#include "app/stores/server.h"
#include "net/messages/account.h"
#include "net/messages/heroes.h"
#include "tests/app/road/troubled_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/collection/collection_main_ui.h"
#include "ui/collection/illustrated/illustrated_page_ui.h"

namespace game {
namespace {

struct CollectionRoadTest : TroubledTest {
    static const S2C_Illustrated& Book() { return Store<IllustratedBook>().state; }
    static Widget<Button> WayIn() {
        return MainSceneCanvasUI::Instance()->mainUI->ButtonNamed("collection_button");
    }
    static bool HasMark(const Widget<Button>& button) {
        const SceneObject* dot = button->Object().Find("_yvk_red_dot");
        return dot && dot->Active();
    }
    void TapOn(const Widget<Button>& button) {
        runtime.Frame();
        const engine::Vec2 place = engine::Area::Of(button->Object())->ScreenRect().Center();
        ASSERT_TRUE(IsReached(button->Object())) << button->Object().Path();
        TapCalmly(place);
    }
    // In front of a new player who has reached the second level.
    void OpenBook() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        EXPECT_FALSE(WayIn().Active()) << "there is enough to be seen at first";
        Servers().Game().Do([] {
            Servers().GetPlayers().Change(Store<UserCurrentDBVO>().session_id,
                                          [](Player& player) { player.character.level = 2; });
        });
        Server::Send(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES);
        ASSERT_TRUE(Await([] { return WayIn().Active(); }));
        EXPECT_TRUE(HasMark(WayIn()));
        TapOn(WayIn());
        ASSERT_TRUE(Await([] {
            const auto window = HallScreens::Held<CollectionMainUI>();
            return window && window->illustratedPageUI.Active() &&
                   window->illustratedPageUI->oneget_button->Interactable();
        }));
    }
    static IllustratedPageUI& Page() { return *HallScreens::Held<CollectionMainUI>()->illustratedPageUI; }
};

TEST_F(CollectionRoadTest, TheMarkLeadsToTheFirstGift) {
    OpenBook();
    EXPECT_TRUE(HasMark(HallScreens::Held<CollectionMainUI>()->illustrated_button));
    TapOn(Page().oneget_button);
    ASSERT_TRUE(Await([] { return Book().draw_map.Count() == 9; })) << "all of his heroes, by themselves";
    EXPECT_EQ(Book().exp, 180);
    const int64_t diamonds = Store<UserCurrentDBVO>().resources[1];
    TapOn(Page().getreward_button);
    ASSERT_TRUE(Await([] { return Book().dawn_exp == 1; }));
    EXPECT_EQ(Store<UserCurrentDBVO>().resources[1], diamonds + 50);
}

class TroubledCollectionRoadTest : public CollectionRoadTest, public testing::WithParamInterface<Trouble> {};

// Whatever happens to one of the requests, he can go on, and each hero counts once.
TEST_P(TroubledCollectionRoadTest, EntersEachHeroOnce) {
    OpenBook();
    Spoil(C2S_MESSAGE_TYPE::ILLUSTRATED_DRAW, GetParam());
    Page().oneget_button->clicked.Raise();
    EXPECT_TRUE(Await([&] {
        const SceneObject& error = MainSceneCanvasUI::Instance()->error_ui->Object();
        if (error.Active()) Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
        if (!error.Active() && Page().oneget_button->Interactable()) Page().oneget_button->clicked.Raise();
        return Book().draw_map.Count() == 9;
    }));
    EXPECT_EQ(Book().exp, 180);
}

INSTANTIATE_TEST_SUITE_P(When, TroubledCollectionRoadTest,
                         testing::Values(Trouble::RequestLost, Trouble::AnswerLost, Trouble::Refused,
                                         Trouble::AskedTwice));

}  // namespace
}  // namespace game
