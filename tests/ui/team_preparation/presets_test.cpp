#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/question.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/templates/view_template.h"
#include "net/messages/endless.h"
#include "net/messages/line_ups.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/team_preparation/arrays/battle_array_edit_ui.h"
#include "ui/team_preparation/presets/prepare_for_war_ui.h"
#include "ui/team_preparation/skills/battle_skill.h"

namespace game {
namespace {

using testing::ElementsAre;

class PresetsTest : public ScreenTest {
  protected:
    template <class Record>
    static void Tell(Reply<Record> reply, const Record& record) {
        S2C_MessageVO message;
        message.type = reply;
        message.data = record;
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    }
    static S2C_GetPresets Presets(int32_t used) {
        S2C_GetPresets presets{.used_presets_index = used};
        for (int32_t i = 0; i < 3; ++i) {
            presets.presets_info_array.push_back(
                {.name = i == 1 ? "empty" : "守岭",
                 .set_map = {{3, i}, {4, -1}, {5, 1200001 + i}, {8, 900001}}});
        }
        return presets;
    }
    int Sent(int32_t type) const { return static_cast<int>(std::ranges::count(sent, type)); }
};

TEST_F(PresetsTest, ASettingIsSentEvenIfThePresetDidNotHaveIt) {
    PreparePresetsInfo presets{.is_gve = true};
    int32_t value = 0;
    presets.UpdatePresets(Presets(0));
    presets.SetPresetsInfo(PRESET_TYPE::MY_TEAM, 2);
    EXPECT_TRUE(sent.empty()) << "none is looked at";
    presets.current_page = 3;
    EXPECT_FALSE(presets.GetPresetValue(PRESET_TYPE::MY_TEAM, value));

    presets.current_page = 1;
    presets.SetPresetsInfo(PRESET_TYPE::MY_TEAM, 2);
    presets.SetPresetsInfo(PRESET_TYPE::PET_EQUIP, 1);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::GVE_SET_PREPARE_PRESETS.id,
                                  C2S_MESSAGE_TYPE::GVE_SET_PREPARE_PRESETS.id));
    EXPECT_EQ(presets.ValueOr(PRESET_TYPE::MY_TEAM, -1), 2) << "shown at once";
    EXPECT_EQ(presets.ValueOr(PRESET_TYPE::PET_EQUIP, -1), -1) << "until the server tells of it";
}

TEST_F(PresetsTest, TheWindowBeginsWithThePresetInUseAndStaysWhereThePlayerLooks) {
    PrepareForWarUI_V2& window = engine::MakeView<PrepareForWarUI_V2>(SceneObject::Make("view", root));
    window.Open();
    const PrepareForWarEditUI& page = *window.prepareForWarEditUI;
    EXPECT_FALSE(page.pages_gob.Active()) << "nothing is known yet";
    Press(page.sets[0]->rename_button);
    EXPECT_FALSE(page.renameName.Active());
    Tell(S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS, Presets(2));
    EXPECT_EQ(page.current_page, 2);
    EXPECT_TRUE(page.using_gob.Active());
    EXPECT_EQ(page.sets[1]->name_text->Value(), "阵容2");

    Press(page.sets[0]->set_button);
    EXPECT_TRUE(page.use_button.Active());
    Tell(S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS, Presets(0));
    EXPECT_EQ(page.current_page, 0);
    EXPECT_TRUE(page.using_gob.Active());

    Press(page.skillPage->edit_button);
    EXPECT_EQ(page.current_page, PrepareForWarEditUI::skills);

    const int asked = Sent(C2S_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS);
    Tell(S2C_MESSAGE_TYPE::GVE_SET_PREPARE_PRESETS_ERROR, S2C_Lobby_Error{.error_code = 1981});
    EXPECT_EQ(Sent(C2S_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS), asked + 1) << "what was refused doesn't stay";

    window.SetPage(PrepareForWarUI_V2::PVP);
    Tell(S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS, Presets(1));
    EXPECT_EQ(page.current_page, PrepareForWarEditUI::none) << "a late answer of the other family";
    Tell(S2C_MESSAGE_TYPE::PVP_GET_PREPARE_PRESETS, Presets(1));
    EXPECT_EQ(page.current_page, 1);
    EXPECT_TRUE(page.petSkinPage.Active()) << "pets come along into duels";
    EXPECT_FALSE(page.petEquipPage.Active()) << "without what they wear";
}

TEST_F(PresetsTest, DuelsBeginWithUsualTeams) {
    PrepareForWarUI_V2& window = engine::MakeView<PrepareForWarUI_V2>(SceneObject::Make("view", root));
    window.Open();
    PrepareForWarEditUI& page = *window.prepareForWarEditUI;
    Tell(S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS, Presets(0));
    page.myTeamUI->mode_dropdown->SetValue(1);
    page.SetPage(PrepareForWarEditUI::skills);
    window.SetPage(PrepareForWarUI_V2::PVP);
    Tell(S2C_MESSAGE_TYPE::PVP_GET_PREPARE_PRESETS, Presets(0));
    EXPECT_EQ(Sent(C2S_MESSAGE_TYPE::PVP_FAIR_RECOMMOND_ARRAY), 0);
    EXPECT_EQ(Sent(C2S_MESSAGE_TYPE::RECOMMOND_BATTLE_ARRAY), 1);
}

