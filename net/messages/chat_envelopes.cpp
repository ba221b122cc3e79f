#include "net/messages/chat_envelopes.h"

#include "base/serialization/byte_buf.h"
#include "net/messages/message_catalogue.h"

namespace game {

using tolvi::ByteBuf;

void C2S_MessageChat_VO::write(ByteBuf& buffer) const {
    buffer.Write(type);
    buffer.Write(project_id);
    buffer.Write(data);
}

int32_t C2S_MessageChat_VO::bit_length() const {
    return 4 + ByteBuf::GET_BIT_SIZE(project_id) + ByteBuf::GET_BIT_SIZE(data);
}

void C2S_MessageChat_VO::read(ByteBuf& buffer) {
    buffer.Read(type);
    buffer.Read(project_id);
    data = MessageCatalogue::chat_requests.Read(type, buffer);
}

void S2C_MessageChatVO::write(ByteBuf& buffer) const {
    buffer.Write(type);
    buffer.Write(code);
    buffer.Write(server_time);
    if (data) buffer.Write(data);
}

int32_t S2C_MessageChatVO::bit_length() const {
    return 4 + 4 + 8 + (data ? ByteBuf::GET_BIT_SIZE(data) : 0);
}

void S2C_MessageChatVO::read(ByteBuf& buffer) {
    buffer.Read(type);
    buffer.Read(code);
    buffer.Read(server_time);
    data = MessageCatalogue::chat_replies.Read(type, buffer);
}

}  // namespace game
