#pragma once

#include <deque>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct BattleTipsInfo;

// Short lines about the player's own side: the newest one first, each for five seconds.
class BattleTipsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void ShowTips(const std::string& text);

    engine::Template<SceneObject> item_template;

  private:
    void Take(const BattleTipsInfo& tip);
    void DropOldest();
    void Arrange() const;

    std::deque<engine::Ref<SceneObject>> items_;
};

}  // namespace game
