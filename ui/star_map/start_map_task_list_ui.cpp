#include "ui/star_map/start_map_task_list_ui.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <vector>

#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "config/records/shared.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/page_window.h"
#include "ui/base/tab_pages.h"
#include "ui/star_map/star_pages.h"

namespace game {

FIELDS(StartMapTaskListItem, desc, exp_progress, progress_lv, reward_icon, reward_text, geted_obj);
FIELDS(StartMapTaskListUI, btn_close, btn_all, btn_resource, btn_hero_battle, btn_hero_attribute,
       gridAdapter);

void StartMapTaskListItem::SetData(const S2C_TaskInfoHolder& task) {
    const TalentTaskVO* row = LevelCampaignConfigManager::Instance().GetStarMapTaskInfo(task.id);
    const int32_t wanted = FieldOf(row, &TalentTaskVO::value);
    const ItemRewardConfigVO* reward = row ? RowAt(row->item_rewards, 0) : nullptr;
    desc->SetValue(row ? TextOf(row->desc, {std::to_string(wanted)}) : "");
    progress_lv->SetValue(engine::Concat(task.num, '/', wanted));
    exp_progress->SetValue(wanted > 0 ? static_cast<float>(task.num) / static_cast<float>(wanted) : 0);
    reward_text->SetValue(engine::Concat("+", FieldOf(reward, &ItemRewardConfigVO::count)));
    geted_obj.SetActive(task.state == 1);
}

void StartMapTaskListUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(btn_close, Bind<&StartMapTaskListUI::Close>(this));
    const auto tabs = TabPages::On(this);
    tabs->chosen = Bind<&StartMapTaskListUI::SetTaskList>(this);
    tabs->SetTabs({{.button = btn_all},
                   {.button = btn_resource},
                   {.button = btn_hero_battle},
                   {.button = btn_hero_attribute}});
    tabs->Select(0);
}

// Lists the tasks of one kind, with finished ones last.
void StartMapTaskListUI::SetTaskList(int filter) {
    constexpr int32_t types[] = {0, static_cast<int32_t>(StarMapType::ResourceLeft),
                                 static_cast<int32_t>(StarMapType::HeroBattle),
                                 static_cast<int32_t>(StarMapType::HeroAttribute)};
    if (filter < 0 || static_cast<size_t>(filter) >= std::size(types)) return;
    std::vector<S2C_TaskInfoHolder> tasks;
    for (const S2C_TaskInfoHolder& task : StarPages::All().talent_task_list) {
        const TalentTaskVO* row = LevelCampaignConfigManager::Instance().GetStarMapTaskInfo(task.id);
        if (row && (types[filter] == 0 || row->talent_type == types[filter])) tasks.push_back(task);
    }
    std::ranges::stable_sort(tasks, {}, &S2C_TaskInfoHolder::state);
    FillLater(
        gridAdapter, [this, tasks] { gridAdapter->SetData(tasks); }, Then::ToStart);
}

}  // namespace game
