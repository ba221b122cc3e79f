#pragma once

#include "ui/star_map/talent_summary.h"

namespace game {

// All bonuses of a page of the star map.
class PrepareForEndlessBuffInfoUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const StarPages::Levels& talents);
    void Close() { Object().SetActive(false); }

    Widget<EndlessBookListAdapter> listAdapter;
    Widget<Button> close_button;
};

}  // namespace game
