#include <gmock/gmock.h>

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/templates/view_template.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "tests/ui/hearing_screen_test.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/home/home_show_ui.h"
#include "ui/home/home_vist_ui.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t own = 812, other = 90001;
constexpr int32_t lion = 602000, iron = 603500;  // both are strong

S2C_OthersHomeHeroInfo Hero(int32_t id) {
    return {.hero_info = {.hero_id = id, .level = 3, .wear_skin_id = id}};
}

struct HomeShelvesTest : HearingScreenTest {
    void Settle() {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    }
    void Open(int32_t player) {
        shelves.Open(player);
        game::Hear(answer::HOME_GET_SHOW_INFO, {.hero_info_map = {{0, Hero(lion)}, {5, Hero(601100)}},
                                                .honor_map = {{1, {.honor_id = 1, .level = 2}}},
                                                .badge_map = {{0, 400401}}});
        Settle();
    }
    HomeShowItem& Place(size_t slot) { return *RowsIn<HomeShowItem>(shelves.Object()).at(slot); }
    std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (const HomeShowItem* place : RowsIn<HomeShowItem>(shelves.Object())) {
            if (place->name_gob.Active()) names.push_back(place->name_text->Value());
        }
        return names;
    }
    std::vector<int32_t> Offered() {
        std::vector<int32_t> ids;
        for (const HomeCandidate& one : *shelves.setUI->setGridAdapter->Data) ids.push_back(one.thing.id);
        return ids;
    }

    HomeShowUI& shelves = engine::MakeView<HomeShowUI>(SceneObject::Make("view", root));
};

TEST_F(HomeShelvesTest, EachKindHasItsShelvesAndNothingStaysOfTheHomeBefore) {
    Open(other);
    EXPECT_THAT(Names(), ElementsAre("金狮", "赤霆"));
    Press(shelves.achievement_button);
    Settle();
    EXPECT_THAT(Names(), ElementsAre("守关人"));
    shelves.Open(90002);
    Settle();
    EXPECT_THAT(Names(), IsEmpty());
}

TEST_F(HomeShelvesTest, ALateAnswerIsNotTakenForTheNextHome) {
    shelves.Open(other);
    shelves.Open(90002);
    game::Hear(answer::HOME_GET_SHOW_INFO, {.hero_info_map = {{0, Hero(lion)}}});
    Settle();
    EXPECT_THAT(Names(), IsEmpty());
    game::Hear(answer::HOME_GET_SHOW_INFO, {.hero_info_map = {{0, Hero(601100)}}});
    Settle();
    EXPECT_THAT(Names(), ElementsAre("赤霆"));
    game::Hear(answer::HOME_SET_SHOW_INFO_HERO, {.index = 1, .hero_info = Hero(iron)});
    Settle();
    EXPECT_THAT(Names(), ElementsAre("赤霆")) << "that was for his own";
}

TEST_F(HomeShelvesTest, OnlyTheOwnerChangesThem) {
    Open(other);
    EXPECT_FALSE(Place(0).change_button.Active());
    EXPECT_FALSE(Place(1).add_button.Active());
    Place(1).ChangeClick();
    EXPECT_FALSE(shelves.setUI.Active());
    Open(own);
    EXPECT_TRUE(Place(0).change_button.Active());
    Press(Place(1).add_button);
    EXPECT_TRUE(shelves.setUI.Active());
    shelves.setUI->Close();
    Press(shelves.achievement_button);
    Settle();
    Press(Place(1).hero_info_button);
    EXPECT_TRUE(shelves.setUI.Active()) << "a touch on what stands there";
}

