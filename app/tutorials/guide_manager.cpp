/*
 * Runs the guide of the hall or of a battle: it begins steps whose conditions hold, has them drawn
 * by raising events, and ends them when their finish comes. Load fills steps_ with what isn't
 * finished yet and starts listening, but nothing begins until a change of state or the start event
 * sets the running flag. From then on events and Update look for steps to begin, return or finish,
 * and a finished one is removed, saved, and may open the way for others. steps_ holds waiting and
 * running steps together, and because events and commands can change it, ids are passed around
 * instead of pointers. gameMode decides which table an id belongs to and where its end is kept.
 */
#include "app/tutorials/guide_manager.h"

#include <algorithm>
#include <utility>

#include "app/game.h"
#include "app/stores/server.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/managers/steps/guide_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/notices/notice_events.h"

namespace game {

using engine::Bind;
using engine::Callback;
using engine::SceneObject;

namespace {

// Marks a step without a time and is compared exactly. It lies far below 0, where a countdown
// ends, so that the two aren't mixed up.
constexpr float no_timer = -100;

GuideConfigManager& GuideConfig() {
    return GuideConfigManager::Instance();
}
// The flag lives in BattleTutorialManager, not here. It comes back by reference, so that callers
// can set it as well as read it.
tolvi::Cell<bool>& RunningFlag() {
    return BattleTutorialManager::Instance().isGuideRuning;
}

// 0 without a player in a battle, so SetStep can note it in the hall too.
int32_t PopulationLevel() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const PlayerInGameVO* me = players ? players->GetCurrentPlayerVO() : nullptr;
    return me ? me->population_level() : 0;
}

// The first finish with this word wins and later ones are passed over. The result points into the
// step's own config row.
const GuideFinishVO* FindGuideFinish(const GuideStepVO& step, std::string_view word) {
    const GuideFinishVO* found = nullptr;
    for (const GuideFinishVO& finish : step.finishs) {
        if (!found && finish.finish_type == word) found = &finish;
    }
    return found;
}

// Decides whether a battle step is timed; such steps are left out when GuideDO looks for something
// to begin. Ids without a row are passed over here, and ConditionIsMet reports them later.
bool HasTime(const GuideStepVO& step) {
    return std::ranges::any_of(step.conditions, [](const std::string& id) {
        const GuideConditionVO* condition = GuideConfig().GetConditionDataByID(id);
        return condition && condition->condition_type == "wavetime";
    });
}

// Hall steps of other groups come each time.
constexpr int32_t main_group = 0, raid_group = 1;

// Where the end of a step is kept.
TutorialType WordOf(const GuideStepVO& step, bool is_in_hall) {
    // In a battle the id chooses the word: step 31 goes to the first, step 32 to the second. In
    // the hall the group does, and NONE means that the end isn't kept, so IsFinished stays false
    // for such a step.
    if (!is_in_hall) return step.id < 32 ? TutorialType::GUIDE_LEVEL1 : TutorialType::GUIDE_LEVEL2;
    return step.group == main_group   ? TutorialType::GUIDE_MAIN
           : step.group == raid_group ? TutorialType::GUIDE_RAID
                                      : TutorialType::NONE;
}

// ---- what steps do

void JumpTips(const std::string& id) {
    if (const GuideJumpVO* jump = GuideConfig().GetJumpTipsDataByID(id))
        EVENT_DEFINE::GUIDE_SHOW_TIPS.Raise(jump->tips_id, jump->guide_id);
}
void BattleTips(const std::string& id) {
    if (const GuideBattleTipsVO* row = GuideConfig().GetBattleTipsDataByID(id))
        EVENT_DEFINE::GUIDE_SHOW_BATTLETIPS.Raise(TextOf(row->tips));
}
template <const auto& event>
void Tell(const std::string& id) {
    // The event is a template argument, so each row of the table gets a plain function. What is
    // raised is the whole id of the command, not its word.
    event.Raise(id);
}

// All others are drawn.
constexpr WordRow<void(const std::string& id)> guide_commands[] = {
    {"jumptips", JumpTips},
    {"battletips", BattleTips},
    {"settask", Tell<EVENT_DEFINE::GUIDE_SET_TASK>},
    {"makehykes", Tell<EVENT_DEFINE::GUIDE_MAKE_HYKES>},
    {"setheroshop", Tell<EVENT_DEFINE::GUIDE_SET_HERO_SHOP>},
    {"addtaskhero", Tell<EVENT_DEFINE::GUIDE_ADD_TASK_HERO>},
    {"makehero", Tell<EVENT_DEFINE::GUIDE_MAKE_HERO>},
};

}  // namespace

