#include <gmock/gmock.h>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/illustrated_book.h"
#include "engine/templates/view_template.h"
#include "net/messages/heroes.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/collection/illustrated/illustrated_events.h"
#include "ui/collection/illustrated/illustrated_page_ui.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int32_t draw = C2S_MESSAGE_TYPE::ILLUSTRATED_DRAW, claim = C2S_MESSAGE_TYPE::ILLUSTRATED_DRAW_BOX,
                  ask = C2S_MESSAGE_TYPE::ILLUSTRATED_INFO;
constexpr int32_t knight = 600300, sylph = 600400, inferno = 600500, sorceress = 601900, archer = 602800;

class IllustratedTest : public ScreenTest {
  protected:
    IllustratedTest() {
        heroes.all_hero_list = {archer, sorceress, inferno, sylph, knight};
        heroes.gve_card_package = {};
        for (const int32_t hero : {knight, sylph, sorceress, archer})
            heroes.gve_card_package[hero].count = -1;
        heroes.gve_card_package[sylph].level = 7;
        Store<Accessories>().petAccessory = {};
        Store<IllustratedBook>() = {};
        page.Open(812);
        state.draw_map[archer] = 1;
        page.TakeState(state);
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        sent.clear();
    }
    ~IllustratedTest() override {
        heroes = HeroCollection();
        Store<IllustratedBook>() = {};
    }

    static std::vector<int32_t> IdsOn(const BookPage& side) {
        std::vector<int32_t> ids;
        for (const BookCard::Shown& card : *side.gridAdapter->Data) ids.push_back(card.entry.id);
        return ids;
    }
    BookCard& CardOf(int32_t id) {
        for (const auto& kind : {page.heroPageUI, page.petAccessoryPageUI}) {
            for (const Widget<BookPage>& side : kind->pages) {
                SceneObject* card = side->gridAdapter->CardOf(id);
                if (card) return *card->Get<BookCard>();
            }
        }
        throw std::runtime_error("no such card is seen");
    }
    // The server has entered it.
    void Enter(int32_t hero) {
        ++state.draw_map[hero];
        state.exp += 60;
        page.TakeState(state);
        runtime.Frame();
    }
    auto CountSent(int32_t type) const { return std::ranges::count(sent, type); }

    HeroCollection& heroes = Store<HeroCollection>();
    IllustratedPageUI& page = engine::MakeView<IllustratedPageUI>(SceneObject::Make("page", root));
    S2C_Illustrated state;
};

TEST_F(IllustratedTest, ThereIsAPageForEachColourWithHisOwnHeroesFirst) {
    const auto& pages = page.heroPageUI->pages;
    EXPECT_THAT(IdsOn(*pages[0]), ElementsAre(sylph, knight, inferno));
    EXPECT_THAT(IdsOn(*pages[1]), ElementsAre(sorceress));
    page.heroPageUI->next_button->clicked.Raise();
    runtime.Frame();
    EXPECT_THAT(IdsOn(*pages[0]), ElementsAre(archer));
    EXPECT_FALSE(pages[1].Active());
    EXPECT_FALSE(page.heroPageUI->next_button.Active());
}

TEST_F(IllustratedTest, ATouchEntersWhatCanBeEnteredOnce) {
    CardOf(knight).getreward_button->clicked.Raise();
    CardOf(knight).getreward_button->clicked.Raise();
    CardOf(sylph).getreward_button->clicked.Raise();
    EXPECT_THAT(sent, ElementsAre(draw)) << "nothing more until the server has answered";
    Enter(knight);
    EXPECT_FALSE(CardOf(knight).getreward_button.Active());
    CardOf(sylph).getreward_button->clicked.Raise();
    EXPECT_EQ(CountSent(draw), 2);
}

TEST_F(IllustratedTest, AllAreEnteredOneAfterTheOtherUntilOneIsRefused) {
    page.oneget_button->clicked.Raise();
    EXPECT_EQ(CountSent(draw), 1);
    page.oneget_button->clicked.Raise();
    EXPECT_EQ(CountSent(draw), 1) << "that goes on by itself";
    Enter(sylph);
    EXPECT_EQ(CountSent(draw), 2);
    page.OnRefused({.error_code = 2050});
    EXPECT_EQ(CountSent(ask), 1) << "what is true now";
    page.TakeState(state);
    EXPECT_EQ(CountSent(draw), 2);

    page.oneget_button->clicked.Raise();
    Enter(knight);
    const auto drawn = CountSent(draw);
    page.oneget_button->clicked.Raise();
    EXPECT_EQ(CountSent(draw), drawn) << "the last one is on its way";
    Enter(sorceress);
    EXPECT_FALSE(page.oneget_button->Interactable());
}

