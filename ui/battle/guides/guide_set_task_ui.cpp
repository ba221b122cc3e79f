#include "ui/battle/guides/guide_set_task_ui.h"

#include "app/text/text_of.h"
#include "app/tutorials/tutorial_events.h"
#include "config/managers/steps/guide_config_manager.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(GuideSetTaskUI, Hidden(In(task_gob, title_text, task_text, close_button)));

void GuideSetTaskUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&GuideSetTaskUI::Close>(this));
    Listen(EVENT_DEFINE::GUIDE_SET_TASK, Callback<void(std::string)>([this](const std::string& id) {
               if (const GuideSetTaskVO* task = GuideConfigManager::Instance().GetSetTaskDataByID(id))
                   SetData(*task);
           }));
}

void GuideSetTaskUI::SetData(const GuideSetTaskVO& record) {
    title_text->SetValue(TextOf(record.title));
    task_text->SetValue(TextOf(record.tips));
    task_gob.SetActive(true);
}

}  // namespace game
