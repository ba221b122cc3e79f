#include "net/messages/line_ups.h"

#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/campaign_progress.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "engine/templates/view_template.h"
#include "tests/support/table_file.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/battle/field/battle_field.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/team_fetters.h"
#include "ui/team_preparation/arrays/battle_array_edit_ui.h"
#include "ui/team_preparation/pools/hero_ban_pool_ui.h"
#include "ui/team_preparation/pools/my_team_pop_ui.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t archer = 603600, mage = 602800, elf = 601900, queen = 600300, missing = 600400;

class LineUpScreens : public ScreenTest {
  protected:
    LineUpScreens() {
        heroes.all_hero_list.clear();
        for (int32_t id = 600100; id <= 604800; id += 100) heroes.all_hero_list.push_back(id);
        for (const int32_t id : {queen, 600500, 600600, 600700}) heroes.gve_card_package[id].count = -1;
    }
    ~LineUpScreens() override { heroes = HeroCollection(); }

    template <class Screen>
    Screen& Make() {
        Screen& screen = engine::MakeView<Screen>(SceneObject::Make("view", root));
        runtime.Frame();
        return screen;
    }
    template <class Record>
    void Answer(Reply<Record> reply, const std::type_identity_t<Record>& record) {
        Tell(reply.id, record);
    }
    void Answer(Reply<> reply) { Tell(reply.id, C2S_EmptyVO()); }
    void Tell(int32_t type, const Payload& record) {
        S2C_MessageVO message;
        message.type = type;
        message.data = record;
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
        runtime.Frame();
    }
    int Sent(int32_t type) const { return static_cast<int>(std::ranges::count(sent, type)); }

    HeroCollection& heroes = Store<HeroCollection>();
};

// ---- ban pools

class BanPoolTest : public LineUpScreens {
  protected:
    HeroBanPoolUI& Open(std::vector<int32_t> banned = {}) {
        HeroBanPoolUI& editor = Make<HeroBanPoolUI>();
        editor.Open(true, 0, 1);
        Answer(answer::GVE_BAN_CARD_POOL_INFO, {.pool_info = {{}, {"清场", std::move(banned)}, {}}});
        return editor;
    }
};

TEST_F(BanPoolTest, EnoughHeroesOfEachColourStay) {
    HeroBanPoolUI& editor = Open();
    ASSERT_EQ(heroes.gve_card_package.Count(), 13);
    const int32_t blue = editor.GetBanPoolColour(archer);
    const int32_t all = editor.GetHeroCountByColor(blue);
    std::vector<int32_t> others;
    for (const int32_t hero : heroes.gve_card_package.Keys()) {
        if (editor.GetBanPoolColour(hero) == blue) others.push_back(hero);
    }
    for (const int32_t hero : others) editor.GoToBanPool(hero);
    EXPECT_EQ(editor.ban_card_pool_map.size(), static_cast<size_t>(all - 2)) << "two of a colour stay";
    for (const int32_t red : {queen, 600500, 600600, 600700}) editor.GoToBanPool(red);
    EXPECT_EQ(editor.ban_card_pool_map.size(), 4) << "and nine of all";
    editor.Toggle(editor.ban_card_pool_map.front());
    EXPECT_EQ(editor.ban_card_pool_map.size(), 3);

    heroes.gve_card_package.Remove(queen);
    for (const int32_t red : {600500, 600600, 600700}) heroes.gve_card_package.Remove(red);
    editor.Open(true, 0, 0);
    editor.GoToBanPool(archer);
    EXPECT_THAT(editor.ban_card_pool_map, IsEmpty()) << "a beginner needs all of them";
}

TEST_F(BanPoolTest, OnlyTheFirstListOfItsFamilyIsTaken) {
    HeroBanPoolUI& editor = Open({queen});
    EXPECT_EQ(editor.name_text->Value(), "清场");
    Answer(answer::PVP_BAN_CARD_POOL_INFO, {.pool_info = {{}, {"决斗", {archer}}, {}}});
    Answer(answer::GVE_BAN_CARD_POOL_INFO, {.pool_info = {{}, {"晚了", {archer}}, {}}});
    EXPECT_THAT(editor.ban_card_pool_map, ElementsAre(queen));
}

