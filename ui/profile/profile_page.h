#pragma once

#include <cstdint>

#include "app/stores/people/player_card.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A page of a player's profile, or a part of one. What it is besides is its base.
template <class Base>
class ProfilePageOn : public Base {
  public:
    static constexpr bool starts_hidden = true;

    void OnShow() override {
        Base::OnShow();
        if (session_id > 0) Ask();
    }
    // Shows this player from now on.
    void Open(int32_t player) {
        session_id = player;
        if (this->Visible() && session_id > 0) Ask();
    }

    int32_t session_id = PlayerCard::nobody;

  protected:
    // Has to forget the old data, and to ask the server about session_id. Called whenever the page comes into
    // view, or is for another player.
    virtual void Ask() = 0;
};
using ProfilePage = ProfilePageOn<BasicUIScreen>;

}  // namespace game
