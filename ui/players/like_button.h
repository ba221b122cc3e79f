#pragma once

#include <cstdint>

#include "app/handlers/listener.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"
#include "ui/base/add_on.h"

namespace game {

// Makes a button like a player, and keeps the number of his likes up to date in a text anywhere on the
// screen.
//
//     LikeButton::On(btn_like)->SetData(player.session_id, player.like_count, like_text);
class LikeButton final : public AddOn<LikeButton>, Listener {
  public:
    LikeButton() = default;
    LikeButton(const LikeButton& other) : AddOn(other), Listener(other) {}

    void SetData(int32_t player, int64_t count, const engine::Widget<engine::Text>& count_text = {});

    void OnShow() override;
    void OnHide() override { EndListening(); }

  private:
    void Press();
    void Take(int32_t player, int32_t count);

    int32_t player_ = 0;
    engine::Widget<engine::Text> count_text_;
};

}  // namespace game
