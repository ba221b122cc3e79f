#include "tools/local_server/rooms/battle_relay.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "config/constants/frame_sync_action_type.h"
#include "engine/core/log.h"

namespace game {

void BattleRelay::Tick(Clock::time_point now) {
    constexpr std::chrono::microseconds frame(33'000);
    constexpr std::chrono::minutes longest_silence(1);
    now_ = now;
    for (auto& [room, battle] : battles_) {
        std::vector<int32_t> gone;
        for (const auto& [player, member] : battle.members) {
            if (now - member.heard >= longest_silence) gone.push_back(player);
        }
        for (const int32_t player : gone) battle.Drop(player, true);
        for (; battle.due <= now && !battle.members.empty(); battle.due += frame / std::max(speed.load(), 1))
            MakeFrame(battle);
    }
    std::erase_if(battles_, [](const auto& battle) { return battle.second.members.empty(); });
}

void BattleRelay::MakeFrame(Battle& battle) {
    constexpr int32_t more_numbers = 20;  // in the long run: whoever comes back has to read all
    const Said frame = Say(S2C_MESSAGE_TYPE::SYNC_PLAYER_ACTION, battle.next);
    for (auto& [player, member] : battle.members) {
        tell_(player, frame);
        member.numbers = std::min(member.numbers + more_numbers, most_numbers);
    }
    const int32_t following = battle.next.frame_index + 1;
    if (!battle.next.actions.empty()) battle.played.push_back(std::move(battle.next));
    battle.next = {.frame_index = following};
}

void BattleRelay::Join(int32_t room, int32_t player) {
    const auto [battle, is_new] = battles_.try_emplace(room);
    if (is_new) battle->second.due = now_;
    battle->second.members[player] = {.heard = now_};
}

void BattleRelay::Expect(int32_t player) {
    if (Battle* battle = BattleOf(player)) battle->members[player].heard = now_;
}

void BattleRelay::Leave(int32_t player, bool tells_others) {
    if (Battle* battle = BattleOf(player)) battle->Drop(player, tells_others);
    std::erase_if(battles_, [](const auto& battle) { return battle.second.members.empty(); });
}

void BattleRelay::Battle::Drop(int32_t player, bool tells_others) {
    members.erase(player);
    if (tells_others)
        next.actions.push_back(
            {.session_id = player, .cmds = {.args = {static_cast<int32_t>(FrameSyncActionType::quit_game)}}});
}

void BattleRelay::TakeChecks(int32_t player, const C2S_FrameVerifys& checks) {
    constexpr size_t remembered = 2000, most_values = 20;  // clients tell twelve
    Battle* battle = BattleOf(player);
    if (!battle) return;
    battle->members[player].heard = now_;
    for (const C2S_FrameVerify& check : checks.verify_infos) {
        if (check.values.size() > most_values) continue;
        const auto [first, is_new] = battle->checks.try_emplace(check.frame, check.values);
        if (!is_new && first->second != check.values && !std::exchange(battle->differs, true))
            engine::LogError("player ", player, " sees another battle than others since frame ", check.frame);
        if (battle->checks.size() > remembered) battle->checks.erase(battle->checks.begin());
    }
}

namespace {

// Only the server knows what has been paid for.
bool IsServersOwn(const D2D_CommondVO& command) {
    using enum FrameSyncActionType;
    constexpr FrameSyncActionType codes[] = {buy_vip, bought_vip, buy_first_charge};
    return !command.args.empty() && std::ranges::any_of(codes, [&](FrameSyncActionType code) {
        return command.args[0] == static_cast<int32_t>(code);
    });
}

}  // namespace

void BattleRelay::Take(int32_t player, D2D_CommondVO command) {
    constexpr int32_t around = 4;  // numbers that go along with each command
    Battle* battle = BattleOf(player);
    if (!battle || IsServersOwn(command)) return;
    int32_t& left = battle->members[player].numbers;
    const size_t numbers = command.args.size() + around;
    if (numbers > static_cast<size_t>(left)) return;
    left -= static_cast<int32_t>(numbers);
    battle->next.actions.push_back({.session_id = player, .cmds = std::move(command)});
}

void BattleRelay::TakeFor(int32_t other, int32_t player, D2D_CommondVO command) {
    if (Battle* battle = BattleOf(player))
        battle->next.actions.push_back({.session_id = other, .cmds = std::move(command)});
}

S2C_FrameSupplement BattleRelay::PlayedSince(int32_t player, int32_t frame) const {
    const Battle* battle = BattleOf(player);
    return battle ? battle->PlayedSince(frame) : S2C_FrameSupplement();
}

S2C_FrameSupplement BattleRelay::Battle::PlayedSince(int32_t frame) const {
    S2C_FrameSupplement supplement{.current_frame = next.frame_index - 1};
    std::copy_if(played.begin(), played.end(), std::back_inserter(supplement.frames),
                 [frame](const D2D_SyncFrameAction& one) { return one.frame_index > frame; });
    return supplement;
}

BattleRelay::Battle* BattleRelay::BattleOf(int32_t player) {
    const auto found = std::find_if(battles_.begin(), battles_.end(), [player](const auto& battle) {
        return battle.second.members.count(player) > 0;
    });
    return found == battles_.end() ? nullptr : &found->second;
}

}  // namespace game
