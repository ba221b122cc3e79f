#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/event.h"
#include "battle/raid/raid_records.h"
#include "config/constants/sync_meaasge_type.h"
#include "engine/math/big_int.h"

namespace game {

// A message on its way into a room. Its numbers are read one after the other; where they end too early, what
// is read is 0 and the message counts as broken.
class RaidMsg {
  public:
    RaidMsg(int32_t sender, SyncMeaasgeType message_type, int32_t frame_index, int32_t from_room,
            std::span<const int32_t> values)
        : session_id(sender), type(message_type), frame(frame_index), room(from_room), values_(values) {}

    const int32_t session_id;  // who sent it
    const SyncMeaasgeType type;
    const int32_t frame;  // when it was sent
    const int32_t room;   // which it is about

    int32_t Int();
    engine::BigInt Big();  // never below 0
    // An int32_t, a bool, a BigInt, or a clone as it is announced.
    template <class Value>
    Value Read();

    bool IsBroken() const { return is_broken_; }
    std::span<const int32_t> Values() const { return values_; }

  private:
    P3EnemyVO Clone();

    const std::span<const int32_t> values_;
    size_t at_ = 0;
    bool is_broken_ = false;
};

template <class Value>
Value RaidMsg::Read() {
    if constexpr (std::is_same_v<Value, bool>) {
        return Int() == 1;
    } else if constexpr (std::is_same_v<Value, int32_t>) {
        return Int();
    } else if constexpr (std::is_same_v<Value, engine::BigInt>) {
        return Big();
    } else {
        static_assert(std::is_same_v<Value, P3EnemyVO>, "messages have no such value");
        return Clone();
    }
}

// One value to send: a number of any size.
class RaidValue {
  public:
    RaidValue(int32_t number) : numbers_{number} {}
    RaidValue(const engine::BigInt& number);

    const std::vector<int32_t>& Numbers() const { return numbers_; }

  private:
    std::vector<int32_t> numbers_;
};

// From the battle: what every client of the room sends. While this one catches up it waits, unless another
// client says it meanwhile.
//
//     SendRaidSync(SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP, {smid, health});
void SendRaidSync(SyncMeaasgeType type, std::initializer_list<RaidValue> values = {});
void SendRaidSync(SyncMeaasgeType type, const std::vector<RaidValue>& values);

// What a phase does with a kind of message: a row of its table. Most raise an event of the same values.
//
//     constexpr RaidRoute RaidL1P1SyncManager[] = {
//         {SyncMeaasgeType::Update_Crystal_HP, room_tells<EVENT_DEFINE::RAID_UPDATE_CRYSTAL_HP>}};
struct RaidRoute {
    SyncMeaasgeType type;
    void (*take)(RaidMsg& message);
};

namespace detail {

struct NoLead {
    static std::tuple<> Of(const RaidMsg&) { return {}; }
};
struct RoomLeads {
    static std::tuple<int32_t> Of(const RaidMsg& message) { return {message.room}; }
};
struct SenderLeads {
    static std::tuple<int32_t> Of(const RaidMsg& message) { return {message.session_id}; }
};

// What is not told by `Lead` is read from the message, in the order of the event's arguments.
template <class Lead, class Name, class... Parameters>
void RaiseFrom(const tolvi::NamedEvent<Name, Parameters...>& event, RaidMsg& message) {
    using Arguments = std::tuple<Parameters...>;
    constexpr size_t known = std::tuple_size_v<decltype(Lead::Of(message))>;
    [&]<size_t... at>(std::index_sequence<at...>) {
        // Braces read from left to right.
        const auto values = std::tuple_cat(
            Lead::Of(message), std::tuple<std::tuple_element_t<known + at, Arguments>...>{
                                   message.Read<std::tuple_element_t<known + at, Arguments>>()...});
        if (message.IsBroken()) return;
        std::apply([&](const auto&... arguments) { event.Raise(arguments...); }, values);
    }
    (std::make_index_sequence<sizeof...(Parameters) - known>());
}
template <const auto& event, class Lead>
void Tell(RaidMsg& message) {
    RaiseFrom<Lead>(event, message);
}

}  // namespace detail

// The event's arguments are the values; or first the room, or the player who has sent it, and then the
// values.
template <const auto& event>
inline constexpr auto tells = &detail::Tell<event, detail::NoLead>;
template <const auto& event>
inline constexpr auto room_tells = &detail::Tell<event, detail::RoomLeads>;
template <const auto& event>
inline constexpr auto player_tells = &detail::Tell<event, detail::SenderLeads>;

}  // namespace game