TEST_F(PresetsTest, WhatALostConnectionHasLeftOutIsAskedForAgain) {
    PrepareForWarUI_V2& window = engine::MakeView<PrepareForWarUI_V2>(SceneObject::Make("view", root));
    window.Open();
    sent.clear();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS.id));
    Tell(S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS, Presets(0));
    sent.clear();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    for (const int32_t asked :
         {C2S_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS.id, C2S_MESSAGE_TYPE::GVE_RECOMMOND_BATTLE_ARRAY.id,
          C2S_MESSAGE_TYPE::GVE_BAN_POOL_INFO.id, C2S_MESSAGE_TYPE::GET_ENDLESS_ESOTERICA_INFO.id})
        EXPECT_EQ(Sent(asked), 1) << asked;
}

// The editor asks for teams of other kinds, and changes those that stand here.
TEST_F(PresetsTest, ShowsTheTeamsForWhichItHasAsked) {
    constexpr Reply answer = S2C_MESSAGE_TYPE::GVE_RECOMMOND_BATTLE_ARRAY;
    constexpr Request question = C2S_MESSAGE_TYPE::GVE_RECOMMOND_BATTLE_ARRAY;
    PrepareForWarUI_V2& window = engine::MakeView<PrepareForWarUI_V2>(SceneObject::Make("view", root));
    window.Open();
    Tell(S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS, Presets(0));
    const auto name = [&] { return window.prepareForWarEditUI->myTeamUI->team_name->Value(); };
    const auto tell = [&](const char* team) {
        while (Question::OnTheirWay(question.id) > 0)
            Tell(answer, S2C_RecommondBattleArrays{.recommond_battle_arrays = {{.name = team}}});
    };
    tell("levels");
    EXPECT_EQ(name(), "levels");
    Server::Send(question, {.int_value = 2});
    tell("abyss");
    EXPECT_EQ(name(), "levels");
    EVENT_DEFINE::BATTLE_ARRAY_PRELOAD_MAP.Raise();
    tell("changed");
    EXPECT_EQ(name(), "changed");
}

TEST_F(PresetsTest, ARoomShowsWhatItsModeCaresFor) {
    RoomPrepareUI_V2& screen = engine::MakeView<RoomPrepareUI_V2>(SceneObject::Make("view", root));
    const PrepareForWarEditUI& page = *screen.prepareForWarEditUI;
    const struct {
        GameMode mode;
        int32_t first;
        bool has_team, has_accessories, has_book;
    } cases[] = {{GameMode::gve, PrepareForWarEditUI::skills, true, true, true},
                 {GameMode::endless, PrepareForWarEditUI::skills, true, true, true},
                 {GameMode::mgve, PrepareForWarEditUI::skills, false, false, false},
                 {GameMode::pvp_fair, 0, true, false, false}};
    for (const auto& one : cases) {
        screen.Open(one.mode);
        EXPECT_EQ(page.current_page, one.first);
        Tell(S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS, Presets(0));
        Tell(S2C_MESSAGE_TYPE::PVP_GET_PREPARE_PRESETS, Presets(0));
        Press(page.sets[1]->set_button);
        EXPECT_EQ(page.myTeamUI.Active(), one.has_team);
        EXPECT_TRUE(page.petSkinPage.Active());
        EXPECT_EQ(page.petEquipPage.Active(), one.has_accessories);
        EXPECT_EQ(page.endlessPage.Active(), one.has_book);
        EXPECT_TRUE(page.endlessPage->edit_button.Active()) << "leads to the stars";
    }
    EXPECT_GT(Sent(C2S_MESSAGE_TYPE::PVP_FAIR_RECOMMOND_ARRAY), 0);
    EXPECT_EQ(Sent(C2S_MESSAGE_TYPE::RECOMMOND_BATTLE_ARRAY), 0);
    EXPECT_FALSE(RoomPrepareUI_V2::IsFor(GameMode::bsyz));
}

