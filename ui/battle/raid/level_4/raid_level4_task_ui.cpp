#include "ui/battle/raid/level_4/raid_level4_task_ui.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <string>
#include <vector>

#include "app/text/text_of.h"
#include "app/text/time_texts.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::Concat;

FIELDS(RaidLevel4TaskInfoUI, task_desc_text, reward_text, punish_text, refresh_btn, accept_btn,
       Hidden(refresh_effect_gob));
FIELDS(RaidLevel4TaskItem, desc_text, time_text);
FIELDS(RaidLevel4TaskUI, task_num_text, no_task_text, task_item);
FIELDS(RaidLevel4BuffItem, desc_text);
FIELDS(RaidLevel4TaskBuffUI, reward_title, no_reward_text, reward_item, penalty_title, no_penalty_text,
       penalty_item);
FIELDS(RaidLevel4TaskMainUI,
       In(window_gob, title_text, close_button,
          In(button_gob, task_accept_button, task_list_button, task_buff_button), infoUI, taskUI, buffUI));
FIELDS(RaidLevel4TaskResultUI, title_text, result_text);

namespace {

const RaidTaskInBattleManager& Tasks() {
    return static_cast<const RaidGameDataInBattleManager&>(RaidGameDataInBattleManager::Instance()).Tasks();
}
std::string TextOfTask(int32_t task_id, std::string RaidTaskConfigVO::*key) {
    const RaidTaskConfigVO* task = RaidBattleConfigManager::Instance().GetRaidInGameTaskConfigVO(task_id);
    return task ? TextOf(task->*key) : std::string();
}
double Now() {
    return engine::Runtime::Current().Clock().total;
}

}  // namespace

// ---- the offer

void RaidLevel4TaskInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(refresh_btn, Bind<&RaidLevel4TaskInfoUI::OnRefreshClick>(this));
    Listen(accept_btn, Bind<&RaidLevel4TaskInfoUI::OnAcceptClick>(this));
    accept_btn->SetTakesTwoTapsAsOne(true);  // the next task is offered at once
    Listen(EVENT_DEFINE::RAID_L4_P3_TASK_REFRESH, Bind<&RaidLevel4TaskInfoUI::OnRefreshEffect>(this));
    Listen(EVENT_DEFINE::RAID_L4_P3_TASK_ACCEPT, Bind<&RaidLevel4TaskInfoUI::AcceptTaskSuccess>(this));
    RefreshDisplay();
}

// Nobody takes a task that he hasn't seen yet, or pays for another one in its place.
void RaidLevel4TaskInfoUI::OnStep() {
    const OwnPlayer& me = OwnPlayer::Current();
    const bool takes = me.IsOnItsWay(command::accept_available_task);
    const bool draws = me.IsOnItsWay(command::refresh_available_task) || refresh_effect_gob.Active();
    accept_btn->SetWaiting(takes || draws);
    refresh_btn->SetWaiting(takes);
}

void RaidLevel4TaskInfoUI::ShowPrice() {
    const int32_t price = Tasks().GetCurrentRefreshCost(RaidRooms::OwnPlayer());
    refresh_btn->SetLabel(TextOf("RAID_L4_OTHER_TASK", {std::to_string(price)}));
}

void RaidLevel4TaskInfoUI::OnRefreshEffect() {
    constexpr float shuffles = 0.5f;  // seconds
    refresh_effect_gob.SetActive(true);
    ShowPrice();  // at once: the next draw costs more, and needn't wait
    CancelCall(Bind<&RaidLevel4TaskInfoUI::RefreshDisplay>(this));
    CallLater(shuffles, Bind<&RaidLevel4TaskInfoUI::RefreshDisplay>(this));
}

void RaidLevel4TaskInfoUI::RefreshDisplay() {
    constexpr int32_t lets_choose = 1;  // difficulty
    refresh_effect_gob.SetActive(false);
    const RaidTaskConfigVO* task = Tasks().GetAvailableTask(RaidRooms::OwnPlayer());
    if (task) {
        task_desc_text->SetValue(TextOf(task->task_desc));
        reward_text->SetValue(Concat(TextOf("RAID_L4_REWARD"), TextOf(task->reward_desc)));
        const std::string failed = task->time_limit > 0
                                       ? TextOf("RAID_L4_PENALTY_LATE", {Concat(task->time_limit)})
                                       : TextOf("RAID_L4_PENALTY");
        punish_text->SetValue(Concat(failed, TextOf(task->penalty_desc)));
    }
    for (const Widget<Button>& button : {accept_btn, refresh_btn}) button->SetInteractable(task != nullptr);
    ShowPrice();
    refresh_btn.SetActive(BattleUserDBManager::Instance().userDB.difficulty == lets_choose);
}

void RaidLevel4TaskInfoUI::AcceptTaskSuccess() {
    UIUtils::ShowTip("SYSTEM_TIPS_1710");
    RefreshDisplay();
}

void RaidLevel4TaskInfoUI::OnRefreshClick() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    if (me->soul() < Tasks().GetCurrentRefreshCost(RaidRooms::OwnPlayer()))
        return UIUtils::ShowTip("GVE_WARNING_04");
    SendCommand(command::refresh_available_task);
}

