/*
 * Picks the record in which a message's payload is read: the types in error_types as
 * S2C_Lobby_Error, the others by the catalogue of replies.
 */
#include "net/messages/s2c_message_type_class.h"

#include <algorithm>
#include <mutex>
#include <shared_mutex>

#include "net/messages/message_catalogue.h"
#include "net/messages/shared_records.h"

namespace game {

namespace {

std::shared_mutex error_types_mutex;
std::vector<int32_t> error_types;  // sorted

bool IsErrorType(int32_t type) {
    const std::shared_lock lock(error_types_mutex);
    return std::binary_search(error_types.begin(), error_types.end(), type);
}

}  // namespace

Payload S2C_MESSAGE_TYPE_CLASS::ReadMessageClass(int32_t type, tolvi::ByteBuf& buffer) {
    if (IsErrorType(type)) return Payload::Read(S2C_Lobby_Error::Type, buffer);
    return MessageCatalogue::replies.Read(type, buffer);
}

void S2C_MESSAGE_TYPE_CLASS::SetErrorTypes(std::vector<int32_t> types) {
    std::sort(types.begin(), types.end());
    // Taken only after sorting, so readers wait just for the swap; the old list is freed once the
    // lock is released.
    const std::unique_lock lock(error_types_mutex);
    error_types.swap(types);
}

}  // namespace game
