#include "ui/collection/collection_page_ui.h"

#include <string>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/log.h"
#include "engine/templates/fields.h"
#include "ui/base/tab_pages.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

FIELDS(CollectionPageUI, shelfUI, equip_button, formula_button, petsuit_button, magic_formation_button,
       Hidden(formation_lock_gob), help_button);

namespace {

// Shelves in the order of their tabs.
constexpr Shelf shelves[] = {
    Shelf::Of<CollectionEquipPageUI>("SHELF_EQUIPMENT", "SHELF_EQUIPMENT_ABOUT"),
    Shelf::Of<CollectionEquipFormulaUI>("SHELF_FORMULAS", "SHELF_FORMULAS_ABOUT"),
    Shelf::Of<CollectionPetSuitPageUI>("SHELF_SUITS", "SHELF_SUITS_ABOUT"),
    Shelf::Of<CollectionMagicFormationUI>("SHELF_FORMATIONS", "SYSTEM_TIPS_1594", "SYSTEM_TIPS_1286"),
};

// Players see magic formations once they have passed a level; this text says which one.
std::string WhyNoFormations() {
    const SystemVO* row =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::FORMATION_LEVEL);
    const bool is_open = Store<UserCurrentDBVO>().IsPassLevel(FieldOf(row, &SystemVO::intvalue));
    return is_open ? "" : "FUNCTION_TIPS_71";
}

}  // namespace

void CollectionPageUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(help_button, [] { OpenHelp(); });
    const auto tabs = TabPages::On(this);
    tabs->chosen = [this](int page) { SetPage(static_cast<CollectionPage_Page>(page)); };
    tabs->SetTabs({{.button = equip_button},
                   {.button = formula_button},
                   {.button = petsuit_button},
                   {.button = magic_formation_button,
                    .lock = Bind<WhyNoFormations>(),
                    .lock_mark = formation_lock_gob}});
}

void CollectionPageUI::Open(int32_t session_id) {
    engine::LogInfo("CollectionUI --- Opensession_id = ", session_id);
    session_id_ = session_id;
    Object().SetActive(true);
    TabPages::On(this)->Select(TabPages::none);
    TabPages::On(this)->Select(static_cast<int>(CollectionPage_Page::Equip));
}

void CollectionPageUI::SetPage(CollectionPage_Page page) {
    shelfUI->Open(shelves[static_cast<size_t>(page)], session_id_);
}

void CollectionPageUI::OpenHelp() {
    HelpTipUI::ShowHelpTip("SYSTEM_TIPS_437");
}

}  // namespace game
