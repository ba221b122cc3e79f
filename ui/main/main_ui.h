#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/battery_ui.h"
#include "ui/base/ping_ui.h"
#include "ui/chat/chat_main_small_ui.h"
#include "ui/downloads/download_center_ui.h"
#include "ui/main/box_buttons.h"
#include "ui/main/hall_notices.h"
#include "ui/main/line_up_ui.h"
#include "ui/main/mode_card.h"
#include "ui/main/resource_top_ui.h"
#include "ui/notices/notice_ui.h"
#include "ui/players/player_icon_item.h"

namespace game {

struct HallButtonRow;

// An invisible widget that keeps touches from what lies behind it.
class TouchShield final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet&) override {}
};

// The hall: the player, his resources, and the buttons for everything else. Its state opens it once the pet
// has come in.
class MainUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void Open();
    void Close();

    // Called when the controls of the hall are there, so that tutorials can begin.
    void OnLoadHotFinish();
    // Begins the tutorial of the hall if the player hasn't seen it yet; once, as soon as there is a
    // connection. Returns whether that was now.
    bool RunTutorial();
    // The button that leads into a state of the game; absent when none does.
    Widget<Button> ButtonTo(std::string_view state) const;
    // A button of a family by its name, such as "mail_button".
    Widget<Button> ButtonNamed(std::string_view name) const;
    // Whether another screen lies over the hall: then nothing opens by itself.
    bool IsHasPopupUI() const { return is_has_popup_ui; }
    // Whether the player can improve one of his heroes by more than a level.
    static bool IsHasHeroLevelUp();

    Widget<SceneObject> hero_gob;  // about the hero who stands there, as large as the hall
    Widget<Text> hero_name, hero_title;
    Widget<HeroQualityItem> hero_quality;
    Widget<Button> hero_show_button;
    Widget<Button> pet_button;  // where the pet stands, on its own stage behind the hall
    Widget<Text> pet_name, pet_desc;
    Widget<SceneObject> player_gob;
    Widget<PlayerIconItem> player_icon;
    Widget<Text> player_name, player_level, player_exp;
    Widget<ProgressBar> player_exp_progress;
    Widget<Button> player_button;  // in front of these
    Widget<ResourceTopUI> resourceTopUI;
    Widget<Text> energy_text;
    Widget<Button> stamina_button;  // sells some
    Widget<PingUI> pingUI;
    Widget<BatteryUI> batteryUI;
    Widget<Button> setting_button, quit_button;
    Widget<SceneObject> modes_gob;
    engine::Template<ModeCard> mode_template;
    Widget<LineUpUI> lineUpUI;
    Widget<Button> start_button;  // gold: straight into the next battle
    Widget<Text> start_note;
    Widget<DownloadMainButton> download_button;  // while something is still to come
    Widget<GveBoxButton> gveBoxButton;
    Widget<LimitTimeLuckyBoxButton> limitTimeLuckyBoxButton;
    engine::Template<Button> above_template, menu_template;  // of the families' buttons
    Widget<ChatMainSmallUI> chatMainSmallUI;
    Widget<NoticeUI> noticeUI;
    Widget<MainBattleUI> mainBattleUI;
    Widget<TouchShield> all_button_shield;  // until it's known whether a battle waits for the player
    bool is_has_popup_ui = false;

  private:
    struct HallButton {
        const HallButtonRow* row;
        Widget<Button> button;
    };

    void MakeButtons();
    SceneObject& MakeButton(const HallButtonRow& row) const;
    void ListenToButtons();
    void ShowButtons();
    void ShowModes();
    void ShowHeroes();
    void ShowFriendApply();
    void RefreshUserInfo();
    void RefreshEnergy();
    void RefreshPet();
    void OnResetOfflineTime(bool back_in_hall);
    void TellNews();
    void ShowQuitDialog();
    void StartMainTutorial();
    void SkipTutorial();
    void TellOfRoomTimeout();
    void ReconnectAfterTimeout();

    std::vector<HallButton> buttons_;
    RowPool<ModeCard> modes_;
    const HallMode* next_mode_ = nullptr;
    int32_t shown_skin_ = 0;            // of the large hero
    bool is_connected_finish_ = false;  // tutorials had their chance with this connection
};

}  // namespace game
