#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/players/player_icon_item.h"

namespace game {

// A row of players who have done something for this one lately. A touch beside the faces opens the whole
// list.
class FacesUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    template <class Players>
    void ShowFaces(const Players& players) {
        constexpr size_t most = 5;
        const auto count = std::min<size_t>(most, players.size());
        faces_.Show(item_template, std::span(players).first(count),
                    [](PlayerIconItem& face, const auto& player) { face.SetData(CardOf(player)); });
        none_text.SetActive(count == 0);
    }

    Widget<Button> open_button;  // behind all of it
    Widget<Text> count_text, today_text, none_text;
    engine::Template<PlayerIconItem> item_template;

  private:
    RowPool<PlayerIconItem> faces_;
};

// The players who like this one, with a button to like him, too.
class LikeListUI : public FacesUI {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<Button> btn_like;
};

}  // namespace game
