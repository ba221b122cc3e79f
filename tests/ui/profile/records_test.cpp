#include <gmock/gmock.h>

#include "app/trials/hear.h"
#include "net/messages/honours.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/profile/game_user_record_info_ui.h"
#include "ui/profile/game_user_record_page_ui.h"
#include "ui/profile/profile_events.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t owner = 77;

S2C_BattleRecord Record(int64_t time, std::vector<int32_t> damages = {}) {
    S2C_BattleRecord record{
        .room_id = std::to_string(time), .time = time, .type = 1, .result = 1, .level_id = 1};
    for (const int32_t damage : damages) {
        const auto hero = 600100 + static_cast<int32_t>(record.heros.size()) * 100;
        record.heros.push_back({.hero_id = hero});
        // Of one who has done nothing, nothing is told.
        if (damage > 0) record.details.push_back({.hero_id = hero, .damage = engine::BigInt(damage)});
    }
    return record;
}

struct RecordsTest : RowTest {
    GameUserRecordPageUI& Open() {
        SceneObject& object = SceneObject::Make("page", root);
        object.SetActive(false);
        object.Add<engine::Area>(engine::AreaLayout::Fill());
        auto& page = engine::MakeView<GameUserRecordPageUI>(object);
        object.SetActive(true);
        page.Open(owner);
        return page;
    }
    std::vector<std::string> Times(const GameUserRecordPageUI& page) {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        std::vector<std::string> times;
        for (const GameUserRecordItem* row : RowsIn<GameUserRecordItem>(page.Object()))
            times.push_back(row->time_text->Value().substr(8, 2));
        return times;
    }
    int Asked() { return static_cast<int>(std::ranges::count(sent, C2S_MESSAGE_TYPE::BATTLE_RECORDS.id)); }
};

TEST_F(RecordsTest, ComePageByPageTheLatestFirst) {
    constexpr int64_t day = 86'400'000, june = 1'780'300'000'000;
    GameUserRecordPageUI& page = Open();
    EXPECT_EQ(Asked(), 1);
    game::Hear(answer::BATTLE_RECORDS,
               {.records = {Record(june)}, .all_page = 1, .target_session_id = owner + 1});
    EXPECT_THAT(Times(page), IsEmpty()) << "those of somebody else";
    game::Hear(
        answer::BATTLE_RECORDS,
        {.records = {Record(june + day), Record(june + 2 * day)}, .all_page = 3, .target_session_id = owner});
    EXPECT_THAT(Times(page), ElementsAre("03", "02"));
    game::Hear(answer::BATTLE_RECORDS,
               {.records = {Record(june)}, .all_page = 3, .target_session_id = owner});
    EXPECT_THAT(Times(page), ElementsAre("03", "02", "01"));
    const int before = Asked();
    game::Hear(answer::BATTLE_RECORDS, {.all_page = 3, .target_session_id = owner});
    EXPECT_EQ(Times(page).size(), 3u);
    EXPECT_EQ(Asked(), before) << "an empty page is the last one";
}

TEST_F(RecordsTest, ARowShowsWhoHasDoneMost) {
    S2C_BattleRecord many = Record(5, {0, 10, 70, 30, 20, 60, 5});
    many.type = 101;
    S2C_BattleRecord two = Record(9, {0, 4});
    two.use_time = 3'600'000;
    ExpectNothingLeft<GameUserRecordItem>(
        std::vector<RecordListItemModel>{{many, owner}, {two, owner}, {Record(1), owner}});

    auto& row = engine::MakeView<GameUserRecordItem>(SceneObject::Make("row", root));
    row.SetData({many, owner});
    EXPECT_TRUE(row.win_gob.Active()) << "of this kind all are";
    const auto name = [&](size_t i) { return row.heroes[i]->txt_name->Value(); };
    const std::string best = name(0);
    row.SetData({two, owner});
    EXPECT_TRUE(row.fail_gob.Active());
    EXPECT_NE(name(0), best);
    EXPECT_TRUE(row.heroes[1].Active());
    EXPECT_FALSE(row.heroes[2].Active());
    EXPECT_EQ(row.use_time_text->Value(), "01小时00分00秒");
}

TEST_F(RecordsTest, NamesWhatWasFought) {
    const std::pair<std::pair<int32_t, int32_t>, const char*> names[] = {
        {{1, 0}, "守护远征"},  {{2, 999}, "守护远征"}, {{10, 0}, "无尽深渊"},  {{13, 1}, "跨服对战"},
        {{19, 1}, "公平竞技"}, {{3, 1}, "普通对战"},   {{401, 1}, "试炼之塔"}, {{99999, 1}, "普通对战"}};
    for (const auto& [battle, name] : names)
        EXPECT_EQ(GameUserRecordItem::GetModelName(battle.first, battle.second), name) << battle.first;
    EXPECT_NE(GameUserRecordItem::GetModelName(1, 1), "守护远征") << "the chapter and the level";
}

