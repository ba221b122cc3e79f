#include "app/tutorials/tutorial_main_manager.h"

#include <algorithm>
#include <utility>

#include "app/feature.h"
#include "app/services/sound_manager.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/store.h"
#include "app/tutorials/hall_facts.h"
#include "app/tutorials/step_words.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/log.h"
#include "engine/ui/control.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

using engine::Bind;
using engine::Callback;
using engine::SceneObject;

namespace {

const TutorialMainConfigManager& HallConfig() {
    return TutorialMainConfigManager::Instance();
}
TutorialDBManager& Progress() {
    return TutorialDBManager::Instance();
}

TutorialType TypeOf(const StepMainVO& step) {
    return static_cast<TutorialType>(step.steptype);
}
constexpr TutorialType types[] = {TutorialType::MAIN, TutorialType::RAID};  // the first has precedence

bool IsPending(const StepMainVO& step) {
    return std::ranges::count(types, TypeOf(step)) > 0 && !Progress().IsFinishGroup(TypeOf(step), step.group);
}

bool IsSeen(std::string_view path) {
    const SceneObject* object = TutorialMainManager::GetFindTransform(path);
    return object && object->Visible();
}

bool IsClick(std::string_view finish) {
    return finish == "click_button" || finish == "click_button_false" || finish == "touch_button";
}

// Steps for which the player has to do something.
bool IsHallStepReported(const StepMainVO& step) {
    constexpr std::string_view by_themselves[] = {"click_any", "start_finish", "population_level", "any"};
    return step.record >= 0 || std::ranges::count(by_themselves, std::string_view(step.finish_type)) == 0;
}

// The hall tells of it a moment after it has opened, and would cover a step that has just begun.
bool IsLevelToBeTold() {
    const std::vector<AnyUpPopData>& news = Store<PopUpQueue>().anyUp_PopList;
    return MainSceneCanvasUI::Instance() && MainSceneCanvasUI::Instance()->mainUI.Active() && !news.empty() &&
           news.front().pop_type == AnyUpPop_Type::LEVELUP;
}

// ---- what steps do

void ShowObject(const GobActiveVO& row) {
    if (SceneObject* object = TutorialMainManager::GetFindTransform(row.ui_path))
        object->SetActive(row.type != 0);
}
void LetPress(const IsTouchVO& row) {
    const SceneObject* object = TutorialMainManager::GetFindTransform(row.ui_path);
    if (auto* button = object ? object->Get<engine::Button>() : nullptr)
        button->SetInteractable(row.type == 0);
}
void PlayVoice(const PlaySoundVO& row) {
    SoundManager::Instance().StopChannel(SoundManager::voice_channel);
    SoundManager::Instance().PlaySound(row.sound_index);
}
void CloseGroup(const ClearGroupVO& row) {
    const TutorialType type = static_cast<TutorialType>(row.steptype) == TutorialType::RAID
                                  ? TutorialType::RAID
                                  : TutorialType::MAIN;
    if (Progress().IsFinishGroup(type, row.group)) return;
    Progress().SetTutorialFinishValue(type, row.group);
    Progress().SendUpdateTutorial();
}

// Beside a companion, on this machine. Some channels have a level of their own for it.
void GoBattleTutorial(const GoBattleTutorialVO& row) {
    const TutorialBaseConfigManager& base = TutorialBaseConfigManager::Instance();
    const bool is_of_channel = row.battle_type == "gve_channel";
    if (!is_of_channel && row.battle_type != "gve") return;
    const int32_t level = is_of_channel ? base.GetGve2LevelID() : base.GetGveLevelID();
    const BattleRow* battle = FindBattle("tutorial");
    if (level <= 0 || !battle) return;  // switched off
    BattleTutorialManager::Instance().is_special_channel = is_of_channel;
    battle->start(level);
}

template <auto find, auto act>
void Do(const std::string& id) {
    if (const auto* row = (HallConfig().*find)(id)) return act(*row);
    engine::LogError("the hall's tutorial has no command ", id);
}

// All others are drawn.
using Tables = TutorialMainConfigManager;
constexpr WordRow<void(const std::string& id)> hall_commands[] = {
    {"gobactive", Do<&Tables::GetGobActiveDataByID, ShowObject>},
    {"istouch", Do<&Tables::GetIsTouchDataByID, LetPress>},
    {"playsound", Do<&Tables::GetPlaySoundDataByID, PlayVoice>},
    {"cleargroup", Do<&Tables::GetClearGroupDataByID, CloseGroup>},
    {"gobattletutorial", Do<&Tables::GetGoBattleTutorialDataByID, GoBattleTutorial>},
};

}  // namespace