// ---- when it runs

bool GuideManager::GetIsOpenGuide() const {
    return TutorialDBManager::is_on && GuideConfig().GetOpenGuide() == 1;
}
bool GuideManager::isRuning() const {
    return RunningFlag();
}

// No step is kept in both words, so there is always something left for the hints that come each time.
bool GuideManager::IsMainFinish() const {
    // With no hall steps in the config it stays true.
    bool is_over = true;
    for (const GuideStepVO& step : GuideConfig().GetMainStepData()) {
        is_over &= TutorialDBManager::Instance().IsFinishGroup(TutorialType::GUIDE_MAIN, step.id) &&
                   TutorialDBManager::Instance().IsFinishGroup(TutorialType::GUIDE_RAID, step.id);
    }
    return is_over;
}

void GuideManager::RunMain() {
    if (!GetIsOpenGuide()) return;
    // The hall ignores the group and takes every one from 0 up, so -1 is just a filler.
    Load(GuideGameMode::main, -1);
    // Sends what an earlier guide kept but couldn't send. has_unsent_ outlasts InitData for this.
    SendNetSave();
}

bool GuideManager::RunBattle(int32_t level, GuideGameMode mode) {
    if (!GetIsOpenGuide()) return false;
    // The first row for this level and mode gives the group. Without a row it stays -1, and Load
    // then only clears away the guide before.
    int32_t group = -1;
    bool is_known = false;
    for (const GuideGameModeVO& row : GuideConfig().GetGameMode()) {
        if (is_known || row.level != level || row.game_mode != static_cast<int32_t>(mode)) continue;
        group = row.group;
        is_known = true;
    }
    Load(mode, group);
    return isHasStep;
}

void GuideManager::Load(GuideGameMode mode, int32_t group) {
    // InitData empties the news, but the state has to outlast a new load: without it an
    // "into_state" condition would fail until the state changes again.
    std::string state = std::move(news_.curState);
    InitData();
    news_.curState = std::move(state);
    // Has to be set before the loop, since IsFinished chooses the word by it.
    gameMode = mode;
    const bool is_in_hall = mode == GuideGameMode::main;
    if (!is_in_hall && group == -1) return;
    for (const GuideStepVO& step :
         is_in_hall ? GuideConfig().GetMainStepData() : GuideConfig().GetStepData()) {
        // The hall takes all groups from 0 up at once, a battle just its own. Finished steps are
        // left out here, so they also count as over for "stepfinish".
        const bool is_loaded = is_in_hall ? step.group >= 0 : step.group == group;
        if (is_loaded && !IsFinished(step))
            steps_.push_back({.step = &step, .is_timed = !is_in_hall && HasTime(step)});
    }
    const GuideFunctionCloseVO* closed = is_in_hall ? nullptr : GuideConfig().GetFunctionClose(group);
    // Taken before the steps are counted: the functions of this group stay closed even when the
    // player has finished all its steps.
    if (closed) functionCloseList = closed->function;
    isHasStep = !steps_.empty();
    // Without steps nothing is listened to, so no event can set the running flag.
    if (!isHasStep) return;
    GuideConfig().InitButtonDict(mode, group);
    Hear();
}

