#pragma once

#include <cstdint>

#include "config/records/campaign.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/star_map/star_lights.h"
#include "ui/star_map/star_pages.h"

namespace game {

// A star of the map: lit, ready to be lit, or still locked.
class StarMapEndlessItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void SetData(const SecretDictionTalentUp& talent, const StarPages::Levels& levels, int32_t chosen);
    void SetChoose(int32_t chosen);
    void ClickInfo();
    // Names are only shown while the player is near.
    void SetNear(bool is_near);

    int32_t skill_id = -1;

    Widget<StarLight> light;
    Widget<ChosenStar> choose_tag;
    Widget<SceneObject> can_activate_tag;
    Widget<Picture> skill_icon;
    Widget<Button> infoButton;

  private:
    void ShowIcon();
};
using EndlessItem = StarMapEndlessItem;

}  // namespace game
