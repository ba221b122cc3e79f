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

// Rewards that are shown together.
struct RewardPage {
    std::string title;
    std::string note;  // more about it, or nothing
    std::vector<ItemAnyInfo> rewards;
    std::string extra_title;
    std::vector<ItemAnyInfo> extra;  // extra rewards
    bool has_colored_names = false;  // by quality
    int32_t noble_level = 0;         // noble level that the player has reached by them
    engine::Callback<void()> open;   // shows another screen in place of all this, which ends with CloseFirst
};

// The queue of rewards that the player hasn't seen yet. ResourcesTipUI shows them page by page; during a
// battle, and while the hall loads, they wait. Main thread only.
class RewardTips : public tolvi::Singleton<RewardTips> {
  public:
    using Action = engine::Callback<void()>;

    // For files that don't know screens; others call ResourcesTipUI::Open.
    void Add(std::vector<ItemAnyInfo> rewards, const Action& then = {}) {
        Add({PageOf(std::move(rewards))}, then);
    }
    // Adds pages; those without a reward are left out. `then` is called once the last one is closed.
    void Add(std::vector<RewardPage> pages, const Action& then = {});
    // Handles the server's message about changed resources: they are shown for a moment, or as a page.
    void Take(const S2C_RewardTips& tips);

    // Shows the first page, if there is one and the hall is there, or the map of the guild war.
    void CheckRewardTips();
    // Whether any rewards are waiting.
    bool HasMore() const { return !reward_tips_queue_.empty(); }
    // Removes the first page, as the player has closed it.
    void CloseFirst();
    // Called when another player signs in.
    void Clear() {
        reward_tips_queue_.clear();
        yvk_item_resources.clear();
    }

    std::vector<ItemAnyInfo> yvk_item_resources;  // rewards that scripts have added

    // Whether the player has this hero for the first time and hasn't been told yet.
    static bool IsNewHero(const ItemAnyInfo& info) {
        return info.item_type == ITEM_TYPE::hero && !info.data.empty() && info.data[0] == 1;
    }
    static RewardPage PageOf(std::vector<ItemAnyInfo> rewards);
    // Pages for the first victory in a level, then for all other rewards, then for damage to its boss.
    static std::vector<RewardPage> PagesOf(const S2C_UserReward& reward, GameMode mode);

  private:
    struct Waiting {
        RewardPage page;
        Action then;
    };
    std::deque<Waiting> reward_tips_queue_;
};

}  // namespace game