SceneObject* TutorialMainManager::GetFindTransform(std::string_view path) {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    return hall ? hall->MainSceneFind(path) : nullptr;
}

// ---- when it runs

void TutorialMainManager::Init() {
    LeaveHall();
    TutorialMainConfigManager::Instance().InitButtonDict();
}

void TutorialMainManager::MainInit() {
    Clear();
    for (const StepMainVO& step : HallConfig().GetStepData()) {
        isRuning |= IsPending(step);
    }
    if (isRuning) Hear();
}

void TutorialMainManager::Clear() {
    EndListening();
    Stop();
    Wake();
    isRuning = is_has_step_run = false;
    wait_openui_list.clear();
    finished_.clear();
}

void TutorialMainManager::LeaveHall() {
    Clear();
    has_fought_ = true;
}

void TutorialMainManager::Hear() {
    using namespace EVENT_DEFINE;
    Listen(ON_TUTORIAL_BUTTON_EVENT, Bind<&TutorialMainManager::OnButton>(this));
    Listen(ON_TUTORIAL_GAME_STATE_CHANGE, Bind<&TutorialMainManager::OnState>(this));
    Listen(ON_TUTORIAL_GAME_UI_CHANGE_SHOW,
           Callback<void(std::string)>([this](const std::string& key) { OnScreen(key, "ui_enable"); }));
    Listen(ON_TUTORIAL_GAME_UI_CHANGE_HIDE,
           Callback<void(std::string)>([this](const std::string& key) { OnScreen(key, "ui_disable"); }));
    Listen(TUTORIAL_PANEL_SHOW_FINISH, Callback<void()>([this] {
               const StepMainVO* step = GetCurrentStep();
               if (step && step->finish_type == "panel_show") EndStep();
           }));
    for (const tolvi::Event<>& news :
         {ON_MAINTUTORIAL_ITEM_EVENT, ON_MAINTUTORIAL_HERO_EVENT, ON_MAINTUTORIAL_LEVEL_EVENT})
        Listen(news, Bind<&TutorialMainManager::OnData>(this));
}

bool TutorialMainManager::IsFinish() const {
    return Progress().IsFinish(TutorialType::MAIN) && Progress().IsFinish(TutorialType::RAID);
}

const StepMainVO* TutorialMainManager::GetCurrentStep() const {
    return current_step_id == none ? nullptr : HallConfig().GetStepConfigByID(current_step_id);
}

bool TutorialMainManager::IsNeedUICheck(std::string_view key) const {
    constexpr std::string_view of_screens[] = {"uishow",     "uihide",  "ui_enable", "ui_disable",
                                               "panel_show", "show_ui", "hide_ui",   "wait_open_ui"};
    const auto names = [&](std::string_view word, const StepValues& values) {
        return TextAt(values, 0) == key && std::ranges::count(of_screens, word) > 0;
    };
    bool is_named = false;
    if (!isRuning) return is_named;
    for (const StepMainVO& step : HallConfig().GetStepData()) {
        is_named |= names(step.finish_type, step.finish_value);
    }
    for (const auto& [id, condition] : HallConfig().GetCondition()) {
        is_named |= names(condition.condition_type, condition.condition_value);
    }
    return is_named;
}

// ---- the steps

