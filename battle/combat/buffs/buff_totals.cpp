#include "battle/combat/buffs/buff_totals.h"

#include <algorithm>

#include "battle/combat/unit_events.h"
#include "battle/loop/show.h"

namespace game {

using engine::Fixed;

void BuffTotal::Add(const BuffV2Edge& edge) {
    const Fixed value = edge.BuffValue();
    if (value == Fixed::lowest) return;
    has_any_ = true;
    if (edge.OverrideID == -1) {
        sum_ += value;
    } else if (const auto [largest, is_first] = largest_.try_emplace(edge.OverrideID, value); !is_first) {
        largest->second = std::max(largest->second, value);
    }
}

bool BuffTotal::Get(Fixed& value) const {
    value = sum_;
    for (const auto& [override_id, largest] : largest_) value += largest;
    return has_any_;
}

void BuffTotals::Add(const std::shared_ptr<BuffV2Edge>& edge) {
    edges_[KeyOf(edge->target, edge->type)].push_back(edge);
    Update(*edge);
}

void BuffTotals::Remove(const BuffV2Edge& edge) {
    const auto list = edges_.find(KeyOf(edge.target, edge.type));
    if (list == edges_.end()) return;
    std::erase_if(list->second, [&](const auto& present) { return present.get() == &edge; });
    Update(edge);
    if (list->second.empty()) edges_.erase(list);
}

void BuffTotals::Update(const BuffV2Edge& edge) {
    const uint64_t key = KeyOf(edge.target, edge.type);
    BuffTotal total;
    for (const auto& present : edges_[key]) total.Add(*present);
    if (Fixed value; total.Get(value)) {
        values_.TrySet(key, value);
    } else {
        values_.TryRemove(key);
    }
    const auto& changed = EVENT_DEFINE::GAME_EVENT_UPDATE_BUFF_CACHE;
    if (changed.IsHeard()) Show(changed, edge.target, static_cast<int32_t>(edge.type));
}

bool BuffTotals::TryGetValue(int32_t target, TriggerBuffType type, Fixed& value) const {
    const tolvi::Cell<Fixed>* found = values_.TryGetRefValue(KeyOf(target, type));
    value = found ? found->Get() : Fixed();
    return found != nullptr;
}

void BuffTotals::Clear() {
    edges_.clear();
    values_.Clear();
}

void BuffTotals::AddTo(StateDigest& digest) const {
    std::map<uint64_t, Fixed> sorted;
    for (const auto& [key, edges] : edges_) {
        if (const tolvi::Cell<Fixed>* value = values_.TryGetRefValue(key)) sorted[key] = *value;
    }
    for (const auto& [key, value] : sorted) digest.AddAll(key, value);
}

}  // namespace game
