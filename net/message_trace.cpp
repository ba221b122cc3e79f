#include "net/message_trace.h"

#include "engine/core/log.h"

namespace game {

void MessageTrace::Write(std::string_view way, const MessageCatalogue& catalogue, int32_t type,
                         const Payload& data) {
    constexpr size_t most = 1000;
    std::string record = data.ForLog();
    if (record.size() > most) {
        size_t end = most;
        while ((record[end] & 0xC0) == 0x80) --end;  // characters stay whole
        record = engine::Concat(record.substr(0, end), "... ", record.size(), " bytes");
    }
    const MessageType* known = catalogue.Find(type);
    engine::Log(engine::LogLevel::Trace,
                engine::Concat(way, known ? known->name : "unknown", ' ', type, ' ', record));
}

}  // namespace game
