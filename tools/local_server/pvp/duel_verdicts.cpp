#include "tools/local_server/pvp/duel_verdicts.h"

#include <algorithm>
#include <chrono>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/serialization/own_records.h"
#include "battle/modes/ready_battle.h"
#include "config/managers/battles/plain_player.h"
#include "config/records/events.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/pvp/duel_fight.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/pvp/team_run.h"
#include "tools/local_server/recharge/stakes.h"
#include "tools/local_server/rooms/room_answers.h"
#include "tools/local_server/running_servers.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// The level of the next robot that the player meets; 0 before the first one.
constexpr Kept<C2S_IntHolder> sparring{"sparring"};

// The id of the player's last duel whose result was saved.
constexpr Kept<S2C_StrHolder> last_duel{"last_duel"};

bool IsBlue(const S2C_PVPReadyFinishData& duel, int32_t player) {
    const auto self = std::ranges::find(duel.players, player, &S2C_PVPReadyFinishPlayerState::session_id);
    return self != duel.players.end() && self->is_blue_team;
}
bool HasFought(const S2C_PVPReadyFinishData& duel, int32_t player) {
    return std::ranges::count(duel.players, player, &S2C_PVPReadyFinishPlayerState::session_id) > 0;
}
GameMode ModeOf(const S2C_PVPReadyFinishData& duel) {
    return static_cast<GameMode>(duel.mode);
}

bool IsAgainstRobots(const S2C_PVPReadyFinishData& duel, int32_t player) {
    return std::ranges::all_of(duel.players, [&](const S2C_PVPReadyFinishPlayerState& one) {
        return one.robot_level > 0 || one.is_blue_team == IsBlue(duel, player);
    });
}

// Disputed if the result can't be found out.
enum class DuelVerdict : uint8_t { Open, Won, Lost, Disputed };

// What the players of the latest duels have reported. Both sides can claim a victory.
struct DuelWords {
    struct Decided {
        DuelVerdict verdict;
        S2C_PVPBattleResult result;
    };
    // A claimed victory that isn't decided yet.
    struct Claim {
        GameService::Clock::time_point time;
        bool is_awaited = false;  // he has asked for the result
    };
    struct Duel {
        std::string uid;
        Payload begun;                    // an S2C_PVPReadyFinishData
        std::map<int32_t, bool> has_won;  // by player, like the next two maps
        std::map<int32_t, Claim> claims;
        std::map<int32_t, Decided> decided;
        S2C_FrameSupplement played;               // until the latest claim
        std::optional<int32_t> length;            // in frames, until the first one was out of it, if known
        std::unique_ptr<DuelFight> fight;         // once they can't be believed
        GameService::Clock::time_point next_try;  // to save how it has ended
        bool is_left_over = false;                // the server has ended since, and nobody plays it any more

        const S2C_PVPReadyFinishData& Begun() const { return begun.Get<S2C_PVPReadyFinishData>(); }
    };
    std::deque<Duel> latest;

    Duel& Of(const Payload& begun) {
        constexpr size_t remembered = 1000;
        const std::string& uid = begun.Get<S2C_PVPReadyFinishData>().room_uuid;
        const auto known = std::ranges::find(latest, uid, &Duel::uid);
        if (known != latest.end()) return *known;
        if (latest.size() >= remembered) latest.pop_front();
        return latest.emplace_back(Duel{.uid = uid, .begun = begun});
    }
};

// The claims, as they are saved: a server that ends before they are decided goes on with them at its next
// start.
struct OpenClaim {
    int32_t player = 0;
    std::string uid;
    S2C_GzipCompressedData duel;  // an S2C_PVPReadyFinishData, with all that was played
    std::string server;           // which decides it (running_servers.h)

    static const tolvi::RecordType Type;
};
RECORD(OpenClaim, player, uid, duel, server);
struct OpenClaims {
    std::vector<OpenClaim> claims;

    static const tolvi::RecordType Type;
};
RECORD(OpenClaims, claims);
constexpr Kept<OpenClaims> open_claims{"open_duels"};

