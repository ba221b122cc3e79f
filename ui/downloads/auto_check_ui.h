#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// Checks whether all downloads are complete, and fetches damaged ones again.
class AutoCheckUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Button> start_check, quit;
    Widget<Text> count_text;  // how many files were checked
    Widget<Text> percent_text;
    Widget<ProgressBar> percent;

  private:
    void StartCheck();
    void ShowPercent(float share);
    void End(std::string_view text);
    void LetDownloadsGoOn();

    bool has_paused_ = false;  // the downloads
};

}  // namespace game
