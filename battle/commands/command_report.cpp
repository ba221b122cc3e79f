#include "battle/commands/command_report.h"

#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"

namespace game {

void ReportCommand(const CommandReport& report) {
    const bool is_own = BattleUserDBManager::Instance().current_session_id == report.session_id;
    if (report.refusal == Refusal::none || report.command.empty() || !is_own || !IsShownLive()) return;
    EVENT_DEFINE::COMMAND_REFUSED.Queue(static_cast<FrameSyncActionType>(report.command[0]), report.refusal);
}

}  // namespace game
