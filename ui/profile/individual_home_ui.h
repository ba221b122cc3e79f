#pragma once

#include "ui/players/player_icon_item.h"
#include "ui/profile/profile_page.h"

namespace game {

// The first page: what a player says and shows of himself.
class IndividualHomeUI : public ProfilePage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    bool open_visitor = false;  // with its visitors, the next time

    Widget<PlayerIconItem> player_icon;
    Widget<Text> name_text;

  protected:
    void Ask() override;

  private:
    void Take(const S2C_Pannel& panel);
};

}  // namespace game