// Listening ends first, so that nothing comes in while the rest is emptied. gameMode is left to
// the callers. Steps that wait in allSaveList are forgotten unsaved, so if a guide is broken off
// they come again.
void GuideManager::InitData() {
    EndListening();
    RunningFlag() = isHasStep = false;
    steps_.clear();
    news_ = {};
    previousEnemyCount = 0;
    functionCloseList.clear();
    allSaveList.clear();
    have_enemy_list.clear();
    is_clear_enemylist = false;
    battle_ditai_index = -1;
}

void GuideManager::ClearMain() {
    if (gameMode == GuideGameMode::main) ClearGuide();
}
void GuideManager::ClearBattle() {
    // This also holds for Null, so the clear event is raised even when no guide is loaded.
    if (gameMode != GuideGameMode::main) ClearGuide();
}
void GuideManager::ClearGuide() {
    InitData();
    // The event names the mode that is being cleared, so gameMode may become Null only after it.
    EVENT_DEFINE::GUIDE_UICLEAR.Raise(gameMode);
    gameMode = GuideGameMode::Null;
}

void GuideManager::Hear() {
    using namespace EVENT_DEFINE;
    const auto change = Bind<&GuideManager::OnChange>(this);
    const auto finish_by = [this](std::string_view word) {
        // The word is kept as a view for as long as the listener lives, so it has to be a literal
        // or other text that lasts as long.
        return Callback<void(std::string)>([this, word](const std::string& key) { FinishBy(word, key); });
    };
    Listen(ON_TUTORIAL_BUTTON_EVENT, finish_by("touch_button"));
    Listen(GUIDE_CHANGE_UI_SHOW, finish_by("uishow"));
    Listen(GUIDE_CHANGE_UI_HIDE, finish_by("uihide"));
    // The hall needs just these few. The rest belongs to a battle, and the session id below is
    // read there.
    if (gameMode == GuideGameMode::main) {
        Listen(GUIDE_CHANGE_STATE, Bind<&GuideManager::OnChangeState>(this));
        Listen(GUIDE_CHANGE_PLAYER, change);
        Listen(GUIDE_CHANGE_LUCKYBOX, change);
        return;
    }
    Listen(GUIDE_STARTRUN, Bind<&GuideManager::OnStartRun>(this));
    Listen(GUIDE_CHANGE_POPULATION, Bind<&GuideManager::OnChangePopulation>(this));
    Listen(GUIDE_CHANGE_RESOURCES, change);
    Listen(REFRESH_PLAYER_RESOURCE, change);
    // The event belongs to the session whose id is current now, so a battle's guide has to be
    // loaded after that id is set.
    Listen(REFRESH_EQUIPS_BACKPACK(BattleUserDBManager::Instance().current_session_id.Get()), change);
    Listen(ENEMY_COMMING, Bind<&GuideManager::OnChangeWaveTime>(this));
    Listen(GUIDE_ENEMY_TYPE, Bind<&GuideManager::OnChangeEnemy>(this));
    Listen(GUIDE_GOBATTLE_HERO, Bind<&GuideManager::OnChangeGoBattleHero>(this));
    Listen(GUIDE_PLAYERACTION, Bind<&GuideManager::AddPlayerAction>(this));
    // Leads straight to SetStep: neither the conditions nor IsWatched are asked, and the step may
    // be one that is over.
    Listen(GUIDE_TIPS_JUMP_RETURN, Bind<&GuideManager::SetStep>(this));
    // Just a note. SetStep empties the list once the step's commands are through, so that they can
    // still find their enemies with GetEnemy.
    Listen(GUIDE_CLEAR_ENEMYLIST, Callback<void()>([this] { is_clear_enemylist = true; }));
}

// ---- what others ask

