#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "app/assets/asset_bundle_handles.h"
#include "app/assets/image_download_manager.h"
#include "base/ordered_map.h"
#include "base/singleton.h"

namespace game {

// An entry of the loading table's `download`, or all published pictures.
struct DownloadVO {
    std::string url;                    // its label
    int64_t need_size = 0;              // bytes, when it was first looked at
    int64_t download_size = 0;          // of them on the device
    int64_t current_download_size = 0;  // of them on their way
    bool is_download_finish = false;
    bool is_asset_bundle = true;

    int64_t Done() const { return download_size + current_download_size; }
    void SetMissing(int64_t size) {
        download_size = std::max<int64_t>(need_size - size, 0);
        current_download_size = 0;
    }
};

// Fetches what nobody waits for, one entry after the other, while the game goes on: in the lobby, and on
// mobile data only if the player wants it. After one that can't be had all others wait, too, until the player
// goes on with them, asks for something, or comes back from a battle; only pictures are tried again by
// themselves. Main thread only.
class AssetBundleDownloadDataManager : public tolvi::Singleton<AssetBundleDownloadDataManager> {
  public:
    static constexpr std::string_view IMAGE_URL = "image";  // the label of the pictures

    // Looks for what is missing, and begins. Once; later calls do nothing.
    void Init();
    // In each frame. Battles have the connection for themselves.
    void Update(bool is_in_lobby);
    // With the game.
    void Clear();

    // ---- steering
    void SetPauseDownload(bool pause);
    bool GetPauseDownload() const { return is_pause_download_; }
    void DownloadTop(const std::string& label);
    // One asset, or a whole entry, before all others. `label` is the entry that it belongs to.
    void DownloadBundle(const std::string& url, const std::string& label);
    // The bundle that was to come first is no longer wanted.
    void BundleStop();
    // Some of what was there is gone.
    void FindMissing();
    // True once after a full disk has paused them.
    bool TakeLackOfSpace() { return std::exchange(lacks_space_, false); }

    // ---- what there is
    // Whether nothing of it is missing: of an entry, or of one asset.
    bool IsDownloadFile(const std::string& key, int64_t& size) const;
    bool GetIsDownloadStop() const { return !running_; }
    bool GetIsDownloading(std::string_view url) const { return running_ && running_->url == url; }
    bool IsNeedDownloadFiles() const { return running_ || !queue_.empty(); }
    // Null for one that was never missing.
    const DownloadVO* TryGetDownloadVO(const std::string& label) const { return entries_.Find(label); }
    // The one that runs, then those that wait.
    std::deque<std::string> GetDownloadList() const;
    // Bytes of all that was missing at first.
    int64_t TotalDownloadSize() const;
    int64_t GetCurrentDownloadSize() const;
    float DownloadProgress() const;  // 0 to 1

    // The player doesn't want to be warned of mobile data again.
    bool is_download_network_tip = false;
    bool is_download_center_network_tip = false;

  private:
    struct DownloadBundleInstance {
        std::string url, label;
    };

    void CheckDownloadBundle();
    void CheckImageDownload();
    void GoOn();
    void CheckStartDownload();
    void DoDownload();
    bool EndForLackOfSpace(int64_t size);
    void DownloadSizeUpdate();
    void DownloadStop();
    void DownloadFinishCallBack(bool has_come);

    bool is_init_ = false;
    bool is_pause_download_ = false;
    bool lacks_space_ = false;
    bool is_in_lobby_ = true;
    int failures_ = 0;     // one after the other: each makes the pause of pictures longer
    double next_try_ = 0;  // not earlier
    tolvi::OrderedMap<std::string, DownloadVO> entries_;
    std::deque<std::string> queue_;  // of labels
    std::optional<DownloadBundleInstance> running_;
    std::shared_ptr<AssetBundleDownloadHandle> handle_;
    ImageDownloadManager images_;
};

}  // namespace game
