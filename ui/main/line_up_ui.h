#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_face.h"

namespace game {

// The player's heroes, the best first.
std::vector<int32_t> BestHeroes();

class LineUpFace : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnClickAction() override;  // tells of the hero
};

// The heroes with whom the player would fight, some at a time.
class LineUpUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Refresh(const std::vector<int32_t>& heroes);

    Widget<Button> prepare_button;  // to what comes along with them
    Widget<Button> more_button;     // shows the next ones
    Widget<Text> count_text;
    engine::Template<LineUpFace> face_template;

  private:
    void ShowNext();
    void Draw();

    std::vector<int32_t> heroes_;
    size_t first_ = 0;
    RowPool<LineUpFace> faces_;
};

}  // namespace game
