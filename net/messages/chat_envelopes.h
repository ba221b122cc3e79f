#pragma once

#include <cstdint>
#include <string>

#include "net/messages/payload.h"

namespace game {

// A request to the chat server, whose ids are its own.
struct C2S_MessageChat_VO {
    int32_t type = 0;
    std::string project_id;  // which game: several share the server
    Payload data;

    void write(tolvi::ByteBuf& buffer) const;
    int32_t bit_length() const;
    void read(tolvi::ByteBuf& buffer);
};

// A message of the chat server.
struct S2C_MessageChatVO {
    int32_t type = 0;
    int32_t code = 0;         // 0: all is well
    int64_t server_time = 0;  // ms
    Payload data;

    template <class T>
    const T& GetData() const {
        return data.Get<T>();
    }
    void write(tolvi::ByteBuf& buffer) const;
    int32_t bit_length() const;
    void read(tolvi::ByteBuf& buffer);
};

}  // namespace game