TEST_F(HomeShelvesTest, AHeroIsPutThereOrTakenAway) {
    Store<HeroCollection>().all_hero_list = Store<HeroCollection>().GetGve_Card_PackageList();
    Open(own);
    HomeShowSetUI& chooser = *shelves.setUI;
    shelves.ShowSet(1);
    Settle();
    EXPECT_THAT(Offered(), testing::Not(testing::Contains(lion))) << "he stands elsewhere";
    EXPECT_FALSE(chooser.change_button->Interactable());
    ASSERT_THAT(Offered(), testing::Contains(iron));
    chooser.Choose(iron, 0);
    Press(chooser.change_button);
    Press(chooser.change_button);
    ASSERT_EQ(Sent(ask::HOME_SET_SHOW_INFO).size(), 1u) << "until the server has answered";
    EXPECT_EQ(Sent(ask::HOME_SET_SHOW_INFO)[0].value, iron);
    game::Hear(answer::HOME_SET_SHOW_INFO_ERROR, {.error_code = 2341});
    EXPECT_TRUE(chooser.Visible());
    EXPECT_TRUE(chooser.change_button->Interactable()) << "he may try again";
    chooser.ChangeClick();
    game::Hear(answer::HOME_SET_SHOW_INFO);
    EXPECT_FALSE(chooser.Visible());
    game::Hear(answer::HOME_SET_SHOW_INFO_HERO, {.index = 1, .hero_info = Hero(iron)});
    Settle();
    EXPECT_THAT(Names(), ElementsAre("金狮", "玄铁", "赤霆"));

    shelves.ShowSet(0);
    Settle();
    EXPECT_THAT(Offered(), testing::Contains(lion)) << "he stands here";
    chooser.Choose(lion, 0);
    EXPECT_EQ(chooser.Chosen(), HomeShowSetUI::nothing);
    chooser.ChangeClick();
    EXPECT_EQ(Sent(ask::HOME_SET_SHOW_INFO).back().value, -1);
    chooser.Close();
    shelves.ShowSet(1);
    game::Hear(answer::HOME_SET_SHOW_INFO);
    EXPECT_TRUE(chooser.Visible()) << "for another place";
    game::Hear(answer::HOME_SET_SHOW_INFO_HERO, {.index = 0});
    Settle();
    EXPECT_THAT(Names(), ElementsAre("玄铁", "赤霆"));
}

TEST_F(HomeShelvesTest, WhoIsLookedAtHasLeftHisPlace) {
    Open(own);
    EVENT_DEFINE::HOME_SHOW_HERO_INFO.Raise(0, true);
    EXPECT_FALSE(Place(0).thing.Active() || Place(0).change_button.Active());
    EXPECT_TRUE(Place(5).thing.Active());
    EVENT_DEFINE::HOME_SHOW_HERO_INFO.Raise(0, false);
    EXPECT_TRUE(Place(0).thing.Active() && Place(0).change_button.Active());
}

// The highest tier that he has reached, on the page of its kind.
TEST_F(HomeShelvesTest, TrophiesComeFromTheServer) {
    Open(own);
    shelves.AchievementOnClick();
    shelves.ShowSet(0);
    ASSERT_EQ(Sent(ask::BATTLE_HONOR).size(), 1u);
    EXPECT_FALSE(shelves.setUI->setGridAdapter->Visible()) << "it would say that he has none";
    game::Hear(answer::BATTLE_HONOR,
               {.honors = {{.honor_id = 7, .level = 2, .get_honor_time = {{1, 1}, {2, 1}, {9, 1}}},
                           {.honor_id = 7000, .level = 1, .get_honor_time = {{1, 1}}},
                           {.honor_id = 3, .level = 1, .get_honor_time = {{1, 1}}},
                           {.honor_id = 6}}});
    Settle();
    EXPECT_THAT(Offered(), ElementsAre(7));
    EXPECT_EQ(shelves.setUI->setGridAdapter->Data->front().thing.lv, 2);
    Press(shelves.setUI->page_buttons[2]);
    Settle();
    EXPECT_THAT(Offered(), ElementsAre(3));
}

TEST_F(HomeShelvesTest, FriendsOfAGodHaveMoreRoomForBadges) {
    constexpr int32_t level = 5, more_badges = 14;
    ShopConfigVO table;
    HeroPrivilegesVO& god = table.hero_privileges.Add();
    god.level = level;
    god.privileges = {{more_badges, 2}};
    ASSERT_TRUE(ReplaceTable<ShopConfigManager>(table));
    Store<FunctionOpening>().function_off.emplace();
    Open(own);
    shelves.BadgeOnClick();
    Settle();
    EXPECT_EQ(shelves.count_text->Value(), "陈列 1 / 4");
    const HomePlace& last = shelves.shelf_list->Data->at(0)[3];
    HomeShowItem& place = Place(1);
    place.SetData(last);
    EXPECT_TRUE(place.badge_lock_gob.Active());
    place.ChangeClick();
    EXPECT_FALSE(shelves.setUI.Active());
    Store<UserCurrentDBVO>().god_level = level;
    place.SetData(last);
    EXPECT_FALSE(place.badge_lock_gob.Active());
    Store<UserCurrentDBVO>().god_level = 0;
}

