#include "app/tutorials/story_dialogue_manager.h"

#include <algorithm>
#include <utility>

#include "app/tutorials/battle_facts.h"
#include "app/tutorials/step_words.h"
#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/constants/battle_define.h"
#include "config/managers/steps/story_dialogue_config_manager.h"
#include "config/records/tutorial.h"
#include "engine/core/log.h"

namespace game {

using engine::Bind;
using engine::Callback;

namespace {

// What becomes of a command, by the word that its id begins with.
struct DialogueCommand {
    std::string_view word;
    const tolvi::Event<std::string>& event;  // gets the id
    bool when_quick;                         // also while the player waits for the end,
    bool when_passed;                        // and when he wants to hear nothing
};
constexpr DialogueCommand dialogue_commands[] = {
    {"dialogue", EVENT_DEFINE::STORYDIALOGUE_UI_SHOW, true, false},
    {"showarrow", EVENT_DEFINE::STORYDIALOGUE_UI_SHOW, false, false},
    {"showborder", EVENT_DEFINE::STORYDIALOGUE_UI_SHOW, false, false},
    {"showimage", EVENT_DEFINE::STORYDIALOGUE_UI_SHOW, false, false},
    {"cameramove", EVENT_DEFINE::STORYDIALOGUE_UI_SHOW, false, false},
    {"playanimation", EVENT_DEFINE::STORYDIALOGUE_UI_SHOW, true, true},
    {"addscene", EVENT_DEFINE::STORYDIALOGUE_UI_SHOW, true, true},
    {"playsound", EVENT_DEFINE::STORYDIALOGUE_PLAYSOUND, false, false},
};

constexpr std::string_view end_of_battle = "battlefinish";

bool WaitsForEnd(const StoryDialogueStepVO& step) {
    return std::any_of(step.conditions.begin(), step.conditions.end(), [](const std::string& id) {
        const auto* condition = StoryDialogueConfigManager::Instance().GetConditionDataByID(id);
        return condition->condition_type == end_of_battle;
    });
}

// The battle asks, too.
tolvi::Cell<bool>& IsRunning() {
    return BattleTutorialManager::Instance().isStoryRuning;
}

}  // namespace

void StoryDialogueManager::Init(int32_t battle_level, int32_t session_id) {
    Clear();
    session_id_ = session_id;
    if (const auto* level = StoryDialogueConfigManager::Instance().GetStepsConfigByLevel(battle_level))
        AddSteps(level->steps);

    using namespace EVENT_DEFINE;
    Listen(STORYDIALOGUE_STARTRUN, Callback<void()>([this] { IsRunning() = !steps_.empty(); }));
    Listen(STORYDIALOGUE_PASSRUN, Bind<&StoryDialogueManager::OnPassRun>(this));
    Listen(STORYDIALOGUE_BATTLE_FINISH, Bind<&StoryDialogueManager::OnBattleFinish>(this));
    Listen(STORYDIALOGUE_WAVE_CHANAGED, Bind<&StoryDialogueManager::TakeWave>(this));
    Listen(STORYEVENT_REFRESH_ENEMY_TIME, Bind<&StoryDialogueManager::TakeEnemy>(this));

    Listen(STORYDIALOGUE_ENEMY_TYPE, Callback<void(int32_t, int32_t)>([this](int32_t type, int32_t enemy) {
               ForgetPointedAt();
               play_.have_enemy_list.emplace(type, enemy);
           }));
    Listen(STORYDIALOGUE_CLEAR_ENEMYLIST, Callback<void()>([this] { play_.is_clear_enemylist = true; }));
    Listen(STORYDIALOGUE_CHANGE_RESOURCES, Callback<void()>([this] {
               if (IsRunning()) StoryDialogueDO();
           }));

    Listen(STORYDIALOGUE_DIALOGUE_FINISH, Callback<void()>([this] { Finish("auto_finish"); }));
    Listen(STORYDIALOGUE_ANIMATION_FINISH,
           Callback<void(int32_t)>([this](int32_t) { Finish("animation_finish"); }));
    Listen(STORYDIALOGUE_CAMERA_MOVE_FINISH, Callback<void()>([this] { Finish("cameramove_finish"); }));
    Listen(STORYDIALOGUE_ADDSCENE_FINISH, Callback<void(std::string)>([this](const std::string& scene) {
               Finish("addscenefinish", scene);
           }));
    Listen(ON_TUTORIAL_BUTTON_EVENT, Callback<void(std::string)>([this](const std::string& button) {
               const std::string_view by = GetCurrentStepFinishType();
               if (by == "touch_button" || by == "click_button") Finish(by, button);
           }));
}

// Without those that the table has forgotten.
void StoryDialogueManager::AddSteps(const std::vector<std::string>& ids) {
    const StoryDialogueConfigManager& config = StoryDialogueConfigManager::Instance();
    for (const std::string& id : ids) {
        const StoryDialogueStepVO* step = config.GetStepConfigByID(id);
        const bool is_whole =
            step && std::all_of(step->conditions.begin(), step->conditions.end(),
                                [&](const std::string& one) { return config.GetConditionDataByID(one); });
        if (is_whole) {
            steps_.push_back(step);
        } else {
            engine::LogError("the dialogue of the story has no whole step ", id);
        }
    }
}

void StoryDialogueManager::Clear() {
    EndListening();
    if (play_.on) EVENT_DEFINE::STORYDIALOGUE_UI_CLEAR.Queue();
    steps_.clear();
    play_ = {};
    IsRunning() = false;
}

int32_t StoryDialogueManager::Now() const {
    return TimeUtils::GetCurrentTimeIndex() + static_cast<int32_t>(play_.frames_paused);
}

void StoryDialogueManager::FrameUpdate(float seconds) {
    if (!IsRunning()) return;
    if (play_.is_paused) play_.frames_paused += seconds * BATTLE_DEFINE::FRAME_RATE;
    if (play_.ends_at && Now() >= *play_.ends_at) EndStep();
    StoryDialogueDO();
}

// ---- the steps

void StoryDialogueManager::StoryDialogueDO() {
    if (play_.on ? !play_.next_may_interrupt : Now() < play_.next_at) return;
    if (play_.next >= steps_.size()) return TellResult();
    const StoryDialogueStepVO& step = *steps_[play_.next];
    if (MayBegin(step)) {
        EndStep();
        ++play_.next;
        return step.finish_type == "empty" ? SuccessStep() : Begin(step);
    }
    if (play_.on || !play_.exit) return;
    if (WaitsForEnd(step)) return TellResult();  // for another one
    // What can't come any more is left out, and what was to follow it.
    while (play_.next < steps_.size() && !WaitsForEnd(*steps_[play_.next])) ++play_.next;
    StoryDialogueDO();
}

bool StoryDialogueManager::MayBegin(const StoryDialogueStepVO& step) const {
    return std::all_of(step.conditions.begin(), step.conditions.end(),
                       [this](const std::string& id) { return IsMet(id); });
}

bool StoryDialogueManager::IsMet(std::string_view id) const {
    const auto* condition = StoryDialogueConfigManager::Instance().GetConditionDataByID(id);
    const std::string& type = condition->condition_type;
    const StepValues& values = condition->condition_value;
    const std::optional<int32_t> first = NumberAt(values, 0), second = NumberAt(values, 1),
                                 third = NumberAt(values, 2);
    const int32_t now = TimeUtils::GetCurrentTimeIndex();  // nobody comes while the battle stands still
    if (type == end_of_battle) return play_.exit && play_.exit == first;
    if (type == "wavetime")
        return first && second && play_.wave >= *first && now >= play_.wave_began + *second;
    if (type == "wave") return second && Compare(play_.wave, values[0], *second).value_or(true);
    if (type == "makeenemy") {
        const auto enemy = values.empty() ? play_.enemies.end() : play_.enemies.find(values[0]);
        return enemy != play_.enemies.end() && second && now >= enemy->second + *second;
    }
    if (type == "resources") {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
        return player && first && third &&
               Compare(ResourceOf(*player, *first), values[1], *third).value_or(true);
    }
    return true;
}

void StoryDialogueManager::Begin(const StoryDialogueStepVO& step) {
    play_.on = &step;
    play_.next_may_interrupt = play_.next < steps_.size() && !MayBegin(*steps_[play_.next]);
    for (const std::string& command : step.commonds) RunCommand(command);
    ForgetPointedAt();
    EVENT_DEFINE::STORYDIALOGUE_STEP_START.Queue(step.id);
    EVENT_DEFINE::STORYDIALOGUE_CAMERA_CANMOVE.Raise(!play_.is_paused);
    const bool is_timed = step.finish_type == "delay_finish";
    const std::optional<int32_t> lasts = is_timed ? NumberAt(step.finish_value, 0) : std::nullopt;
    if (lasts) play_.ends_at = Now() + *lasts;
    const bool waits = step.finish_type != "start_finish" && is_timed == lasts.has_value();
    if (!waits || play_.is_quick || play_.is_passed) EndStep();
}

void StoryDialogueManager::RunCommand(const std::string& id) {
    if (id == "battleresult") return TellResult();
    if (id == "pause" && !play_.is_passed) return Pause(true);
    const StoryDialogueConfigManager& config = StoryDialogueConfigManager::Instance();
    const std::string_view word = config.GetCommondTypeByID(id).value_or("");
    if (word == "cameramove") {
        const CameraMoveVO* move = config.GetCameraMoveDataByID(id);
        if (!move || move->target_pos.size() < 3 || play_.is_passed) return;
        EVENT_DEFINE::STORYDIALOGUE_CAMERA_MOVE.Raise(move->target_pos[0], move->target_pos[1],
                                                      move->target_pos[2], move->move_time);
    }
    for (const DialogueCommand& row : dialogue_commands) {
        const bool is_wanted = (row.when_quick || !play_.is_quick) && (row.when_passed || !play_.is_passed);
        if (row.word == word && is_wanted) row.event.Queue(id);
    }
}

void StoryDialogueManager::Pause(bool is_paused) {
    if (std::exchange(play_.is_paused, is_paused) != is_paused)
        EVENT_DEFINE::STORYDIALOGUE_PAUSE.Raise(is_paused);
}

void StoryDialogueManager::Finish(std::string_view by, std::string_view value) {
    if (!play_.on || play_.on->finish_type != by) return;
    const std::vector<std::string>& values = play_.on->finish_value;
    if (value.empty() || (!values.empty() && values[0] == value)) FinishCurretStep();
}

// What follows at once takes its place in the same frame.
void StoryDialogueManager::FinishCurretStep() {
    EndStep();
    if (IsRunning()) StoryDialogueDO();
}

void StoryDialogueManager::EndStep() {
    const StoryDialogueStepVO* step = std::exchange(play_.on, nullptr);
    if (!step) return;
    play_.ends_at.reset();
    play_.next_at = Now() + step->delay;
    EVENT_DEFINE::STORYDIALOGUE_UI_CLEAR.Queue();
    EVENT_DEFINE::STORYDIALOGUE_STEP_FINISH.Queue(step->id);
    Pause(false);
    EVENT_DEFINE::STORYDIALOGUE_CAMERA_CANMOVE.Raise(true);
}

std::string_view StoryDialogueManager::GetCurrentStepFinishType() const {
    return play_.on ? std::string_view(play_.on->finish_type) : std::string_view();
}

void StoryDialogueManager::ForgetPointedAt() {
    if (std::exchange(play_.is_clear_enemylist, false)) play_.have_enemy_list.clear();
}

int32_t StoryDialogueManager::GetEnemy(int32_t type) const {
    const auto enemy = play_.have_enemy_list.find(type);
    return enemy == play_.have_enemy_list.end() ? -1 : enemy->second;
}

void StoryDialogueManager::SuccessStep() {
    IsRunning() = false;
    TellResult();
}

void StoryDialogueManager::TellResult() {
    if (const std::optional<int32_t> exit = std::exchange(play_.exit, std::nullopt)) {
        IsRunning() = false;
        EVENT_DEFINE::STORYDIALOGUE_BATTLERESULT.Raise(*exit);
    }
}

// ---- what it hears

void StoryDialogueManager::TakeWave(int32_t wave) {
    if (wave == play_.wave) return;
    play_.wave = wave;
    play_.wave_began = TimeUtils::GetCurrentTimeIndex();
}

void StoryDialogueManager::TakeEnemy(const std::string& enemy, int32_t frame) {
    play_.enemies.emplace(enemy, frame);
}

void StoryDialogueManager::OnBattleFinish(int32_t exit) {
    EndStep();
    play_.exit = exit;
    play_.next_at = Now();
    if (!IsRunning()) TellResult();
}

void StoryDialogueManager::SetQuickRun() {
    play_.is_quick = true;
    EndStep();
}

void StoryDialogueManager::OnPassRun() {
    play_.is_passed = true;
    EndStep();
}

}  // namespace game

INSTANCE(game::StoryDialogueManager)
