#pragma once

#include <deque>
#include <string>

#include "app/startup/start_up_state.h"
#include "base/storage/download_manager.h"

namespace game {

// Fetches every file of the manifest that the device lacks, twenty at a time.
class GameStateCheckDownloadFiles : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
    void Update() override;
    void Exit() override;

  private:
    static constexpr int MAX_DOWNLOAD_LIMIT = 20;
    static constexpr int most_failures = 5;  // in a row
    static constexpr double pause = 1;       // seconds after a failure

    void BeginRequest();
    void OnFile(int64_t round, const std::string& url, const tolvi::DownloadedData& data);
    void ShowCount();

    std::deque<std::string> need_download_files_;
    int total_ = 0;
    int left_ = 0;
    int running_ = 0;
    int failures_ = 0;
    double wait_ = 0;
    int64_t round_ = 0;  // what was asked before the latest start does not count
};

}  // namespace game
