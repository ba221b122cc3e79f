#include "battle/loop/sent_commands.h"

#include "config/constants/battle_define.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/sync_meaasge_type.h"

namespace game {

void SentCommands::Add(const D2D_CommondVO& command) {
    constexpr auto report = static_cast<int32_t>(FrameSyncActionType::sync_message);
    constexpr auto result = static_cast<int32_t>(SyncMeaasgeType::Room_Result);
    const std::vector<int32_t>& numbers = command.args;
    if (numbers.size() > 1 && numbers[0] == report && numbers[1] == result) commands_.push_back({command});
}

void SentCommands::Age() {
    constexpr int32_t longest = 10 * BATTLE_DEFINE::FRAME_RATE;
    for (Sent& one : commands_) ++one.age;
    while (!commands_.empty() && commands_.front().age > longest) commands_.pop_front();
}

std::vector<D2D_CommondVO> SentCommands::TakeLost() {
    std::vector<D2D_CommondVO> lost;
    for (Sent& one : commands_) {
        one.age = 0;
        lost.push_back(one.command);
    }
    return lost;
}

}  // namespace game
