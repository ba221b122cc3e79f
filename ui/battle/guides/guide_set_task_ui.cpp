#include "ui/battle/guides/guide_set_task_ui.h"

#include <algorithm>

#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "base/string_data.h"
#include "config/managers/steps/guide_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(GuideSetTaskUI, Hidden(In(task_gob, title_text, task_text, close_button)));

namespace {

// What the player presses to do the task; null where it is something else.
SceneObject* ButtonFor(const std::string& task) {
    for (const GuideStepVO& step : GuideConfigManager::Instance().GetStepData()) {
        if (std::ranges::count(step.commonds, task) == 0) continue;
        for (const GuideFinishVO& finish : step.finishs) {
            if (finish.finish_type == "touch_button" && !finish.finish_value.empty())
                return GuideManager::Instance().GetFindTransform(finish.finish_value[0]);
        }
    }
    return nullptr;
}

}  // namespace

void GuideSetTaskUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&GuideSetTaskUI::Close>(this));
    Listen(EVENT_DEFINE::GUIDE_SET_TASK, Callback<void(std::string)>([this](const std::string& id) {
               if (const GuideSetTaskVO* task = GuideConfigManager::Instance().GetSetTaskDataByID(id))
                   SetData(*task);
               button_ = ButtonFor(id);
           }));
    // The event brings the reward of the task, which is done then.
    Listen(EVENT_DEFINE::GUIDE_ADD_TASK_HERO,
           Callback<void(std::string)>([this](const std::string&) { Close(); }));
}

// Panels at the side open in the same place. The last waves have no button for it any more.
void GuideSetTaskUI::OnStep() {
    BasicUIScreen::OnStep();
    task_gob.SetActive(is_set_ && (!button_ || button_->Visible()));
    const BattleHud* hud = BattleHud::Current();
    engine::Area::Of(*task_gob)->SetOpacity(hud && hud->HasSidePanel() ? 0.0f : 1.0f);
}

void GuideSetTaskUI::SetData(const GuideSetTaskVO& record) {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    title_text->SetValue(texts.GetString(record.title));
    task_text->SetValue(texts.GetString(record.tips));
    is_set_ = true;
    task_gob.SetActive(true);
}

void GuideSetTaskUI::Close() {
    is_set_ = false;
    task_gob.SetActive(false);
}

}  // namespace game
