#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/ping_ui.h"
#include "ui/main/hall_notices.h"
#include "ui/main/resource_top_ui.h"
#include "ui/players/player_icon_item.h"

namespace game {

// Keeps touches from what lies behind it, and is not seen.
class TouchShield final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet&) override {}
};

// The hall: the player, what they have, and the ways to everything else. The state of the hall opens it once
// the pet has come in.
class MainUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStart() override;
    void OnStep() override;
    void OnHide() override;

    void Open();
    void Close();

    // The controls of the hall are there, and tutorials may begin.
    void OnLoadHotFinish();
    // Once, as soon as there is a connection. Answers whether that was now.
    bool RunTutorial();
    // The entry that leads into a state of the game; absent when none does.
    Widget<Button> ButtonTo(std::string_view state) const;
    // Another screen lies over the hall, so that nothing pops up by itself.
    bool IsHasPopupUI() const { return is_has_popup_ui; }

    Widget<Button> pet_button;  // where the pet stands, on its own stage behind the hall
    Widget<Text> pet_name, pet_desc;
    Widget<SceneObject> player_gob;
    Widget<Button> player_button;
    Widget<PlayerIconItem> player_icon;
    Widget<Text> player_name, player_level, player_exp;
    Widget<ProgressBar> player_exp_progress;
    Widget<ResourceTopUI> resourceTopUI;
    Widget<Text> energy_text;
    Widget<PingUI> pingUI;
    Widget<Button> quit_button;
    Widget<Button> pvp_button, gve_button, endless_button, tower_button;
    Widget<Button> start_button;  // gold: to what most people came for
    Widget<Button> gift_button, season_button, chat_button;
    Widget<SceneObject> menu_gob;
    Widget<Button> hero_button, backpack_button, shop_button, guild_button, friend_button, mail_button,
        rank_button;
    Widget<MainBattleUI> mainBattleUI;
    Widget<TouchShield> all_button_shield;  // until it's known whether a battle waits for the player
    bool is_has_popup_ui = false;

  private:
    struct Entry;
    static const Entry entries[];

    void ShowEntries();
    void RefreshUserInfo();
    void RefreshEnergy();
    void RefreshPet();
    void OnResetOfflineTime(bool back_in_hall) { is_has_popup_ui = !back_in_hall; }
    void ShowQuitDialog();
    void ShowPlayer();
    void TellOfRoomTimeout();
    void ReconnectAfterTimeout();

    bool is_connected_finish_ = false;  // tutorials had their chance with this connection
};

}  // namespace game
