#pragma once

#include <cstdint>
#include <string>

#include "app/assets/asset_bundle_download_data_manager.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

// The state of a pack in the download centre.
enum class DownloadState { download = 0, wait = 1, top = 2 };  // runs, is next, may be moved to the front

class DownloadItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void SetData(const std::string& label, DownloadState state);

    Widget<Text> name_text, state_text, progress_text;
    Widget<ProgressBar> progress_bar;
    Widget<Button> top_button;

  private:
    void ShowProgress();

    std::string label_;
    DownloadState state_ = DownloadState::wait;
    int64_t sample_ = 0;      // bytes, a second ago
    int64_t speed_ = 0;       // bytes a second
    double next_sample_ = 0;  // when
};

struct ListedDownload {
    std::string label;
    DownloadState state;
};
struct DownloadListAdapter
    : ListOf<ListedDownload, DownloadItem, &ListedDownload::label, &ListedDownload::state> {};

// The list of downloads while the game goes on: the player can pause them, and change their order.
class DownloadCenterUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button, start_button, pause_button;
    Widget<DownloadListAdapter> download_item_list;

  private:
    void UpdateDownloadList();
    void ShowDownloads(Then then);
    void Start();
};

// Opens the download centre from the hall, and shows the progress of all downloads. Hidden when everything is
// there.
class DownloadMainButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Text> progress_text;
    Widget<ProgressBar> progress_bar;
    Widget<Button> click_button;
};

// The same button on the start screen.
class DownloadLabelUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Text> progress_text;
    Widget<Button> check_button;
};

// Opened by that button: the player can wait here until everything is there.
class DownloadExpandAllUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Text> tips_text, size_text;
    Widget<ProgressBar> progress_bar;
    Widget<Button> btn_close, help_button, download_button, start_button;
};

// Lies on the entry of a mode whose art isn't there yet.
class DownloadButton : public BasicUIScreen {
  public:
    using Finished = Callback<void(const std::string& path)>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // `download_path` is an asset, `label_name` the pack that it belongs to.
    void SetData(const std::string& label_name, const std::string& download_path, int64_t download_size,
                 const Finished& finished);

    Widget<Text> name_text, size_text;
    Widget<ProgressBar> progress_bar;
    Widget<Button> download_button, pause_button, continue_button;

  private:
    void Ask();
    void Begin();
    void Pause();
    void OnFinish(const std::string& path, bool has_come);

    std::string download_label_, download_path_;
    int64_t need_download_size_ = 0;
    Finished download_callback_;
    bool is_paused_ = false;  // by the player, here
};

// Asks before mobile data is used, which costs money.
class DownloadNetWorkTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int64_t need_download_size, const Callback<void()>& callback);

    Widget<Text> tips_text;
    Widget<Toggle> not_again_toggle;
    Widget<Button> btn_cancel, btn_confirm;

  private:
    Callback<void()> callback_;
};

// Asks before something has to be downloaded; the text is a key.
struct DownloadPopUI {
    static void Open(std::string_view tips, int64_t need_download_size, const Callback<void()>& callback);
};

}  // namespace game
