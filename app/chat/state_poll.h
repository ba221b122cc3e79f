#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "app/stores/server.h"

namespace game {

// What has become of things that lines of the chat show: rooms, red packets, tasks. The server is asked once
// a second, as long as somebody looks at one and its state can still change.
template <class Id, class State>
class StatePoll {
  public:
    // Each Watch ends with an Ignore.
    void Watch(const Id& id) { ++watched_[id]; }
    void Ignore(const Id& id) {
        const auto watched = watched_.find(id);
        if (watched != watched_.end() && --watched->second == 0) watched_.erase(watched);
    }
    // Null while it isn't known.
    const State* Find(const Id& id) const {
        const auto found = states_.find(id);
        return found == states_.end() ? nullptr : &found->second;
    }
    // Once a frame.
    void Update() {
        constexpr int64_t pause = 1000;  // ms
        if (watched_.empty() || Server::Now() - asked_at_ < pause) return;
        asked_at_ = Server::Now();
        std::vector<Id> open;
        for (const auto& [id, count] : watched_) {
            const State* state = Find(id);
            if (!state || !IsFinal(*state)) open.push_back(id);
        }
        if (!open.empty()) Ask(std::move(open));
    }

  protected:
    StatePoll() = default;
    ~StatePoll() = default;
    void Keep(const std::vector<State>& told, Id State::*id) {
        for (const State& state : told) states_[state.*id] = state;
    }

    virtual bool IsFinal(const State& state) const = 0;
    virtual void Ask(std::vector<Id> ids) const = 0;

  private:
    std::map<Id, State> states_;
    std::map<Id, int> watched_;  // by how many
    int64_t asked_at_ = 0;       // ms
};

}  // namespace game
