#include "app/services/sound_hit.h"

#include "app/services/sound_play_manager.h"
#include "base/utils.h"

namespace game {

SoundHit::SoundHit(int32_t target_smid, int32_t sound_id, int32_t need_time)
    : target_smid_(target_smid),
      sound_id_(sound_id),
      arrives_at_(tolvi::Utils::GetCurrentMillisecond() + need_time) {}

void SoundHit::OnUpdate() {
    if (!is_enable_ || tolvi::Utils::GetCurrentMillisecond() < arrives_at_) return;
    is_enable_ = false;
    SoundPlayManager::Instance().PlaySound(sound_id_);
}

bool SoundInlucdeCount::CheckCanMakeSoundAdd(int32_t target_smid) {
    int32_t& count = counts_[target_smid];
    // One more than the limit.
    if (count > max_count_) return false;
    ++count;
    return true;
}

void SoundInlucdeCount::RemoveOnce(int32_t target_smid) {
    const auto found = counts_.find(target_smid);
    if (found != counts_.end() && --found->second <= 0) counts_.erase(found);
}

}  // namespace game
