#include "ui/team_preparation/presets/prepare_for_war_edit_ui.h"

#include "app/states/state_events.h"
#include "app/text/text_of.h"
#include "net/messages/account.h"
#include "net/messages/line_ups.h"
#include "net/messages/shared_records.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(PrepareForWarEditUI, sets, pet_button,
       In(pages_gob, myTeamUI, In(map_row, mapSkinPage, petSkinPage, skillPage, heroBanUI),
          In(things_row, petEquipPage, endlessPage, emojiPage)),
       use_button, using_gob, petSkillSelectUI, mapSkinUI, petSkinUI, petPrepareEquipSuitUI,
       endlessBuffInfoUI, renameName);

void PrepareForWarEditUI::OnShow() {
    BasicUIScreen::OnShow();
    for (int32_t page = 0; page < std::ssize(sets); ++page) {
        const PresetSlot& slot = *sets[static_cast<size_t>(page)];
        Listen(slot.set_button, [this, page] { SetPage(page); });
        Listen(slot.rename_button, [this, page] { Rename(page); });
    }
    Listen(pet_button, [this] { SetPage(skills); });
    Listen(use_button, [this] { presetsInfo.UsePresets(); });
    Listen(presetsInfo.is_gve ? S2C_MESSAGE_TYPE::GVE_GET_PREPARE_PRESETS
                              : S2C_MESSAGE_TYPE::PVP_GET_PREPARE_PRESETS,
           Bind<&PrepareForWarEditUI::Take>(this));
    Listen(S2C_MESSAGE_TYPE::GVE_SET_PREPARE_PRESETS_ERROR, Bind<&PrepareForWarEditUI::TakeRefusal>(this));
    // In duels a refusal has no message of its own, but comes as a general error.
    if (!presetsInfo.is_gve)
        Listen(S2C_MESSAGE_TYPE::GLOBAL_ERROR_MESSAGE, [this] { presetsInfo.Request(); });
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&PrepareForWarEditUI::AskAgain>(this));
}

void PrepareForWarEditUI::Open(bool is_gve, GameMode room) {
    Close();  // it may still listen for the other family
    if (std::exchange(presetsInfo.is_gve, is_gve) != is_gve) teams_.clear();
    presetsInfo.current_page = none;
    room_ = room;
    current_page = none;
    myTeamUI->ForgetKind();
    pages_gob.SetActive(false);
    Object().SetActive(true);
    use_button.SetActive(false);
    using_gob.SetActive(false);
    const bool is_room = room != GameMode::no_in_game;
    pet_button.SetActive(is_room && is_gve);
    if (pet_button.Active()) {
        SetPage(skills);
        myTeamUI->AskForTeamsOf(room);
    } else if (is_room) {
        SetPage(0);
    }
    presetsInfo.Request();
}

void PrepareForWarEditUI::Close() {
    Object().SetActive(false);
    petSkillSelectUI.SetActive(false);
}

void PrepareForWarEditUI::Take(const S2C_GetPresets& presets) {
    presetsInfo.UpdatePresets(presets);
    if (current_page == none) SetPage(presetsInfo.used_presets_index);
    UpdatePresetName();
}

// A lost connection may have left requests without an answer.
void PrepareForWarEditUI::AskAgain() {
    presetsInfo.Request();
    if (current_page == none) return;                  // the pages haven't asked yet
    if (!presetsInfo.is_gve) myTeamUI->AskForTeams();  // those for co-op are asked for again by themselves
    heroBanUI->AskForPools();
    endlessPage->AskForBooks();
}

// Asks for the presets again, as the screen already shows what was refused.
void PrepareForWarEditUI::TakeRefusal(const S2C_Lobby_Error& refusal) {
    UIUtils::ShowRefusal(refusal);
    presetsInfo.Request();
}

void PrepareForWarEditUI::SetPage(int32_t page) {
    if (std::exchange(current_page, page) == page) return;
    if (page == skills) {
        petSkillSelectUI->Open(room_);
    } else {
        petSkillSelectUI->Close();
        presetsInfo.current_page = page;
    }
    pages_gob.SetActive(page != skills);
    ShowPages();
    UpdatePresetName();
    if (page != skills) EVENT_DEFINE::UPDATE_PREPARE_FORWAR.Raise();
}

// Shows the pages that matter in battles of the room's mode.
void PrepareForWarEditUI::ShowPages() {
    const bool is_mgve = room_ == GameMode::mgve;
    const bool is_gve = presetsInfo.is_gve;
    myTeamUI.SetActive(!is_mgve);
    heroBanUI.SetActive(!is_mgve);
    petEquipPage.SetActive(is_gve && !is_mgve);
    skillPage.SetActive(is_gve);
    endlessPage.SetActive(is_gve && !is_mgve);
}

void PrepareForWarEditUI::ShowTeams(const std::vector<std::vector<int32_t>>& teams) {
    teams_ = teams;
    UpdatePresetName();
}

void PrepareForWarEditUI::UpdatePresetName() {
    for (int32_t page = 0; page < std::ssize(sets); ++page) {
        const auto place = static_cast<size_t>(page);
        const PresetsInfo* preset =
            place < presetsInfo.presets_list.size() ? &presetsInfo.presets_list[place] : nullptr;
        const int32_t* team =
            preset ? preset->preset_map.Find(static_cast<int32_t>(PRESET_TYPE::MY_TEAM)) : nullptr;
        const auto chosen = static_cast<size_t>(team ? *team : none);
        const std::vector<int32_t> heroes = chosen < teams_.size() ? teams_[chosen] : std::vector<int32_t>();
        sets[place]->SetData(preset, page, heroes,
                             {.is_seen = page == current_page,
                              .is_used = preset && page == presetsInfo.used_presets_index,
                              .can_be_renamed = preset && room_ == GameMode::no_in_game,
                              .is_empty = !teams_.empty() && heroes.empty()});
    }
    pet_button->SetStyle(current_page == skills ? Button::Style::Chosen : Button::Style::Row);
    const bool is_preset = current_page != none && current_page != skills;
    const bool is_used = current_page == presetsInfo.used_presets_index;
    using_gob.SetActive(is_preset && is_used);
    use_button.SetActive(is_preset && !is_used);
}

void PrepareForWarEditUI::Rename(int32_t page) {
    constexpr int longest = 12;
    const auto place = static_cast<size_t>(page);
    if (place >= presetsInfo.presets_list.size()) return;  // the server hasn't told them yet
    renameName->Open({.title = TextOf("PRESET_RENAME"), .limit = longest},
                     [this, page](const std::string& name) { presetsInfo.Rename(page, name); });
}

}  // namespace game
