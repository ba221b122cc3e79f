/*
 * Stores numbers that triggers write down, in one table by trigger and memory id and another by a
 * single id. A read that finds nothing goes on to the memory below, while writes and Clear touch
 * this layer alone.
 */
#include "battle/triggers/trigger_pipeline_cache.h"

namespace game {

namespace {

int64_t MemoryKey(int32_t trigger_smid, int32_t memory_id) {
    // Trigger 2 with memory 109 gives 2 * 2^32 + 109 = 8589934701. Without the unsigned cast, a
    // negative memory_id would overwrite the trigger's half with ones.
    return int64_t{trigger_smid} << 32 | static_cast<uint32_t>(memory_id);
}

}  // namespace

bool TriggerMemory::TryGetMemoryStorage(int32_t trigger_smid, int32_t memory_id, engine::Fixed& value) const {
    const auto* stored = memory_storage_.TryGetRefValue(MemoryKey(trigger_smid, memory_id));
    if (!stored && below_) return below_->TryGetMemoryStorage(trigger_smid, memory_id, value);
    value = stored ? stored->Get() : 0;
    return stored != nullptr;
}

void TriggerMemory::SetMemoryStorage(int32_t trigger_smid, int32_t memory_id, engine::Fixed value) {
    memory_storage_.TrySet(MemoryKey(trigger_smid, memory_id), value);
}

bool TriggerMemory::TryGetGlobalMemoryStorage(int32_t smid, int32_t& value) const {
    const auto* stored = global_cache_int_.TryGetRefValue(smid);
    if (!stored && below_) return below_->TryGetGlobalMemoryStorage(smid, value);
    value = stored ? stored->Get() : 0;
    return stored != nullptr;
}

void TriggerMemory::SetGlobalMemoryStorage(int32_t smid, int32_t value) {
    global_cache_int_.TrySet(smid, value);
}

void TriggerMemory::Clear() {
    memory_storage_.Clear();
    global_cache_int_.Clear();
}

}  // namespace game
