#include "tools/local_server/tower/team_climbs.h"

#include <algorithm>
#include <utility>

#include "base/serialization/own_records.h"
#include "base/utils.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "net/messages/tower.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/tower/climb.h"
#include "tools/local_server/tower/tower_home.h"

namespace game {

RECORD(TeamClimb, id, mate, start_time, record);
RECORD(TeamClimbs, all, played, begun, begun_today, day);

const TeamClimb* TeamClimbs::At(int32_t place) const {
    const auto climb = std::ranges::find_if(all, [place](const TeamClimb& climb) {
        return climb.record.place == place && climb.record.is_climbing;
    });
    return climb == all.end() ? nullptr : &*climb;
}
const TeamClimb* TeamClimbs::With(const std::string& id) const {
    const auto climb = std::ranges::find_if(
        all, [&](const TeamClimb& climb) { return climb.id == id && climb.record.is_climbing; });
    return climb == all.end() ? nullptr : &*climb;
}
int32_t TeamClimbs::FreePlace() const {
    for (int32_t place = 0; place < places; ++place) {
        if (!At(place)) return place;
    }
    return -1;
}

namespace {

// Changes a climb of two. Points and rankings belong to all climbs together, and are saved with the player's
// own tower, so they are swapped in meanwhile.
void ChangeTeamClimb(TowerRecord& own, TeamClimb& climb, Player& player,
                     const std::function<void(TowerRecord& record, Player& player)>& change) {
    const auto exchange = [&] {
        std::swap(own.home, climb.record.home);
        std::swap(own.season, climb.record.season);  // of the goods at home
        std::swap(own.best, climb.record.best);
    };
    exchange();
    change(climb.record, player);
    exchange();
    own.home.has_single_progress = climb.record.end.challenge_info.has_single_progress = own.is_climbing;
}

// Behind its guard a chapter is over, also before he has chosen where to go in the next one.
int32_t ChapterOf(const TowerRecord& record) {
    return record.climb.current_event.passed ? record.climb.chapter : record.node_chapter;
}

S2C_TowerTeammateProgressSync ProgressOf(const TowerRecord& record) {
    const int32_t chapter = ChapterOf(record);
    const S2C_IntArrHolder* walked = record.climb.step_choose_history.Find(chapter);
    const bool has_begun = walked && !walked->int_arr.empty();
    // Maps mark nobody without a floor, so he is on the way to the first one.
    return {.teammate_chapter = chapter,
            .teammate_chapter_level = has_begun ? static_cast<int32_t>(walked->int_arr.size()) : 1,
            .teammate_choose_id = has_begun ? walked->int_arr.back() : 0};
}
// A sample player has no climb of his own, and goes along.
S2C_TowerTeammateProgressSync ProgressOfMate(const Asked& asked, const TeamClimb& climb) {
    if (IsSample(climb.mate)) return ProgressOf(climb.record);
    const TeamClimbs climbs = asked.players.Find(climb.mate, team_climbs);
    const TeamClimb* same = climbs.With(climb.id);
    return same ? ProgressOf(same->record) : S2C_TowerTeammateProgressSync();
}

bool IsPlayedByMate(const Asked& asked, const TeamClimb& climb) {
    const TeamClimbs of_mate = asked.players.Find(climb.mate, team_climbs);
    const TeamClimb* same = of_mate.With(climb.id);
    return same && same->record.place == of_mate.played;
}

}  // namespace

bool InClimb(const Asked& asked, int32_t place,
             const std::function<void(TowerRecord& record, Player& player)>& change) {
    bool is_there = false;
    asked.players.Change([&](Changes& all) {
        if (!all.Has(asked.player)) return;
        TowerRecord& own = all.Of(asked.player, own_climb);
        Player& player = all.Of(asked.player);
        if (place == TowerRecord::alone) {
            is_there = true;
            return change(own, player);
        }
        for (TeamClimb& climb : all.Of(asked.player, team_climbs).all) {
            if (climb.record.place != place) continue;
            is_there = true;
            ChangeTeamClimb(own, climb, player, change);
        }
    });
    return is_there;
}

int32_t PlaceOf(const Asked& asked, const std::string& battle_uid) {
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    const auto fought = std::ranges::find_if(climbs.all, [&](const TeamClimb& climb) {
        return !battle_uid.empty() && climb.record.battle_uid == battle_uid;
    });
    return fought == climbs.all.end() ? TowerRecord::alone : fought->record.place;
}

int32_t PlayedPlace(const Asked& asked) {
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    return climbs.At(climbs.played) ? climbs.played : TowerRecord::alone;
}
void Play(const Asked& asked, int32_t place) {
    asked.players.Change(asked.player, team_climbs,
                         [place](TeamClimbs& climbs, Player&) { climbs.played = place; });
}

int32_t BegunToday(const Asked& asked) {
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    return climbs.day == Calendar::Today() ? climbs.begun_today : 0;
}

// Sample players have no limits.
TeamRefusal WhyNotClimb(const Asked& asked, int32_t difficulty) {
    constexpr int32_t in_team = 2;
    if (IsSample(asked.player)) return TeamRefusal::No;
    const auto& table = asked.service.tables.Get<TowerConfigVO>();
    const TowerChallengeCountVO* most = table.challenge_count.Find(in_team);
    if (most && most->num >= 0 && BegunToday(asked) >= most->num) return TeamRefusal::EnoughToday;
    if (asked.players.Find(asked.player, team_climbs).FreePlace() < 0) return TeamRefusal::NoPlace;
    bool is_open = false;
    InClimb(asked, TowerRecord::alone, [&](TowerRecord& record, Player& player) {
        is_open = TowerHome(record, player, asked.service.tables).IsOpen(difficulty);
    });
    return is_open ? TeamRefusal::No : TeamRefusal::NotOpen;
}

void BeginTogether(const Asked& asked, int32_t mate, int32_t place, int32_t difficulty) {
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    const std::string id = engine::Concat(asked.player, '-', mate, '-', now);
    for (const int32_t player : {asked.player, mate}) {
        const int32_t other = player == mate ? asked.player : mate;
        if (IsSample(player)) continue;
        const Asked self = asked.service.For(player);
        self.players.Change(player, team_climbs, [&](TeamClimbs& climbs, Player&) {
            if (player != asked.player || climbs.At(place)) place = climbs.FreePlace();
            std::erase_if(climbs.all, [&](const TeamClimb& climb) { return climb.record.place == place; });
            climbs.begun_today = climbs.day == Calendar::Today() ? climbs.begun_today + 1 : 1;
            climbs.day = Calendar::Today();
            climbs.played = place;
            // Each climb has its own range of ids for battles.
            constexpr int32_t most_battles = 1000;
            TeamClimb& climb = climbs.all.emplace_back();
            climb = {.id = id, .mate = other, .start_time = now};
            climb.record.place = place;
            climb.record.rooms = ++climbs.begun * most_battles;
        });
        InClimb(self, place, [&](TowerRecord& record, Player& climber) {
            Climb(record, climber, asked.service.tables).Begin({difficulty});
        });
    }
}

std::optional<S2C_TeamTowerInfo> TeamInfo(const Asked& asked, int32_t place) {
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    const TeamClimb* climb = climbs.At(place);
    if (!climb) return {};
    return S2C_TeamTowerInfo{
        .tower_info = climb->record.climb,
        .archive_index = place,
        .teammate_progress = ProgressOfMate(asked, *climb),
        .teammate_image = asked.players.Find(climb->mate).value_or(Player()).character.image,
        .archive_id = climb->id,
        .teammate_id = climb->mate};
}

std::vector<S2C_TeamChallengeInfo> ListTeams(const Asked& asked) {
    enum MateState { climbs = 1, has_ended = 3 };
    std::vector<S2C_TeamChallengeInfo> list;
    for (const TeamClimb& climb : asked.players.Find(asked.player, team_climbs).all) {
        if (!climb.record.is_climbing) continue;
        const Player mate = asked.players.Find(climb.mate).value_or(Player());
        const bool is_with_him = ProgressOfMate(asked, climb) != S2C_TowerTeammateProgressSync();
        const S2C_TowerInfo& way = climb.record.climb;
        list.push_back(
            {.index = climb.record.place,
             .start_time = climb.start_time,
             .teammate_image = mate.character.image,
             .teammate_name = mate.character.name,
             .chapter = ChapterOf(climb.record),
             .teammate_state = is_with_him ? climbs : has_ended,
             .difficulty = way.difficulty,
             .teammate_online_state = static_cast<int32_t>(PresenceOf(asked.service, climb.mate))});
    }
    return list;
}

void TellMate(const Asked& asked, int32_t place) {
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    const auto climb = std::ranges::find_if(
        climbs.all, [place](const TeamClimb& climb) { return climb.record.place == place; });
    if (climb == climbs.all.end()) return;
    if (IsSample(climb->mate))
        return asked.service.Tell(
            asked.player, Say(S2C_MESSAGE_TYPE::TOWER_TEAMMATE_PROGRESS_SYNC, ProgressOfMate(asked, *climb)));
    // Only tells the other player if he's in this climb now, as he may have several.
    if (!IsPlayedByMate(asked, *climb)) return;
    // Who has given up is nowhere any more.
    const S2C_TowerTeammateProgressSync progress =
        climb->record.is_climbing ? ProgressOf(climb->record) : S2C_TowerTeammateProgressSync();
    asked.service.Tell(climb->mate, Say(S2C_MESSAGE_TYPE::TOWER_TEAMMATE_PROGRESS_SYNC, progress));
}

}  // namespace game