void TutorialMainManager::StateDO() {
    if (current_step_id != none) EVENT_DEFINE::TUTORIAL_TEACH_UI_DO.Raise(TeachUIDoType::Clear_UI);
    Stop();
    wait_openui_list.clear();
    const StepMainVO* first = nullptr;
    for (const TutorialType type : types) {
        for (const StepMainVO& step : HallConfig().GetStepData()) {
            if (!first && TypeOf(step) == type && IsPending(step) && IsMet(step)) first = &step;
        }
    }
    is_has_step_run = first != nullptr;
    if (first) GoTo(first->id, 0);
}

void TutorialMainManager::Update(float seconds) {
    if (!isRuning) return;
    LookAtScreens();
    if (IsLevelToBeTold()) return;
    const int32_t due = TakeDue(seconds);
    if (due != none) SetStep(due);
}

void TutorialMainManager::SetStep(int32_t id) {
    const StepMainVO* step = HallConfig().GetStepConfigByID(id);
    is_has_step_run = step && IsMet(*step) && Begin(id);
    if (!is_has_step_run) return;
    step->finish_type == "empty" ? SuccessTutorial(TypeOf(*step)) : StartStep(*step);
}

void TutorialMainManager::StartStep(const StepMainVO& step) {
    using namespace EVENT_DEFINE;
    TUTORIAL_TEACH_UI_DO.Raise(TeachUIDoType::Clear_UI);
    if (step.finish_type == "click_any") TUTORIAL_TEACH_UI_DO.Raise(TeachUIDoType::Add_Click_Event);
    Progress().AddRecordStep(TypeOf(step), step.id, false);
    if (IsHallStepReported(step)) Progress().SendRecordStep();
    bool is_drawn = false;
    for (const std::string& id : step.commonds) {
        if (const auto* command = FindWord(hall_commands, CommandWord(id).value_or(""))) {
            command->act(id);
        } else {
            TUTORIAL_TEACH_UI_SHOW.Raise(id);
            is_drawn = true;
        }
    }
    if (is_drawn) TUTORIAL_STEP_START_MAIN.Raise(tolvi::In(step));
    if (step.finish_type == "start_finish") EndStep();
}

void TutorialMainManager::ClearUI(const StepMainVO& step) {
    EVENT_DEFINE::TUTORIAL_TEACH_UI_DO.Raise(TeachUIDoType::Clear_UI);
    EVENT_DEFINE::TUTORIAL_STEP_FINISH_MAIN.Raise(tolvi::In(step));
}

void TutorialMainManager::FinishCurretTutorial() {
    Wake();
    EndStep();
}

void TutorialMainManager::EndStep() {
    const StepMainVO* step = GetCurrentStep();
    if (!step) return;
    const bool closes_group = step->record >= 0;
    finished_.push_back(step->id);
    if (closes_group) {
        Progress().SetTutorialFinishValue(TypeOf(*step), step->group);
        Progress().SendUpdateTutorial();
        if (step->finish_type != "start_finish") has_fought_ = false;
    }
    ClearUI(*step);
    const StepMainVO* next = HallConfig().GetStepConfigByID(step->id + 1);
    if (!closes_group && next && next->steptype == step->steptype) {
        GoTo(next->id, step->delay);
    } else {
        StateDO();
    }
}

// What the player did was something else.
void TutorialMainManager::ReturnStep() {
    const StepMainVO* step = GetCurrentStep();
    if (!step || step->return_step == none) return;
    ClearUI(*step);
    GoTo(step->return_step, 0);
}

void TutorialMainManager::AnyFinish() {
    const StepMainVO* step = GetCurrentStep();
    if (step && step->finish_type == "any") return EndStep();
    ReturnStep();
}

void TutorialMainManager::SuccessTutorial(TutorialType type) {
    EVENT_DEFINE::TUTORIAL_TEACH_UI_DO.Raise(TeachUIDoType::Hide);
    for (const int32_t group : HallConfig().GetTutorialGroup(type))
        Progress().SetTutorialFinishValue(type, group);
    Progress().SendUpdateTutorial();
    Clear();
}

