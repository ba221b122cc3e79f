#include "tools/local_server/rooms/battle_relay.h"

#include <algorithm>
#include <initializer_list>
#include <iterator>
#include <utility>

#include "battle/local_server/raid_room_fight.h"
#include "battle/raid/raid_robots.h"
#include "config/constants/frame_sync_action_type.h"
#include "engine/core/log.h"
#include "net/messages/battle.h"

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
        for (; battle.due <= now && !battle.members.empty();
             battle.due += frame / std::max(speed.load(), 1)) {
            if (battle.referee && !battle.referee->IsReady()) {
                battle.due = now;
                break;
            }
            MakeFrame(battle);
        }
    }
    EndEmptyOnes();
}

std::chrono::milliseconds BattleRelay::Pause() const {
    std::chrono::milliseconds pause(100);
    for (const auto& [room, battle] : battles_)
        pause = std::min(pause, std::chrono::ceil<std::chrono::milliseconds>(battle.due - now_));
    return std::max(pause, std::chrono::milliseconds(1));
}

void BattleRelay::EndEmptyOnes() {
    std::erase_if(battles_, [](const auto& entry) {
        const Battle& battle = entry.second;
        if (battle.members.empty() && battle.referee) battle.referee->End();
        return battle.members.empty();
    });
}

void BattleRelay::MakeFrame(Battle& battle) {
    constexpr int32_t more_numbers = 20;  // in the long run: whoever comes back has to read all
    for (D2D_SyncFrameAction& frame : battle.next)
        frame.actions.insert(frame.actions.end(), battle.for_all.begin(), battle.for_all.end());
    battle.for_all.clear();
    if (battle.referee) battle.referee->Judge(battle.next);
    std::vector<Said> frames(battle.next.size());  // of parts in which somebody plays
    for (auto& [player, member] : battle.members) {
        member.numbers = std::min(member.numbers + more_numbers, most_numbers);
        if (!member.gets_frames) continue;
        Said& frame = frames[member.part];
        if (frame.empty()) frame = Say(S2C_MESSAGE_TYPE::SYNC_PLAYER_ACTION, battle.next[member.part]);
        tell_(player, frame);
    }
    for (size_t part = 0; part < battle.next.size(); ++part) {
        D2D_SyncFrameAction& frame = battle.next[part];
        const int32_t following = frame.frame_index + 1;
        if (!frame.actions.empty()) battle.parts[part].played.push_back(std::move(frame));
        frame = {.frame_index = following};
    }
}

void BattleRelay::Prepare(int32_t room, int32_t parts, std::shared_ptr<Referee> referee) {
    const auto count = static_cast<size_t>(std::max(parts, 1));
    battles_[room] = {.parts = std::vector<Part>(count),
                      .next = std::vector<D2D_SyncFrameAction>(count, {.frame_index = 1}),
                      .due = now_,
                      .referee = std::move(referee)};
}

void BattleRelay::Join(int32_t room, int32_t player, int32_t part, bool gets_frames) {
    const auto [battle, is_new] = battles_.try_emplace(room);
    if (is_new) battle->second.due = now_;
    const auto last = static_cast<int32_t>(battle->second.parts.size()) - 1;
    battle->second.members[player] = {.heard = now_,
                                      .acted = battle->second.next[0].frame_index,
                                      .part = static_cast<size_t>(std::clamp(part, 0, last)),
                                      .gets_frames = gets_frames};
}

void BattleRelay::Expect(int32_t player) {
    if (Battle* battle = BattleOf(player)) battle->members[player].heard = now_;
}

void BattleRelay::Miss(int32_t player) {
    Battle* battle = BattleOf(player);
    if (!battle) return;
    Member& member = battle->members[player];
    member.away_since = now_;
    member.gets_frames = false;
}
void BattleRelay::CatchUp(int32_t player) {
    if (Battle* battle = BattleOf(player)) battle->members[player].gets_frames = true;
}
std::optional<BattleRelay::Clock::time_point> BattleRelay::AwaySince(int32_t player) const {
    const Battle* battle = BattleOf(player);
    return battle ? battle->members.at(player).away_since : std::nullopt;
}

bool BattleRelay::Sleeps(int32_t player) const {
    const Battle* battle = BattleOf(player);
    return battle && RaidSleepers::IsAsleep(battle->members.at(player).acted, battle->next[0].frame_index);
}

void BattleRelay::Leave(int32_t player, bool tells_others) {
    if (Battle* battle = BattleOf(player)) battle->Drop(player, tells_others);
    EndEmptyOnes();
}

