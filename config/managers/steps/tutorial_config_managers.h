#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "config/constants/tutorial_type.h"
#include "config/managers/steps/step_tables.h"
#include "config/records/tutorial.h"

// The tutorials: each file with its manager. What is about buttons belongs to the main thread; InitButtonDict
// makes ready for the tutorial that is about to run, and a screen then asks which of its buttons the tutorial
// waits for. The rest works on any thread.
namespace game {

// The tutorials in battles of this machine's own server. GVE has a second one for some channels.
class TutorialBaseConfigManager : public StepTables<TutorialBaseConfigManager, TutorialBaseConfigVO> {
  public:
    const TutorialBaseConfigVO& GetConfigVO() const { return Data(); }

    // The id of a step is its position.
    const StepVO* GetStepConfigByID(int32_t id, TutorialType type, bool is_channel) const;
    // Null for tutorials without a list. The one of heroes has only single steps to ask for.
    const tolvi::Rows<StepVO>* GetStepData(TutorialType type, bool is_channel) const;
    // -1 without steps.
    int32_t GetMaxStepID(TutorialType type, bool is_channel) const;
    bool GetIsOpenTutorial(TutorialType type, bool is_channel) const;
    const ConditionVO* GetConditionTypeByID(std::string_view id) const { return Data().condition.Find(id); }
    const TutorialWaveSVO* GetTutorialWaveSVO(std::string_view id) const {
        return Data().tutorial_enemy.Find(id);
    }

    void InitButtonDict(TutorialType type, bool is_channel);
    bool IsNeedTutorialCheck(std::string_view button_key) const { return buttons_.Has(button_key); }

    // The functions that a battle shows buttons for; null when the tutorial leaves that alone.
    const std::vector<int32_t>* GetButtonFunctionList(TutorialType type, bool is_channel) const;
    const BattleFounctionVO* GetBattleFunctionByID(int32_t id) const {
        return Data().battlefunction.Find(id);
    }
    int32_t GetBaseLevelID() const { return Data().openbase; }
    int32_t GetGveLevelID() const { return Data().opengve; }
    int32_t GetGve2LevelID() const { return Data().opengve2; }
    const tolvi::Rows<HeroAttr>& GetHeroAttr() const { return Data().hero_attr; }
    const std::string& GetPlayerName() const { return Data().playername; }
    const std::string& GetPlayerIcon() const { return Data().playericon; }
    const std::string& GetUserName() const { return Data().username; }
    const std::string& GetUserIcon() const { return Data().usericon; }

  private:
    StepButtons buttons_;
};

// The levels that teach a new player. They share their steps.
class TutorialBattleConfigManager : public StepTables<TutorialBattleConfigManager, TutorialBattleConfigVO> {
  public:
    // From 0, whatever the level's id.
    const TutorialLevelVO* GetStepsConfigByLevel(int32_t level) const { return RowAt(Data().level, level); }
    const TutorialStepVO* GetStepConfigByID(std::string_view id) const { return Data().step.Find(id); }
    const ConditionVO* GetConditionDataByID(std::string_view id) const { return Data().condition.Find(id); }
    const TutorialWaveSVO* GetTutorialWaveSVO(std::string_view id) const {
        return Data().tutorial_enemy.Find(id);
    }

    // For all levels at once.
    void InitButtonDict();
    bool IsNeedTutorialCheck(std::string_view button_key) const { return buttons_.Has(button_key); }

    int32_t GetOpenBase() const { return Data().openbase; }
    int32_t GetOpenGve() const { return Data().opengve; }
    int32_t GetOpenMain() const { return Data().openmain; }
    int32_t GetOpenPvp() const { return Data().openpvp; }

  private:
    StepButtons buttons_;
};

struct TutorialMainIndex {
    tolvi::OrderedSet<int32_t> main_groups;
    tolvi::OrderedSet<int32_t> raid_groups;

    void InitData(const TutorialMainConfigVO& table);
};

// The tutorials of the hall and of the way into raids. Their commands "notic" are in
// TutorialBaseConfigManager.
class TutorialMainConfigManager
    : public StepTables<TutorialMainConfigManager, TutorialMainConfigVO, TutorialMainIndex> {
  public:
    // The id of a step is its position.
    const StepMainVO* GetStepConfigByID(int32_t id) const { return RowAt(Data().step, id); }
    const tolvi::Rows<StepMainVO>& GetStepData() const { return Data().step; }
    int32_t GetMaxStepNum() const { return static_cast<int32_t>(Data().step.Count()); }
    const ConditionVO* GetConditionTypeByID(std::string_view id) const { return Data().condition.Find(id); }
    // The groups of steps that make up the tutorial of the hall, or else that of raids.
    const std::vector<int32_t>& GetTutorialGroup(TutorialType type) const;

    void InitButtonDict();
    bool IsNeedTutorialCheck(std::string_view button_key) const { return buttons_.Has(button_key); }

    // The groups that are over for players from before GetOldplayerTime.
    const std::vector<int32_t>& GetClearTutorialGroupid() const { return Data().groupid; }
    const std::vector<int32_t>& GetOldplayerTime() const { return Data().creattime; }
    // What changes in the saved progress when a newer version is first seen: positions for GetVerUpData.
    int32_t GetVer() const { return Data().curver; }
    const std::vector<int32_t>& GetVerUp() const { return Data().verup; }
    const VerUpDataVO* GetVerUpData(int32_t id) const { return RowAt(Data().verupdata, id); }

  private:
    StepButtons buttons_;
};

}  // namespace game
