#pragma once

#include <cstdint>
#include <string>

#include "net/messages/payload.h"

namespace game {

// A request to the game server: who asks, for what, with which version of the client and its resources.
struct C2S_Message_VO {
    std::string token;
    int32_t type = 0;
    int32_t client_version = 0;
    int32_t res_version = 0;
    Payload data;

    template <class T>
    const T& GetData() const {
        return data.Get<T>();
    }
    void write(tolvi::ByteBuf& buffer) const;
    int32_t bit_length() const;
    void read(tolvi::ByteBuf& buffer);
};

// The same to the companion service, which knows no resources.
struct Accompany_C2S_Message_VO {
    std::string token;
    int32_t type = 0;
    int32_t client_version = 0;
    Payload data;

    void write(tolvi::ByteBuf& buffer) const;
    int32_t bit_length() const;
};

// A message of the game server.
struct S2C_MessageVO {
    int32_t type = 0;
    int64_t server_time = 0;  // ms
    Payload data;

    S2C_MessageVO() = default;
    // Reads the data from what follows the header.
    S2C_MessageVO(int32_t type, int64_t server_time, tolvi::ByteBuf& buffer);

    template <class T>
    const T& GetData() const {
        return data.Get<T>();
    }
};

}  // namespace game
