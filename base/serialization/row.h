#pragma once

#include <atomic>
#include <cstddef>
#include <new>
#include <typeinfo>
#include <utility>
#include <vector>

#include "base/ordered_set.h"
#include "engine/core/ref.h"

// Rows are records that may be absent: the config tables are made of them. They never change once they are
// filled, so copies share them, on any thread, and a plain pointer to one is good for as long as its table
// lives. Using an absent row throws, it never crashes. T may be incomplete where these are only declared.
namespace tolvi {

// A row of any type. Hundreds of record types would make the compiler write all this again and again.
class AnyRow {
  public:
    struct Type {
        size_t size;
        void (*construct)(void* record);
        void (*destroy)(void* record);
    };

    AnyRow() = default;
    AnyRow(const AnyRow& other) noexcept;
    AnyRow(AnyRow&& other) noexcept : made_(std::exchange(other.made_, nullptr)) {}
    AnyRow& operator=(AnyRow other) noexcept {
        std::swap(made_, other.made_);
        return *this;
    }
    ~AnyRow() {
        if (made_) Release();
    }

    // Makes this a new record and answers it, to be filled before anybody else sees it.
    void* Create(const Type& type);
    // Null when absent.
    const void* Find() const { return made_ ? made_ + 1 : nullptr; }

  private:
    // The record lies behind it.
    struct alignas(16) Made {
        std::atomic<uint32_t> owners{1};
        const Type* type;
    };

    void Release() noexcept;

    Made* made_ = nullptr;
};

using AnyRows = std::vector<AnyRow>;

// Absent rows are equal; present ones when their records are.
bool AreEqual(const AnyRow& a, const AnyRow& b, bool (*equal)(const void*, const void*));
bool AreEqual(const AnyRows& a, const AnyRows& b, bool (*equal)(const void*, const void*));

template <class T>
struct RowOf {
    static void Construct(void* record) {
        static_assert(alignof(T) <= 16);
        new (record) T();
    }
    static void Destroy(void* record) { static_cast<T*>(record)->~T(); }
    static bool Equal(const void* a, const void* b) {
        return *static_cast<const T*>(a) == *static_cast<const T*>(b);
    }
    static constexpr AnyRow::Type type{sizeof(T), Construct, Destroy};

    static const T& Get(const void* record) {
        if (!record) engine::ThrowNullReference(typeid(T));
        return *static_cast<const T*>(record);
    }
};

// One row:
//
//     Row<HeroVO> hero;
//     hero.Create().id = 7;
//     if (hero) Show(hero->id);
template <class T>
class Row {
  public:
    Row() = default;
    Row(std::nullptr_t) {}

    T& Create() { return *static_cast<T*>(row_.Create(RowOf<T>::type)); }

    explicit operator bool() const { return row_.Find() != nullptr; }
    const T* Get() const { return static_cast<const T*>(row_.Find()); }
    const T& operator*() const { return RowOf<T>::Get(row_.Find()); }
    const T* operator->() const { return &**this; }

    bool operator==(const Row& other) const { return AreEqual(row_, other.row_, RowOf<T>::Equal); }

    // For code that does not know T.
    AnyRow& Any() { return row_; }
    const AnyRow& Any() const { return row_; }

  private:
    AnyRow row_;
};

// A list of rows. Loops leave out those that are absent:
//
//     for (const HeroVO& hero : heroes) Show(hero.id);
template <class T>
class Rows {
  public:
    class Iterator {
      public:
        Iterator(const AnyRow* row, const AnyRow* end) : row_(row), end_(end) { PassAbsent(); }
        const T& operator*() const { return RowOf<T>::Get(row_->Find()); }
        Iterator& operator++() {
            ++row_;
            PassAbsent();
            return *this;
        }
        bool operator==(const Iterator&) const = default;

      private:
        void PassAbsent() {
            while (row_ != end_ && !row_->Find()) ++row_;
        }

        const AnyRow* row_;
        const AnyRow* end_;
    };

    size_t Count() const { return rows_.size(); }
    bool Empty() const { return rows_.empty(); }
    // Null when it is absent, or past the end.
    const T* Find(size_t at) const {
        return at < rows_.size() ? static_cast<const T*>(rows_[at].Find()) : nullptr;
    }
    const T& operator[](size_t at) const { return RowOf<T>::Get(Find(at)); }
    Iterator begin() const { return Iterator(rows_.data(), rows_.data() + rows_.size()); }
    Iterator end() const { return Iterator(rows_.data() + rows_.size(), rows_.data() + rows_.size()); }

    // Adds a new record and answers it, to be filled before anybody else sees it.
    T& Add() { return *static_cast<T*>(rows_.emplace_back().Create(RowOf<T>::type)); }
    void AddAbsent() { rows_.emplace_back(); }

    bool operator==(const Rows& other) const { return AreEqual(rows_, other.rows_, RowOf<T>::Equal); }

    // For code that does not know T.
    AnyRows& Any() { return rows_; }
    const AnyRows& Any() const { return rows_; }

  private:
    AnyRows rows_;
};

// Rows by a number or a name, in the order of adding. Loops leave out those that are absent:
//
//     if (const HeroVO* hero = heroes.Find(id)) Show(hero->id);
//     for (const auto& [id, hero] : heroes) Show(hero.id);
template <class K, class T>
class RowMap {
  public:
    using Wanted = typename OrderedSet<K>::Wanted;

    struct Entry {
        const K& key;
        const T& row;
    };
    class Iterator {
      public:
        Iterator(const RowMap* map, size_t at) : map_(map), at_(at) { PassAbsent(); }
        Entry operator*() const { return {map_->keys_.Items()[at_], RowOf<T>::Get(map_->rows_[at_].Find())}; }
        Iterator& operator++() {
            ++at_;
            PassAbsent();
            return *this;
        }
        bool operator==(const Iterator&) const = default;

      private:
        void PassAbsent() {
            while (at_ != map_->rows_.size() && !map_->rows_[at_].Find()) ++at_;
        }

        const RowMap* map_;
        size_t at_;
    };

    size_t Count() const { return keys_.Count(); }
    bool Empty() const { return keys_.Empty(); }
    bool Has(Wanted key) const { return keys_.Has(key); }
    // Null when there is no such key, or the row is absent.
    const T* Find(Wanted key) const {
        const size_t at = keys_.PositionOf(key);
        return at == PositionIndex::none ? nullptr : static_cast<const T*>(rows_[at].Find());
    }
    const T& operator[](Wanted key) const { return RowOf<T>::Get(Find(key)); }
    const std::vector<K>& Keys() const { return keys_.Items(); }
    Iterator begin() const { return Iterator(this, 0); }
    Iterator end() const { return Iterator(this, Count()); }

    // Makes a new record for the key and answers it, to be filled before anybody else sees it.
    T& Add(Wanted key) {
        const size_t at = keys_.PositionOf(key);
        if (at == PositionIndex::none) keys_.Add(K(key));
        AnyRow& row = at == PositionIndex::none ? rows_.emplace_back() : rows_[at];
        return *static_cast<T*>(row.Create(RowOf<T>::type));
    }

    bool operator==(const RowMap& other) const {
        return keys_ == other.keys_ && AreEqual(rows_, other.rows_, RowOf<T>::Equal);
    }

    // For code that does not know T. It must leave as many rows as keys.
    struct Parts {
        OrderedSet<K>* keys;
        AnyRows* values;
    };
    Parts Open() { return {&keys_, &rows_}; }
    const AnyRows& Any() const { return rows_; }

  private:
    OrderedSet<K> keys_;
    AnyRows rows_;
};

}  // namespace tolvi
