#pragma once

#include <cstdint>
#include <map>

namespace game {

// A sound that is heard once its shot has arrived.
class SoundHit {
  public:
    SoundHit(int32_t target_smid, int32_t sound_id, int32_t need_time);  // ms

    void OnUpdate();
    void Clear() { is_enable_ = false; }

    int32_t target_smid() const { return target_smid_; }
    int32_t sound_id() const { return sound_id_; }
    bool is_enable() const { return is_enable_; }  // it is still to come

  private:
    int32_t target_smid_, sound_id_;
    int64_t arrives_at_;  // ms
    bool is_enable_ = true;
};

// Of what hits the same target at once, only so many are heard.
class SoundInlucdeCount {
  public:
    explicit SoundInlucdeCount(int32_t max_count) : max_count_(max_count) {}

    // Whether one more may begin. It counts until it is removed.
    bool CheckCanMakeSoundAdd(int32_t target_smid);
    void RemoveOnce(int32_t target_smid);
    void Clear() { counts_.clear(); }

  private:
    int32_t max_count_;
    std::map<int32_t, int32_t> counts_;  // by target
};

}  // namespace game