void ForgetClaim(Changes& all, int32_t player, const std::string& uid) {
    std::erase_if(all.Of(player, open_claims).claims,
                  [&](const OpenClaim& claim) { return claim.uid == uid && claim.player == player; });
}

void SaveClaim(const Asked& asked, const DuelWords::Duel& words) {
    constexpr size_t most = 10'000;  // frames with commands; nobody has as many who plays
    S2C_PVPReadyFinishData duel = words.Begun();
    duel.all_frame = words.played.frames;
    duel.current_frame = words.played.current_frame;
    asked.players.Change([&](Changes& all) {
        all.Of(asked.player, stake) = {};  // the duel is over, and will be paid
        if (duel.all_frame.size() > most) return;
        all.Of(asked.player, open_claims)
            .claims.push_back(
                {.player = asked.player, .uid = words.uid, .duel = Packed(duel), .server = ServerIn()});
    });
}

// Those of the server before this one.
void TakeUpClaims(GameService& service, DuelWords& all) {
    Players& players = service.For(0).players;
    constexpr Common<OpenClaims> older{"open_duels"};  // once all of them were in one record
    if (!players.See(older)->claims.empty()) {
        players.Change([&](Changes& changes) {
            for (OpenClaim& claim : std::exchange(changes.Of(older).claims, {}))
                changes.Of(claim.player, open_claims).claims.push_back(std::move(claim));
        });
    }
    std::vector<OpenClaim> claims;
    for (const int32_t player : players.Ids()) {
        const auto own = players.See(player, open_claims);
        claims.insert(claims.end(), own->claims.begin(), own->claims.end());
    }
    for (const OpenClaim& claim : claims) {
        if (IsOtherServer(claim.server)) continue;
        auto duel = Unpacked<S2C_PVPReadyFinishData>(claim.duel);
        if (!duel) {
            players.Change([&](Changes& changes) { ForgetClaim(changes, claim.player, claim.uid); });
            continue;
        }
        S2C_FrameSupplement played{.frames = std::exchange(duel->all_frame, {}),
                                   .current_frame = duel->current_frame};
        DuelWords::Duel& words = all.Of(*duel);
        if (words.played.current_frame <= played.current_frame) words.played = std::move(played);
        words.has_won[claim.player] = true;
        words.claims[claim.player] = {service.Now()};
        words.is_left_over = true;
    }
}

// Who has won by the server's own fight, as seen by this player. Begins that fight if necessary.
DuelVerdict FightAgain(const GameService& service, DuelWords::Duel& words, int32_t player) {
    using enum DuelFight::Winner;
    const DuelFight::Winner known = words.fight ? words.fight->Result() : Unknown;
    if (known == Open) return DuelVerdict::Open;
    if (known == Blue || known == Red)
        return (known == Blue) == IsBlue(words.Begun(), player) ? DuelVerdict::Won : DuelVerdict::Lost;
    if (!words.fight || words.fight->LastFrame() < words.played.current_frame) {
        words.fight = std::make_unique<DuelFight>(words.Begun(), words.played, service.content);
        return DuelVerdict::Open;
    }
    // Nobody else could have had a reason to end it.
    return known == Nobody && IsAgainstRobots(words.Begun(), player) ? DuelVerdict::Lost
                                                                     : DuelVerdict::Disputed;
}

// Not if somebody has ended a ranked one too early: friends could climb by giving up to each other.
bool Counts(const GameService& service, const DuelWords::Duel& words, int32_t player) {
    constexpr int32_t shortest = 45 * 30;  // frames. No crystal falls before the 53rd second.
    return !IsRanked(ModeOf(words.Begun())) || !service.rooms.wants_time ||
           words.length.value_or(shortest) >= shortest || IsAgainstRobots(words.Begun(), player);
}