TEST_F(BanPoolTest, WhoLeavesIsAskedAndLeavesWhenItIsSaved) {
    HeroBanPoolUI& editor = Open({queen});
    bool has_left = false;
    editor.Toggle(600500);
    editor.CheckSave([&] { has_left = true; });
    ASSERT_TRUE(editor.poolSavePopUI->Visible());
    editor.poolSavePopUI->btn_confirm->clicked.Raise();
    EXPECT_EQ(Sent(ask::GVE_SET_BAN_POOL), 1);
    EXPECT_TRUE(editor.Visible()) << "it may be refused";
    Answer(answer::GVE_SET_BAN_CARD_POOL_ERROR, {.error_code = 1990});
    Answer(answer::GVE_SET_CARD_POOL_SUCCESS);
    EXPECT_TRUE(editor.Visible());

    editor.CheckSave([&] { has_left = true; });
    editor.poolSavePopUI->btn_confirm->clicked.Raise();
    editor.Toggle(600600);  // after it was sent
    Answer(answer::GVE_SET_CARD_POOL_SUCCESS);
    EXPECT_TRUE(has_left);
    EXPECT_FALSE(editor.Visible());
}

// As by an invitation.
TEST_F(BanPoolTest, WhoIsLedElsewhereIsAskedFirst) {
    HeroBanPoolUI& editor = Open({queen});
    bool goes_on = false;
    const auto go_on = [&] { goes_on = true; };
    EXPECT_FALSE(SlotEditor::AsksFirst(go_on));
    editor.Toggle(600500);
    EXPECT_TRUE(SlotEditor::AsksFirst(go_on));
    EXPECT_FALSE(goes_on);
    editor.poolSavePopUI->btn_cancel->clicked.Raise();
    EXPECT_TRUE(goes_on);
    EXPECT_FALSE(SlotEditor::AsksFirst(go_on)) << "nobody edits any more";
}

// He is told to wait, and later he only empties the pool.
TEST_F(BanPoolTest, WhoCouldNotSaveYetStays) {
    HeroBanPoolUI& editor = Make<HeroBanPoolUI>();
    editor.Open(true, 0, 1);
    editor.Toggle(600500);
    editor.CheckSave();
    editor.poolSavePopUI->btn_confirm->clicked.Raise();
    Answer(answer::GVE_BAN_CARD_POOL_INFO, {.pool_info = {{}, {"清场", {queen}}, {}}});
    editor.cancel_button->clicked.Raise();
    Answer(answer::GVE_SET_CARD_POOL_SUCCESS);
    EXPECT_TRUE(editor.Visible());

    editor.Toggle(600500);
    editor.CheckSave();
    editor.poolSavePopUI->btn_confirm->clicked.Raise();
    Question::AskAgain();  // after a lost connection
    editor.cancel_button->clicked.Raise();
    Answer(answer::GVE_SET_CARD_POOL_SUCCESS);
    EXPECT_TRUE(editor.Visible()) << "and nobody knows whether it was saved";
}

TEST_F(BanPoolTest, ABondGoesAsAWhole) {
    heroes.gve_card_package.Clear();
    for (const int32_t id : heroes.all_hero_list) heroes.gve_card_package[id].count = -1;
    constexpr int32_t hat = 603100;  // one of a few in the alley
    HeroBanPoolUI& editor = Open({hat});
    const std::vector<std::string> bonds = HeroBanFetterUI::CanComposeFetterList(editor.ban_card_pool_map);
    ASSERT_FALSE(bonds.empty());
    editor.ChooseFetter(bonds.front());
    editor.Save();
    for (const int32_t member : Bond::Of(bonds.front()).Members()) EXPECT_TRUE(editor.IsInBanPool(member));
    EXPECT_THAT(editor.ban_hero_fetter_list, IsEmpty());
    EXPECT_THAT(HeroBanFetterUI::CanComposeFetterList(Bond::Of(bonds.front()).Members()),
                testing::Not(testing::Contains(bonds.front())))
        << "nobody of it is left";
}

// ---- teams for duels

