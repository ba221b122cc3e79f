#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <typeinfo>
#include <utility>

#include "engine/core/ref.h"

namespace tolvi {

// What all rows have in common: counted ownership of a record of any type.
class RowOwner {
  public:
    RowOwner() = default;
    RowOwner(const RowOwner& other) noexcept : made_(other.made_) {
        if (made_) made_->owners.fetch_add(1, std::memory_order_relaxed);
    }
    RowOwner(RowOwner&& other) noexcept : made_(std::exchange(other.made_, nullptr)) {}
    RowOwner& operator=(RowOwner other) noexcept {
        std::swap(made_, other.made_);
        return *this;
    }
    ~RowOwner() {
        if (made_) Release();
    }

  protected:
    struct Made {
        explicit Made(void (*destroy)(Made*)) : destroy(destroy) {}
        std::atomic<uint32_t> owners{1};
        void (*destroy)(Made*);
    };
    explicit RowOwner(Made* made) : made_(made) {}

    Made* made_ = nullptr;

  private:
    void Release() noexcept;
};

// A record that may be absent, as those of the config tables. It never changes once it is filled, so copies
// share it, on any thread. T may be incomplete where a Row is only declared, copied or destroyed.
//
//     Row<HeroVO> hero;
//     hero.Create().id = 7;
//     if (hero) Show(hero->id);  // reading an absent one throws, it never crashes
template <class T>
class Row : public RowOwner {
  public:
    Row() = default;
    Row(std::nullptr_t) {}

    // Makes this a new record and answers it, to be filled before anybody else sees it.
    T& Create() {
        auto* made = new MadeRecord;
        *this = Row(made);
        return made->record;
    }

    const T* Get() const { return made_ ? &static_cast<const MadeRecord*>(made_)->record : nullptr; }
    explicit operator bool() const { return made_ != nullptr; }
    const T& operator*() const {
        if (!made_) engine::ThrowNullReference(typeid(T));
        return static_cast<const MadeRecord*>(made_)->record;
    }
    const T* operator->() const { return &**this; }

    // Absent rows are equal; present ones when their records are.
    bool operator==(const Row& other) const {
        return made_ == other.made_ || (made_ && other.made_ && **this == *other);
    }

  private:
    struct MadeRecord : Made {
        MadeRecord() : Made([](Made* made) { delete static_cast<MadeRecord*>(made); }) {}
        T record;
    };
    explicit Row(MadeRecord* made) : RowOwner(made) {}
};

}  // namespace tolvi