SceneObject* GuideManager::GetFindTransform(std::string_view path) const {
    if (gameMode == GuideGameMode::main) return TutorialMainManager::GetFindTransform(path);
    const BattleHud* hud = BattleHud::Current();
    if (!hud || gameMode == GuideGameMode::Null) return nullptr;
    // A name without a slash is looked for by the hud's own search, a path with one from the root
    // of its object.
    return path.find('/') == path.npos ? hud->BattleSceneFind(path) : hud->Object().Root().Find(path);
}

bool GuideManager::IsSeen(std::string_view path) const {
    const SceneObject* object = GetFindTransform(path);
    return object && object->Visible();
}

bool GuideManager::IsFunctionClose(int32_t function) const {
    return std::ranges::count(functionCloseList, function) > 0;
}

bool GuideManager::IsNeedUICheck(std::string_view key) const {
    // Waiting steps count as well as running ones, since a waiting step may begin when the thing
    // appears or goes.
    return std::ranges::any_of(steps_, [&](const RunStepVO& one) {
        const auto names = [&](std::string_view word, const StepValues& values) {
            return (word == "uishow" || word == "uihide") && TextAt(values, 0) == key;
        };
        bool is_named = false;
        for (const GuideFinishVO& finish : one.step->finishs) {
            is_named |= names(finish.finish_type, finish.finish_value);
        }
        return is_named || std::ranges::any_of(one.step->conditions, [&](const std::string& id) {
                   const GuideConditionVO* condition = GuideConfig().GetConditionDataByID(id);
                   return condition && names(condition->condition_type, condition->condition_value);
               });
    });
}

int32_t GuideManager::GetEnemy(int32_t type) const {
    const auto enemy = have_enemy_list.find(type);
    return enemy == have_enemy_list.end() ? -1 : enemy->second;
}

// ---- the steps

const GuideStepVO* GuideManager::GetStepConfigByID(int32_t id) const {
    // An id means something only together with gameMode, as hall and battle steps are kept in two
    // tables.
    return gameMode == GuideGameMode::main ? GuideConfig().GetMainStepConfigByID(id)
                                           : GuideConfig().GetStepConfigByID(id);
}

// The pointer is good until steps_ gains or loses an entry, so look again after anything that
// raises events or ends steps.
GuideManager::RunStepVO* GuideManager::Find(int32_t id) {
    const auto one = std::ranges::find_if(steps_, [&](const RunStepVO& one) { return one.step->id == id; });
    return one == steps_.end() ? nullptr : &*one;
}

// A list of its own, so callers can end steps while they walk through the ids.
std::vector<int32_t> GuideManager::Running() const {
    std::vector<int32_t> ids;
    for (const RunStepVO& one : steps_) {
        if (one.runs) ids.push_back(one.step->id);
    }
    return ids;
}

bool GuideManager::IsFinished(const GuideStepVO& step) const {
    const TutorialType word = WordOf(step, gameMode == GuideGameMode::main);
    return word != TutorialType::NONE && TutorialDBManager::Instance().IsFinishGroup(word, step.id);
}

// In a battle nothing is begun or ended by the callers of this while IsChaseFrame holds. What
// happens then isn't queued: the events that ask here first are simply dropped.
bool GuideManager::IsWatched() const {
    return isRuning() &&
           (gameMode == GuideGameMode::main || !BattleSyncFrameManager::Instance().IsChaseFrame());
}

// Lessons go first.
void GuideManager::GuideDO() {
    if (isRuning() && !UserDBManager::Instance().IsRunMainTutorial()) CanRunStep_Goto(false);
}

// What one does may begin or end others.
void GuideManager::CanRunStep_Goto(bool is_timed) {
    // The ids are gathered first because SetStep may remove entries from steps_ or add some.
    std::vector<int32_t> waiting;
    for (const RunStepVO& one : steps_) {
        if (!one.runs && one.is_timed == is_timed) waiting.push_back(one.step->id);
    }
    for (const int32_t id : waiting) {
        // A step begun earlier in this loop may have cleared this one or started it, so both are
        // asked again. Conditions are also asked only now: if 5 waits for the end of 4, and 4 ends
        // at its start, 5 begins in the same pass when it stands behind 4.
        const RunStepVO* one = Find(id);
        if (one && !one->runs && ConditionIsAllMet(one->step->conditions, false)) SetStep(id);
    }
}