// ---- a single one

S2C_BattleRecordDetailPlayer Fighter(int32_t id, int32_t team,
                                     std::vector<D2D_BattleArrayDetail> heroes = {}) {
    return {.target_session_id = id,
            .target_name = std::to_string(id),
            .team_type = team,
            .details = std::move(heroes)};
}

struct RecordTest : RecordsTest {
    RecordTest() {
        LoadScene("main");
        OpenBattle();
        EXPECT_TRUE(Wait([] { return HallScreens::Held<GameUserRecordInfoUI>().Active(); }));
    }
    static void OpenBattle() { EVENT_DEFINE::SHOW_SELF_RECORD.Raise(owner, "battle"); }
    GameUserRecordInfoUI& Window() { return *HallScreens::Held<GameUserRecordInfoUI>(); }
    std::vector<std::string> Values() {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        std::vector<std::string> values;
        for (const GameUserRecordHeroItem* row : RowsIn<GameUserRecordHeroItem>(Window().Object()))
            values.push_back(row->value_text->Value() + " " + row->percent_text->Value());
        return values;
    }
};

TEST_F(RecordTest, ComparesTheHeroesOfWhoeverIsTouched) {
    S2C_BattleRecordDetailPlayer closed = Fighter(5, 1);
    closed.suspended = true;
    game::Hear(
        answer::BATTLE_RECORD_DETAIL,
        {.battle_record_list = {closed, Fighter(6, 2, {{.hero_id = 600300, .damage = 9}}),
                                Fighter(owner, 1,
                                        {{.hero_id = 600100, .damage = 100, .kills = 2, .control_time = 95},
                                         {.hero_id = 600200,
                                          .damage = 300,
                                          .kills = 2,
                                          .equips = {{.equip_id = 1}, {.equip_id = 2}}}})}});
    EXPECT_TRUE(Window().pvp_gob.Active());
    EXPECT_FALSE(Window().gve_gob.Active());
    EXPECT_EQ(Window().blue_items[0]->session_id, owner) << "the one whose page it is comes first";
    EXPECT_THAT(Values(), ElementsAre("300 75%", "100 25%"));
    Press(Window().fight_button);
    EXPECT_THAT(Values(), ElementsAre("2 50%", "2 50%"));
    WaitForNextTap();
    Press(Window().control_button);
    EXPECT_THAT(Values(), ElementsAre("3秒 100%", "0秒 0%"));
    WaitForNextTap();
    Press(Window().red_items[0]->player_button);
    EXPECT_THAT(Values(), ElementsAre("9 100%"));
    EXPECT_EQ(Window().recordinfoSort, RecordInfoSort::damage);
    WaitForNextTap();
    Press(Window().blue_items[1]->player_button);
    EXPECT_EQ(Window().current_player.target_session_id, 6) << "a closed account can't be chosen";

    OpenBattle();
    EXPECT_THAT(Values(), IsEmpty()) << "they were in another battle";
    game::Hear(answer::BATTLE_RECORD_DETAIL, {.battle_record_list = {Fighter(8, 0), Fighter(owner, 0)}});
    EXPECT_TRUE(Window().gve_gob.Active());
    EXPECT_THAT(Values(), IsEmpty());
}

TEST_F(RecordTest, ShowsNoFiguresThatNobodyHasTold) {
    constexpr int32_t robot = -1;
    game::Hear(answer::BATTLE_RECORD_DETAIL,
               {.battle_record_list = {Fighter(owner, 0, {{.hero_id = 600100}}),
                                       Fighter(robot, 0, {{.hero_id = 600200, .damage = 9}})}});
    EXPECT_FALSE(Window().tabs_gob.Active());
    EXPECT_FALSE(Window().gve_items[0]->earned_gob.Active());
    Press(Window().gve_items[1]->icon->click_btn);
    EXPECT_EQ(Window().current_player.target_session_id, robot) << "his face leads to no page";
    EXPECT_TRUE(Window().tabs_gob.Active());
}

TEST_F(RecordsTest, RowsForgetOtherHeroesAndPlayers) {
    using Hero = GameUserRecordHeroItemModel;
    ExpectNothingLeft<GameUserRecordHeroItem>(
        std::vector<Hero>{{{.hero_id = 600100, .damage = 5, .equips = {{.equip_id = 101, .level = 1}}},
                           10,
                           RecordInfoSort::damage},
                          {{.hero_id = 600500, .control_time = 4000}, 4000, RecordInfoSort::control},
                          {{.hero_id = 1}, 0, RecordInfoSort::fight}});
}

}  // namespace
}  // namespace game
