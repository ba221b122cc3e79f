#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/handlers/listener.h"
#include "app/stores/store.h"
#include "app/tutorials/guide_facts.h"
#include "config/constants/tutorial_type.h"

namespace engine {
class SceneObject;
}

namespace game {

struct GuideStepVO;

// Gives hints where a tutorial would take the player by the hand: in the hall, and in battles, by mode and
// level. Each step waits for its own moment, several may run at once, and the player is kept from nothing.
// One that has done its duty doesn't come again. GuideUI shows them.
class GuideManager : public engine::Referable, Listener {
  public:
    static GuideManager& Instance() { return Store<GuideManager>(); }

    // Whether players get hints at all.
    bool GetIsOpenGuide() const;

    // Before the hall's screens are there: their buttons are to tell. It begins with the next state.
    void RunMain();
    void ClearMain();
    // The same for a battle, whose first sight it waits for. Answers whether there is anything to say.
    bool RunBattle(int32_t level, GuideGameMode mode);
    void ClearBattle();
    // In each frame.
    void Update(float seconds);
    // What was finished while the player was on the server of a battle.
    void SendNetSave();

    bool isRuning() const;
    bool IsHasStep() const { return isHasStep; }
    GuideGameMode Mode() const { return gameMode; }
    bool IsMainFinish() const;
    // Functions that a battle goes without while it's explained: 1 the challenge for gold, 2 for equipment,
    // 3 for souls, 4 the level of the soul shop.
    bool IsFunctionClose(int32_t function) const;
    // Whether it wants to know when this screen comes and goes.
    bool IsNeedUICheck(std::string_view key) const;
    // By its path on the canvas of the hall, or of the battle; null when there is none.
    engine::SceneObject* GetFindTransform(std::string_view path) const;

    // What steps point at: the first enemy of a type that came for them, -1 without one, and the pad of the
    // hero who was placed last.
    int32_t GetEnemy(int32_t type) const;
    int32_t battle_ditai_index = -1;

  private:
    struct TargetShowState {
        std::string path;
        bool is_wanted;  // to be seen, else hidden
    };
    struct RunStepVO {
        const GuideStepVO* step;
        bool is_timed = false;  // waits for a time in a wave
        bool runs = false;
        float left_time = 0;  // seconds
        int32_t population_level = 0;
        std::vector<TargetShowState> targets = {};
        bool is_shown = true;
    };

    void InitData();
    void Load(GuideGameMode mode, int32_t group);
    void ClearGuide();
    void Hear();

    const GuideStepVO* GetStepConfigByID(int32_t id) const;
    RunStepVO* Find(int32_t id);
    std::vector<int32_t> Running() const;
    bool IsFinished(const GuideStepVO& step) const;

    bool IsWatched() const;  // it runs, and the player sees what happens
    void GuideDO();
    void GuideWaveTimeDO() { CanRunStep_Goto(true); }
    void CanRunStep_Goto(bool is_timed);
    void SetStep(int32_t id);
    void StartStep(const GuideStepVO& step);
    void ClearStep(const std::string& command);

    void LookAtTargets(RunStepVO& step);
    bool FinishesNow(RunStepVO& step, float seconds);
    void RunReturnList(const std::vector<int32_t>& steps);
    void RunFinishList(const std::vector<int32_t>& steps);
    void FinishGuideStep(int32_t id);
    void FinishBy(std::string_view finish, std::string_view key);
    void SaveFinishStep(const GuideStepVO& step);
    void AddNetSave(const GuideStepVO& step);

    bool ConditionIsAllMet(const std::vector<std::string>& conditions, bool isrun);
    bool ConditionIsMet(std::string_view condition, bool isrun) const;
    bool AreOver(const StepValues& steps) const;
    bool IsSeen(std::string_view path) const;

    void OnChangeState(const std::string& state);
    void OnStartRun();
    void OnChangeWaveTime(int32_t wave, int32_t start);
    void OnChangeEnemy(int32_t type, int32_t smid);
    void OnChangeGoBattleHero(int32_t skin, int32_t pad);
    void OnChangePopulation();
    void AddPlayerAction(int32_t type) { ++news_.playerActionList[type]; }
    void OnChange();

    GuideGameMode gameMode = GuideGameMode::Null;
    bool isHasStep = false;
    std::vector<RunStepVO> steps_;  // that aren't finished
    GuideNews news_;
    int32_t previousEnemyCount = 0;
    std::vector<int32_t> functionCloseList;
    std::vector<const GuideStepVO*> allSaveList;  // saved once all are finished
    bool has_unsent_ = false;
    std::map<int32_t, int32_t> have_enemy_list;  // by type
    bool is_clear_enemylist = false;             // the step that begins has pointed at one
};

}  // namespace game
