#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <string_view>

#include "base/serialization/byte_buf.h"
#include "net/messages/envelopes.h"
#include "net/messages/shared_records.h"

namespace game {

// What every request carries, and how it becomes bytes. From any thread.
class SocketUtils {
  public:
    static constexpr int32_t CLIENT_VERSION = 1782291616;
    static inline std::atomic<int32_t> RES_VERSION{0};  // of the resources, once they are known

    // The player's token, given by the server at login; `no_token` before. Never log it.
    static constexpr std::string_view no_token = "empty";
    static void SetToken(std::string_view token);
    static std::string Token();

    static C2S_Message_VO CreateC2SMessage(int32_t type, Payload data);
    // With room for the trailer that the connection adds.
    static tolvi::ByteBuf MessageToBytes(const C2S_Message_VO& message);

    // The record that was sent compressed. Throws when it is broken, or larger than it says.
    template <class T>
    static T ReadClassDataByGzip(const S2C_GzipCompressedData& data) {
        const engine::Bytes content = Unpacked(data);
        tolvi::ByteBuf buffer(content, tolvi::ByteBuf::Content::Borrowed);
        T record;
        record.read(buffer);
        return record;
    }

  private:
    static engine::Bytes Unpacked(const S2C_GzipCompressedData& data);
};

}  // namespace game
