#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/bond_row.h"

namespace game {

// The heroes of one colour whom the player has left out of this battle.
class BattleBanRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct Shown {
        int32_t colour = 0;
        std::vector<int32_t> heroes;
    };
    void SetData(const Shown& row);

    Widget<Text> colour_text, limit_text, nobody_text;  // limit_text: how many of the colour had to stay
    engine::Template<FetterNameItem> hero_template;

  private:
    RowPool<FetterNameItem> heroes_;
};

// Shows the heroes whom the shops of this battle don't offer, as the player has wanted it.
class BattleBanPoolUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Open(Banned()); }
    void Open(const std::vector<int32_t>& heroes);
    void Close() { Object().SetActive(false); }
    static std::vector<int32_t> Banned();

    engine::Template<BattleBanRow> row_template;
    Widget<Button> close_button;

  private:
    RowPool<BattleBanRow> rows_;
};

}  // namespace game
