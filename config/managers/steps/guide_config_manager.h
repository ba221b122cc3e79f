#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "config/constants/tutorial_type.h"
#include "config/managers/steps/step_tables.h"
#include "config/records/guide.h"
#include "config/records/tutorial.h"

namespace game {

// Guides give hints where a tutorial would take the player by the hand. There are some for the hall, and some
// for battles, where the mode and the level tell the group of steps.
class GuideConfigManager : public StepTables<GuideConfigManager, GuideConfigVO> {
  public:
    // 1: guides are on.
    int32_t GetOpenGuide() const { return Data().openguide; }
    const tolvi::Rows<GuideGameModeVO>& GetGameMode() const { return Data().gamemode; }

    // In battles, then in the hall. The id of a step is its position.
    const GuideStepVO* GetStepConfigByID(int32_t id) const { return RowAt(Data().step, id); }
    const tolvi::Rows<GuideStepVO>& GetStepData() const { return Data().step; }
    int32_t GetMaxStepNum() const { return static_cast<int32_t>(Data().step.Count()); }
    const GuideStepVO* GetMainStepConfigByID(int32_t id) const { return RowAt(Data().mainstep, id); }
    const tolvi::Rows<GuideStepVO>& GetMainStepData() const { return Data().mainstep; }
    const GuideConditionVO* GetConditionDataByID(std::string_view id) const {
        return Data().condition.Find(id);
    }
    // What a battle cannot do while the group runs.
    const GuideFunctionCloseVO* GetFunctionClose(int32_t group) const {
        return FirstWhere(Data().functionclose, &GuideFunctionCloseVO::group, group);
    }

    // On the main thread: makes ready for the guide that is about to run. The hall runs all its groups.
    void InitButtonDict(GuideGameMode mode, int32_t group);
    // Whether that guide waits for this button.
    bool IsNeedButtonCheck(std::string_view button_key) const { return buttons_.Has(button_key); }

    // What changes in the saved progress when a newer version is first seen: positions for GetVerUpData.
    int32_t GetVer() const { return Data().curver; }
    const std::vector<int32_t>& GetVerUp() const { return Data().verup; }
    const VerUpDataVO* GetVerUpData(int32_t id) const { return RowAt(Data().verupdata, id); }

  private:
    StepButtons buttons_;
};

}  // namespace game
