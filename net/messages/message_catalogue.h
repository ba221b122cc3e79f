#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "net/messages/payload.h"

namespace game {

// An id, and what travels with it: nothing, a record, or one of two.
struct MessageType {
    int32_t id;
    std::string_view name;
    const tolvi::RecordType* payloads[2];
};

// All messages that go one way, as the schema files tell them.
class MessageCatalogue {
  public:
    static const MessageCatalogue requests;
    static const MessageCatalogue replies;
    static const MessageCatalogue chat_requests;
    static const MessageCatalogue chat_replies;

    constexpr explicit MessageCatalogue(std::span<const MessageType> by_id) : types_(by_id) {}

    std::span<const MessageType> Types() const { return types_; }
    // Null when there is no such id.
    const MessageType* Find(int32_t id) const;
    // Whether a message with this id may carry the record. One that says nothing but its id carries a
    // C2S_EmptyVO.
    bool Carries(int32_t id, const Payload& data) const;
    // Reads what a message with this id carries. Where that is nothing, it reads nothing.
    Payload Read(int32_t id, tolvi::ByteBuf& buffer) const;

  private:
    std::span<const MessageType> types_;
};

std::span<const tolvi::RecordType* const> AllMessageRecords();

}  // namespace game
