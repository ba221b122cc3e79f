#include "net/message_trace.h"

#include <algorithm>

#include "engine/core/log.h"
#include "net/messages/message_catalogue.h"

namespace game {

namespace {

// Some messages carry a secret in a record that others share.
bool IsSecret(std::string_view message) {
    constexpr std::string_view words[] = {"CODE", "PWD", "PHONE", "TOKEN"};
    return std::any_of(std::begin(words), std::end(words),
                       [&](std::string_view word) { return message.find(word) != message.npos; });
}

std::string NameOfMessage(const MessageCatalogue& catalogue, int32_t type) {
    const MessageType* known = catalogue.Find(type);
    return engine::Concat(known ? known->name : "unknown", ' ', type);
}

std::string InShort(std::string_view message, const Payload& data) {
    constexpr size_t most = 1000;
    std::string record = IsSecret(message) ? "***" : data.ForLog();
    if (record.size() > most) {
        size_t end = most;
        while ((record[end] & 0xC0) == 0x80) --end;  // characters stay whole
        record.resize(end);
        record += "...";
    }
    return engine::Concat(", ", data.bit_length(), " bytes ", record);
}

}  // namespace

void MessageTrace::WriteSent(int32_t type, const Payload& data) {
    const std::string name = NameOfMessage(MessageCatalogue::requests, type);
    engine::Log(engine::LogLevel::Trace, {"messages"}, {"-> ", name, InShort(name, data)});
}

void MessageTrace::WriteReceived(const S2C_MessageVO& message, size_t handlers) {
    const std::string name = NameOfMessage(MessageCatalogue::replies, message.type);
    engine::Log(engine::LogLevel::Trace, {"messages"},
                {"<- ", name, engine::Concat(", heard by ", handlers), InShort(name, message.data)});
}

}  // namespace game