// Decides whether a player has won. Whoever has left without a report has lost, and a reported defeat is
// believed. A claimed victory waits for the other side's report, as long as that is online and playing. If
// that claims the victory, too, or reports nothing, or has lost its connection, or are robots, the server
// fights the duel again. If both report a defeat, the duel counts for nobody, and nor does one that was too
// short.
DuelVerdict Judge(GameService& service, DuelWords::Duel& words, int32_t player) {
    constexpr std::chrono::seconds patience(5);
    if (const auto known = words.decided.find(player); known != words.decided.end())
        return known->second.verdict;
    const auto own = words.has_won.find(player);
    if (own == words.has_won.end()) {
        const int32_t last_frame = service.rooms.FoughtIn(player)->Find(player)->last_frame;
        if (!words.length && last_frame > 0) words.length = last_frame;
        return Counts(service, words, player) ? DuelVerdict::Lost : DuelVerdict::Disputed;
    }
    const S2C_PVPReadyFinishData& duel = words.Begun();
    bool has_lost = false, claims_it = false, still_plays = false, may_report = false;  // the other side
    for (const S2C_PVPReadyFinishPlayerState& other : duel.players) {
        if (other.is_blue_team == IsBlue(duel, player)) continue;
        const auto word = words.has_won.find(other.session_id);
        if (word != words.has_won.end()) {
            (word->second ? claims_it : has_lost) = true;
        } else if (service.rooms.relay.Plays(other.session_id)) {
            still_plays = true;
            may_report = may_report || service.IsOnline(other.session_id);
        }
    }
    const bool counts = Counts(service, words, player);
    if (!own->second) return (has_lost && !claims_it) || !counts ? DuelVerdict::Disputed : DuelVerdict::Lost;
    if (words.is_left_over) {  // the rules may have changed since: it costs him nothing
        const DuelVerdict verdict = FightAgain(service, words, player);
        return verdict == DuelVerdict::Lost ? DuelVerdict::Disputed : verdict;
    }
    if (claims_it || IsAgainstRobots(duel, player)) return FightAgain(service, words, player);
    // Once the server fights it again, that decides, also if the other side's place is given up meanwhile.
    if (!still_plays && (has_lost || !counts || !words.fight))
        return counts ? DuelVerdict::Won : DuelVerdict::Disputed;
    const auto claim = words.claims.find(player);
    const bool is_new = claim == words.claims.end() || service.Now() - claim->second.time < patience;
    if (may_report && is_new) return DuelVerdict::Open;
    const DuelVerdict verdict = FightAgain(service, words, player);
    return verdict == DuelVerdict::Disputed && still_plays ? DuelVerdict::Open : verdict;  // they fight on
}

Goods PrizeFor(DuelVerdict verdict) {
    return verdict == DuelVerdict::Won ? GoodsOf(room_prize) : Goods();
}

// Whoever has left a duel tells nothing of it; he finds his defeat among his battles all the same.
void LogLeftDuel(const Asked& asked, const DuelWords::Duel& words) {
    const C2S_Message_VO told{
        .data = Payload(C2S_PVPBattleStatistics{.is_blue_win_team = !IsBlue(words.Begun(), asked.player),
                                                .end_frame = words.length.value_or(0)})};
    LogBattle({asked.service, asked.players, 0, asked.player, told},
              *asked.service.rooms.FoughtIn(asked.player), false, 0);
}

