#include <gmock/gmock.h>
#include <string>
#include <vector>

#include "app/stores/belongings/hero_collection.h"
#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settings/battle_setting_ui.h"
#include "ui/settings/set_mp_bar_ui.h"
#include "ui/settings/setting_ui.h"

namespace game {
namespace {

class SettingTest : public ScreenTest {
  protected:
    SettingTest() { settings.Init(); }

    template <class Window>
    Window& Make() {
        return engine::MakeView<Window>(engine::SceneObject::Make("setting", root));
    }
    // Somebody else has signed in meanwhile.
    void ComeBackTomorrow() {
        for (const int32_t player : {813, 812}) {
            Store<UserCurrentDBVO>().session_id = player;
            settings.Init();
        }
    }
    OptionView& RowOf(const OptionWindow& window, const OptionRow& row) {
        OptionView* found = nullptr;
        EXPECT_TRUE(Wait([&] {
            found = RowIn<OptionView>(
                window.Object(), [&](const OptionView& view) { return view.Object().Name() == row.name; });
            return found != nullptr;
        })) << row.name;
        return *engine::Ref(found);
    }
    void Switch(const OptionView& view) {
        ASSERT_TRUE(view.on_switch.Active());
        Tap(engine::Area::Of(view.on_switch->Object())->ScreenRect().Center());
    }
    void ExpectChosen(const OptionWindow& window, const OptionRow& row, int32_t value) {
        EXPECT_EQ(settings.Get(row.option), value) << row.name;
        ComeBackTomorrow();
        EXPECT_EQ(settings.Get(row.option), value) << row.name << " is forgotten";
        runtime.Frame();
        const OptionView& view = RowOf(window, row);
        for (size_t i = 0; i < row.choices.size(); ++i) {
            const bool is_chosen = view.choice_buttons[i]->CurrentStyle() == Button::Style::Chosen;
            EXPECT_EQ(is_chosen, row.choices[i].value == value) << row.name << ' ' << i;
        }
    }

    void PressAllOf(const OptionWindow& window, const OptionRow& row) {
        const OptionView& view = RowOf(window, row);
        for (size_t i = 0; i < row.choices.size(); ++i) {
            Touch(view.choice_buttons[i]);
            ExpectChosen(window, row, row.choices[i].value);
        }
        for (int times = 0; row.choices.empty() && times < 2; ++times) {
            const int32_t value = settings.Is(row.option) ? 0 : 1;
            Switch(view);
            if (value == 1 && !row.question.empty()) {
                EXPECT_FALSE(settings.Is(row.option)) << row.name << " asks first";
                Touch(window.setGraphicsPopUI->btn_confirm);
            }
            ExpectChosen(window, row, value);
        }
        if (!row.volume) return;
        settings.Change(row.option, 1);
        Touch(view.volume_slider);
        ComeBackTomorrow();
        EXPECT_NEAR(settings.Get(*row.volume), 0.5f, 0.02f) << row.name;
    }
    void PressAll(const OptionWindow& window, const std::vector<Widget<Button>>& tabs,
                  const std::vector<OptionPage>& pages) {
        for (size_t i = 0; i < tabs.size(); ++i) {
            Touch(tabs[i]);
            for (const OptionRow* row : OptionsOn(pages[i], window.Place())) {
                const bool is_fixed = row->is_fixed_in_battle && window.Place() == OptionPlace::Battle;
                if (!row->open && !is_fixed) PressAllOf(window, *row);
            }
        }
    }

