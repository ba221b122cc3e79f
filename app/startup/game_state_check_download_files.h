#pragma once

#include <deque>
#include <mutex>
#include <optional>
#include <string>

#include "app/startup/start_up_state.h"
#include "base/storage/download_manager.h"
#include "config/records/downloads.h"

namespace game {

// Makes sure that the device has every file of the manifest, whole: fetches what is missing or damaged,
// twenty at a time.
class GameStateCheckDownloadFiles : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
    void Update() override;
    void Exit() override;

  private:
    static constexpr int MAX_DOWNLOAD_LIMIT = 20;
    static constexpr int most_failures = 3;  // in a row
    static constexpr double pause = 1;       // seconds after a failure

    struct Wanted {
        FileVO file;
        bool is_fetched = false;  // what was in the cache is no good
    };

    // These three from any thread.
    void BeginRequest();
    std::optional<Wanted> TakeNext(int64_t& round);
    void OnFile(int64_t round, Wanted wanted, const tolvi::DownloadedData& data);

    std::mutex mutex_;
    std::deque<Wanted> waiting_;
    int total_ = 0;
    int left_ = 0;
    int running_ = 0;
    int failures_ = 0;
    double wait_ = 0;    // seconds until the next request
    int64_t round_ = 0;  // what was asked before the latest start does not count
};

}  // namespace game
