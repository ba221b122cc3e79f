#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <string>

#include "engine/core/callback.h"

namespace game {

// Fetches the published pictures that the device lacks, some at a time. Lives for the whole run. Main thread
// only.
class ImageDownloadManager {
  public:
    // Looks for them without a wait for the disk, then answers their bytes; 0 when none is missing.
    void DoCheckImage(const engine::Callback<void(int64_t size)>& done);
    // Those that the last look has found. `done` follows when each has been asked for once.
    void StartDownload(const engine::Callback<void(bool all_have_come)>& done);
    // What is on its way still arrives.
    void StopDownload();

    int64_t GetCurrentDownloadImageSize() const { return received_; }  // bytes, since the last look

  private:
    struct Image {
        std::string path;
        int64_t size = 0;
    };
    void BeginRequest();

    std::deque<Image> queue_;
    size_t running_ = 0;
    int64_t received_ = 0;
    bool all_have_come_ = true;
    int64_t run_ = 0;  // answers of an earlier one don't count
    engine::Callback<void(bool)> done_;
};

}  // namespace game
