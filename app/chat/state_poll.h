#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "app/stores/server.h"

namespace game {

// What the server has told of them. It may begin anew with other things of the same numbers, so this ends
// with each login.
template <class Id, class State>
struct ToldStates {
    std::map<Id, State> states;
};

// What has become of things that lines of the chat show: rooms, red packets, tasks. The server is asked once
// a second, as long as somebody looks at one and its state can still change.
template <class Id, class State>
class StatePoll : public ToldStates<Id, State> {
  public:
    using Told = ToldStates<Id, State>;

    // Each Watch ends with an Ignore.
    void Watch(const Id& id) { ++watched_[id]; }
    void Ignore(const Id& id) {
        const auto watched = watched_.find(id);
        if (watched != watched_.end() && --watched->second == 0) watched_.erase(watched);
    }
    // Null while it isn't known.
    const State* Find(const Id& id) const {
        const auto found = this->states.find(id);
        return found == this->states.end() ? nullptr : &found->second;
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
        for (const State& state : told) this->states[state.*id] = state;
    }

    virtual bool IsFinal(const State& state) const = 0;
    virtual void Ask(std::vector<Id> ids) const = 0;

  private:
    std::map<Id, int> watched_;  // by how many
    int64_t asked_at_ = 0;       // ms
};

// What a widget wants to know of it: the state of the thing that it shows, for as long as it's seen.
template <class States, class Id>
class StateWatch {
  public:
    StateWatch() = default;
    StateWatch(const StateWatch&) {}  // nobody sees the copy yet
    StateWatch& operator=(const StateWatch&) = delete;

    void SetSeen(bool is_seen) { Watch(is_seen, thing_); }
    void SetThing(const Id& thing) { Watch(is_seen_, thing); }
    // Null while it isn't known.
    auto State() const { return States::Instance().Find(thing_); }

  private:
    void Watch(bool is_seen, const Id& thing) {
        if (is_seen_ && thing_ != Id()) States::Instance().Ignore(thing_);
        is_seen_ = is_seen;
        thing_ = thing;
        if (is_seen_ && thing_ != Id()) States::Instance().Watch(thing_);
    }

    Id thing_{};
    bool is_seen_ = false;
};

}  // namespace game
