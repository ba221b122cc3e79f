#include "ui/team_preparation/presets/prepare_for_war_ui.h"

#include "app/services/red_dot_manager.h"
#include "battle/loop/mode_family.h"
#include "engine/templates/fields.h"
#include "ui/team_preparation/editors.h"

namespace game {

FIELDS(PrepareForWarUI_V2, prepareForWarEditUI, close, gve_button, pvp_button, emoji_button);
FIELDS(RoomPrepareUI_V2, prepareForWarEditUI, close);

void PrepareForWarUI_V2::OnShow() {
    BasicUIScreen::OnShow();
    current_page = None;
    Listen(gve_button, [this] { SetPage(GVE); });
    Listen(pvp_button, [this] { SetPage(PVP); });
    Listen(emoji_button, [this] { EVENT_DEFINE::EDIT_EMOJIS.Raise(current_page != PVP); });
    emoji_button.SetActive(EVENT_DEFINE::EDIT_EMOJIS.IsHeard());
    if (emoji_button) RedDotManager::Instance().Register(RedDotType::EMOJI, emoji_button->Object());
}

void PrepareForWarUI_V2::Open() {
    Object().SetActive(true);
    SetPage(GVE);
}

void PrepareForWarUI_V2::Close() {
    prepareForWarEditUI->Close();
    Object().SetActive(false);
    EVENT_DEFINE::MAY_TEAM_CLEAR.Raise();
}

void PrepareForWarUI_V2::SetPage(int32_t page) {
    if (std::exchange(current_page, page) == page) return;
    gve_button->SetStyle(page == GVE ? Button::Style::Chosen : Button::Style::Row);
    pvp_button->SetStyle(page == PVP ? Button::Style::Chosen : Button::Style::Row);
    EVENT_DEFINE::MAY_TEAM_CLEAR.Raise();
    prepareForWarEditUI->Open(page == GVE);
}

void RoomPrepareUI_V2::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close, Bind<&RoomPrepareUI_V2::Close>(this));
}

bool RoomPrepareUI_V2::IsFor(GameMode mode) {
    return HasPvpPresets(mode) || IsMode(mode, ModeFamily::gve | ModeFamily::endless | ModeFamily::mgve);
}

void RoomPrepareUI_V2::Open(GameMode mode) {
    Object().SetActive(true);
    prepareForWarEditUI->Open(!HasPvpPresets(mode), mode);
}

void RoomPrepareUI_V2::Close() {
    prepareForWarEditUI->Close();
    Object().SetActive(false);
}

}  // namespace game
