#include "app/tutorials/battle_lesson.h"

#include <algorithm>
#include <utility>

#include "app/services/sound_manager.h"
#include "app/tutorials/battle_commands.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "battle/tutorials/tutorial_reports.h"

namespace game {

using engine::Callback;

namespace {

// The one that was prepared last.
BattleLesson*& LatestOne() {
    static BattleLesson* latest = nullptr;
    return latest;
}

constexpr std::string_view last_step = "empty", at_once = "start_finish";

// What the player may have done before he was asked to. Of several heroes the prologue is content with one.
bool IsThere(const TutorialFinishVO& finish_vo, bool is_prologue) {
    constexpr std::string_view facts[] = {"hero_star", "hero_put_down", "population_level"};
    const std::string_view finish = finish_vo.finish_type;
    const StepValues& values = finish_vo.finish_value;
    if (finish == "backpack_hero") return HasOnBench(values, !is_prologue);
    if (finish == "needhero") return WishesFor(values, !is_prologue);
    if (finish == "enter_state") return true;  // he sees the field
    return std::ranges::count(facts, finish) > 0 && BattleFact(finish, values, {}).value_or(false);
}

// Steps for which the player has to do something.
bool IsReported(const LessonStep& step) {
    constexpr std::string_view by_themselves[] = {"click_any", at_once, "population_level", "any"};
    return std::ranges::any_of(step.finishs, [&](const TutorialFinishVO& finish) {
        return std::ranges::count(by_themselves, std::string_view(finish.finish_type)) == 0;
    });
}

// Without a value any will do.
bool EndsBy(const LessonStep& step, std::string_view finish, std::string_view value = {}) {
    return std::ranges::any_of(step.finishs, [&](const TutorialFinishVO& one) {
        return one.finish_type == finish && (value.empty() || TextAt(one.finish_value, 0) == value);
    });
}

// While it runs, the battle stands still.
bool IsPaused(const LessonStep& step) {
    return std::ranges::count(step.commonds, "pause") > 0;
}

const TutorialFinishVO* FindFinish(const LessonStep* step, std::string_view type) {
    if (!step) return nullptr;
    const auto finish = std::ranges::find(step->finishs, type, &TutorialFinishVO::finish_type);
    return finish == step->finishs.end() ? nullptr : &*finish;
}

}  // namespace

BattleLesson* BattleLesson::Running() {
    BattleLesson* lesson = LatestOne();
    return lesson && lesson->isRuning() ? lesson : nullptr;
}

bool BattleLesson::IsAhead() {
    const BattleLesson* lesson = LatestOne();
    return lesson && (lesson->stage_ == Stage::Prepared || (lesson->isRuning() && lesson->next_step_id == 0));
}

BattleLesson::~BattleLesson() {
    if (LatestOne() == this) LatestOne() = nullptr;
}

// ---- when it runs

void BattleLesson::Prepare(LessonPlan plan) {
    Clear();
    plan_ = std::move(plan);
    if (!IsHasTutorial()) return;
    LatestOne() = this;
    stage_ = Stage::Prepared;
    Hear();
}

void BattleLesson::Hear() {
    using namespace EVENT_DEFINE;
    Listen(ON_TUTORIAL_BUTTON_EVENT, Callback<void(std::string)>([this](const std::string& button) {
               for (const std::string_view click : {"click_button", "click_button_false", "touch_button"})
                   Finish(click, button);
           }));
    Listen(TUTORIAL_ANY_FINISH, Callback<void()>([this] { Finish("click_any"); }));
    Listen(TUTORIAL_PANEL_SHOW_FINISH, Callback<void()>([this] { Finish("panel_show"); }));
    Listen(TUTORIAL_CAMERA_MOVE_FINISH, Callback<void()>([this] {
               const bool is_awaited = FindFinish(GetCurrentStep(), "cameramove_finish");
               is_awaited || IsPrologue() ? Finish("cameramove_finish") : ReturnStep();
           }));
    Listen(TUTORIAL_ARROWFINISH,
           Callback<void(std::string)>([this](const std::string& pad) { Finish("arrowmove_finish", pad); }));
    Listen(TUTORIAL_SHARE_HERO,
           Callback<void(int32_t)>([this](int32_t hero) { Finish("sharehero", std::to_string(hero)); }));
    Listen(TUTORIAL_HEROEQUIP_PUTDOWN, Callback<void(int32_t)>([this](int32_t hero) {
               // Beside a companion it may matter who wears it.
               const TutorialFinishVO* finish = FindFinish(GetCurrentStep(), "equip_put_down");
               const bool is_he = !finish || TextAt(finish->finish_value, 0) == std::to_string(hero);
               if (is_he || IsPrologue()) Finish("equip_put_down");
           }));
    Listen(TUTORIAL_BACKPACK_HERO,
           Callback<void(std::vector<int32_t>)>([this](const auto&) { Check("backpack_hero"); }));
    Listen(TUTORIAL_NEED_HERO,
           Callback<void(std::vector<int32_t>)>([this](const auto&) { Check("needhero"); }));
    Listen(TUTORIAL_GOBATTLE_HERO, Callback<void(int32_t, int32_t)>([this](int32_t, int32_t) {
               Check("hero_put_down");
               Check("hero_star");
           }));
    Listen(TUTORIAL_POPULATION_LEVEL,
           Callback<void(int32_t, int32_t)>([this](int32_t, int32_t) { Check("population_level"); }));

    // The first wave counts from its start, and the others from when they are announced.
    Listen(ENEMY_COMMING, Callback<void(int32_t, int32_t)>([this](int32_t wave, int32_t frame) {
               clock_ = {wave, wave == 1 ? frame : TimeUtils::GetCurrentTimeIndex()};
           }));
    Listen(TUTORIAL_ENEMY_TYPE, Callback<void(int32_t, int32_t)>([this](int32_t type, int32_t enemy) {
               have_enemy_list.emplace(type, enemy);
           }));
    Listen(TUTORIAL_CLEAR_ENEMYLIST, Callback<void()>([this] { is_clear_enemylist = true; }));
    Listen(TUTORIAL_TOUCH_SKIP, engine::Bind<&BattleLesson::OnSkip>(this));
    Listen(TUTORIAL_STOP, engine::Bind<&BattleLesson::StopTutorial>(this));
}

void BattleLesson::Start() {
    if (!IsHasTutorial() || isRuning()) return;
    stage_ = Stage::Running;
    BattleTutorialManager::Instance().isRuning = true;
    frame_ = TimeUtils::GetCurrentTimeIndex();
    GoTo(0, 0);
}

void BattleLesson::Clear() {
    if (isRuning()) End();
    stage_ = Stage::Over;
    EndListening();
    plan_ = {};
    clock_ = {};
    waveNum = 0;
    have_enemy_list.clear();
}

// All that it has kept the player from is his again.
void BattleLesson::End() {
    stage_ = Stage::Over;
    is_free_ = is_clear_enemylist = false;
    Stop();
    Wake();
    BattleTutorialManager& battle = BattleTutorialManager::Instance();
    battle.isRuning = false;
    battle.enemy_equip.Set({});
    ClearUI();
    EVENT_DEFINE::TUTORIAL_PAUSE.Raise(false);
    EVENT_DEFINE::TUTORIAL_RESET.Raise();
    EVENT_DEFINE::TUTORIAL_SET_CAMERA_CAN_MOVE.Raise(true);
}

void BattleLesson::SuccessStep() {
    const TutorialType type = plan_.type;
    End();
    if (type > TutorialType::MAIN) EVENT_DEFINE::TUTORIAL_SAVE.Raise(static_cast<int32_t>(type));
    if (plan_.ends_battle) EVENT_DEFINE::TUTORIAL_SKIP.Raise();
}

void BattleLesson::SkipRest() {
    std::vector<const LessonStep*> rest;
    const int32_t first = current_step_id != none ? current_step_id + 1 : std::max(next_step_id, 0);
    for (auto at = static_cast<size_t>(first); at < plan_.steps.size(); ++at)
        rest.push_back(&plan_.steps[at]);
    Record(rest, true, true);
}

void BattleLesson::OnSkip() {
    if (!isRuning()) return;
    if (!IsPrologue()) SoundManager::Instance().StopChannel(SoundManager::voice_channel);
    SkipRest();
    SuccessStep();
}

void BattleLesson::StopTutorial() {
    if (!isRuning()) return;
    SkipRest();
    End();
}

void BattleLesson::LetGo() {
    if (!isRuning() || std::exchange(is_free_, true)) return;
    TutorialGates::Instance().Reset();
    BattleTutorialManager::Instance().isCanRefreshShop = true;
    EVENT_DEFINE::TUTORIAL_PAUSE.Raise(false);
}

void BattleLesson::TakeBack() {
    const LessonStep* step = GetCurrentStep();
    if (std::exchange(is_free_, false) && step) EVENT_DEFINE::TUTORIAL_PAUSE.Raise(IsPaused(*step));
}

void BattleLesson::Record(const std::vector<const LessonStep*>& steps, bool are_skipped,
                          bool are_sent) const {
    if (!plan_.is_recorded) return;
    std::vector<C2S_TutorialStep> records;
    for (const LessonStep* step : steps) {
        records.push_back(
            {.type = static_cast<int32_t>(plan_.type), .step = step->number, .is_skip = are_skipped});
    }
    EVENT_DEFINE::TUTORIAL_RECORD.Raise(records, are_sent);
}

// ---- the steps

const LessonStep* BattleLesson::GetCurrentStep() const {
    const auto at = static_cast<size_t>(current_step_id);
    return current_step_id != none && at < plan_.steps.size() ? &plan_.steps[at] : nullptr;
}

void BattleLesson::FrameUpdate() {
    if (!isRuning()) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const auto passed = static_cast<float>(now - std::exchange(frame_, now));
    if (const LessonStep* step = GetCurrentStep()) {
        const bool is_done = std::ranges::any_of(
            step->finishs, [&](const TutorialFinishVO& finish) { return IsThere(finish, IsPrologue()); });
        if (is_done) EndStep();
        return;
    }
    const int32_t due = TakeDue(passed);
    if (due == none) return;
    if (static_cast<size_t>(due) >= plan_.steps.size()) return GoTo(due, 0);  // nothing is left to skip
    const LessonStep& step = plan_.steps[static_cast<size_t>(due)];
    if (!MayBegin(step)) return GoTo(due, 0);  // in the next frame, perhaps
    if (!Begin(due)) return;
    if (!EndsBy(step, last_step)) return BeginStep(step);
    // In the prologue it's no step that teaches. What is recorded goes out all the same.
    Record(IsPrologue() ? std::vector<const LessonStep*>() : std::vector{&step}, false, true);
    SuccessStep();
}

bool BattleLesson::MayBegin(const LessonStep& step) const {
    return std::ranges::all_of(step.conditions, [this](const std::string& id) {
        const ConditionVO* condition = FindCondition(id);
        return condition &&
               BattleFact(condition->condition_type, condition->condition_value, clock_).value_or(true);
    });
}

void BattleLesson::BeginStep(const LessonStep& step) {
    is_free_ = false;
    Record({&step}, false, IsReported(step));
    bool is_seen = false;
    for (const std::string& id : step.commonds) {
        const CommandFate fate = RunBattleCommand(id, IsPrologue());
        if (fate == CommandFate::Unknown || fate == CommandFate::AlsoDrawn) Show(id);
        is_seen |= fate != CommandFate::Done;
        if (id.starts_with("makeenemy_")) EVENT_DEFINE::TUTORIAL_SHOWWAVENUM.Raise(++waveNum);
    }
    EVENT_DEFINE::TUTORIAL_PAUSE.Raise(IsPaused(step));
    if (is_seen) TellBegin(step);
    if (std::exchange(is_clear_enemylist, false)) have_enemy_list.clear();
    if (EndsBy(step, "click_any")) EVENT_DEFINE::TUTORIAL_TEACH_UI_DO.Raise(TeachUIDoType::Add_Click_Event);
    if (EndsBy(step, at_once)) EndStep();
}

void BattleLesson::FinishCurretTutorial() {
    Wake();
    EndStep();
}

void BattleLesson::EndStep() {
    const LessonStep* step = GetCurrentStep();
    if (!step) return;
    ClearUI();
    TellEnd(*step);
    EVENT_DEFINE::TUTORIAL_PAUSE.Raise(false);
    GoTo(current_step_id + 1, step->delay);
}

// What the player did was something else.
void BattleLesson::ReturnStep() {
    const LessonStep* step = GetCurrentStep();
    if (!step || step->return_step == none) return;
    Wake();
    ClearUI();
    TellEnd(*step);
    // One that leads back to itself doesn't begin again: its own move of the camera would go on for ever.
    if (step->return_step != current_step_id) GoTo(step->return_step, 0);
}

// ---- what they wait for

void BattleLesson::Finish(std::string_view by, std::string_view value) {
    const LessonStep* step = isRuning() ? GetCurrentStep() : nullptr;
    if (!step || !EndsBy(*step, by)) return;
    EndsBy(*step, by, value) ? FinishCurretTutorial() : ReturnStep();
}

void BattleLesson::Check(std::string_view finish) {
    const TutorialFinishVO* awaited = isRuning() ? FindFinish(GetCurrentStep(), finish) : nullptr;
    if (awaited && !IsThere(*awaited, IsPrologue())) ReturnStep();
}

bool BattleLesson::Awaits(std::string_view finish) const {
    return !is_free_ && FindFinish(GetCurrentStep(), finish);
}

bool BattleLesson::TutorialArrowMoveFinish(int32_t pad) const {
    if (is_free_) return true;
    const TutorialFinishVO* by_pad = FindFinish(GetCurrentStep(), "arrowmove_finish");
    const TutorialFinishVO* by_hero = FindFinish(GetCurrentStep(), "hero_put_down");
    const std::optional<int32_t> wanted = by_pad    ? NumberAt(by_pad->finish_value, 0)
                                          : by_hero ? NumberAt(by_hero->finish_value, 1)
                                                    : std::nullopt;
    return !wanted || *wanted == pad;
}

bool BattleLesson::MayTake(std::string_view finish, int32_t hero) {
    if (!Awaits(finish)) return true;
    const LessonStep* step = GetCurrentStep();
    const std::string skin = std::to_string(hero);
    // Of several heroes only the first can be touched, but any can wear the item.
    const bool is_him = finish == "battlehero_put_down"
                            ? TextAt(FindFinish(step, finish)->finish_value, 0) == skin
                            : EndsBy(*step, finish, skin);
    is_him ? FinishCurretTutorial() : ReturnStep();
    return is_him;
}

int32_t BattleLesson::GetEnemy(int32_t type) const {
    const auto enemy = have_enemy_list.find(type);
    return enemy == have_enemy_list.end() ? -1 : enemy->second;
}

}  // namespace game
