#include "battle/loop/sent_commands.h"

#include <algorithm>

#include "config/constants/battle_define.h"
#include "config/constants/frame_sync_action_type.h"

namespace game {

namespace {

// A skill would hit where the enemies were, and a word be an answer to nothing.
bool IsForThatMoment(const D2D_CommondVO& command) {
    using enum FrameSyncActionType;
    constexpr FrameSyncActionType brief[] = {hand_use_skill,   hand_use_skill_to_hero,
                                             player_use_skill, gve_use_player_skill,
                                             pet_emoji,        quick_chat};
    return command.args.empty() ||
           std::ranges::count(brief, static_cast<FrameSyncActionType>(command.args.front())) > 0;
}

}  // namespace

void SentCommands::Add(const D2D_CommondVO& command) {
    if (!IsForThatMoment(command)) commands_.push_back({command});
}

void SentCommands::TakeFrame(int32_t player, const std::vector<D2D_PlayerActionsVO>& actions) {
    if (commands_.empty()) return;
    for (const D2D_PlayerActionsVO& action : actions) {
        if (action.session_id != player) continue;
        const auto sent = std::ranges::find(commands_, action.cmds, &Sent::command);
        if (sent != commands_.end()) commands_.erase(sent);
    }
}

void SentCommands::Age() {
    constexpr int32_t longest = 10 * BATTLE_DEFINE::FRAME_RATE;
    for (Sent& one : commands_) ++one.age;
    while (!commands_.empty() && commands_.front().age > longest) commands_.pop_front();
}

void SentCommands::Doubt() {
    for (Sent& one : commands_) one.is_doubted = true;
}

std::vector<D2D_CommondVO> SentCommands::TakeLost() {
    std::vector<D2D_CommondVO> lost;
    for (Sent& one : commands_) {
        if (!one.is_doubted) continue;
        one = {one.command};
        lost.push_back(one.command);
    }
    return lost;
}

}  // namespace game
