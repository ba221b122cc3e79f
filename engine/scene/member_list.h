#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// Where a member stands in its list.
using ListPlace = uint32_t;
inline constexpr ListPlace nowhere = UINT32_MAX;

// Members in order, each of which keeps its own place. Leaving costs nothing but a gap, which is closed
// before the next reading: thousands can go in any order.
template <class T, ListPlace T::*place>
class MemberList {
  public:
    void Add(T& member) {
        member.*place = static_cast<ListPlace>(members_.size());
        members_.push_back(&member);
    }

    // One that isn't in the list is left alone.
    void Remove(T& member) {
        if (member.*place == nowhere) return;
        members_[member.*place] = nullptr;
        first_gap_ = std::min<size_t>(first_gap_, member.*place);
        member.*place = nowhere;
    }

    std::span<T* const> All() const {
        CloseGaps();
        return members_;
    }

    int IndexOf(const T& member) const {
        CloseGaps();
        return static_cast<int>(member.*place);
    }

    // To an index of All(), clamped; the others keep their order.
    void Move(T& member, int index) {
        if (member.*place == nowhere) return;
        CloseGaps();
        const auto from = members_.begin() + member.*place;
        const auto to = members_.begin() + std::clamp<int>(index, 0, static_cast<int>(members_.size()) - 1);
        if (from < to) std::rotate(from, from + 1, to + 1);
        if (to < from) std::rotate(to, from, from + 1);
        for (auto moved = std::min(from, to); moved <= std::max(from, to); ++moved) {
            (*moved)->*place = static_cast<ListPlace>(moved - members_.begin());
        }
    }

    // Visits the present members. The visit may add members, which wait for the next time, and remove any.
    template <class Visit>
    void ForEach(Visit visit) {
        CloseGaps();
        const size_t count = members_.size();
        for (size_t i = 0; i < count; ++i) {
            if (T* member = members_[i]) visit(*member);
        }
    }

  private:
    void CloseGaps() const {
        if (first_gap_ == no_gap) return;
        size_t end = first_gap_;
        for (size_t i = first_gap_; i < members_.size(); ++i) {
            if (!members_[i]) continue;
            members_[end] = members_[i];
            members_[end]->*place = static_cast<ListPlace>(end);
            ++end;
        }
        members_.resize(end);
        first_gap_ = no_gap;
    }

    static constexpr size_t no_gap = SIZE_MAX;

    mutable std::vector<T*> members_;
    mutable size_t first_gap_ = no_gap;
};

}  // namespace engine