void BattleRelay::Battle::Drop(int32_t player, bool tells_others) {
    const size_t part = members.at(player).part;
    members.erase(player);
    if (!last_with_all) last_with_all = next[0].frame_index - 1;
    if (!tells_others || members.empty()) return;
    const bool is_last =
        std::ranges::none_of(members, [part](const auto& other) { return other.second.part == part; });
    if (is_last && referee && referee->KeepsPlaceOf(static_cast<int32_t>(part), player)) return;
    next[part].actions.push_back(
        {.session_id = player, .cmds = {.args = {static_cast<int32_t>(FrameSyncActionType::quit_game)}}});
}

void BattleRelay::TakeChecks(int32_t player, const C2S_FrameVerifys& checks) {
    constexpr size_t remembered = 2000, most_values = 20;  // clients tell twelve
    Battle* battle = BattleOf(player);
    if (!battle) return;
    Member& member = battle->members[player];
    member.heard = now_;
    member.away_since.reset();
    Part& part = battle->parts[member.part];
    for (const C2S_FrameVerify& check : checks.verify_infos) {
        if (check.values.size() > most_values) continue;
        const auto [first, is_new] = part.checks.try_emplace(check.frame, check.values);
        if (!is_new && first->second != check.values && !std::exchange(part.differs, true))
            engine::LogError("player ", player, " sees another battle than others since frame ", check.frame);
        if (part.checks.size() > remembered) part.checks.erase(part.checks.begin());
    }
}

namespace {

bool IsCommandOf(std::initializer_list<FrameSyncActionType> codes, const D2D_CommondVO& command) {
    return !command.args.empty() && std::ranges::any_of(codes, [&](FrameSyncActionType code) {
        return command.args[0] == static_cast<int32_t>(code);
    });
}

// Only the server knows what has been paid for.
bool IsServersOwn(const D2D_CommondVO& command) {
    using enum FrameSyncActionType;
    return IsCommandOf({buy_vip, bought_vip, buy_first_charge}, command);
}
bool IsTalk(const D2D_CommondVO& command) {
    return IsCommandOf({FrameSyncActionType::pet_emoji, FrameSyncActionType::quick_chat}, command);
}

}  // namespace

bool BattleRelay::Take(int32_t player, D2D_CommondVO command) {
    constexpr int32_t around = 4;  // numbers that go along with each command
    Battle* battle = BattleOf(player);
    if (!battle || IsServersOwn(command)) return false;
    Member& member = battle->members[player];
    if (battle->referee && !battle->referee->Allows(static_cast<int32_t>(member.part), command)) return false;
    if (!IsTalk(command)) {
        member.acted = battle->next[0].frame_index;
    } else if (!member.talk.Take(now_)) {
        return false;
    }
    const size_t numbers = command.args.size() + around;
    if (numbers > static_cast<size_t>(member.numbers)) return false;
    member.numbers -= static_cast<int32_t>(numbers);
    auto& actions = IsForAllRooms(command) ? battle->for_all : battle->next[member.part].actions;
    actions.push_back({.session_id = player, .cmds = std::move(command)});
    return true;
}

void BattleRelay::TakeFor(int32_t other, int32_t player, D2D_CommondVO command) {
    if (Battle* battle = BattleOf(player))
        battle->next[battle->members[player].part].actions.push_back(
            {.session_id = other, .cmds = std::move(command)});
}

int32_t BattleRelay::FrameOf(int32_t player) const {
    const Battle* battle = BattleOf(player);
    return battle ? battle->next[0].frame_index - 1 : 0;
}

int32_t BattleRelay::LastWithAll(int32_t player) const {
    const Battle* battle = BattleOf(player);
    return battle ? battle->last_with_all.value_or(FrameOf(player)) : 0;
}

S2C_FrameSupplement BattleRelay::PlayedSince(int32_t player, int32_t frame) const {
    S2C_FrameSupplement supplement{.current_frame = FrameOf(player)};
    if (const Battle* battle = BattleOf(player)) {
        const std::vector<D2D_SyncFrameAction>& played =
            battle->parts[battle->members.at(player).part].played;
        std::ranges::copy_if(played, std::back_inserter(supplement.frames),
                             [frame](const D2D_SyncFrameAction& one) { return one.frame_index > frame; });
    }
    return supplement;
}

BattleRelay::Battle* BattleRelay::BattleOf(int32_t player) {
    const auto found = std::find_if(battles_.begin(), battles_.end(), [player](const auto& battle) {
        return battle.second.members.count(player) > 0;
    });
    return found == battles_.end() ? nullptr : &found->second;
}

}  // namespace game
