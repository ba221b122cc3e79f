#pragma once

#include <cstdint>

#include "ui/heroes/wearing/wearing_bag.h"

namespace game {

// The wings that a hero can wear. They are seen in battles, and make heroes of one colour stronger.
class HeroWingUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t skin);
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> hero_preview_parent;
    Widget<WearingBag> bag;
    Widget<Button> close_button;

  private:
    void ShowBag();
    void Wear(int32_t wing);

    int32_t hero_ = 0;
};

}  // namespace game