TEST_F(BanPoolTest, APressThatLastsTellsBondsAndBansNobody) {
    const auto editor = [] { return HallScreens::Held<HeroBanPoolUI>(); };
    const auto bonds = [] { return HallScreens::Held<BanPoolHeroInfoUI>(); };
    LoadScene("main");
    HallScreens::Open<HeroBanPoolUI>([](HeroBanPoolUI& screen) { screen.Open(true, 0, 1); });
    ASSERT_TRUE(Wait([&] { return editor().Active(); }));
    Answer(answer::GVE_BAN_CARD_POOL_INFO, {.pool_info = {{}, {}, {}}});
    runtime.Frame();
    const auto cards = RowsIn<HeroBanPoolItem>(editor()->colour_list->Object());
    ASSERT_FALSE(cards.empty());
    const engine::Vec2 place = engine::Area::Of(cards[0]->Object())->ScreenRect().Center();
    for (int frame = 0; frame < 60; ++frame) Hold(place);
    Hover(place);
    EXPECT_TRUE(Wait([&] { return bonds().Active(); }));
    EXPECT_THAT(editor()->ban_card_pool_map, IsEmpty());
}

TEST_F(LineUpScreens, ATeamForDuelsIsSortedAndTellsWhoIsNext) {
    MyTeamPopUI& editor = Make<MyTeamPopUI>();
    editor.Open(0, 0, 2);
    editor.GoToCardPool(mage);
    editor.Save();
    EXPECT_EQ(Sent(ask::SET_UP_RECOMMOND_BATTLE_ARRAY), 0) << "his team isn't there yet";
    Answer(answer::RECOMMOND_BATTLE_ARRAY,
           {.recommond_battle_arrays = {{.name = "速攻", .hero_ids = {archer, queen}}}});
    editor.CancelBanPool(mage);
    EXPECT_THAT(editor.ban_card_pool_map, ElementsAre(queen, archer)) << "the rarest first";
    editor.GoToCardPool(elf);
    EXPECT_THAT(editor.ban_card_pool_map, ElementsAre(queen, elf, archer));
    EVENT_DEFINE::TEAM_CHOOSE_HERO.Raise(queen);
    editor.CancelBanPool(queen);
    EXPECT_EQ(editor.cur_choose_hero_id, elf);
    editor.CancelBanPool(archer);
    editor.CancelBanPool(elf);
    EXPECT_EQ(editor.cur_choose_hero_id, -1);

    Answer(answer::PVP_BAN_CARD_POOL_INFO, {.pool_info = {{}, {}, {"", {mage}}}});
    EXPECT_TRUE(editor.IsBanCard(mage));
    editor.Save();
    EXPECT_EQ(Sent(ask::SET_UP_RECOMMOND_BATTLE_ARRAY), 1);
}

TEST_F(LineUpScreens, FacesInTheBondsOfATeamJoinAndLeaveIt) {
    constexpr int32_t partner = 601200;
    heroes.gve_card_package[partner].count = -1;
    MyTeamPopUI& editor = Make<MyTeamPopUI>();
    editor.Open(0, 0, 0);
    Answer(answer::RECOMMOND_BATTLE_ARRAY, {.recommond_battle_arrays = {{.hero_ids = {elf}}}});
    EVENT_DEFINE::TEAM_CHOOSE_HERO.Raise(elf);
    const auto touch = [&] {
        const auto faces = RowsIn<FetterNameItem>(editor.teamRightDownInfo->heroFetterItems[0]->Object());
        ASSERT_EQ(faces.size(), 2);
        faces[0]->btn_open_hero_info->clicked.Raise();
    };
    touch();
    EXPECT_THAT(editor.ban_card_pool_map, testing::UnorderedElementsAre(elf, partner));
    touch();
    EXPECT_THAT(editor.ban_card_pool_map, ElementsAre(elf));
    Answer(answer::PVP_BAN_CARD_POOL_INFO, {.pool_info = {{"", {partner}}}});
    touch();
    EXPECT_THAT(editor.ban_card_pool_map, ElementsAre(elf)) << "he is banned";
}

// ---- line-ups