void RaidLevel4TaskInfoUI::OnAcceptClick() {
    const auto held = static_cast<int32_t>(Tasks().GetPlayerTasks(RaidRooms::OwnPlayer()).size());
    if (held >= RaidTaskInBattleManager::MAX_TASK_PER_PLAYER) return UIUtils::ShowTip("SYSTEM_TIPS_1711");
    SendCommand(command::accept_available_task);
}

// ---- those that were taken

void RaidLevel4TaskItem::SetData(const std::shared_ptr<const RaidTaskBase>& task) {
    desc_text->SetValue(Concat(TextOfTask(task->TaskId(), &RaidTaskConfigVO::task_desc), "（",
                               task->CurrentProgress(), '/', task->TargetValue(), "）"));
    const int32_t left = task->GetRemainingFrames();
    time_text->SetValue(left == std::numeric_limits<int32_t>::max()
                            ? std::string()
                            : Concat(left / BATTLE_DEFINE::FRAME_RATE, 's'));
}

void RaidLevel4TaskUI::OnStep() {
    constexpr double interval = 0.5;
    if (Now() < next_) return;
    next_ = Now() + interval;
    SetData();
}

void RaidLevel4TaskUI::SetData() {
    const auto tasks = Tasks().GetPlayerTasks(RaidRooms::OwnPlayer());
    task_item_list_.Show(task_item, tasks, &RaidLevel4TaskItem::SetData);
    no_task_text->SetValue(tasks.empty() ? TextOf("RAID_L4_NONE") : "");
    task_num_text->SetValue(Concat(tasks.size(), '/', RaidTaskInBattleManager::MAX_TASK_PER_PLAYER));
}

// ---- what they have brought

void RaidLevel4BuffItem::SetData(const std::pair<int32_t, bool>& ended) {
    desc_text->SetValue(TextOfTask(
        ended.first, ended.second ? &RaidTaskConfigVO::reward_desc : &RaidTaskConfigVO::penalty_desc));
}

void RaidLevel4TaskBuffUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::RAID_L4_P3_TASK_PLAYER_COMPLETED_TIPS,
           Callback<void(int32_t, bool)>([this](int32_t, bool) { SetData(); }));
    SetData();
}

void RaidLevel4TaskBuffUI::SetData() {
    RaidGameDataInBattleManager::TaskHistory rewards, penalties;
    for (const auto& ended : RaidGameDataInBattleManager::Instance().GetTaskHistory(RaidRooms::OwnPlayer()))
        (ended.second ? rewards : penalties).push_back(ended);
    reward_title->SetValue(TextOf("RAID_L4_REWARDS"));
    penalty_title->SetValue(TextOf("RAID_L4_PENALTIES"));
    const bool has_any = !rewards.empty() || !penalties.empty();
    no_reward_text->SetValue(has_any && rewards.empty() ? TextOf("RAID_L4_NONE") : "");
    no_penalty_text->SetValue(has_any && penalties.empty() ? TextOf("RAID_L4_NONE") : "");
    reward_buff_item_list_.Show(reward_item, rewards, &RaidLevel4BuffItem::SetData);
    penalty_buff_item_list_.Show(penalty_item, penalties, &RaidLevel4BuffItem::SetData);
}

// ---- all of it

void RaidLevel4TaskMainUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&RaidLevel4TaskMainUI::Close>(this));
    const Widget<Button> tabs[] = {task_accept_button, task_list_button, task_buff_button};
    for (int32_t page = 0; page < 3; ++page) Listen(tabs[page], [this, page] { SetPage(page); });
    Listen(EVENT_DEFINE::BATTLE_MOUSE_DOWN, Bind<&RaidLevel4TaskMainUI::Close>(this));
    Listen(EVENT_DEFINE::RAID_L4_P3_TASK_UI_CLOSE, Bind<&RaidLevel4TaskMainUI::Close>(this));
}

void RaidLevel4TaskMainUI::Open() {
    constexpr int32_t offer = 0, brought = 2;
    if (BattleHud* hud = BattleHud::Current()) hud->OpenSidePanel(*this);
    Object().SetActive(true);
    title_text->SetValue(TextOf("RAID_L4_TASKS"));
    SetPage(button_gob.Active() ? offer : brought);
}

void RaidLevel4TaskMainUI::SetPage(int32_t page) {
    const Widget<Button> tabs[] = {task_accept_button, task_list_button, task_buff_button};
    for (int32_t tab = 0; tab < 3; ++tab)
        tabs[tab]->SetStyle(tab == page ? Button::Style::Chosen : Button::Style::Quiet);
    infoUI.SetActive(page == 0);
    taskUI.SetActive(page == 1);
    buffUI.SetActive(page == 2);
}

void RaidLevel4TaskMainUI::SetButtonState() {
    button_gob.SetActive(false);
    SetPage(2);
}

// ---- the end of one

void RaidLevel4TaskResultUI::Open(int32_t task_id, bool is_success) {
    constexpr double stays = 1;
    Object().SetActive(true);
    closes_at_ = Now() + stays;
    title_text->SetValue(TextOf(is_success ? "RAID_L4_TASK_DONE" : "RAID_L4_TASK_FAILED"));
    title_text->SetColor(is_success ? engine::look::good : engine::look::bad);
    result_text->SetValue(
        TextOfTask(task_id, is_success ? &RaidTaskConfigVO::reward_desc : &RaidTaskConfigVO::penalty_desc));
}

void RaidLevel4TaskResultUI::OnStep() {
    if (Now() >= closes_at_) Object().SetActive(false);
}

}  // namespace game
