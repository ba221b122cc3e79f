#pragma once

#include <atomic>
#include <bit>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/cell.h"
#include "engine/core/deferred_free.h"
#include "engine/core/pool.h"

namespace tolvi {

namespace detail {

// Numbers in a row end up far from one another: this multiplies by the golden ratio.
inline uint64_t HashKey(std::integral auto key) {
    return static_cast<uint64_t>(key) * 0x9E3779B97F4A7C15u;
}

// Eight characters at a time, the last ones perhaps twice.
inline uint64_t HashKey(std::string_view key) {
    const auto mix = [](uint64_t hash, uint64_t word) {
        __extension__ using Wide = unsigned __int128;
        const Wide product = Wide{hash ^ word} * 0x9E3779B97F4A7C15u;
        return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
    };
    const auto word_at = [](const char* characters) {
        uint64_t word;
        std::memcpy(&word, characters, sizeof word);
        return word;
    };
    uint64_t hash = key.size();
    if (key.size() < 8) {
        for (const char character : key) hash = hash << 8 | static_cast<uint8_t>(character);
        return mix(hash, 0);
    }
    const char* const last = key.data() + key.size() - 8;
    for (const char* at = key.data(); at < last; at += 8) hash = mix(hash, word_at(at));
    return mix(hash, word_at(last));
}

}  // namespace detail

// A hash table that threads share. Writers lock one stripe of it. Lookups take no lock and answer with the
// value itself, so that a record is read and changed where it stands; fields that threads share are Cells.
//
// What a lookup found stays valid until the thread rests (see DeferredFree). But nobody else sees it any more
// once its entry is removed or replaced, so look it up again for each use.
template <class TKey, class TValue>
class ConcurrentRefDictionary {
  public:
    using KeyView = std::conditional_t<std::convertible_to<TKey, std::string_view>, std::string_view, TKey>;

    ConcurrentRefDictionary() = default;
    ConcurrentRefDictionary(const ConcurrentRefDictionary&) = delete;
    ConcurrentRefDictionary& operator=(const ConcurrentRefDictionary&) = delete;

    // Null when the key is absent.
    TValue* TryGetRefValue(KeyView key) const {
        engine::DeferredFree::Hold();
        const uint64_t hash = detail::HashKey(key);
        Entry* entry = StripeOf(hash).table.load(std::memory_order_acquire)->Find(key, hash).entry;
        return entry ? &entry->value : nullptr;
    }
    bool ContainsKey(KeyView key) const { return TryGetRefValue(key) != nullptr; }

    // Answers whether the key was absent. A value that is there stays.
    bool TryAdd(KeyView key, const TValue& value) { return Store<false>(key, value); }
    // Answers whether the key was absent. A value that is there is replaced; a Cell is changed in place.
    bool TrySet(KeyView key, const TValue& value) { return Store<true>(key, value); }

    // Answers whether the key was there.
    bool TryRemove(KeyView key) {
        const uint64_t hash = detail::HashKey(key);
        Stripe& stripe = StripeOf(hash);
        const std::lock_guard lock(stripe.mutex);
        const Place place = stripe.Current().Find(key, hash);
        if (!place.entry) return false;
        place.slot->entry = nullptr;
        engine::DeferredFree::Free(place.entry);
        --count_;
        return true;
    }

    void Clear() {
        for (Stripe& stripe : stripes_) {
            const std::lock_guard lock(stripe.mutex);
            count_ -= stripe.Current().CountEntries();
            stripe.Replace(std::make_unique<Table>(least_slots));
        }
    }

    int Count() const { return count_.load(std::memory_order_relaxed); }

  private:
    struct Entry : engine::Pooled {
        Entry(KeyView entry_key, const TValue& entry_value) : key(entry_key), value(entry_value) {}

        const TKey key;
        TValue value;
    };
    // Free, taken, or given up until its table is replaced.
    struct Slot {
        std::atomic<uint32_t> mark{0};  // 0: free, else half of the key's hash, so that few keys are compared
        std::atomic<Entry*> entry{nullptr};
    };
    struct Place {
        Slot* slot = nullptr;
        Entry* entry = nullptr;
    };