    SettingManager& settings = SettingManager::Instance();
};

TEST_F(SettingTest, WhatIsChosenInTheHallHoldsAtOnceAndTomorrow) {
    auto& window = Make<SettingUI>();
    window.Open();
    PressAll(window,
             {window.btn_choose_basic_obj, window.btn_choose_sound_obj, window.btn_choose_fighting_obj,
              window.btn_choose_private_obj},
             {OptionPage::Basic, OptionPage::Sound, OptionPage::Fighting, OptionPage::Privacy});
}

TEST_F(SettingTest, WhatIsChosenInABattleHoldsAtOnceAndTomorrow) {
    BattleUserDBManager::Instance().userDB.current_game_mode = GameMode::gve;
    auto& window = Make<BattleSettingUI>();
    window.Open(1);
    PressAll(window,
             {window.btn_choose_basic_obj, window.btn_choose_sound_obj, window.btn_choose_fighting_obj},
             {OptionPage::Basic, OptionPage::Sound, OptionPage::Fighting});

    // What is drawn can't be changed there.
    Touch(window.btn_choose_basic_obj);
    const int32_t quality = settings.GetImageQualityType();
    const OptionRow& fixed = OptionRows().front();
    EXPECT_EQ(fixed.option, Option::image_quality);
    Touch(RowOf(window, fixed).row_button);
    EXPECT_EQ(settings.GetImageQualityType(), quality);
    EXPECT_FALSE(RowOf(window, fixed).choices_gob.Active());
}

TEST_F(SettingTest, ModesWithoutAnOptionDontShowIt) {
    const auto has = [](GameMode mode, Option option) {
        BattleUserDBManager::Instance().userDB.current_game_mode = mode;
        for (const OptionPage page : {OptionPage::Basic, OptionPage::Fighting}) {
            for (const OptionRow* row : OptionsOn(page, OptionPlace::Battle)) {
                if (row->option == option) return true;
            }
        }
        return false;
    };
    EXPECT_TRUE(has(GameMode::gve_replay, Option::is_equip_recommand));
    EXPECT_FALSE(has(GameMode::endless, Option::is_equip_recommand));
    EXPECT_TRUE(has(GameMode::endless, Option::is_pos_guide_type));
    EXPECT_FALSE(has(GameMode::pvp_1v1_rank, Option::is_pos_guide_type)) << "his team has no places there";
    EXPECT_TRUE(has(GameMode::endless, Option::camera_distance_type));
    EXPECT_FALSE(has(GameMode::bsyz, Option::camera_distance_type));
}

TEST_F(SettingTest, AVolumeIsNeverPulledToSilence) {
    settings.Change(Option::is_has_sound, 1);
    auto& window = Make<SettingUI>();
    window.Open();
    const OptionRow* sound = nullptr;
    for (const OptionRow& row : OptionRows()) {
        if (row.option == Option::is_has_sound) sound = &row;
    }
    const OptionView& view = RowOf(window, *sound);
    view.volume_slider->SetValue(0);
    EXPECT_FLOAT_EQ(settings.Get(Volume::volume_sound), 0.1f);
    EXPECT_FLOAT_EQ(view.volume_slider->Value(), 0.1f);
}

TEST_F(SettingTest, CreditsRollByAndBeginAnew) {
    auto& window = Make<SettingUI>();
    window.Open();
    Touch(window.btn_choose_producer_obj);
    const engine::Area& names = *engine::Area::Of(*window.producer_obj->name_parent);
    const auto names_seen = [&] { return RowsIn<NameItem>(window.Object()); };
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    EXPECT_EQ(static_cast<int32_t>(names_seen().size()),
              texts.GetStringIntKey("ABOUT_END") - texts.GetStringIntKey("ABOUT_1"));
    EXPECT_EQ(names_seen().front()->title->Value(), "绘画、音效与音乐");
    runtime.Frame();
    EXPECT_FLOAT_EQ(names.ScreenRect().x, engine::Area::Of(window.producer_obj->Object())->ScreenRect().x);
    const float before = names.Shift().y;
    EXPECT_LT(before, -72) << "there is time to read the first ones";
    runtime.Frame(0.1);
    EXPECT_NEAR(names.Shift().y, before + 7.5f, 0.01f);
    float latest = before;
    for (int frame = 0; frame < 100 && names.Shift().y >= latest; ++frame) {
        latest = names.Shift().y;
        runtime.Frame(0.1);
    }
    EXPECT_LT(names.Shift().y, before) << "they come again, from below";
}

class ManaBarTest : public SettingTest {
  protected:
    ManaBarTest() {
        HeroCollection& heroes = Store<HeroCollection>();
        heroes.all_hero_list = heroes.gve_card_package.Keys();
        heroes.all_hero_list.push_back(604800);  // whom he doesn't have
        Open();
    }
    void Open() {
        screen.Open();
        runtime.Frame();
        runtime.Frame();
    }
    std::vector<int32_t> Heroes() const {
        std::vector<int32_t> heroes;
        for (const SetMPBarItem* item : RowsIn<SetMPBarItem>(screen.Object())) heroes.push_back(item->Skin());
        return heroes;
    }
    SetMPBarPopUI& screen = Make<SetMPBarPopUI>();
};

TEST_F(ManaBarTest, HidesThoseOfMarkedHeroesOnceItIsSaved) {
    const std::vector<int32_t> all = Heroes();
    ASSERT_EQ(all.size(), Store<HeroCollection>().gve_card_package.Count());
    const int32_t last = all.back();
    Touch(RowsIn<SetMPBarItem>(screen.Object()).back()->hero_item_button);
    EXPECT_TRUE(screen.IsChooseHero(last));
    EXPECT_FALSE(settings.GetIsHideHeroMPBar(last));
    screen.Close();
    Open();
    EXPECT_FALSE(screen.IsChooseHero(last)) << "it wasn't saved";

    Touch(RowsIn<SetMPBarItem>(screen.Object()).back()->hero_item_button);
    Touch(screen.save_button);
    runtime.Frame();
    EXPECT_EQ(Heroes().front(), last) << "marked ones come first";
    ComeBackTomorrow();
    EXPECT_TRUE(settings.GetIsHideHeroMPBar(last));
}

TEST_F(ManaBarTest, MarksOnlyTheHeroesOfTheChosenColour) {
    const size_t all = Heroes().size();
    Touch(screen.blue_button);
    runtime.Frame();
    const std::vector<int32_t> blue = Heroes();
    ASSERT_TRUE(!blue.empty() && blue.size() < all);
    Touch(screen.choose_all_button);
    WaitForNextTap();
    Touch(screen.blue_button);
    runtime.Frame();
    EXPECT_EQ(Heroes().size(), all);
    for (const int32_t hero : Heroes())
        EXPECT_EQ(screen.IsChooseHero(hero), std::ranges::count(blue, hero) > 0) << hero;
    Touch(screen.clean_button);
    EXPECT_FALSE(screen.IsChooseHero(blue.front()));
}

}  // namespace
}  // namespace game
