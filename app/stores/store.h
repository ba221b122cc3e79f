#pragma once

#include <string_view>

namespace game {

// A part of what the client knows of the player, as a class of its own. Who needs one includes its header and
// this one, and is compiled again only when that part changes:
//
//     if (!Store<HeroCollection>().HasGveHero(skin_id)) ...
//     name_text->SetValue(Store<UserCurrentDBVO>().name);
//
// There is one of each, made on first use, by the row that its family has for it (app/stores/store_row.h).
template <class T>
T& Store();

namespace detail {

// Throws when no family has a row for it.
void* MakeStore(std::string_view name);
template <class T>
consteval std::string_view StoreName() {
    return __PRETTY_FUNCTION__;
}

}  // namespace detail

template <class T>
T& Store() {
    static T& one = *static_cast<T*>(detail::MakeStore(detail::StoreName<T>()));
    return one;
}

}  // namespace game
