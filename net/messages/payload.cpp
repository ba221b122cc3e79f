#include "net/messages/payload.h"

#include "base/serialization/byte_buf.h"
#include "base/storage/json_manager.h"
#include "engine/core/text.h"

namespace game {

Payload Payload::Read(const tolvi::RecordType& type, tolvi::ByteBuf& buffer) {
    Payload payload;
    void* const record = payload.record_.Create(*type.row);
    payload.type_ = &type;
    const bool absent = buffer.ReadBool();
    if (!absent) type.read(record, buffer);
    return payload;
}

std::string Payload::ForLog() const {
    return type_ ? tolvi::JsonManager::ForLog(*type_, record_.Find()) : std::string();
}

void Payload::write(tolvi::ByteBuf& buffer) const {
    if (type_) type_->write(record_.Find(), buffer);
}

int32_t Payload::bit_length() const {
    return type_ ? type_->bit_length(record_.Find()) : 0;
}

void Payload::ThrowNo(const tolvi::RecordType& wanted) const {
    if (!type_) {
        engine::Throw(engine::ErrorKind::NullReference,
                      engine::Concat("the message carries nothing, not a ", wanted.name));
    }
    engine::Throw(engine::ErrorKind::TypeMismatch,
                  engine::Concat("the message carries a ", type_->name, ", not a ", wanted.name));
}

}  // namespace game
