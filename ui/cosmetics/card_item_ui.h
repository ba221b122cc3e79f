#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/belongings/play_with_adorn_vo.h"
#include "app/stores/people/player_card.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct PlayWithOrnament;

// A visiting card: ornaments for the corners and the middle of a panel about a player.
class CardItemUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetInfo(int32_t ornament_id);
    void SetData(const PlayWithAdornVO& ornament) { SetInfo(ornament.id); }
    void SetData(const S2C_AccompanyOrnament& ornament) { SetInfo(ornament.id); }
    void SetData(const PlayWithOrnament& ornament);
    // Shows the card that somebody wears. `defaults` are cards that all players have: those are only shown
    // with `show_default`, and then also the first of them for a player who has chosen none.
    void SetData(const Ornaments& worn, const std::vector<int32_t>& defaults, bool show_default);

    Widget<SceneObject> card_gob;
    Widget<Picture> cardBg_middle, cardBg_leftup, cardBg_rightup, cardBg_leftdown, cardBg_rightdown;
};

}  // namespace game
