#include "net/message_trailer.h"

#include "base/md5_utils.h"
#include "base/serialization/byte_buf.h"
#include "engine/core/error.h"

namespace tolvi {

void MessageTrailer::Append(ByteBuf& message, int64_t now) {
    if (message.MaxWritableBytes() < size) {
        engine::Throw(engine::ErrorKind::OutOfRange, "a message has no room for its trailer");
    }
    if (current_time_ < now) {
        current_time_ = now;
        check_send_time_ = 0;
    }
    ++check_send_time_;
    message.Write(current_time_ + check_send_time_);

    message.WriteBytes(MD5Utils::hex_md5(message.GetRaw()));
}

}  // namespace tolvi
