#pragma once

#include <array>
#include <chrono>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "tools/local_server/game_service.h"

namespace game {

// Rankings as they were last made. It takes long to go through all players, so a ranking is only made anew
// when anybody has changed, or after some seconds.
//
//     const std::vector<Place>& places = Boards<Place>::Get(asked, {arena}, [&] { return Make(asked, arena);
//     });
template <class Place>
class Boards {
  public:
    using Key = std::array<int32_t, 4>;  // which one of those with such places

    // The reference lasts until somebody asks for the next one.
    static const std::vector<Place>& Get(const Asked& asked, const Key& key,
                                         const std::function<std::vector<Place>()>& make) {
        constexpr size_t many = 100;  // the key is the player's word
        constexpr std::chrono::seconds longest(5);
        std::map<Key, Board>& all = asked.service.template Remember<Boards>().all_;
        const int64_t change = asked.players.LastChange();
        const GameService::Clock::time_point now = asked.service.Now();
        if (const auto known = all.find(key);
            known != all.end() && known->second.change == change && now < known->second.until)
            return known->second.places;
        if (all.size() >= many) all.clear();
        return (all[key] = {change, now + longest, make()}).places;
    }

  private:
    struct Board {
        int64_t change = 0;
        GameService::Clock::time_point until;
        std::vector<Place> places;
    };
    std::map<Key, Board> all_;
};

}  // namespace game
