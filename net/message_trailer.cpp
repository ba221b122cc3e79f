#include "net/message_trailer.h"

#include <openssl/evp.h>

#include "base/serialization/byte_buf.h"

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

    uint8_t digest[16];
    const engine::ByteView content = message.GetRaw();
    if (!EVP_Digest(content.data(), content.size(), digest, nullptr, EVP_md5(), nullptr)) {
        engine::Throw(engine::ErrorKind::NotSupported, "this system has no MD5");
    }
    message.WriteBytes(digest);
}

}  // namespace tolvi