TEST_F(PresetsTest, APetAndAFieldAreChosenForThePresetThatIsLookedAt) {
    constexpr int32_t wolf = 900021, meadow = 1200001, snow = 1200002;
    PrepareForWarUI_V2& window = engine::MakeView<PrepareForWarUI_V2>(SceneObject::Make("view", root));
    window.Open();
    PrepareForWarEditUI& page = *window.prepareForWarEditUI;
    Tell(S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS, Presets(1));
    Press(page.petSkinPage->edit_button);
    EXPECT_FALSE(page.petSkinUI->btn_battle.Active()) << "this one comes along";
    EVENT_DEFINE::CHOOSE_PET_SKIN.Raise(wolf);
    Tell(S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS, Presets(1));  // again, as after a lost connection
    Press(page.petSkinUI->btn_battle);
    EXPECT_FALSE(page.petSkinUI.Active());

    Press(page.mapSkinPage->edit_button);
    EXPECT_EQ(page.mapSkinUI->choose_id, snow);
    const engine::SceneObject& picture = page.mapSkinUI->preview->Object();
    const engine::Vec2 corner = engine::Area::Of(picture)->ScreenRect().Min();
    EXPECT_FALSE(engine::Pointer::HitOf(picture, corner + engine::Vec2{-30, 50})) << "a row of the list";
    EVENT_DEFINE::ROOM_CHOOSE_USE_MAP_SKIN.Raise(meadow);
    Press(page.mapSkinUI->use_button);
    EXPECT_EQ(Sent(C2S_MESSAGE_TYPE::GVE_SET_PREPARE_PRESETS), 2);
    EXPECT_EQ(page.presetsInfo.ValueOr(PRESET_TYPE::PET_SKIN, 0), wolf);
    EXPECT_EQ(page.presetsInfo.ValueOr(PRESET_TYPE::MAP_SKIN, 0), meadow);
}

TEST_F(PresetsTest, HeroesAreSorted) {
    HeroCollection& heroes = Store<HeroCollection>();
    heroes.gve_card_package = {};
    for (const int32_t id : {601900, 603600, 604100}) heroes.gve_card_package[id].count = -1;
    EXPECT_THAT(PrepareForWarMyTeamUI::InOrder({604100, 600300, 603600, 601900}),
                ElementsAre(601900, 603600, 604100, 600300));
    EXPECT_THAT(PrepareForWarHeroBanUI::InOrder({603600, 600300, 604100, 600400}),
                ElementsAre(600400, 600300, 604100, 603600));
}

TEST_F(PresetsTest, TheSkillInUseComesFirstAndThenTheBest) {
    constexpr int32_t recruits = 1, changes = 2, gold = 3, souls = 7, card = 100602;
    PetCollection& pets = Store<PetCollection>();
    pets.pet_battle_skill_map = {{souls, {.level = 1}}, {gold, {.level = 4}}};
    pets.UpdateActivePetSkill(souls);
    Store<Backpack>().items = {{.pid = card, .num = 2}};
    const std::vector<int32_t> offered = BattleSkill::GetSkillList(GameMode::gve);
    EXPECT_THAT(offered, ElementsAre(souls, gold, recruits, changes, 4, 5, 8, 9));
    EXPECT_TRUE(BattleSkill(changes).IsOwned());
    EXPECT_FALSE(BattleSkill(recruits).IsOwned());
    EXPECT_TRUE(BattleSkill(souls).IsUsedIn(GameMode::endless));
    EXPECT_EQ(BattleSkill::GetPlayerSkillID(GameMode::story), -1) << "nobody brings one there";
}

TEST_F(PresetsTest, BonusesOfTheSameNameAddUp) {
    LevelCampaignConfigVO table;
    const auto add = [&](int32_t id, std::vector<std::string> titles, std::vector<engine::Fixed> values) {
        SecretDictionTalentUp& talent = table.secret_diction_talent_up.Add();
        talent.skill_id = id;
        talent.titles = std::move(titles);
        talent.skill_level_effect = {std::move(values)};
        talent.is_number = {{0, 1}};
    };
    using engine::Fixed;
    add(1, {"a", "b"}, {Fixed::Of("0.05"), 3});
    add(2, {"b", "a"}, {2, Fixed::Of("0.1")});
    add(3, {"c"}, {1, 2, 3});
    ASSERT_TRUE(ReplaceTable<LevelCampaignConfigManager>(table));
    const std::vector<EndlessBuffVO> all = TalentSummary({{1, 1}, {2, 4}, {3, 1}, {4, 1}, {9, 0}});
    ASSERT_EQ(all.size(), 3);
    EXPECT_EQ(all[0].Text(), "a<color=#6EFFAF>+ 15%</color>");
    EXPECT_EQ(all[1].Text(), "b<color=#6EFFAF>+ 5</color>");
    EXPECT_EQ(all[2].Text(), "c");
}

TEST_F(PresetsTest, ALockedChoiceOnlyTellsThatItIs) {
    UIDropDown& choices = engine::MakeView<UIDropDown>(SceneObject::Make("view", root));
    std::vector<int32_t> chosen;
    choices.onValueChanged.Add([&](int32_t value) { chosen.push_back(value); });
    choices.AddOptions({{0, "一"}, {1, "二", false}});
    choices.SetValue(0);
    choices.DropClick();
    runtime.Frame();
    const auto rows = RowsIn<UIDropDownItem>(choices.Object());
    ASSERT_EQ(rows.size(), 2);
    rows[1]->choose_button->clicked.Raise();
    EXPECT_TRUE(choices.list_gob.Active());
    rows[0]->choose_button->clicked.Raise();
    EXPECT_FALSE(choices.list_gob.Active());
    EXPECT_THAT(chosen, ElementsAre(0, 0));
}

}  // namespace
}  // namespace game
