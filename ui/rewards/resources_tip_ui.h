#pragma once

#include <vector>

#include "engine/templates/fields.h"
#include "engine/ui/scroll_view.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/drawn_hero_card.h"
#include "ui/payment/vip_badge.h"
#include "ui/rewards/reward_icons.h"
#include "ui/rewards/reward_tips.h"

namespace game {

struct S2C_HeroLevelUpInfo;

// Shows the rewards that the player has just got; all parts of the game use it.
//
//     ResourcesTipUI::Open(RewardLists::GetAnyInfoList(goods.resources, goods.items));
class ResourcesTipUI : public BasicUIScreen {
  public:
    static constexpr bool outlives_pages = true;
    using Action = RewardTips::Action;

    // Shows the rewards at once, or after those that are still open. `then` is called when the player has
    // closed them.
    static void Open(std::vector<ItemAnyInfo> rewards, const Action& then = {}) {
        RewardTips::Instance().Add(std::move(rewards), then);
    }
    // Shows the rewards of a battle, page by page, and then the heroes who have learned something.
    static void OpenFirstReward(const S2C_UserReward& reward, std::vector<S2C_HeroLevelUpInfo> lvup_infos,
                                GameMode mode);

    // Scripts add one reward after the other, and then show all of them.
    static void OpenYVKItemResource(int32_t id, int32_t type, int64_t count) {
        RewardTips::Instance().yvk_item_resources.emplace_back(id, static_cast<ITEM_TYPE>(type), count);
    }
    static void OpenYVKItemList() {
        const auto& all = RewardTips::Instance().yvk_item_resources;
        if (!all.empty()) Open(all);
    }
    static void ClearYVKItemList() { RewardTips::Instance().yvk_item_resources.clear(); }

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void Show(const RewardPage& page);

    Widget<Button> close_button;  // all around it
    Widget<VipBadge> noble_badge;
    Widget<Text> title_text;
    Widget<engine::ScrollView> scroll;
    Widget<Text> note_text;
    Widget<SceneObject> heroes_gob;  // new heroes
    engine::Template<DrawnHeroCard> hero_template;
    Widget<RewardIcons> rewardIcons;
    Widget<SceneObject> extra_gob;
    Widget<Text> extra_note;
    Widget<RewardIcons> extraIcons;
    Widget<Button> confirm_button;

  private:
    RowPool<DrawnHeroCard> heroes_;
    bool sounds_ = false;  // with its first page, not with those that follow while it's open
};

}  // namespace game
