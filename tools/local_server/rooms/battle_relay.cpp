#include "tools/local_server/rooms/battle_relay.h"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <utility>

#include "config/constants/frame_sync_action_type.h"
#include "engine/core/crash.h"

namespace game {

BattleRelay::BattleRelay(Push push) : push_(std::move(push)), thread_([this] { Run(); }) {}

void BattleRelay::Stop() {
    {
        const std::lock_guard lock(mutex_);
        is_over_ = true;
    }
    changed_.notify_all();
    if (thread_.joinable()) thread_.join();
}

S2C_FrameSupplement BattleRelay::Join(int32_t room, int32_t player, int connection) {
    const std::lock_guard lock(mutex_);
    Battle& battle = battles_[room];
    battle.members[player] = {.connection = connection, .heard = Clock::now()};
    changed_.notify_all();
    return battle.PlayedSince(0);
}

void BattleRelay::Leave(int32_t player) {
    const std::lock_guard lock(mutex_);
    for (auto& [room, battle] : battles_) battle.members.erase(player);
    std::erase_if(battles_, [](const auto& battle) { return battle.second.members.empty(); });
}

bool BattleRelay::Plays(int32_t player) const {
    const std::lock_guard lock(mutex_);
    return BattleOf(player) != nullptr;
}

void BattleRelay::Follow(int32_t player, int connection) {
    const std::lock_guard lock(mutex_);
    if (Battle* battle = BattleOf(player)) battle->members[player].connection = connection;
}

void BattleRelay::TakeChecks(int32_t player) {
    const std::lock_guard lock(mutex_);
    if (Battle* battle = BattleOf(player)) battle->members[player].heard = Clock::now();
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
    if (IsServersOwn(command)) return;
    constexpr size_t longest = 500;  // numbers
    constexpr int most = 30;         // in a frame
    const std::lock_guard lock(mutex_);
    Battle* battle = BattleOf(player);
    if (!battle || command.args.size() > longest || ++battle->members[player].commands > most) return;
    battle->next.actions.push_back({.session_id = player, .cmds = std::move(command)});
}

void BattleRelay::TakeOwn(int32_t player, D2D_CommondVO command) {
    const std::lock_guard lock(mutex_);
    if (Battle* battle = BattleOf(player))
        battle->next.actions.push_back({.session_id = player, .cmds = std::move(command)});
}

S2C_FrameSupplement BattleRelay::PlayedSince(int32_t player, int32_t frame) const {
    const std::lock_guard lock(mutex_);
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

void BattleRelay::Run() {
    engine::BeginThread("battle relay");
    constexpr std::chrono::microseconds frame(33'000);
    std::unique_lock lock(mutex_);
    auto next = Clock::now();
    while (!is_over_) {
        if (battles_.empty()) {
            changed_.wait(lock, [this] { return is_over_ || !battles_.empty(); });
            next = Clock::now();
        }
        next += frame / std::max(speed.load(), 1);
        if (changed_.wait_until(lock, next, [this] { return is_over_; })) return;
        const std::vector<Letter> letters = MakeFrames();
        // The server may just be asking for something here.
        lock.unlock();
        for (const Letter& letter : letters) push_(letter.connection, letter.message);
        lock.lock();
    }
}

std::vector<BattleRelay::Letter> BattleRelay::MakeFrames() {
    using std::chrono_literals::operator""min;
    const auto least_heard = Clock::now() - 1min;  // who has been silent since has gone
    std::vector<Letter> letters;
    for (auto& [room, battle] : battles_) {
        std::erase_if(battle.members,
                      [least_heard](const auto& member) { return member.second.heard < least_heard; });
        const Said frame = Say(S2C_MESSAGE_TYPE::SYNC_PLAYER_ACTION, battle.next);
        for (auto& [player, member] : battle.members) {
            letters.push_back({member.connection, frame});
            member.commands = 0;
        }
        const int32_t following = battle.next.frame_index + 1;
        if (!battle.next.actions.empty()) battle.played.push_back(std::move(battle.next));
        battle.next = {.frame_index = following};
    }
    std::erase_if(battles_, [](const auto& battle) { return battle.second.members.empty(); });
    return letters;
}

}  // namespace game