TEST_F(IllustratedTest, AllEntersAHeroAsOftenAsHisQualityAllows) {
    for (const int32_t hero : {knight, sorceress}) ++state.draw_map[hero];
    heroes.gve_card_package[sylph].quality = 2;
    page.TakeState(state);
    page.oneget_button->clicked.Raise();
    for (int time = 0; time < 3; ++time) Enter(sylph);
    EXPECT_EQ(CountSent(draw), 3);
    EXPECT_FALSE(page.oneget_button->Interactable());
}

TEST_F(IllustratedTest, AnAccessoryThatAGiftHasBroughtCanBeEntered) {
    constexpr int32_t bell = 1800001;
    page.petornament_button->clicked.Raise();
    EXPECT_THAT(page.petAccessoryPageUI->Drawable(), IsEmpty());
    Store<Accessories>().petAccessory.bag_map[bell].star = 1;
    page.TakeState(state);
    EXPECT_THAT(page.petAccessoryPageUI->Drawable(), ElementsAre(bell));
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const auto place = [](const SceneObject& object) { return engine::Area::Of(object)->ScreenRect(); };
    const BookCard& card = CardOf(bell);
    EXPECT_TRUE(place(card.Object()).Contains(place(card.getreward_button->Object()).Center()))
        << "though it's lower than that of a hero";
}

TEST_F(IllustratedTest, OnlyTheNextGiftCanBeTaken) {
    state.exp = 330;  // three of them
    state.dawn_exp = 1;
    page.TakeState(state);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const std::vector<IllustratedRewardItemUI*> gifts =
        RowsIn<IllustratedRewardItemUI>(page.illustratedRewardUI->Object());
    ASSERT_GE(gifts.size(), 4u);
    int32_t looked_at = 0;
    Hear(EVENT_DEFINE::ILLUSTRATED_REWARD_INFO, Callback<void(int32_t)>([&](int32_t id) { looked_at = id; }));
    gifts[0]->getButton->clicked.Raise();
    EXPECT_EQ(looked_at, 1) << "taken";
    gifts[2]->getButton->clicked.Raise();
    EXPECT_EQ(looked_at, 1) << "waits for the second one";
    gifts[3]->getButton->clicked.Raise();
    EXPECT_EQ(looked_at, 4) << "too early";
    EXPECT_EQ(CountSent(claim), 0);
    gifts[1]->getButton->clicked.Raise();
    EXPECT_EQ(CountSent(claim), 1);
}

TEST_F(IllustratedTest, RedDotsTellWhatCanBeDone) {
    const auto is_red = [](RedDotType dot) {
        return RedDotManager::Instance().CheckRedDot(static_cast<int32_t>(dot));
    };
    IllustratedBook& book = Store<IllustratedBook>();
    heroes.gve_card_package = {};
    heroes.gve_card_package[archer].count = -1;
    EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK.Raise();
    EXPECT_FALSE(is_red(RedDotType::ILLUSTRATE_HERO)) << "the server hasn't told yet what was entered";
    book.Update({.draw_map = {{archer, 1}}, .exp = 90});
    EXPECT_FALSE(is_red(RedDotType::ILLUSTRATE_HERO));
    EXPECT_FALSE(is_red(RedDotType::ILLUSTRATE_BOX));
    heroes.gve_card_package[archer].quality = 1;
    EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK.Raise();
    EXPECT_TRUE(is_red(RedDotType::ILLUSTRATE_HERO));
    Store<Accessories>().petAccessory.bag_map[1800001].star = 1;
    EVENT_DEFINE::REFRESH_USER_GVE_PET_ACCESSORY.Raise();
    EXPECT_TRUE(is_red(RedDotType::ILLUSTRATE_PET_ACCESSORY));
    book.Update({.draw_map = {{archer, 2}, {1800001, 1}}, .exp = 120});
    EXPECT_FALSE(is_red(RedDotType::ILLUSTRATE_HERO));
    EXPECT_FALSE(is_red(RedDotType::ILLUSTRATE_PET_ACCESSORY));
    EXPECT_TRUE(is_red(RedDotType::ILLUSTRATE_BOX));
}

}  // namespace
}  // namespace game
