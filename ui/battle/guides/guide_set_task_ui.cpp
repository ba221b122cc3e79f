#include "ui/battle/guides/guide_set_task_ui.h"

#include "app/tutorials/tutorial_events.h"
#include "base/string_data.h"
#include "config/managers/steps/guide_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(GuideSetTaskUI, Hidden(In(task_gob, title_text, task_text, close_button)));

void GuideSetTaskUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&GuideSetTaskUI::Close>(this));
    Listen(EVENT_DEFINE::GUIDE_SET_TASK, Callback<void(std::string)>([this](const std::string& id) {
               if (const GuideSetTaskVO* task = GuideConfigManager::Instance().GetSetTaskDataByID(id))
                   SetData(*task);
           }));
    // The event brings the reward of the task, which is done then.
    Listen(EVENT_DEFINE::GUIDE_ADD_TASK_HERO,
           Callback<void(std::string)>([this](const std::string&) { Close(); }));
}

// Panels at the side open in the same place.
void GuideSetTaskUI::OnStep() {
    BasicUIScreen::OnStep();
    const BattleHud* hud = BattleHud::Current();
    engine::Area::Of(*task_gob)->SetOpacity(hud && hud->HasSidePanel() ? 0.0f : 1.0f);
}

void GuideSetTaskUI::SetData(const GuideSetTaskVO& record) {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    title_text->SetValue(texts.GetString(record.title));
    task_text->SetValue(texts.GetString(record.tips));
    task_gob.SetActive(true);
}

}  // namespace game
