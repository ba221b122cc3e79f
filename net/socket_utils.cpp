/*
 * Wraps a request's payload with the current token and the versions and writes it to bytes; in the
 * other direction, unpacks compressed records for ReadClassDataByGzip. The token is shared by all
 * threads through one published value.
 */
#include "net/socket_utils.h"

#include "base/published.h"
#include "base/utils.h"
#include "engine/core/error.h"
#include "net/message_trailer.h"

namespace game {

namespace {

tolvi::Published<std::string>& CurrentToken() {
    // Made at the first use, so it is there however early somebody asks for it.
    static tolvi::Published<std::string> token{std::string(SocketUtils::no_token)};
    return token;
}

}  // namespace

void SocketUtils::SetToken(std::string_view token) {
    CurrentToken().Set(std::string(token));
}

std::string SocketUtils::Token() {
    return *CurrentToken().Get();
}

C2S_Message_VO SocketUtils::CreateC2SMessage(int32_t type, Payload data) {
    return {.token = Token(),
            .type = type,
            .client_version = CLIENT_VERSION,
            .res_version = RES_VERSION,
            .data = std::move(data)};
}

tolvi::ByteBuf SocketUtils::MessageToBytes(const C2S_Message_VO& message) {
    tolvi::ByteBuf buffer(message.bit_length() + tolvi::MessageTrailer::size);
    message.write(buffer);
    return buffer;
}

engine::Bytes SocketUtils::Unpacked(const S2C_GzipCompressedData& data) {
    // Checked before the cast: -1 would become the largest size_t and no longer limit anything.
    if (data.length < 0 || data.length > tolvi::longest_message) {
        engine::Throw(engine::ErrorKind::OutOfRange, "the length of a compressed record");
    }
    std::optional<engine::Bytes> content =
        tolvi::Utils::GZipToByteArray(data.data, static_cast<size_t>(data.length));
    if (!content) engine::Throw(engine::ErrorKind::Format, "a compressed record is broken");
    return std::move(*content);
}

}  // namespace game
