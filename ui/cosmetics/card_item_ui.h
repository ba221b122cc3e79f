#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/belongings/play_with_adorn_vo.h"
#include "ui/players/player_card.h"

namespace game {

struct PlayWithOrnament;

// A visiting card: what adorns the corners and the middle of a place where a player is told of.
class CardItemUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetInfo(int32_t ornament_id);
    void SetData(const PlayWithAdornVO& ornament) { SetInfo(ornament.id); }
    void SetData(const S2C_AccompanyOrnament& ornament) { SetInfo(ornament.id); }
    void SetData(const PlayWithOrnament& ornament);
    // The one that somebody wears. One of those that all have is only seen when it's to be shown; then
    // whoever has chosen none has the first of them.
    void SetData(const Ornaments& worn, const std::vector<int32_t>& defaults, bool show_default);

    Widget<SceneObject> card_gob;
    Widget<Picture> cardBg_middle, cardBg_leftup, cardBg_rightup, cardBg_leftdown, cardBg_rightdown;
};

}  // namespace game