void GuideManager::SetStep(int32_t id) {
    const GuideStepVO* step = GetStepConfigByID(id);
    if (!step) return;
    // Dropped first, so that only a request raised while this step's commands run empties the
    // list.
    is_clear_enemylist = false;
    StartStep(*step);
    if (std::exchange(is_clear_enemylist, false)) have_enemy_list.clear();
    // Such a step ends as soon as its commands are through, and isn't entered as running.
    if (FindGuideFinish(*step, "start_finish")) return FinishGuideStep(id);

    // Somebody's talk may lead to a step again that is over.
    RunStepVO& one = Find(id) ? *Find(id) : steps_.emplace_back(RunStepVO{.step = step});
    one.runs = true;
    // Time and population are taken anew at each start, so a step that was returned gets its full
    // time when it begins again.
    one.left_time = no_timer;
    const GuideFinishVO* time = FindGuideFinish(*step, "time");
    if (time) engine::ParseNumber(TextAt(time->finish_value, 0), one.left_time);
    one.population_level = PopulationLevel();
    one.targets.clear();
    // Each target is a path and a number: "a/b,1" wants the thing hidden, "a/b,0" wants it
    // visible. An entry without a comma or a readable number is left out.
    for (const std::string& target : step->target_hide) {
        int32_t is_hidden = 0;
        const size_t comma = target.find(',');
        if (comma != std::string::npos && engine::ParseNumber(target.substr(comma + 1), is_hidden))
            one.targets.push_back({target.substr(0, comma), is_hidden != 1});
    }
    // Assumed to be shown, so LookAtTargets raises an event at the start only if a target is
    // already not as wanted.
    one.is_shown = true;
    LookAtTargets(one);
}

// Some of the things it could do are for single places of the heroes' shop. It takes one where a bond is.
void GuideManager::StartStep(const GuideStepVO& step) {
    // A copy, because commands for other places are struck from it and the config has to stay
    // whole.
    std::vector<std::string> ids = step.commonds;
    const std::vector<int32_t> places =
        step.subcondition == 1 ? GetShopFetterIndex() : std::vector<int32_t>();
    if (const int32_t place = GameUtils::GetRandomValue(places, -1); place != -1) {
        for (const GuideSubVO& choice : step.guidesub) {
            for (size_t at = 0; at < choice.comms.size(); ++at) {
                // The position in a choice is the place in the shop. With commands {a, b, c} and
                // place 1, a and c go and b stays. Commands that no choice names stay, and with
                // place -1 nothing is struck at all.
                if (static_cast<int32_t>(at) != place) std::erase(ids, choice.comms[at]);
            }
        }
    }
    for (const std::string& id : ids) {
        // A command without a word becomes an empty one. Words that fit none of the branches below
        // do nothing.
        const std::string_view word = CommandWord(id).value_or("");
        if (const auto* command = FindWord(guide_commands, word)) {
            command->act(id);
        } else if (word == "clearstep") {
            ClearStep(id);
        } else if (word == "showarrow" || word == "showborder") {
            EVENT_DEFINE::GUIDE_UI_SHOW.Raise(gameMode, step.id, id);
        }
    }
}

// Another one isn't needed any more.
void GuideManager::ClearStep(const std::string& command) {
    const ClearStepVO* row = GuideConfig().GetClearStepDataByID(command);
    if (!row) return engine::LogError("ClearStep  error", command);
    std::erase_if(steps_, [&](const RunStepVO& one) { return one.step->id == row->step; });
    // Saved after it has left steps_, because SaveFinishStep asks whether anything is left. From
    // now on it is over for "stepfinish" too.
    if (const GuideStepVO* step = GetStepConfigByID(row->step)) SaveFinishStep(*step);
}

