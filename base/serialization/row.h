#pragma once

#include <cstddef>
#include <memory>

namespace tolvi {

// A record that may be absent, as those of the config tables. It never changes once it is made, so that
// copies share it, on any thread. T may be incomplete where a Row is only declared, copied or destroyed.
//
//     Row<HeroVO> hero;
//     hero.Create().id = 7;          // fills a new record
//     if (hero) Show(hero->id);      // reading an absent one throws, it never crashes
template <class T>
class Row {
  public:
    Row() = default;
    Row(std::nullptr_t) {}

    // Replaces the row by a new record and answers that one, to be filled before anybody else sees it.
    T& Create();

    const T* Get() const;
    explicit operator bool() const;
    const T* operator->() const;
    const T& operator*() const;

    // Absent rows are equal; present ones when their records are.
    bool operator==(const Row& other) const;
};

}  // namespace tolvi
