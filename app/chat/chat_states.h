#pragma once

#include <string>
#include <vector>

#include "app/chat/state_poll.h"
#include "app/stores/store.h"
#include "net/messages/guild_records.h"
#include "net/messages/heroes_records.h"

namespace game {

// Whether the player can still take something out of red packets of his guild.
class RedpackStates final : public StatePoll<std::string, S2C_RedPacketStateInfo> {
  public:
    static RedpackStates& Instance() { return Store<RedpackStates>(); }

    void OnGetRedPackState(const S2C_RedPacketStateInfos& told);
    static bool IsOpen(const S2C_RedPacketStateInfo& state) { return state.state == 1; }

  private:
    bool IsFinal(const S2C_RedPacketStateInfo& state) const override { return !IsOpen(state); }
    void Ask(std::vector<std::string> packets) const override;
};

// How many help with tasks of others.
class DispatchStates final : public StatePoll<std::string, S2C_PlayerDispatchTaskStateInfo> {
  public:
    static DispatchStates& Instance() { return Store<DispatchStates>(); }

    void OnGetDispatchState(const S2C_PlayerDispatchTaskStateInfoList& told);
    static bool IsOpen(const S2C_PlayerDispatchTaskStateInfo& state) { return state.state == 1; }

  private:
    bool IsFinal(const S2C_PlayerDispatchTaskStateInfo& state) const override { return !IsOpen(state); }
    void Ask(std::vector<std::string> tasks) const override;
};

}  // namespace game
