#pragma once

#include <memory>
#include <string_view>

#include "app/stores/store.h"

namespace game {

// Something that the client knows of the player, and when it forgets that. A feature has a row for each of
// its stores, and for whatever else of it remembers a player:
//
//     constexpr StoreRow stores[] = {
//         StoreOf<Guild, GuildData>(),  // GuildData ends with each login, all of it with the player
//         {.other_player = [] { RewardTips::Instance().Clear(); }},
//     };
//
// Both are called as soon as the server has told who plays, before it tells more of him. Until then the login
// has filled only what is about the account.
struct StoreRow {
    void (*other_player)() = nullptr;  // somebody else plays now; for a store: in place of a new one
    // After that, also for a player who comes back. Here a store reads what he has left on the device.
    void (*each_login)() = nullptr;

    // Of a store.
    std::string_view name = {};
    void* (*make)() = nullptr;
    void (*renew)() = nullptr;  // whatever it knows
};

template <class T, class... EndsWithLogin>
constexpr StoreRow StoreOf(void (*other_player)() = nullptr) {
    StoreRow row{.other_player = other_player};
    row.name = detail::StoreName<T>();
    row.make = []() -> void* { return new T; };
    row.renew = [] {
        T* store = &Store<T>();
        std::destroy_at(store);
        std::construct_at(store);
    };
    if (!row.other_player) row.other_player = row.renew;
    if constexpr (sizeof...(EndsWithLogin) > 0) {
        row.each_login = [] { ((static_cast<EndsWithLogin&>(Store<T>()) = EndsWithLogin()), ...); };
    }
    return row;
}

// Somebody has signed in, who may be the one who played before.
void RenewStores(bool is_other_player);

}  // namespace game