// ---- in each frame

void GuideManager::Update(float seconds) {
    if (!IsWatched()) return;
    const bool is_in_hall = gameMode == GuideGameMode::main;
    if (!is_in_hall) {
        const bool is_blue = BattleUserDBManager::Instance().userDB.is_blue_team;
        const int32_t enemies = GVESoldierSystem::Instance().AliveEnemyCount(is_blue);
        // Notes the new count and compares it with the one before, so a step that waits for a
        // number of enemies is looked for only in frames where that number changes.
        if (std::exchange(previousEnemyCount, enemies) != enemies) GuideDO();
    }
    // Gathered first, since finishing changes steps_ while this loop still walks through it.
    std::vector<int32_t> returned, finished;
    for (RunStepVO& one : steps_) {
        if (!one.runs) continue;
        LookAtTargets(one);
        // Only a battle asks the conditions of running steps again; in the hall a step that has
        // begun goes on without them. Returning goes before finishing: a step whose conditions
        // fail isn't finished in that frame, even if its time is up.
        if (!is_in_hall && !ConditionIsAllMet(one.step->conditions, true)) {
            returned.push_back(one.step->id);
        } else if (FinishesNow(one, seconds)) {
            finished.push_back(one.step->id);
        }
    }
    // Before the finished ones, because finishing looks for new steps, and a returned one is then
    // already waiting again.
    RunReturnList(returned);
    RunFinishList(finished);
    // None of the events listened to marks the seconds that pass within a wave, so the frame has
    // to ask, and does so only while no step runs.
    if (!is_in_hall && std::ranges::none_of(steps_, &RunStepVO::runs)) GuideWaveTimeDO();
}

void GuideManager::LookAtTargets(RunStepVO& step) {
    // Without targets this is true, so such a step isn't hidden by it. The event is raised when
    // the answer changes, not in each frame.
    const bool is_shown = std::ranges::all_of(step.targets, [this](const TargetShowState& target) {
        return IsSeen(target.path) == target.is_wanted;
    });
    if (std::exchange(step.is_shown, is_shown) != is_shown)
        EVENT_DEFINE::GUIDE_SHOW_HIDE.Raise(step.step->id, is_shown);
}

bool GuideManager::FinishesNow(RunStepVO& step, float seconds) {
    const GuideFinishVO* hidden =
        gameMode == GuideGameMode::main ? FindGuideFinish(*step.step, "uihide") : nullptr;
    // A thing that can't be found any more counts as hidden in the hall, so the step ends even if
    // no event told of it.
    if (hidden && !GetFindTransform(TextAt(hidden->finish_value, 0))) return true;
    if (step.left_time == no_timer) return false;
    // Asked before the time is taken off, so the step ends in the frame after it ran out. With 1
    // second and frames of 0.5 it goes 1, 0.5, 0, and the third call ends it. A time of 0 ends at
    // the first call.
    if (step.left_time <= 0) return true;
    step.left_time -= seconds;
    return false;
}

// Steps that were returned wait for their moment again.
void GuideManager::RunReturnList(const std::vector<int32_t>& steps) {
    for (const int32_t id : steps) {
        EVENT_DEFINE::GUIDE_UI_CLEAR.Raise(id);
        // It stays in steps_ and nothing is saved, so it isn't over for steps that wait for its
        // end.
        if (RunStepVO* one = Find(id)) one->runs = false;
    }
}

// The one that came last goes first.
void GuideManager::RunFinishList(const std::vector<int32_t>& steps) {
    // Update calls this in each watched frame, mostly with nothing; without this line it would
    // look for new steps every time.
    if (steps.empty()) return;
    for (size_t left = steps.size(); left > 0; --left) FinishGuideStep(steps[left - 1]);
    // What has just ended may be what another step waits for. Once the last one is gone, the flag
    // drops and listening ends until the next load.
    if (!steps_.empty()) return GuideDO();
    RunningFlag() = isHasStep = false;
    EndListening();
}