class LineUpTest : public LineUpScreens {
  protected:
    BattleArrayEditUI& Open() {
        Store<CampaignProgress>().SetGveLevelInfo({.unlock_gve_level = {0b1111}});
        BattleArrayEditUI& editor = Make<BattleArrayEditUI>();
        editor.Open(0, 0, BattleArrayEditUI::gve);
        const auto map = std::make_shared<const BattleMap>(
            TableOf<MapDataConfigVO>(SampleContent().Resource("map/m4.bytes")));
        editor.ShowField(BattleField::PlanOf(map));
        Answer(answer::GVE_RECOMMOND_BATTLE_ARRAY,
               {.recommond_battle_arrays = {{.hero_ids = {archer, elf, missing, mage}}}});
        Answer(
            answer::GVE_BATTLE_ARRAY_POSITION,
            {.lineup_hero_info_map = {{elf, {.position = 3, .equip_ids = {7}, .equip_alchemy_ids = {9001}}},
                                      {archer, {.position = -1}}}});
        return editor;
    }
    engine::Vec2 PadPoint(const BattleArrayEditUI& editor, size_t pad) {
        const engine::Rect area = engine::Area::Of(editor.field->Pad(pad)->Object())->ScreenRect();
        return {area.Center().x, area.y + area.width * 0.3f};
    }
};

TEST_F(LineUpTest, WhoHasNoPadWaitsToBePulledOntoOne) {
    BattleArrayEditUI& editor = Open();
    EXPECT_THAT(editor.hero_list, ElementsAre(mage, archer)) << "but for who isn't the player's own";
    for (int frame = 0; frame < 2; ++frame) runtime.Frame();
    const Widget<BattleArrayEditItem> first = editor.cards_gob->GetBelow<BattleArrayEditItem>();
    ASSERT_TRUE(first);
    const engine::Vec2 from = engine::Area::Of(first->hero_item_button->Object())->ScreenRect().Center();
    const engine::Vec2 to = PadPoint(editor, 1);
    Hold(from);
    for (const float share : {0.3f, 0.7f, 1.0f}) Hold(from + (to - from) * share);
    Hover(to);
    EXPECT_THAT(editor.hero_list, ElementsAre(archer));
    EXPECT_TRUE(editor.IsBattleArry(mage));

    EVENT_DEFINE::BATTLE_ARRAY_REMOVE_HERO.Raise(mage);
    EXPECT_THAT(editor.hero_list, ElementsAre(mage, archer));
    editor.CancelBanPool(mage);
    EXPECT_THAT(editor.hero_list, ElementsAre(archer));
}

TEST_F(LineUpTest, AnotherChapterAsksFirstAndKeepsWhatIsSaved) {
    BattleArrayEditUI& editor = Open();
    editor.CheckSave();
    EXPECT_FALSE(editor.Visible()) << "nothing has changed";

    BattleArrayEditUI& other = Open();
    EVENT_DEFINE::BATTLE_ARRAY_ADD_HERO.Raise(archer, 5);
    other.ChapterChange(2, "第二章");
    ASSERT_TRUE(other.poolSavePopUI->Visible());
    EXPECT_EQ(other.GetChooseChapter(), 1);
    other.poolSavePopUI->btn_confirm->clicked.Raise();
    EXPECT_EQ(Sent(ask::GVE_SET_BATTLE_ARRAY_POSITION), 1);
    Answer(answer::GVE_SET_BATTLE_ARRAY_POSITION);
    EXPECT_EQ(other.GetChooseChapter(), 2);
}

TEST_F(LineUpTest, TheListOfChaptersMarksTheOneThatIsSeen) {
    BattleArrayEditUI& editor = Open();
    editor.chapter_button->clicked.Raise();
    for (const BattleArrayChatperItem* row : RowsIn<BattleArrayChatperItem>(editor.Object()))
        EXPECT_EQ(row->choose_gob.Active(), row == RowIn<BattleArrayChatperItem>(editor.Object()));
}

