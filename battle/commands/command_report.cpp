#include "battle/commands/command_report.h"

#include <algorithm>

#include "base/trace.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "engine/core/log.h"

namespace game {

namespace {

// The lines of --trace commands: "player 1 BuyHeroShop(2, 0): no_gold".
void TraceCommand(const CommandReport& report) {
    std::string numbers;
    for (const int32_t number : report.command.subspan(std::min<size_t>(1, report.command.size())))
        numbers += engine::Concat(numbers.empty() ? "" : ", ", number);
    const std::string code = engine::Concat(report.command.empty() ? -1 : report.command[0]);
    const std::string_view name = report.Name().empty() ? code : report.Name();
    const bool is_done = report.refusal == Refusal::none;
    engine::Log(engine::LogLevel::Trace, {"commands"},
                {"player ", engine::TextPiece(report.session_id).Text(), " ", name, "(", numbers,
                 "): ", is_done ? "done" : NameOf(report.refusal)});
}

}  // namespace

void ReportCommand(const CommandReport& report) {
    if (tolvi::Trace::commands) TraceCommand(report);
    const bool is_own = BattleUserDBManager::Instance().current_session_id == report.session_id;
    if (report.command.empty() || !is_own || !IsShownLive()) return;
    if (report.refusal != Refusal::none)
        EVENT_DEFINE::COMMAND_REFUSED.Queue(static_cast<FrameSyncActionType>(report.command[0]),
                                            report.refusal);
    EVENT_DEFINE::COMMAND_ANSWERED.Queue({report.command.begin(), report.command.end()});
}

}  // namespace game
