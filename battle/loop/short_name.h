#pragma once

#include <string_view>

namespace game {

namespace detail {

// `function` is that of a template, as the compiler writes it: "... [with auto subject = &game::Shop::Buy;
// ...".
constexpr std::string_view NameOfSubject(std::string_view function) {
    constexpr std::string_view before = "subject = ";
    function.remove_prefix(function.find(before) + before.size());
    function = function.substr(0, function.find_first_of(";]<"));
    return function.substr(function.rfind(':') + 1);
}

}  // namespace detail

// How the source calls a class or a function, without what it belongs to: "Buy".
template <class subject>
constexpr std::string_view ShortName() {
    return detail::NameOfSubject(__PRETTY_FUNCTION__);
}
template <auto subject>
constexpr std::string_view ShortName() {
    return detail::NameOfSubject(__PRETTY_FUNCTION__);
}

}  // namespace game
