#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "config/constants/game_mode.h"
#include "ui/base/text_dialog.h"
#include "ui/team_preparation/maps/room_map_skin_ui.h"
#include "ui/team_preparation/pages/endless_summary_ui.h"
#include "ui/team_preparation/pages/picture_pages.h"
#include "ui/team_preparation/pages/prepare_for_war_endless_ui.h"
#include "ui/team_preparation/pages/prepare_for_war_hero_ban_ui.h"
#include "ui/team_preparation/pages/prepare_for_war_my_team_ui.h"
#include "ui/team_preparation/pages/prepare_for_war_pet_equip_ui.h"
#include "ui/team_preparation/pets/pet_prepare_equip_suit_ui.h"
#include "ui/team_preparation/pets/pet_skin_ui.h"
#include "ui/team_preparation/presets/preset_slot.h"
#include "ui/team_preparation/skills/pet_skill_select_ui.h"

namespace game {

using BanPoolRenameName = TextDialog;

// The player's presets for battles, with a page for each part of the open one, and his own skill, which is
// the same in all. Used in a window of its own and in rooms.
class PrepareForWarEditUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens the screen and asks the server for the presets. Without a room the preset in use is open first;
    // in a room it's the skill, if the mode has one. Rooms only show the pages that matter in their mode.
    void Open(bool is_gve, GameMode room = GameMode::no_in_game);
    void Close();

    // A page is the number of a preset, or one of these.
    enum Page : int32_t { none = -1, skills = 3 };
    void SetPage(int32_t page);

    GameMode Room() const { return room_; }
    // Shows the faces of a team on each preset. Takes the heroes of all saved teams.
    void ShowTeams(const std::vector<std::vector<int32_t>>& teams);

    PreparePresetsInfo presetsInfo;
    int32_t current_page = none;

    std::array<Widget<PresetSlot>, 3> sets;
    Widget<Button> pet_button;  // to the skill
    Widget<SceneObject> pages_gob, map_row, things_row;
    Widget<PrepareForWarMyTeamUI> myTeamUI;
    Widget<PrepareForWarMapSkinUI> mapSkinPage;
    Widget<PrepareForWarPetSkinUI> petSkinPage;
    Widget<PrepareForWarSkillUI> skillPage;
    Widget<PrepareForWarHeroBanUI> heroBanUI;
    Widget<PrepareForWarPetEquipUI> petEquipPage;
    Widget<PrepareForWarEndlessUI> endlessPage;
    Widget<PrepareForWarEmojiUI> emojiPage;
    Widget<Button> use_button;
    Widget<SceneObject> using_gob;

    Widget<PetSkillSelectUI> petSkillSelectUI;
    Widget<RoomMapSkinUI> mapSkinUI;
    Widget<PetSkinUI> petSkinUI;
    Widget<PetPrepareEquipSuitUI> petPrepareEquipSuitUI;
    Widget<PrepareForEndlessBuffInfoUI> endlessBuffInfoUI;
    Widget<BanPoolRenameName> renameName;

  private:
    void Take(const S2C_GetPresets& presets);
    void AskAgain();
    void TakeRefusal(const S2C_Lobby_Error& refusal);
    void Rename(int32_t page);
    void UpdatePresetName();
    void ShowPages();

    GameMode room_ = GameMode::no_in_game;
    std::vector<std::vector<int32_t>> teams_;
};

}  // namespace game