void TutorialMainManager::SkipTutorial() {
    const StepMainVO* current = GetCurrentStep();
    if (!current) return;
    const TutorialType type = TypeOf(*current);
    for (const StepMainVO& step : HallConfig().GetStepData()) {
        const bool is_left = TypeOf(step) == type && IsPending(step) && step.id != current->id &&
                             std::ranges::count(finished_, step.id) == 0;
        if (is_left) Progress().AddRecordStep(type, step.id, true);
    }
    Progress().SendRecordStep();
    SoundManager::Instance().StopChannel(SoundManager::voice_channel);
    ClearUI(*current);
    SuccessTutorial(type);
    if (!IsFinish()) {
        MainInit();
        OnState(std::string(curState));
    }
    EVENT_DEFINE::TUTORIAL_SKIP.Raise();
}

// ---- what they wait for

bool TutorialMainManager::IsMet(const StepMainVO& step) {
    return std::ranges::all_of(step.condition, [this](const std::string& id) { return IsMet(id); });
}

bool TutorialMainManager::IsMet(std::string_view id) {
    const ConditionVO* condition = HallConfig().GetConditionTypeByID(id);
    if (!condition) return false;
    const std::string& word = condition->condition_type;
    const StepValues& values = condition->condition_value;
    const std::string name(TextAt(values, 0));
    if (word == "into_state") return curState == name;
    if (word == "after_battle") return has_fought_;
    // By another step, so that it isn't forced upon who has come by himself.
    if (word == "led") return std::ranges::count(finished_, NumberAt(values, 0).value_or(none)) > 0;
    if (word == "show_ui") return IsSeen(name);
    if (word == "hide_ui") return !IsSeen(name);
    if (word == "wait_open_ui") {
        const bool is_there = IsSeen(name);
        if (!is_there && std::ranges::count(wait_openui_list, name) == 0) wait_openui_list.push_back(name);
        return is_there;
    }
    return HallFact(word, values, true).value_or(true);
}

// What comes and goes by itself, looked at in every frame.
void TutorialMainManager::LookAtScreens() {
    if (const StepMainVO* step = GetCurrentStep()) {
        const std::string_view finish = step->finish_type;
        const bool ends = finish == "uishow" || finish == "uihide";
        if (ends && IsSeen(TextAt(step->finish_value, 0)) == (finish == "uishow")) EndStep();
    }
    const auto seen = std::ranges::find_if(wait_openui_list, IsSeen);
    if (seen == wait_openui_list.end()) return;
    const std::string key = std::move(*seen);
    wait_openui_list.erase(seen);
    EVENT_DEFINE::ON_TUTORIAL_GAME_UI_CHANGE_SHOW.Raise(key);
}

void TutorialMainManager::OnButton(const std::string& key) {
    Wake();
    const StepMainVO* step = GetCurrentStep();
    if (!step) return;
    if (!IsClick(step->finish_type)) return ReturnStep();
    if (TextAt(step->finish_value, 0) == key) EndStep();
}

void TutorialMainManager::OnState(const std::string& state) {
    Wake();
    AnyFinish();
    curState = state;
    StateDO();
    if (IsFinish()) EVENT_DEFINE::MAINTUTORIAL_FINISH.Raise();
}

void TutorialMainManager::OnScreen(const std::string& key, std::string_view finish) {
    Wake();
    const StepMainVO* step = GetCurrentStep();
    if (step && step->finish_type == finish) {
        if (TextAt(step->finish_value, 0) == key) EndStep();
        return;
    }
    AnyFinish();
    if (IsIdle()) StateDO();
}

void TutorialMainManager::OnData() {
    Wake();
    const StepMainVO* step = GetCurrentStep();
    if (step && HallFact(step->finish_type, step->finish_value, false).value_or(false)) return EndStep();
    if (IsIdle()) StateDO();
}

}  // namespace game
