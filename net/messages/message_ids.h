#pragma once

#include <cstdint>

namespace game {

// The id of a message with the record that it carries, as the schema files have them: whoever sends or hears
// it with another record does not compile. One without a record says nothing but its id; one with two carries
// either of them.
template <class... Records>
struct Request {
    int32_t id;
    constexpr operator int32_t() const { return id; }
};
template <class... Records>
struct Reply {
    int32_t id;
    constexpr operator int32_t() const { return id; }
};

// The same for the chat server, whose ids are its own.
template <class... Records>
struct ChatRequest {
    int32_t id;
    constexpr operator int32_t() const { return id; }
};
template <class... Records>
struct ChatReply {
    int32_t id;
    constexpr operator int32_t() const { return id; }
};

}  // namespace game
