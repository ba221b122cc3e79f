#pragma once

#include <atomic>
#include <cstddef>
#include <memory>

#include "app/assets/duty_files.h"
#include "ui/downloads/auto_check_ui.h"

namespace game {

enum class CleanUpState { INIT, CHECK_FILES, CHECK_FINISH, CLEAN_FILES, CLEAN_FINISH };

// Deletes downloads that are no longer needed. No download runs meanwhile.
class CleanUpUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<Text> tip_text;
    Widget<ProgressBar> progress_bar;
    Widget<Button> cancel_button, check_button, clean_button, finish_button;
    Widget<Button> repair_button;
    Widget<AutoCheckUI> autoCheckUI;  // of what is needed

  private:
    void SwitchState(CleanUpState state);
    void Check();
    void OnFound(const DutyFiles& found);
    void Clean();

    CleanUpState state_ = CleanUpState::INIT;
    DutyFiles duty_files_;
    std::shared_ptr<const std::atomic<size_t>> current_clean_count_;
    bool was_paused_ = false;  // the downloads, by the player
};

}  // namespace game
