#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "config/constants/tutorial_type.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/screen_target.h"
#include "ui/tutorial/pointing_hand.h"
#include "ui/tutorial/target_marks.h"
#include "ui/tutorial/teach_overlay.h"

namespace game {

// Points at the targets of a guide's steps (GuideManager), in the hall and in battles, without blocking
// touches. Targets that another screen covers aren't marked meanwhile. In the hall, whose pages share some
// screens, a mark is gone for good once its target is.
class GuideUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    Widget<SceneObject> rootobj;
    engine::Template<TargetMarks> mark_template;
    engine::Template<PointingHand> finger_gob;
    Widget<TeachOverlay> talk;  // what a figure says between steps

  private:
    struct GuideShowTarget {
        engine::Ref<SceneObject> piece;
        ScreenTarget target;
        std::string name;      // for the log
        float missing = 0;     // seconds since it was to be seen, until it is; then below 0
        bool is_open = false;  // nothing lay over it at the last look
    };
    struct ShowUIData {
        std::vector<GuideShowTarget> targetObj;
        bool is_shown = true;
    };

    void CommondShow(GuideGameMode mode, int32_t step, const std::string& id);
    void CommondClear(int32_t step);
    void UIClear(GuideGameMode mode);
    void SetStepShow(int32_t step, bool is_shown);
    void GuideShowTips(const std::string& id, int32_t step);
    static bool IsUncovered(GuideShowTarget& one);
    void LookFor(GuideShowTarget& one, float seconds) const;

    std::map<int32_t, ShowUIData> showUIDict;  // by step
    float looks_again_ = 0;                    // in so many seconds
    bool is_in_battle_ = false;
    bool has_begun_ = false;  // the player has seen the field
    bool is_wanted_ = true;   // GUIDE_SHOW_STATE
};

}  // namespace game
