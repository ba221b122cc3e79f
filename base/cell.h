#pragma once

#include <atomic>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <type_traits>
#include <utility>

#include "engine/core/pool.h"
#include "engine/math/big_int.h"

namespace tolvi {

namespace detail {

// A plain value as words, so that threads may touch it at the same time. A vector is read number by number.
template <class T>
class PlainCell {
  public:
    explicit PlainCell(const T& value) { Store(value); }

    T Load() const {
        T value;
        LoadWords(reinterpret_cast<std::byte*>(&value), std::make_index_sequence<count>());
        return value;
    }
    void Store(const T& value) {
        StoreWords(reinterpret_cast<const std::byte*>(&value), std::make_index_sequence<count>());
    }

  private:
    // Words as large as the numbers inside, so that none is ever read in halves.
    using SmallWord = std::conditional_t<alignof(T) == 2, uint16_t, uint8_t>;
    using Word = std::conditional_t<alignof(T) == 8, uint64_t,
                                    std::conditional_t<alignof(T) == 4, uint32_t, SmallWord>>;
    static constexpr size_t size = sizeof(Word);
    static constexpr size_t count = sizeof(T) / size;

    template <size_t... i>
    void LoadWords(std::byte* to, std::index_sequence<i...>) const {
        const Word words[] = {words_[i].load(std::memory_order_relaxed)...};
        (std::memcpy(to + i * size, &words[i], size), ...);
    }
    template <size_t... i>
    void StoreWords(const std::byte* from, std::index_sequence<i...>) {
        Word words[count];
        (std::memcpy(&words[i], from + i * size, size), ...);
        (words_[i].store(words[i], std::memory_order_relaxed), ...);
    }

    std::atomic<Word> words_[count];
};

// Nearly all values fit into 64 bits and are read as one word.
class BigIntCell {
  public:
    explicit BigIntCell(const engine::BigInt& value) { Store(value); }
    ~BigIntCell() { delete large_.load(std::memory_order_relaxed); }

    engine::BigInt Load() const {
        if (large_.load(std::memory_order_acquire)) return LoadLarge();
        return small_.load(std::memory_order_relaxed);
    }
    void Store(const engine::BigInt& value) {
        if (value.FitsLong() && !large_.load(std::memory_order_relaxed)) {
            small_.store(value.ToLong(), std::memory_order_relaxed);
        } else {
            StoreLarge(value);
        }
    }

  private:
    struct Large : engine::Pooled {
        explicit Large(const engine::BigInt& number) : value(number) {}
        const engine::BigInt value;
    };

    engine::BigInt LoadLarge() const;
    void StoreLarge(const engine::BigInt& value);

    std::atomic<int64_t> small_{0};
    std::atomic<const Large*> large_{nullptr};  // counts as long as there is one
};

}  // namespace detail

// A field of a record that one thread changes in place while others read it. It looks like a plain field:
//
//     struct Health { Cell<BigInt> hp; Cell<Fixed> armor; };
//     health->hp -= damage;
//
// For numbers, flags, enumerations, vectors of numbers and big integers. When two threads change it at once,
// one of the changes may be lost. Texts and lists cross threads as immutable values.
template <class T>
class Cell {
    static constexpr bool is_big = std::same_as<T, engine::BigInt>;
    static_assert(is_big || std::is_trivially_copyable_v<T>,
                  "texts and lists cross threads as immutable values");

  public:
    Cell() : value_(T()) {}
    template <std::convertible_to<T> U = T>
    Cell(const U& value) : value_(static_cast<T>(value)) {}
    Cell(const Cell& other) : value_(other.Get()) {}

    T Get() const { return value_.Load(); }
    operator T() const { return value_.Load(); }

    template <std::convertible_to<T> U = T>
    Cell& operator=(const U& value) {
        value_.Store(static_cast<T>(value));
        return *this;
    }
    Cell& operator=(const Cell& other) { return *this = other.Get(); }

    template <class U>
    Cell& operator+=(const U& other) {
        return *this = static_cast<T>(Get() + other);
    }
    template <class U>
    Cell& operator-=(const U& other) {
        return *this = static_cast<T>(Get() - other);
    }

    // position->x: a part of what is there now.
    struct Copy {
        T value;
        const T* operator->() const { return &value; }
    };
    Copy operator->() const { return {Get()}; }

  private:
    std::conditional_t<is_big, detail::BigIntCell, detail::PlainCell<T>> value_;
};

template <class T>
inline constexpr bool is_cell = false;
template <class T>
inline constexpr bool is_cell<Cell<T>> = true;

namespace detail {

template <class T>
const T& WithoutCell(const T& value) {
    return value;
}
template <class T>
T WithoutCell(const Cell<T>& cell) {
    return cell.Get();
}

// Built-in types convert by themselves where an operator needs them, classes do not.
template <class A, class B>
concept HasCellOfClass = (is_cell<A> && std::is_class_v<decltype(WithoutCell(std::declval<A>()))>) ||
                         (is_cell<B> && std::is_class_v<decltype(WithoutCell(std::declval<B>()))>);

}  // namespace detail

template <class A, class B>
requires detail::HasCellOfClass<A, B>
auto operator+(const A& a, const B& b) {
    return detail::WithoutCell(a) + detail::WithoutCell(b);
}
template <class A, class B>
requires detail::HasCellOfClass<A, B>
auto operator-(const A& a, const B& b) {
    return detail::WithoutCell(a) - detail::WithoutCell(b);
}
template <class A, class B>
requires detail::HasCellOfClass<A, B>
auto operator*(const A& a, const B& b) {
    return detail::WithoutCell(a) * detail::WithoutCell(b);
}
template <class A, class B>
requires detail::HasCellOfClass<A, B>
auto operator/(const A& a, const B& b) {
    return detail::WithoutCell(a) / detail::WithoutCell(b);
}
template <class A, class B>
requires detail::HasCellOfClass<A, B>
bool operator==(const A& a, const B& b) {
    return detail::WithoutCell(a) == detail::WithoutCell(b);
}
template <class A, class B>
requires detail::HasCellOfClass<A, B>
auto operator<=>(const A& a, const B& b) {
    return detail::WithoutCell(a) <=> detail::WithoutCell(b);
}

}  // namespace tolvi
