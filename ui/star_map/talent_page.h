#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/records/campaign.h"
#include "engine/math/vector.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/star_map/star_map_endless_item.h"

namespace game {

// A part of the star map with its stars. A press on a star enlarges its sector (the `rotate` of the table);
// then the sector's other stars can be pressed, too.
class TalentPage final : public BasicUIScreen {
  public:
    static constexpr float zoom_time = 0.8f;  // seconds

    enum class Distance {
        Far,   // beside all other parts, with its name
        Near,  // alone
        Away,  // while another one is near
    };

    void ListFields(engine::FieldList& list) override;
    void OnHide() override;

    // Called once, before the page is shown. `place` is the middle of the part in the sky.
    void Begin(StarMapType type, engine::Vec2 place);
    void Stand(Distance distance);

    // Shows the levels that StarPages has.
    void SetData();
    void SetSkillTree();
    // Enlarges the sector of a star, and then calls the action; at once if the sector is enlarged already.
    // Stars of other sectors can only be chosen after a step back.
    void SetAnimationMiddleToBig(int32_t skill_id, const Callback<void()>& action);
    void SetAnimationBigToMiddle(const Callback<void()>& done);
    void ForgetChosen() { current_skill_id = -1; }
    // While a sector is enlarged the player can drag it, but not out of sight.
    void BeginDrag();
    void Drag(engine::Vec2 pixels);

    StarMapType Type() const { return type_; }
    const SecretDictionTalentUp* Find(int32_t skill_id) const;
    Widget<StarMapEndlessItem> StarOf(int32_t skill_id) const;

    int32_t current_skill_id = -1;
    bool is_big = false;

    Widget<StarWays> ways;
    engine::Template<StarMapEndlessItem> star_template;
    Widget<SceneObject> region_gob;
    Widget<Text> region_text, lit_text;
    Widget<Button> region_button;

  private:
    void BigToMiddleEnd();
    void ShowWays();
    void ShowReach();
    void MoveTo(engine::Vec2 middle, float scale, float seconds);
    bool IsMoving() const;

    StarMapType type_ = StarMapType::Null;
    engine::Vec2 place_, start_drag_pos;
    Distance distance_ = Distance::Far;
    std::vector<const SecretDictionTalentUp*> starMapInfos;
    RowPool<StarMapEndlessItem> itemList;
    Callback<void()> next_;  // when it has come closer, or stepped back
};

// The pages by the names of their parts.
using StarMapEndlessBookUI = TalentPage;
using StarMapResourceLeftUI = TalentPage;
using StarMapResourceRightUI = TalentPage;
using StarMapResourceDownUI = TalentPage;
using StarMapHeroBattleUI = TalentPage;
using StarMapHeroAttributeUI = TalentPage;

}  // namespace game
