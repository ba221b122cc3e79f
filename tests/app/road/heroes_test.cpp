// From a victory to a stronger hero, and into the next battle, as a new player does it.
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/server.h"
#include "net/messages/account.h"
#include "net/messages/gve.h"
#include "net/messages/story.h"
#include "tests/app/road/troubled_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/growth/hero_growth_result_ui.h"
#include "ui/heroes/growth/hero_info_attr.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"

namespace game {
namespace {

struct HeroesRoadTest : TroubledTest, Listener {
    ~HeroesRoadTest() override { EndListening(); }

    static HeroHandbookUI& Handbook() { return *HallScreens::Held<HeroHandbookUI>(); }
    static int32_t LevelOf(int32_t hero) { return Store<HeroCollection>().GetGveHeroCardLevel(hero); }
    bool HasMark() const {
        const SceneObject& button =
            MainSceneCanvasUI::Instance()->mainUI->ButtonNamed("hero_button")->Object();
        const SceneObject* dot = button.Find("_yvk_red_dot");
        return dot && dot->Active();
    }
    void TapOn(const engine::Component& widget) {
        runtime.Frame();
        const engine::Vec2 place = engine::Area::Of(widget.Object())->ScreenRect().Center();
        ASSERT_TRUE(IsReached(widget.Object())) << widget.Object().Path();
        TapCalmly(place);
    }
};

TEST_F(HeroesRoadTest, ARaisedHeroIsStrongerInTheNextBattle) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    EXPECT_FALSE(HasMark()) << "a level alone is no news";
    TapOn(*MainSceneCanvasUI::Instance()->mainUI->ButtonNamed("hero_button"));
    ASSERT_TRUE(Await([] {
        const auto handbook = HallScreens::Held<HeroHandbookUI>();
        return handbook && handbook->Visible() && !handbook->choose_card_list.empty();
    }));
    const int32_t hero = Handbook().choose_card_list.front();
    EXPECT_GT(Store<HeroCollection>().GetState(hero), 0) << "those come first who can be raised";
    TapOn(*Handbook().growthButton->btn_levelUp);
    ASSERT_TRUE(Await([&] { return LevelOf(hero) == 1; }));

    // Held, the button goes on until the pool is empty.
    WaitForNextTap();
    const auto button =
        engine::Area::Of(Handbook().growthButton->btn_levelUp->Object())->ScreenRect().Center();
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (LevelOf(hero) < 3 && std::chrono::steady_clock::now() < end) Hold(button);
    EXPECT_EQ(LevelOf(hero), 3);
    Hover(button);

    TapOn(*Handbook().btn_close);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    int32_t fights_at = -1;
    Listen(S2C_MESSAGE_TYPE::STORY_START_MQ_CHECK,
           [&](const S2C_StoryStartMqCheck& start) { fights_at = start.hero_infos.At(hero).level; });
    Server::Send(C2S_MESSAGE_TYPE::STORY_START_MQ_CHECK);
    EXPECT_TRUE(Await([&] { return fights_at == LevelOf(hero); }));
}

TEST_F(HeroesRoadTest, ABreakIsPaidWithWhatHeHas) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    static constexpr int32_t hero = 603600;
    Servers().Game().Do([] {
        Players& players = Servers().GetPlayers();
        players.Change(Store<UserCurrentDBVO>().session_id, [](Player& player) {
            player.heroes.gve_card_package[hero].level = 4;
            Players::Give(player, {{{.type = 0, .count = 1500}}}, {{{.id = 100003, .count = 4}}});
        });
    });
    Server::Send(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES);
    ASSERT_TRUE(Await([] { return Store<HeroCollection>().IsBreak(hero); }));
    EXPECT_TRUE(Await([this] { return HasMark(); }));
    EVENT_DEFINE::SET_GAME_STATE_PARAM.Raise("GAME_STATE_HAND_BOOK", hero);
    ASSERT_TRUE(Await([] {
        const auto handbook = HallScreens::Held<HeroHandbookUI>();
        return handbook && handbook->Visible() && handbook->growthButton->Step().skin == hero;
    }));
    TapOn(*Handbook().growthButton->btn_break);
    HeroInfoPopUI& window = *Handbook().heroInfoPopUI;
    ASSERT_TRUE(Await([&] { return window.Visible(); })) << "he sees what it costs first";
    const auto* page = window.pages_gob->Find("HeroInfoAttr")->Get<HeroInfoAttr>();
    TapOn(*page->growthCost->growthButton->btn_break);
    EXPECT_TRUE(Await([] { return LevelOf(hero) == 5; }));
    EXPECT_TRUE(Await([] { return RedDotManager::HasDot<RedDotType::HERO_SOUL>(); })) << "one is open now";
    EXPECT_TRUE(Await([] {
        const auto result = HallScreens::Held<HeroGrowthResultUI>();
        return result && result->Visible();
    }));
    EXPECT_EQ(Store<Backpack>().GetItemNumByConfigyID(100003), 0);
}

struct GrowthTrouble {
    const char* name;
    Trouble trouble;
};
class TroubledHeroesRoadTest : public HeroesRoadTest, public testing::WithParamInterface<GrowthTrouble> {};

// Whatever happens to one of the requests of a held button, each level is paid once, and he can go on.
TEST_P(TroubledHeroesRoadTest, PaysEachLevelOnce) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    constexpr int32_t hero = 603600;
    EVENT_DEFINE::SET_GAME_STATE_PARAM.Raise("GAME_STATE_HAND_BOOK", hero);
    ASSERT_TRUE(Await([] {
        const auto handbook = HallScreens::Held<HeroHandbookUI>();
        return handbook && handbook->Visible() && handbook->growthButton->Step().skin == hero;
    }));
    const auto asked = Spoil(C2S_MESSAGE_TYPE::GVE_HERO_LEVEL_UP, GetParam().trouble);
    const auto& button = Handbook().growthButton->btn_levelUp;
    const engine::Vec2 place = engine::Area::Of(button->Object())->ScreenRect().Center();
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!asked->Has(C2S_MESSAGE_TYPE::GVE_HERO_LEVEL_UP) && std::chrono::steady_clock::now() < end)
        Hold(place);
    Hover(place);
    // What has been said by now comes first.
    ASSERT_TRUE(Await([&] {
        const SceneObject& error = MainSceneCanvasUI::Instance()->error_ui->Object();
        if (error.Active()) Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
        if (LevelOf(hero) < 2 && button->Interactable() && !error.Active()) button->clicked.Raise();
        return LevelOf(hero) >= 2;
    }));
    Server::Send(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES);
    EXPECT_TRUE(Await([] {
        const int32_t levels = LevelOf(hero);
        const int32_t price = 60 * levels + 15 * levels * (levels - 1);  // 60, 90, 120...
        return Store<HeroCollection>().GetHeroExpPool() == 500 - price;
    })) << LevelOf(hero)
        << ' ' << Store<HeroCollection>().GetHeroExpPool();
}
INSTANTIATE_TEST_SUITE_P(When, TroubledHeroesRoadTest,
                         testing::ValuesIn(std::to_array<GrowthTrouble>({
                             {"TheRequestIsLost", Trouble::RequestLost},
                             {"TheAnswerIsLost", Trouble::AnswerLost},
                             {"ItIsRefused", Trouble::Refused},
                             {"ItIsAskedTwice", Trouble::AskedTwice},
                         })),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
}  // namespace game