TEST_F(LineUpTest, AnotherModeIsNamedOnceTheChangesAreSaved) {
    BattleArrayEditUI& editor = Open();
    EVENT_DEFINE::BATTLE_ARRAY_ADD_HERO.Raise(archer, 5);
    editor.mode_dropdown->ChooseDropItem(1);
    ASSERT_TRUE(editor.poolSavePopUI->Visible());
    editor.poolSavePopUI->btn_confirm->clicked.Raise();
    EXPECT_EQ(editor.mode_dropdown->Value(), 0) << "the server may still refuse";
    Answer(answer::GVE_SET_BATTLE_ARRAY_POSITION);
    EXPECT_EQ(editor.mode_dropdown->Value(), 1);
}

TEST_F(LineUpTest, ANewNameIsSavedAtOnce) {
    BattleArrayEditUI& editor = Open();
    editor.rename_button->clicked.Raise();
    editor.renameUI->text_input->SetValue("守岭");
    sent.clear();
    editor.renameUI->ok_button->clicked.Raise();
    EXPECT_THAT(sent, ElementsAre(ask::GVE_SET_UP_RECOMMOND_BATTLE_ARRAY_NAME.id));
}

TEST_F(LineUpTest, WhatALostConnectionHasLeftOutIsAskedForAgain) {
    BattleArrayEditUI& editor = Make<BattleArrayEditUI>();
    editor.Open(0, 0, BattleArrayEditUI::gve);
    Answer(answer::GVE_RECOMMOND_BATTLE_ARRAY,
           {.recommond_battle_arrays = {{.hero_ids = {archer, elf, mage}}}});
    EVENT_DEFINE::BATTLE_ARRAY_ADD_HERO.Raise(archer, 5);
    editor.Save();
    EXPECT_EQ(Sent(ask::GVE_SET_BATTLE_ARRAY_POSITION), 0) << "others may stand there already";
    const auto before = Sent(ask::GVE_BATTLE_ARRAY_POSITION);
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_EQ(Sent(ask::GVE_BATTLE_ARRAY_POSITION), before + 1);
    Answer(answer::GVE_BATTLE_ARRAY_POSITION,
           {.lineup_hero_info_map = {{elf, {.position = 3}}, {mage, {.position = 5}}}});
    EXPECT_TRUE(editor.IsBattleArry(elf) && editor.IsBattleArry(mage));
    editor.Save();
    EXPECT_EQ(Sent(ask::GVE_SET_BATTLE_ARRAY_POSITION), 1);
}

TEST_F(LineUpTest, AHeroComesWithWhatHeWears) {
    BattleArrayEditUI& editor = Open();
    ASSERT_EQ(editor.battle_array_dict.size(), 1);
    EXPECT_THAT(editor.battle_array_dict[0].equip_alchemy_list, ElementsAre(9001));
    EVENT_DEFINE::BATTLE_ARRAY_UNLOAD_EQUIP.Raise(elf, 7);
    EXPECT_THAT(editor.battle_array_dict[0].equip_list, IsEmpty());
}

TEST_F(LineUpTest, TheCardsOfTheTeamComeFirst) {
    BattleArrayEditUI& editor = Open();
    editor.cardPoolUI->Open();
    const std::vector<int32_t>& cards = editor.cardPoolUI->card_list;
    EXPECT_THAT(std::vector(cards.begin(), cards.begin() + 5),
                ElementsAre(elf, mage, archer, missing, 600700));
    editor.cardPoolUI->colour_buttons[3]->clicked.Raise();
    EXPECT_EQ(cards.size(), 12) << "one colour";
    editor.cardPoolUI->colour_buttons[3]->clicked.Raise();
    EXPECT_EQ(cards.size(), 48);
    const int32_t first_other = cards[4];
    Answer(answer::GVE_BAN_CARD_POOL_INFO, {.pool_info = {{"", {first_other}}}});
    EXPECT_NE(cards[4], first_other) << "who is banned comes later";
}

TEST_F(LineUpScreens, PagesEndWhereTheyEnd) {
    auto& pages = Make<BattleArrayIntroductionUI>();
    pages.Open();
    pages.SetPage(-1);
    EXPECT_EQ(pages.Page(), 0);
    pages.SetPage(9);
    EXPECT_EQ(pages.Page(), 2);
    pages.Close();
    pages.Open();
    EXPECT_EQ(pages.Page(), 0);
}

}  // namespace
}  // namespace game
