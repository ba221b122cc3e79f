#pragma once

namespace game {

// A row of a config table as the argument of an event. It stays for the whole run, so nobody needs a copy.
template <class T>
struct TableRow {
    const T* row;

    const T& operator*() const { return *row; }
    const T* operator->() const { return row; }
};

}  // namespace game
