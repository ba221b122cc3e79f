#include "ui/profile/game_user_ui.h"

#include "engine/templates/fields.h"
#include "ui/base/tab_pages.h"
#include "ui/profile/profile_events.h"

namespace game {

FIELDS(GameUserUI, info_button, honor_button, record_button, infoPageUI, honorPageUI, recordPageUI,
       selfHonorPopUI);

void GameUserUI::OnShow() {
    TabPages::On(engine::Ref<engine::Component>(this))
        ->SetTabs({{.button = info_button, .page = engine::Ref(infoPageUI->Object())},
                   {.button = honor_button, .page = engine::Ref(honorPageUI->Object())},
                   {.button = record_button, .page = engine::Ref(recordPageUI->Object())}});
    ProfilePage::OnShow();
    Listen(EVENT_DEFINE::SHOW_SELF_HONOR, Bind<&GameUserHonorPopUI::Open>(selfHonorPopUI.Get()));
}

void GameUserUI::OnHide() {
    selfHonorPopUI.SetActive(false);
    ProfilePage::OnHide();
}

void GameUserUI::SetPage(GameUserType type) {
    TabPages::On(engine::Ref<engine::Component>(this))->Select(static_cast<int>(type));
}

// Each page asks for its data when it's first seen.
void GameUserUI::Ask() {
    selfHonorPopUI.SetActive(false);
    infoPageUI->Open(session_id);
    honorPageUI->Open(session_id);
    recordPageUI->Open(session_id);
    SetPage(GameUserType::Tag_Info);
}

}  // namespace game
