#include "net/messages/message_catalogue.h"

#include <algorithm>

#include "base/serialization/byte_buf.h"
#include "engine/core/error.h"
#include "net/messages/shared_records.h"

namespace game {

namespace {

using tolvi::ByteBuf;

// One of two records, whichever takes all the bytes.
Payload ReadEither(const MessageType& type, ByteBuf& buffer) {
    const engine::ByteView bytes = buffer.GetRaw().subspan(static_cast<size_t>(buffer.ReaderIndex()));
    for (const tolvi::RecordType* record : type.payloads) {
        ByteBuf trial(bytes, ByteBuf::Content::Borrowed);
        try {
            Payload payload = Payload::Read(*record, trial);
            if (trial.ReadableBytes() > 0) continue;
            buffer.SkipBytes(trial.ReaderIndex());
            return payload;
        } catch (const engine::Error&) {
            // The message carries the other type.
        }
    }
    return Payload::Read(*type.payloads[0], buffer);
}

}  // namespace

const MessageType* MessageCatalogue::Find(int32_t id) const {
    const auto found = std::lower_bound(types_.begin(), types_.end(), id,
                                        [](const MessageType& type, int32_t id) { return type.id < id; });
    return found != types_.end() && found->id == id ? &*found : nullptr;
}

bool MessageCatalogue::Carries(int32_t id, const Payload& data) const {
    const MessageType* const type = Find(id);
    if (!type) return false;
    if (!type->payloads[0]) return !data || data.Is<C2S_EmptyVO>();
    return data.RecordType() == type->payloads[0] || (data && data.RecordType() == type->payloads[1]);
}

Payload MessageCatalogue::Read(int32_t id, ByteBuf& buffer) const {
    const MessageType* const type = Find(id);
    if (!type || !type->payloads[0]) return {};
    if (type->payloads[1]) return ReadEither(*type, buffer);
    return Payload::Read(*type->payloads[0], buffer);
}

}  // namespace game
