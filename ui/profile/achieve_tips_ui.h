#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <string>

#include "base/event.h"
#include "ui/base/light.h"
#include "ui/rewards/reward_item.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(SHOW_ACHIEVE_TIPS, int32_t, int32_t,
      int64_t)  // a trophy, the tier that the player has reached, his count
}

struct AchieveGetedInfo {
    std::string name, desc;
    int32_t achieve_id = 0;
    int32_t newLevel = 0;  // from 1
};

// Achievements that the player hasn't been told of. Those from battles wait for the hall.
struct AchieveTips {
    static void Add(int32_t trophy, int32_t tier, int64_t count);

    std::deque<AchieveGetedInfo> msgQueue;
};

// An achievement that has just been reached.
class AchieveTipItem : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    void Show(const AchieveGetedInfo& info);

    Widget<GlowingRing> m_animation;
    Widget<Picture> m_icon;
    Widget<Text> m_name, m_desc;
    std::array<Widget<RewardItem>, 4> rewards;
};

// Shows these achievements one after the other, over all screens of the hall.
class AchieveTipsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<AchieveTipItem> m_bg;

  private:
    void LeaveRoomForRequests();

    bool is_show_ing_ = false;
};

}  // namespace game
