#pragma once

#include <cstdint>

#include "app/handlers/listener.h"
#include "engine/ui/control.h"
#include "ui/base/add_on.h"

namespace game {

// Makes a button follow a player or stop following him. It shows the new state at once, and the old one again
// if the server refuses.
//
//     FollowToggle::On(follow_button)->SetData(player.session_id, player.followed);
class FollowToggle final : public AddOn<FollowToggle>, Listener {
  public:
    FollowToggle() = default;
    FollowToggle(const FollowToggle& other) : AddOn(other), Listener(other) {}

    void SetData(int32_t player, bool is_followed);
    bool IsFollowed() const { return is_followed_; }

    void OnShow() override;
    void OnHide() override { EndListening(); }

  private:
    void Press();
    void Take(int32_t player, bool is_followed);
    void Show(bool is_followed);

    int32_t player_ = 0;
    bool is_followed_ = false;
};

}  // namespace game
