#pragma once

#include <cstdint>

#include "engine/ui/pointer.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// How much of something a player can earn in a week, and how much he has earned.
struct WeeklyLimit {
    // Keys of the table weekly_limit_info.
    static constexpr int32_t gold = 1;
    static constexpr int32_t exp = 2;

    static WeeklyLimit Of(int32_t type);

    int64_t earned = 0;
    int64_t limit = 0;  // 0 without one
};

class LimitTipsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const WeeklyLimit& week);
    void Close();

    Widget<Text> progress_text;
    Widget<ProgressBar> progress_bar;
    Widget<Button> btn_close;
};

// Shows a weekly limit as long as the button is held.
class TipsButtonUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStart() override;
    void OnShow() override;
    void OnHide() override;

    // Hides the button if there is no such limit.
    void Refresh() { Object().SetActive(WeeklyLimit::Of(tips_type).limit > 0); }

    int32_t tips_type = WeeklyLimit::gold;
    Widget<Button> hold_button;
    Widget<LimitTipsUI> tips_gob;

  private:
    void OnPress(const engine::PointerEvent&) { is_press_ = true; }
    void OnHold(const engine::PointerEvent& event);
    void OnRelease(const engine::PointerEvent&) { Release(); }
    void Release();

    bool is_press_ = false;  // and the tip hasn't been closed since
};

}  // namespace game