    static constexpr size_t least_slots = 4;

    // An entry stands in the first slot that was free at the place of its hash or behind it.
    struct Table : engine::Pooled {
        explicit Table(size_t count) : mask(count - 1), shift(64 - std::bit_width(mask)), slots(count) {}
        ~Table() {
            if (!owns_entries) return;
            for (size_t i = 0; i <= mask; ++i) delete slots[i].entry.load();
        }

        Place Find(KeyView key, uint64_t hash) {
            for (size_t i = HomeOf(hash);; ++i) {
                Slot& slot = slots[i & mask];
                const uint32_t mark = slot.mark.load(std::memory_order_acquire);
                if (mark == MarkOf(hash)) {
                    Entry* entry = slot.entry.load(std::memory_order_acquire);
                    if (entry && entry->key == key) return {&slot, entry};
                }
                if (mark == 0) return {};
            }
        }
        // Writers only.
        void Add(Entry* entry, uint64_t hash) {
            size_t i = HomeOf(hash);
            while (slots[i & mask].mark) ++i;
            slots[i & mask].entry = entry;
            slots[i & mask].mark.store(MarkOf(hash), std::memory_order_release);
            ++taken;
        }
        size_t HomeOf(uint64_t hash) const { return hash << 4 >> shift; }
        int CountEntries() const {
            int count = 0;
            for (size_t i = 0; i <= mask; ++i) count += slots[i].entry != nullptr;
            return count;
        }

        const size_t mask;
        const int shift;
        engine::PoolVector<Slot> slots;
        size_t taken = 0;
        bool owns_entries = true;
    };

    struct Stripe {
        std::mutex mutex;
        std::atomic<Table*> table{new Table(least_slots)};

        ~Stripe() { engine::DeferredFree::Free(table.load()); }

        // Writers only.
        Table& Current() { return *table.load(std::memory_order_relaxed); }
        void Replace(std::unique_ptr<Table> next) {
            engine::DeferredFree::Free(table.exchange(next.release(), std::memory_order_acq_rel));
        }
        // For one more entry. A third of the slots stays free, so that searches end soon.
        void MakeRoom() {
            Table& old = Current();
            if ((old.taken + 1) * 3 <= (old.mask + 1) * 2) return;
            auto next =
                std::make_unique<Table>(std::bit_ceil(2 * static_cast<size_t>(old.CountEntries()) + 2));
            for (size_t i = 0; i <= old.mask; ++i) {
                if (Entry* entry = old.slots[i].entry) next->Add(entry, detail::HashKey(KeyView(entry->key)));
            }
            old.owns_entries = false;
            Replace(std::move(next));
        }
    };

    // Of a hash, the first four bits choose the stripe and the next ones the slot.
    static uint32_t MarkOf(uint64_t hash) { return static_cast<uint32_t>(hash >> 16) | 1; }
    const Stripe& StripeOf(uint64_t hash) const { return stripes_[hash >> 60]; }
    Stripe& StripeOf(uint64_t hash) { return stripes_[hash >> 60]; }

    template <bool replace>
    bool Store(KeyView key, const TValue& value) {
        const uint64_t hash = detail::HashKey(key);
        Stripe& stripe = StripeOf(hash);
        const std::lock_guard lock(stripe.mutex);
        const Place place = stripe.Current().Find(key, hash);
        if (!place.entry) {
            stripe.MakeRoom();
            stripe.Current().Add(new Entry(key, value), hash);
            ++count_;
            return true;
        }
        if constexpr (replace && is_cell<TValue>) {
            place.entry->value = value;
        } else if constexpr (replace) {
            place.slot->entry = new Entry(key, value);
            engine::DeferredFree::Free(place.entry);
        }
        return false;
    }

    Stripe stripes_[16];
    std::atomic<int> count_{0};
};

}  // namespace tolvi
