#include "ui/battle/making/equip_synthesis_main_ui.h"

#include <algorithm>
#include <string>

#include "app/services/red_dot_manager.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/tab_pages.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/making/alchemy_synthesis_ui.h"
#include "ui/battle/making/equip_synthesis_ui.h"
#include "ui/battle/making/smelt_equipment_pop_ui.h"
#include "ui/battle/making/synthesis_result_show_ui.h"

namespace game {

FIELDS(EquipSynthesisMainUI,
       In(window_gob, btn_synthesis, btn_smelt, Hidden(smelt_lock_gob), btn_alchemy, btn_help, btn_close,
          equipSynthesisUI, smeltEquipmentPopUI, alchemySynthesisUI, synthesisResultShowUI),
       autoSynthesisEquipmentUI);

namespace {

bool IsSmeltingLocked() {
    const BattleUserDB& db = BattleUserDBManager::Instance().userDB;
    const BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(db.current_game_mode);
    // The number of the wave is below 0 before the first one.
    return Smelting::OpensAt(db).value_or(0) > std::max(0, battle ? battle->current_wave() : 0);
}

}  // namespace

void EquipSynthesisMainUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(btn_close, Bind<&EquipSynthesisMainUI::Close>(this));
    Listen(btn_help, Bind<&EquipSynthesisMainUI::ShowHelp>(this));
    Listen(EVENT_DEFINE::BATTLE_MOUSE_DOWN, engine::Callback<void()>([this] { Object().SetActive(false); }));
    synthesisResultShowUI->Close();
    autoSynthesisEquipmentUI->Close();
    if (SynthesisResultShowUI* result = synthesisResultShowUI.Get())
        Listen(EQUIPMENT_MADE, Bind<&SynthesisResultShowUI::Open>(result));
    const auto tabs = TabPages::On(this);
    tabs->SetTabs({{.button = btn_synthesis, .page = &equipSynthesisUI->Object()},
                   {.button = btn_smelt,
                    .page = &smeltEquipmentPopUI->Object(),
                    .lock = [] { return std::string(IsSmeltingLocked() ? "SYSTEM_TIPS_548" : ""); },
                    .lock_mark = &smelt_lock_gob->Object()},
                   {.button = btn_alchemy, .page = &alchemySynthesisUI->Object()}});
    tabs->Select(0);
    EVENT_DEFINE::EQUIP_SYNTHESIS_ACTIVE.Raise();
}

void EquipSynthesisMainUI::OnHide() {
    EVENT_DEFINE::EQUIP_SYNTHESIS_ACTIVE.Raise();
    OwnPlayerView::OnHide();
}

// The panel makes room for the field while an item is dragged.
void EquipSynthesisMainUI::OnStep() {
    const bool shows_heroes = alchemySynthesisUI.Active() && alchemySynthesisUI->ShowsHeroes();
    window_gob.SetActive(shows_heroes || !DragItem::IsDragging());
}

void EquipSynthesisMainUI::Open(const Callback<void()>& back) {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*this, back);
}

void EquipSynthesisMainUI::Close() {
    if (BattleHud* hud = BattleHud::Current()) hud->GoBack();
}

void EquipSynthesisMainUI::SetPage(int page) {
    TabPages::On(this)->Select(page);
}

void EquipSynthesisMainUI::OpenAlchemy(const Equipment& item, const Callback<void()>& back) {
    constexpr int alchemy = 2;
    Open(back);
    SetPage(alchemy);
    alchemySynthesisUI->ChooseOnly(item);
}

void EquipSynthesisMainUI::ShowHelp() {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    static constexpr struct {
        std::string_view title, text;
    } pages[] = {
        {"SYNTHESIS", "SYNTHESIS_HELP"}, {"SMELTING", "SMELTING_HELP"}, {"ALCHEMY", "SYSTEM_TIPS_913"}};
    const auto& page = pages[static_cast<size_t>(TabPages::On(this)->Selected())];
    hud->Explain(TextOf(page.title), TextOf(page.text), "help", btn_close);
}

bool EquipSynthesisMainUI::IsSmeltingOpen() {
    return Smelting::OpensAt(BattleUserDBManager::Instance().userDB) && !IsSmeltingLocked();
}

bool EquipSynthesisMainUI::IsCanSmelt(const PlayerInGameVO& me) {
    if (!IsSmeltingOpen() || IsMode(me.game_mode, ModeFamily::pve)) return false;
    const std::vector<SmeltSynthesisInfo> all = Smelting::CanComposeFormulaList(me);
    return std::any_of(all.begin(), all.end(), [](const auto& info) { return info.is_can_synthesis; });
}

void EquipSynthesisMainUI::Refresh(const PlayerInGameVO& me) {
    btn_smelt.SetActive(Smelting::OpensAt(BattleUserDBManager::Instance().userDB).has_value());
    btn_alchemy.SetActive(me.alchemy != nullptr);
    smelt_lock_gob.SetActive(btn_smelt.Active() && IsSmeltingLocked());
    if (btn_smelt) RedDotManager::ShowRedDot(btn_smelt->Object(), IsCanSmelt(me));
}

}  // namespace game
