#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <utility>
#include <vector>

#include "app/stores/belongings/item_any_info.h"
#include "base/singleton.h"
#include "config/constants/game_mode.h"
#include "engine/core/callback.h"

namespace game {

struct S2C_RewardTips;
struct S2C_UserReward;

// Rewards that are seen together.
struct RewardPage {
    std::string title;
    std::string note;  // more about it, or nothing
    std::vector<ItemAnyInfo> rewards;
    std::string extra_title;
    std::vector<ItemAnyInfo> extra;  // what came on top
    int32_t noble_level = 0;         // that the player has reached with it
};

// What the player has got and has not seen yet. ResourcesTipUI shows it page by page; in a battle, or while
// the hall loads, all of it waits. Main thread only.
class RewardTips : public tolvi::Singleton<RewardTips> {
  public:
    using Action = engine::Callback<void()>;

    // For files that need no screens; others write ResourcesTipUI::Open.
    void Add(std::vector<ItemAnyInfo> rewards, const Action& then = {}) {
        Add({PageOf(std::move(rewards))}, then);
    }
    // `then` follows once the last page is closed. Pages without a reward are left out.
    void Add(std::vector<RewardPage> pages, const Action& then = {});
    // What the server has changed: in passing, or to be looked at.
    void Take(const S2C_RewardTips& tips);
    // Hands it to somebody who shows it himself, as the result of a battle does; to nobody again with {}.
    using Taker = engine::Callback<void(const std::vector<ItemAnyInfo>& rewards)>;
    void HandOver(const Taker& taker) { taker_ = taker; }

    // Shows the first page that waits, if there's one and the hall to show it.
    void CheckRewardTips();
    // Whether the player has yet to see some.
    bool HasMore() const { return !reward_tips_queue_.empty(); }
    // The player has seen that page.
    void CloseFirst();
    // With another player.
    void Clear() {
        reward_tips_queue_.clear();
        yvk_item_resources.clear();
    }

    std::vector<ItemAnyInfo> yvk_item_resources;  // that scripts have told of

    // Nobody has introduced him to the player yet.
    static bool IsNewHero(const ItemAnyInfo& info) {
        return info.item_type == ITEM_TYPE::hero && !info.data.empty() && info.data[0] == 1;
    }
    // Several of one thing are counted together.
    static RewardPage PageOf(std::vector<ItemAnyInfo> rewards);
    // First those for a level's first victory, then all others, then those for the damage done to its boss.
    static std::vector<RewardPage> PagesOf(const S2C_UserReward& reward, GameMode mode);

  private:
    struct Waiting {
        RewardPage page;
        Action then;
    };
    std::deque<Waiting> reward_tips_queue_;
    Taker taker_;
};

}  // namespace game
