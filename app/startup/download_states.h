#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>

#include "app/assets/asset_bundle_handles.h"
#include "app/startup/start_up_state.h"
#include "base/storage/download_manager.h"

namespace game {

// Counts bytes by the second.
class DownloadSpeed {
  public:
    // Bytes so far. Once a frame.
    void Update(int64_t received);
    // " 12.0MB/s", or nothing while it stands still.
    std::string Text() const;

  private:
    double until_next_ = 1;  // seconds
    int64_t last_ = 0;
    int64_t speed_ = 0;  // bytes a second
};

// Fetches the film of the start screen, once for each address.
class GameStateCheckDownloadVideo : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
    void Update() override;

  private:
    void DownloadVideo(const std::string& url, const std::string& old_url);

    bool is_need_download_ = false;
    int64_t received_ = 0;
    int64_t total_ = 0;
    DownloadSpeed speed_;
};

// Fetches packed films and bundles of assets that the device lacks. Players on mobile data are asked first.
class GameStateCheckDownloadBundle : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
    void Update() override;
    void Exit() override;

  private:
    static constexpr int AVPK_MAX_DOWNLOAD_LIMIT = 20;
    static constexpr int AVPK_MAX_RETRY = 3;

    struct Film {
        std::string url;
        int failures = 0;
    };

    void FindMissing();
    void FindMissingBundles();
    // Also when some of them run already.
    void StartDownloads();
    void DownloadFilms();
    void Download(Film film);
    void OnBundles();
    bool GoOnWhenComplete();
    int64_t Received() const;

    std::shared_ptr<AssetBundleDownloadHandle> bundles_;  // null when none were missing
    int64_t bundle_size_ = 0;
    std::deque<Film> waiting_;
    std::map<std::string, int64_t> running_;  // bytes by address
    size_t missing_ = 0;
    int64_t film_size_ = 0;
    int64_t finished_size_ = 0;
    bool is_downloading_ = false;
    int64_t round_ = 0;  // what was asked before the latest start doesn't count
    DownloadSpeed speed_;
};

}  // namespace game
