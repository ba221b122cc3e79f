#include "tools/local_server/say.h"

#include "base/serialization/byte_buf.h"
#include "base/utils.h"

namespace game {

namespace {

// A message with its header. The data is written behind it.
tolvi::ByteBuf Header(int32_t type, int32_t room) {
    tolvi::ByteBuf buffer(4 + 8 + room);
    buffer.Write(type);
    buffer.Write(tolvi::Utils::GetCurrentMillisecond());
    return buffer;
}

Said Whole(const tolvi::ByteBuf& buffer) {
    const engine::ByteView bytes = buffer.GetRaw();
    return {bytes.begin(), bytes.end()};
}

}  // namespace

Said SayById(int32_t type, const Payload& data) {
    tolvi::ByteBuf buffer = Header(type, tolvi::ByteBuf::GET_BIT_SIZE(data));
    buffer.Write(data);
    return Whole(buffer);
}

Said Say(Reply<> reply) {
    return Whole(Header(reply, 0));
}

Said SayDefault(int32_t type) {
    tolvi::ByteBuf buffer = Header(type, 1);
    buffer.Write(true);  // the record is absent
    return Whole(buffer);
}

}  // namespace game
