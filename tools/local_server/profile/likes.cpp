#include "tools/local_server/profile/likes.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "base/serialization/own_records.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/people.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

namespace game {

RECORD(WeekOfLikes, week, likers);

bool WeekOfLikes::IsNow() const {
    return week == Calendar::ThisWeek();
}

void WeekOfLikes::Add(int32_t player) {
    if (!IsNow()) *this = {.week = Calendar::ThisWeek()};
    likers[player] += 1;
}

int32_t SampleLikes(const Player& sample) {
    return sample.id % 100 * 7 + sample.character.level * 40;
}

namespace {

// Makes the likes of a week those of all time: as many, and from the same players.
void ShareOut(int32_t likes, std::vector<std::pair<int32_t, int32_t>>& likers) {
    int32_t week = 0;
    for (const auto& [id, count] : likers) week += count;
    for (auto& [id, count] : likers) {
        const int32_t share = likes * count / week;
        week -= std::exchange(count, share);
        likes -= share;
    }
}

}  // namespace

std::vector<S2C_LikeUserInfo> LikersOf(const Asked& asked, int32_t player, LikesOf time) {
    std::vector<std::pair<int32_t, int32_t>> likers;  // and how often
    if (IsSample(player)) {
        for (const Person& person : People()) {
            const int32_t id = person.player.id;
            if (id != player && (id * 3 + player) % 5 < 2)
                likers.emplace_back(id, (id * 7 + player) % 11 + 1);
        }
        if (time == LikesOf::All) ShareOut(SampleLikes(asked.players.Find(player).value()), likers);
        const Ties own = asked.players.Find(asked.player, ties);
        if (const int32_t* liked = own.liked.Find(player)) likers.emplace_back(asked.player, *liked);
    } else if (time == LikesOf::All) {
        for (const auto& [id, count] : asked.players.Find(player, ties).likers)
            likers.emplace_back(id, count);
    } else if (const WeekOfLikes week = asked.players.Find(player, week_of_likes); week.IsNow()) {
        for (const auto& [id, count] : week.likers) likers.emplace_back(id, count);
    }
    std::ranges::stable_sort(likers, std::greater(), &std::pair<int32_t, int32_t>::second);

    std::vector<S2C_LikeUserInfo> all;
    for (const auto& [id, count] : likers) {
        if (!asked.players.Find(id)) continue;
        all.push_back(Shown<S2C_LikeUserInfo>(PageOf(asked, id)));
        all.back().like_count = count;
    }
    return all;
}

}  // namespace game
