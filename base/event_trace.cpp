/*
 * Turns an event into one trace line, with each argument written by the text function of its type,
 * and counts the handlers that fit it.
 */
#include "base/event_trace.h"

#include <algorithm>

#include "engine/core/log.h"

namespace tolvi::detail {

template <class T>
std::string EventValueText(const void* value) {
    return engine::Concat(*static_cast<const T*>(value));
}
// The header only declares the template, so other files link to these. The small and unsigned
// integers serve enums, which FindEventText resolves to their underlying type.
template std::string EventValueText<bool>(const void*);
template std::string EventValueText<int8_t>(const void*);
template std::string EventValueText<uint8_t>(const void*);
template std::string EventValueText<int16_t>(const void*);
template std::string EventValueText<uint16_t>(const void*);
template std::string EventValueText<int32_t>(const void*);
template std::string EventValueText<uint32_t>(const void*);
template std::string EventValueText<int64_t>(const void*);
template std::string EventValueText<uint64_t>(const void*);
template std::string EventValueText<float>(const void*);
template std::string EventValueText<engine::PoolString>(const void*);

void TraceEvent(std::string_view key, const EventValues& values, std::span<const EventHandler> handlers) {
    std::string arguments;
    for (int i = 0; i < values.signature.count; ++i) {
        const EventType& type = *values.signature.types[i];
        // An int32_t of 3 followed by a struct gives "3, ...", as the struct has no text function.
        arguments += engine::Concat(i == 0 ? "" : ", ", type.text ? type.text(values.values[i]) : "...");
    }
    const auto heard_by = std::count_if(handlers.begin(), handlers.end(), [&](const EventHandler& handler) {
        // The same test as in GameEventManager::CallHandlers, but made before the first handler
        // runs: one that dies during the dispatch is still counted.
        return &handler.type->signature == &values.signature && handler.callback.Alive();
    });
    engine::Log(engine::LogLevel::Trace, {"events"},
                {key, "(", arguments, "), heard by ", engine::TextPiece(heard_by).Text()});
}

}  // namespace tolvi::detail
