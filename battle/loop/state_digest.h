#pragma once

#include <concepts>
#include <cstdint>
#include <string_view>

#include "base/cell.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

namespace game {

// One number for all that decides a battle, to compare two runs of it in tests. It is never sent. A manager
// takes part with `void AddTo(StateDigest& digest) const`, in an order that every client shares.
class StateDigest {
  public:
    template <std::integral Integer>
    void Add(Integer value) {
        Mix(static_cast<uint64_t>(value));
    }
    template <class Enum>
    requires std::is_enum_v<Enum>
    void Add(Enum value) { Mix(static_cast<uint64_t>(value)); }
    void Add(engine::Fixed value) { Mix(static_cast<uint64_t>(value.Raw())); }
    void Add(engine::FixedVec2 value) { AddAll(value.x, value.y); }
    void Add(engine::FixedVec3 value) { AddAll(value.x, value.y, value.z); }
    void Add(const engine::BigInt& value);
    void Add(std::string_view text);
    template <class T>
    void Add(const tolvi::Cell<T>& cell) {
        Add(cell.Get());
    }
    template <class... Values>
    void AddAll(const Values&... values) {
        (Add(values), ...);
    }
    // A list counts with its length. Of items that are more than a number, `add` adds what decides.
    template <class List, class AddItem>
    void AddList(const List& list, const AddItem& add) {
        uint64_t count = 0;
        for (const auto& item : list) {
            add(item);
            ++count;
        }
        Mix(count);
    }
    template <class List>
    void AddList(const List& list) {
        AddList(list, [this](const auto& item) { this->Add(item); });
    }

    uint64_t Value() const { return value_; }

  private:
    void Mix(uint64_t word) {
        value_ = (value_ ^ word) * 0x9E3779B97F4A7C15u;
        value_ ^= value_ >> 32;
    }

    uint64_t value_ = 0xCBF29CE484222325u;
};

}  // namespace game