void GuideManager::FinishGuideStep(int32_t id) {
    EVENT_DEFINE::GUIDE_UI_CLEAR.Raise(id);
    // Has to leave steps_ before it is saved, because steps recorded together are written when the
    // list is empty. Its config is then found by the id, as the entry is gone.
    std::erase_if(steps_, [&](const RunStepVO& one) { return one.step->id == id; });
    if (const GuideStepVO* step = GetStepConfigByID(id)) SaveFinishStep(*step);
}

void GuideManager::FinishBy(std::string_view finish, std::string_view key) {
    const bool is_touch = finish == "touch_button";
    // A touch counts even while the guide isn't watched, so a step that has begun can still be
    // ended by its button.
    if (!is_touch && !IsWatched()) return;
    std::vector<int32_t> finished;
    for (const int32_t id : Running()) {
        bool is_met = false;
        // Nothing is removed in this loop, so Find has each of these ids. One finish that fits is
        // enough, by its word and its first value.
        for (const GuideFinishVO& one : Find(id)->step->finishs) {
            is_met |= one.finish_type == finish && TextAt(one.finish_value, 0) == key;
        }
        if (is_met) finished.push_back(id);
    }
    RunFinishList(finished);
    // A thing shown or hidden can also be what a waiting step needs, so with nothing running they
    // are looked through.
    if (!is_touch && Running().empty()) GuideDO();
}

// ---- what is kept of them

void GuideManager::SaveFinishStep(const GuideStepVO& step) {
    // Steps with another number than these two leave no record of their end.
    constexpr int32_t at_once = 1, with_all = 2;
    if (step.record == at_once) AddNetSave(step);
    if (step.record == with_all) {
        allSaveList.push_back(&step);
        // Of three steps recorded together, the first two just wait in the list. When the third
        // ends, steps_ is empty and all three are written and go out in one message.
        if (!steps_.empty()) return;
        for (const GuideStepVO* one : std::exchange(allSaveList, {})) AddNetSave(*one);
    }
    // Also reached when this step added nothing, and then it sends what had to wait earlier.
    SendNetSave();
}

void GuideManager::AddNetSave(const GuideStepVO& step) {
    const TutorialType word = WordOf(step, gameMode == GuideGameMode::main);
    if (word == TutorialType::NONE) return;
    // Changes just the player's record here and notes that something is unsent; SendNetSave
    // decides when it goes out, so several ends can share one message.
    TutorialDBManager::Instance().SetTutorialFinishValue(word, step.id);
    has_unsent_ = true;
}

void GuideManager::SendNetSave() {
    const Game* game = Game::Instance();
    // No game at all, or one without the address of a battle server, counts as the lobby. In the
    // other case the note in has_unsent_ stays, and a later call sends it.
    const bool is_in_lobby = !game || game->battle_server_ip_address.empty();
    if (!is_in_lobby || !Server::IsConnected()) return;  // later
    if (std::exchange(has_unsent_, false)) TutorialDBManager::Instance().SendUpdateTutorial();
}

// ---- what they wait for

bool GuideManager::ConditionIsAllMet(const std::vector<std::string>& conditions, bool isrun) {
    // Without conditions this is true, so such a step begins at the first look.
    if (!std::ranges::all_of(conditions, [&](const std::string& id) { return ConditionIsMet(id, isrun); }))
        return false;
    const bool is_about_enemy = std::ranges::any_of(conditions, [](const std::string& id) {
        // The row can't be null here: an id without one has already made the check above false.
        return GuideConfig().GetConditionDataByID(id)->condition_type == "enemyshow";
    });
    // emplace keeps the enemy that is there, so the first of a type stays in the list until it is
    // emptied. A running step adds nothing.
    if (is_about_enemy && !isrun) have_enemy_list.emplace(news_.enemyShow_type, news_.enemyShow_smid);
    return true;
}

