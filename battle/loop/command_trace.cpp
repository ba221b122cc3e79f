#include "battle/loop/command_trace.h"

#include <array>
#include <string>
#include <string_view>
#include <utility>

#include "base/trace.h"
#include "config/constants/frame_sync_action_type.h"
#include "engine/core/log.h"

namespace game {

namespace {

// "... [with game::FrameSyncActionType code = game::FrameSyncActionType::buy_box; ...", or a number in its
// place.
template <FrameSyncActionType code>
constexpr std::string_view FindName() {
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("code = ") + 7);
    text = text.substr(0, text.find_first_of(";]"));
    return text.find('(') == text.npos ? text.substr(text.rfind(':') + 1) : std::string_view();
}

constexpr auto names = []<size_t... code>(std::index_sequence<code...>) {
    return std::array{FindName<static_cast<FrameSyncActionType>(code)>()...};
}
(std::make_index_sequence<1000>());

std::string NameOf(int32_t code) {
    const auto place = static_cast<size_t>(code);
    return place < names.size() && !names[place].empty() ? std::string(names[place])
                                                         : engine::Concat("command ", code);
}

}  // namespace

int32_t TraceCommand(int32_t session_id, std::span<const int32_t> command, int32_t answer) {
    if (!tolvi::Trace::commands || command.empty()) return answer;
    std::string line = engine::Concat("player ", session_id, ' ', NameOf(command[0]), '(');
    for (const int32_t argument : command.subspan(1))
        line += engine::Concat(line.back() == '(' ? "" : ", ", argument);
    engine::Log(engine::LogLevel::Trace, engine::Concat(line, ") = ", answer));
    return answer;
}

}  // namespace game
