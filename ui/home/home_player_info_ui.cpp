#include "ui/home/home_player_info_ui.h"

#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/templates/fields.h"
#include "ui/home/home_events.h"

namespace game {

void HomePlayerInfoUI::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(btn_open_main_page));
    PlayerInfo::ListFields(list);
    list.Add(NAMED_FIELDS(other_gob));
}

void HomePlayerInfoUI::OnShow() {
    PlayerInfo::OnShow();
    Listen(btn_open_main_page,
           [this] { EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(session_id_, true); });
}

void HomePlayerInfoUI::Fill(const S2C_SimplePannel& panel) {
    PlayerInfo::Fill(panel);
    playerIconItem->click_btn.SetActive(false);  // all around it leads to his page
    btn_open_main_page->SetInteractable(panel.level > 0);
    EVENT_DEFINE::REFRESH_DISPATCH_BUTTON.Raise();
}

void HomePlayerInfoUI::ShowButtons() {
    PlayerInfo::ShowButtons();
    other_gob.SetActive(session_id_ != Store<UserCurrentDBVO>().session_id);
}

}  // namespace game