// Saves the player's result once, with all that follows from it.
S2C_PVPBattleResult Conclude(const Asked& asked, DuelWords::Duel& words, DuelVerdict verdict,
                             Messages& messages) {
    if (const auto known = words.decided.find(asked.player); known != words.decided.end())
        return known->second.result;
    S2C_PVPBattleResult result;
    std::vector<int32_t> corrected;  // players
    const S2C_PVPReadyFinishData& duel = words.Begun();
    const GameMode mode = ModeOf(duel);
    const bool is_won = verdict == DuelVerdict::Won, is_blue = IsBlue(duel, asked.player);
    result.is_rank = IsRanked(mode);
    if (result.is_rank) {  // shown also if the duel changes nothing
        const Ladder own = LadderOf(asked, ArenaOf(mode));
        result.pre_rank_level_info = result.rank_level_info = own.rank;
        result.pre_protect_point = result.protect_point = own.points;
    }
    // Whoever has won for nothing reads that he has won, here and in his records.
    const bool claims_it = words.has_won.contains(asked.player) && words.has_won.at(asked.player);
    const bool reads_victory = is_won || (verdict == DuelVerdict::Disputed && claims_it);
    result.is_blue_team_win = reads_victory == is_blue;
    if (verdict == DuelVerdict::Disputed) engine::LogWarning("nobody gets anything for the duel ", words.uid);
    if (!words.has_won.contains(asked.player)) LogLeftDuel(asked, words);
    const auto pay = [&](Changes& all) {
        all.Of(asked.player, last_duel).value = words.uid;
        ForgetClaim(all, asked.player, words.uid);
        // Corrects the other side's result, if it was believed before. What is left over is never believed.
        for (const auto& [other, before] : words.decided) {
            const bool is_wrong = verdict == DuelVerdict::Disputed ? before.verdict != verdict
                                                                   : is_won && before.verdict == verdict;
            if (!is_wrong || words.is_left_over || IsBlue(duel, other) == is_blue) continue;
            if (before.result.is_rank) TakeBack(all, other, mode, before.result);
            corrected.push_back(other);
        }
        Settled settled = Settle(asked, all, words.uid, reads_victory, PrizeFor(verdict));
        if (verdict == DuelVerdict::Disputed || !settled.is_new) return settled;
        if (result.is_rank) {
            const Messages gained = Climb(asked, all, mode, is_won, result);
            settled.messages.insert(settled.messages.end(), gained.begin(), gained.end());
        }
        if (mode == GameMode::pvp_nvn) CountForRun(asked, all, is_won);
        const auto robot = std::ranges::find_if(
            duel.players, [](const S2C_PVPReadyFinishPlayerState& one) { return one.robot_level > 0; });
        if (robot != duel.players.end())
            all.Of(asked.player, sparring).int_value = NextRobotLevel(robot->robot_level, is_won);
        return settled;
    };
    // At once: his client may not live to ask for the result.
    const Messages paid = ToldByResult(SettleWith(asked, words.uid, pay)).messages;
    messages.insert(messages.end(), paid.begin(), paid.end());
    if (result.is_rank) messages.push_back(TellRanks(asked));
    asked.service.WhenSaved([&words, player = asked.player, verdict, result, corrected] {
        words.decided[player] = {verdict, result};
        for (const int32_t other : corrected) words.decided.erase(other);  // until he asks again
    });
    return result;
}

}  // namespace

int32_t RobotLevelFor(const Asked& asked) {
    return std::max(asked.players.Find(asked.player, sparring).int_value, 1);
}

Messages TellDuel(const Asked& asked) {
    const Room* room = asked.service.rooms.FoughtIn(asked.player);
    if (!room || !room->players) return NoRoom();
    const auto& duel = room->players.Get<S2C_PVPReadyFinishData>();
    DuelWords::Duel& words = asked.service.Remember<DuelWords>().Of(room->players);
    const DuelVerdict verdict = room->Find(asked.player)->IsInBattle()
                                    ? DuelVerdict::Open
                                    : Judge(asked.service, words, asked.player);
    if (verdict == DuelVerdict::Open) {  // he is told when it's decided, and clients ask again
        if (const auto claim = words.claims.find(asked.player); claim != words.claims.end())
            claim->second.is_awaited = true;
        return {};
    }
    Messages messages;
    S2C_PVPBattleResult result = Conclude(asked, words, verdict, messages);
    const Settled settled = Settle(asked, room->battle_uid, verdict == DuelVerdict::Won, PrizeFor(verdict));
    if (messages.empty()) {  // he was paid before, and may not have heard it
        messages = settled.messages;
        if (result.is_rank) messages.push_back(TellRanks(asked));
    }
    S2C_GVEBattleResult report = ReportOf(asked, settled, room->battle_uid, 0);
    for (const S2C_PVPReadyFinishPlayerState& player : duel.players)
        (player.is_blue_team ? result.blue_players : result.red_players).push_back(player.session_id);
    result.mode = static_cast<int32_t>(room->mode);
    result.room_uuid = room->battle_uid;
    if (result.users_reward.empty()) result.users_reward.emplace_back();
    S2C_UserReward& reward = result.users_reward[0];
    reward.session_id = asked.player;
    Goods goods = settled.goods;
    // The result of angels and demons has no page for the rank, so what that brings is among the rest.
    if (EventOf(asked.service, ModeOf(duel), duel.random_seed) == GameRandomEventType::angle_and_demon)
        AddUp(goods,
              {std::exchange(reward.rank_point_resource, {}), std::exchange(reward.rank_point_item, {})});
    reward.resources = std::move(goods.resources);
    reward.items = std::move(goods.items);
    result.game_params = std::move(report.game_params);
    messages.push_back(Say(answer::PVP_BATTLE_RESULT, result));
    return messages;
}

