#include "net/messages/envelopes.h"

#include "base/serialization/byte_buf.h"
#include "net/messages/message_catalogue.h"
#include "net/messages/s2c_message_type_class.h"

namespace game {

using tolvi::ByteBuf;

void C2S_Message_VO::write(ByteBuf& buffer) const {
    buffer.Write(token);
    buffer.Write(type);
    buffer.Write(client_version);
    buffer.Write(res_version);
    buffer.Write(data);
}

int32_t C2S_Message_VO::bit_length() const {
    return 12 + ByteBuf::GET_BIT_SIZE(token) + ByteBuf::GET_BIT_SIZE(data);
}

void C2S_Message_VO::read(ByteBuf& buffer) {
    buffer.Read(token);
    buffer.Read(type);
    buffer.Read(client_version);
    buffer.Read(res_version);
    data = MessageCatalogue::requests.Read(type, buffer);
}

void Accompany_C2S_Message_VO::write(ByteBuf& buffer) const {
    buffer.Write(token);
    buffer.Write(type);
    buffer.Write(client_version);
    buffer.Write(data);
}

int32_t Accompany_C2S_Message_VO::bit_length() const {
    return 8 + ByteBuf::GET_BIT_SIZE(token) + ByteBuf::GET_BIT_SIZE(data);
}

S2C_MessageVO::S2C_MessageVO(int32_t type, int64_t server_time, ByteBuf& buffer)
    : type(type), server_time(server_time), data(S2C_MESSAGE_TYPE_CLASS::ReadMessageClass(type, buffer)) {}

}  // namespace game
