#pragma once

#include <cstdint>

namespace tolvi {

class ByteBuf;

// In bytes, also when it comes compressed.
constexpr int32_t longest_message = 8 << 20;

// Ends every message that a client sends: a stamp that lets the server put it in time, and the MD5 digest of
// all before. Messages from the server have none. One for each connection.
class MessageTrailer {
  public:
    static constexpr int32_t size = 8 + 16;

    // `now` is the server's clock in milliseconds. The buffer must have room.
    void Append(ByteBuf& message, int64_t now);

  private:
    int64_t current_time_ = 0;     // the highest reading of the clock
    int32_t check_send_time_ = 0;  // messages since then
};

}  // namespace tolvi