TEST_F(HomeShelvesTest, TheOwnerReadsWhatHisOrnamentsGive) {
    Store<Backpack>().ornaments.clear();
    Open(own);
    shelves.BadgeOnClick();
    EXPECT_FALSE(shelves.badgeBuffUI.Active()) << "there is nothing to tell";
    EXPECT_FALSE(shelves.open_badge_buff.Active());
    constexpr int32_t badge = 400401, frame = 400505;
    PlayWithConfigVO table;
    for (const auto& [id, type] : {std::pair(badge, 2), {frame, 1}}) {
        PlayWithOrnament& row = table.play_with_ornament.Add(id);
        row.id = id;
        row.buff_type = type;
        row.buff_desc = "SYSTEM_TIPS_86";
    }
    ASSERT_TRUE(ReplaceTable<PlaywithConfigManager>(table));
    Store<Backpack>().ornaments = {{.id = frame, .type = OrnamentKind::frame}};
    shelves.setUI->Open(ShelfKind::Of(HOME_SHOW_TYPE::BADGE), 1, HomeShowSetUI::nothing, {});
    EXPECT_EQ(shelves.setUI->gives_text->Value(), "");
    shelves.setUI->Choose(badge, 0);
    EXPECT_EQ(shelves.setUI->gives_text->Value(), "还空着") << "before he puts it there";
    shelves.setUI->Close();
    shelves.OpenBadgeBuffUI();
    Settle();
    EXPECT_TRUE(shelves.badgeBuffUI.Active());
    EXPECT_EQ(RowsIn<HomeShowBadgeBuffItem>(shelves.badgeBuffUI->Object()).size(), 2u)
        << "what he shows, and what he has";
    EXPECT_FALSE(shelves.open_badge_buff.Active()) << "it's open already";
    Press(shelves.badgeBuffUI->close_button);
    EXPECT_TRUE(shelves.open_badge_buff.Active());
    Press(shelves.open_badge_buff);
    EXPECT_TRUE(shelves.badgeBuffUI.Active());
    shelves.HeroOnClick();
    EXPECT_FALSE(shelves.badgeBuffUI.Active());
    EXPECT_FALSE(shelves.open_badge_buff.Active());
}

// ---- rows

class HomeRowTest : public RowTest {};

TEST_F(HomeRowTest, PlacesForgetWhatStoodThere) {
    using enum HOME_SHOW_TYPE;
    const auto place = [](HOME_SHOW_TYPE type, HomeShowVO thing, bool is_own) {
        return HomePlace{.pos = 0, .type = type, .is_own = is_own, .thing = std::move(thing)};
    };
    ExpectNothingLeft<HomeShowItem>(std::vector<HomePlace>{
        place(HERO, {.id = lion, .hero_info = Hero(lion)}, true),
        place(ACHIEVEMENT, {.id = 1, .lv = 2}, false), place(TITLE, {.id = 401102}, true),
        place(BADGE, {.id = 400401}, false), place(BADGE, {.id = -1, .lv = 5}, true),
        place(WING, {.id = 2400001, .quality = 1}, false), place(WING, {}, false)});
}

TEST_F(HomeRowTest, CandidatesForgetTheOneBefore) {
    using enum HOME_SHOW_TYPE;
    ExpectNothingLeft<HomeShowSetItem>(std::vector<HomeCandidate>{{HERO, {.id = lion}},
                                                                  {ACHIEVEMENT, {.id = 1, .lv = 2}},
                                                                  {TITLE, {.id = 401102}},
                                                                  {WING, {.id = 2400001}}});
}

TEST_F(HomeRowTest, NeighboursForgetTheOneBefore) {
    const S2C_FriendVO player{
        .pannel = {.session_id = other, .name = "晚舟", .level = 58, .guild_name = "长夜灯"}, .state = 1};
    UserGuildMemberVO member;
    member.name = "小满";
    member.title = 1;
    ExpectNothingLeft<HomeVistItem>(
        std::vector<HomeNeighbour>{HomeNeighbour::Of(player), HomeNeighbour::Of(member)});

    auto& row = engine::MakeView<HomeVistItem>(SceneObject::Make("row", root));
    row.SetData(HomeNeighbour::Of(player));
    EXPECT_TRUE(row.guild_name.Active());
    row.SetData(HomeNeighbour::Of(member));
    EXPECT_FALSE(row.guild_name.Active()) << "mates know theirs";
}

}  // namespace
}  // namespace game