void DecideClaims(GameService& service) {
    DuelWords& all = service.Remember<DuelWords>();
    service.DoOnceIn(1, "take up duels", [&] { TakeUpClaims(service, all); });
    for (DuelWords::Duel& words : all.latest) {
        if (service.Now() < words.next_try) continue;
        for (const auto& [player, claim] : words.claims) {
            const DuelVerdict verdict = Judge(service, words, player);
            if (verdict == DuelVerdict::Open) continue;
            const Asked asked = service.For(player);
            const bool is_awaited = claim.is_awaited;
            Messages messages;
            if (!engine::Guard("the end of a duel", [&] { Conclude(asked, words, verdict, messages); })) {
                words.next_try = service.Now() + std::chrono::minutes(1);
                return;
            }
            words.claims.erase(asked.player);
            if (words.claims.empty()) words.played = {};
            for (const Said& message : messages) service.Tell(asked.player, message);
            if (is_awaited) service.AnswerUnasked(asked.player, ask::PVP_GET_BATTLE_RESULT.id);
            return;
        }
    }
}

Messages CountLast(const Asked& asked) {
    Messages messages;
    const Room* room = asked.service.rooms.FoughtIn(asked.player);
    const bool is_duel = room && room->players.Is<S2C_PVPReadyFinishData>();
    if (!is_duel || asked.service.rooms.relay.Plays(asked.player)) return messages;
    // Others may have fought it, before he came into their room.
    if (!HasFought(room->players.Get<S2C_PVPReadyFinishData>(), asked.player)) return messages;
    if (asked.players.Find(asked.player, last_duel).value == room->battle_uid) return messages;
    DuelWords::Duel& words = asked.service.Remember<DuelWords>().Of(room->players);
    if (words.claims.contains(asked.player)) return messages;
    Conclude(asked, words, Judge(asked.service, words, asked.player), messages);
    return messages;
}

Messages TakeDuel(const Asked& asked, const C2S_PVPBattleStatistics& told) {
    const Room* room = asked.service.rooms.Of(asked.player);
    // He leaves the battle when all of this is saved. The log has his own word first, and is corrected.
    const Messages finished = FinishBattle(asked, false, 0);
    Messages messages;
    if (room && asked.service.rooms.relay.Plays(asked.player)) {
        DuelWords::Duel& words = asked.service.Remember<DuelWords>().Of(room->players);
        const bool has_won = told.is_blue_win_team == IsBlue(words.Begun(), asked.player);
        words.has_won[asked.player] = has_won;
        words.length = asked.service.rooms.relay.LastWithAll(asked.player);
        if (has_won) words.played = asked.service.rooms.relay.PlayedSince(asked.player, 0);
        const DuelVerdict verdict = Judge(asked.service, words, asked.player);
        if (verdict == DuelVerdict::Open) {
            SaveClaim(asked, words);
            asked.service.WhenSaved([&words, player = asked.player, now = asked.service.Now()] {
                words.claims[player] = {.time = now};
            });
        } else {
            Conclude(asked, words, verdict, messages);
            if (words.claims.empty()) words.played = {};
        }
    }
    messages.insert(messages.end(), finished.begin(), finished.end());
    return messages;
}

GameRandomEventType EventOf(const GameService& service, GameMode mode, int32_t random_seed) {
    const auto& events = service.tables.Get<RandomEventConfigVO>().random_event_config;
    return GameRandomEventType{RandomEventOf(mode, random_seed, static_cast<int32_t>(events.Count()))};
}

}  // namespace game
