#pragma once

#include <cstdint>

#include "ui/players/player_icon_item.h"

namespace game {

// A player in a list. Lists of players derive their rows from it, and add a button and a line or two:
//
//     void VisitorItem::SetData(const S2C_Visitor& visitor) {
//         PlayerRow::SetData(CardOf(visitor));
//         time_text->SetValue(GameUtils::GetMomentText(visitor.visit_time));
//     }
class PlayerRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const PlayerCard& card);

    Widget<PlayerIconItem> icon_item;
    Widget<Text> name_text, level_text, online_text;
    Widget<Picture> guild_icon;
    Widget<Text> guild_name;

  protected:
    int32_t Player() const { return player_; }

  private:
    int32_t player_ = PlayerCard::nobody;
};

}  // namespace game
