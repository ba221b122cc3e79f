#pragma once

#include <cstdint>
#include <string>

#include "engine/io/http.h"
#include "ui/notices/game_update_notice_ui.h"

namespace game {

// Downloads a new client, and shows its news meanwhile. The file isn't run here: whoever opens the screen
// decides what to do with it.
class DownloadApkUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    using Install = Callback<void(const std::string& path)>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void Open(const std::string& url, const Install& install_action, const Callback<void()>& close_action);

    Widget<Text> txt_download, txt_bar;
    Widget<ProgressBar> download_bar;
    Widget<Button> btn_close, btn_download;  // btn_download tries again
    Widget<GameUpdateNoticeItem> noticeInfo;

  private:
    enum class State { CheckSize, Downloading, Failed };

    void SetState(State state, const std::string& text);
    void OnDownLoad();
    void OnDownLoadSizeFinish(const engine::HttpReply& reply);
    void DownLoadFinish(const engine::HttpReply& reply);
    void OnClose();
    void SetNoteInfo();

    State state_ = State::CheckSize;
    std::string apk_url_, path_;
    Install install_action_;
    Callback<void()> close_action_;
    engine::HttpClient::Handle request_;
    int64_t apk_size_ = 0, downloaded_ = 0;
    int64_t visit_ = 0;     // counts openings, so that late answers to an earlier one are ignored
    int64_t pre_size_ = 0;  // at the last measurement
    int64_t apk_speed_ = 0;
    double sampled_for_ = 0;  // seconds since then
};

}  // namespace game
