#pragma once

#include <atomic>
#include <bit>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/cell.h"
#include "engine/core/deferred_free.h"

namespace tolvi {

// A hash table that threads share. Writers lock one stripe of it. Lookups take no lock and answer with the
// value itself, so that a record is read and changed where it stands; fields that threads share are Cells.
//
// What a lookup found stays valid until the thread rests (see DeferredFree). But nobody else sees it any more
// once its entry is removed or replaced, so look it up again for each use.
template <class TKey, class TValue>
class ConcurrentRefDictionary {
  public:
    using KeyView = std::conditional_t<std::same_as<TKey, std::string>, std::string_view, TKey>;

    ConcurrentRefDictionary() = default;
    ConcurrentRefDictionary(const ConcurrentRefDictionary&) = delete;
    ConcurrentRefDictionary& operator=(const ConcurrentRefDictionary&) = delete;

    // Null when the key is absent.
    TValue* TryGetRefValue(KeyView key) const {
        engine::DeferredFree::Hold();
        const uint64_t hash = HashOf(key);
        const Slot* slot = StripeOf(hash).table.load(std::memory_order_acquire)->Find(key, hash);
        return slot ? slot->value.load(std::memory_order_acquire) : nullptr;
    }
    bool ContainsKey(KeyView key) const { return TryGetRefValue(key) != nullptr; }

    // Answers whether the key was absent. A value that is there stays.
    bool TryAdd(KeyView key, const TValue& value) { return Store<false>(key, value); }
    // Answers whether the key was absent. A value that is there is replaced.
    bool TrySet(KeyView key, const TValue& value) { return Store<true>(key, value); }

    // Answers whether the key was there.
    bool TryRemove(KeyView key) {
        const uint64_t hash = HashOf(key);
        Stripe& stripe = StripeOf(hash);
        const std::lock_guard lock(stripe.mutex);
        Slot* slot = stripe.Current().Find(key, hash);
        if (!slot || !slot->value) return false;
        engine::DeferredFree::Free(slot->value.exchange(nullptr));
        --count_;
        return true;
    }

    void Clear() {
        for (Stripe& stripe : stripes_) {
            const std::lock_guard lock(stripe.mutex);
            count_ -= stripe.Current().CountValues();
            stripe.Replace(std::make_unique<Table>(least_slots));
        }
    }

    int Count() const { return count_.load(std::memory_order_relaxed); }

  private:
    // Once taken, a slot keeps its key for as long as its table is in use; the value comes and goes.
    struct Slot {
        std::atomic<bool> taken{false};
        TKey key{};
        std::atomic<TValue*> value{nullptr};
    };

    static constexpr size_t least_slots = 4;

    // A key stands in the first slot that was free at the place of its hash or behind it.
    struct Table {
        explicit Table(size_t count) : mask(count - 1), slots(new Slot[count]) {}
        ~Table() {
            if (!owns_values) return;
            for (size_t i = 0; i <= mask; ++i) delete slots[i].value.load();
        }

        Slot* Find(KeyView key, uint64_t hash) const {
            for (size_t i = hash >> 32;; ++i) {
                Slot& slot = slots[i & mask];
                if (!slot.taken.load(std::memory_order_acquire)) return nullptr;
                if (slot.key == key) return &slot;
            }
        }
        // Writers only. The key is absent.
        void Add(KeyView key, uint64_t hash, TValue* value) {
            size_t i = hash >> 32;
            while (slots[i & mask].taken) ++i;
            Slot& slot = slots[i & mask];
            slot.key = TKey(key);
            slot.value = value;
            slot.taken.store(true, std::memory_order_release);
            ++taken;
        }
        int CountValues() const {
            int count = 0;
            for (size_t i = 0; i <= mask; ++i) count += slots[i].value != nullptr;
            return count;
        }

        const size_t mask;
        const std::unique_ptr<Slot[]> slots;
        size_t taken = 0;
        bool owns_values = true;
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
        // Makes room for another key: a third of the slots stays free, so that searches end soon.
        void MakeRoom() {
            Table& old = Current();
            if ((old.taken + 1) * 3 <= (old.mask + 1) * 2) return;
            auto next =
                std::make_unique<Table>(std::bit_ceil(2 * static_cast<size_t>(old.CountValues()) + 2));
            for (size_t i = 0; i <= old.mask; ++i) {
                const Slot& slot = old.slots[i];
                if (slot.value) next->Add(slot.key, HashOf(slot.key), slot.value);
            }
            old.owns_values = false;
            Replace(std::move(next));
        }
    };

    // Spreads keys that follow a pattern. The upper four bits choose the stripe, those from 32 on the slot.
    static uint64_t HashOf(KeyView key) { return std::hash<KeyView>()(key) * 0x9E3779B97F4A7C15u; }
    const Stripe& StripeOf(uint64_t hash) const { return stripes_[hash >> 60]; }
    Stripe& StripeOf(uint64_t hash) { return stripes_[hash >> 60]; }

    template <bool replace>
    bool Store(KeyView key, const TValue& value) {
        const uint64_t hash = HashOf(key);
        Stripe& stripe = StripeOf(hash);
        const std::lock_guard lock(stripe.mutex);
        Slot* slot = stripe.Current().Find(key, hash);
        if (TValue* present = slot ? slot->value.load() : nullptr) {
            if constexpr (replace && is_cell<TValue>) {
                *present = value;
            } else if constexpr (replace) {
                engine::DeferredFree::Free(slot->value.exchange(new TValue(value)));
            }
            return false;
        }
        if (slot) {
            slot->value = new TValue(value);
        } else {
            stripe.MakeRoom();
            stripe.Current().Add(key, hash, new TValue(value));
        }
        ++count_;
        return true;
    }

    Stripe stripes_[16];
    std::atomic<int> count_{0};
};

}  // namespace tolvi