bool GuideManager::ConditionIsMet(std::string_view id, bool isrun) const {
    const GuideConditionVO* condition = GuideConfig().GetConditionDataByID(id);
    if (!condition) {
        engine::LogError("ConditionIsMet  vo=null ", id);
        // An id without a row holds its step back for good, while a word that nobody knows lets it
        // through at the end of this method.
        return false;
    }
    const std::string_view word = condition->condition_type;
    const StepValues& values = condition->condition_value;
    const std::string_view path = TextAt(values, 0);
    if (word == "uishow") return IsSeen(path);
    // The thing has to be there and be hidden. One that can't be found is neither shown nor hidden
    // for a condition, unlike in FinishesNow.
    if (word == "uihide") return GetFindTransform(path) && !IsSeen(path);
    if (word == "stepfinish") return AreOver(values);
    return GuideFact(word, values, news_, isrun).value_or(true);
}

// Also those that this guide doesn't have.
bool GuideManager::AreOver(const StepValues& steps) const {
    const std::vector<int32_t> ids = NumbersOf(steps);
    // The sizes differ if a value isn't a number, and then the answer is false. A step that still
    // waits isn't over, just like one that runs: {"4", "5"} needs both gone from steps_.
    return ids.size() == steps.size() && std::ranges::none_of(steps_, [&](const RunStepVO& one) {
               return std::ranges::count(ids, one.step->id) > 0;
           });
}

// ---- what happens

void GuideManager::OnChangeState(const std::string& state) {
    news_.curState = state;
    // The first state that is heard sets the hall's guide going; a battle's guide waits for
    // OnStartRun.
    RunningFlag() = true;
    // The hall may have been there before the player's record.
    std::erase_if(steps_, [this](const RunStepVO& one) { return !one.runs && IsFinished(*one.step); });
    GuideDO();
}

void GuideManager::OnStartRun() {
    // Has to come before OnChange, which does nothing while the flag is down.
    RunningFlag() = true;
    OnChange();
}

void GuideManager::OnChange() {
    if (IsWatched()) GuideDO();
}

void GuideManager::OnChangeWaveTime(int32_t wave, int32_t start) {
    // Told again of the same wave, it keeps the frame noted first, from which "wavetime" counts.
    if (wave == news_.current_wave) return;
    news_.current_wave = wave;
    news_.current_wave_time = start;
    // The wave is noted even when nobody watches, so conditions on its time are right once the
    // guide is watched again.
    if (IsWatched()) GuideWaveTimeDO();
}

void GuideManager::OnChangeEnemy(int32_t type, int32_t smid) {
    if (!IsWatched()) return;
    // Set before GuideDO, since the "enemyshow" condition and the list of enemies read them from
    // the news. They stay until the next enemy comes, so a step that gets its other conditions
    // later can still begin.
    news_.enemyShow_type = type;
    news_.enemyShow_smid = smid;
    GuideDO();
}

void GuideManager::OnChangeGoBattleHero(int32_t, int32_t pad) {
    battle_ditai_index = pad;
    OnChange();
}

void GuideManager::OnChangePopulation() {
    if (!IsWatched()) return;
    std::vector<int32_t> finished;
    for (const int32_t id : Running()) {
        const RunStepVO& one = *Find(id);
        const GuideFinishVO* finish = FindGuideFinish(*one.step, "population_levelup");
        const std::optional<int32_t> levels = finish ? NumberAt(finish->finish_value, 0) : std::nullopt;
        // Counted from the level at which the step began: begun at 3 with 2 wanted, it ends at 5.
        // Levels gained before that don't count.
        if (levels && PopulationLevel() - one.population_level >= *levels) finished.push_back(id);
    }
    RunFinishList(finished);
    // Running is asked again, because finishing may have begun new steps; with none of them, the
    // change may be what a waiting step needs.
    if (Running().empty()) GuideDO();
}

}  // namespace game
