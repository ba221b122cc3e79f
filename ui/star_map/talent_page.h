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

// A part of the sky with its stars. The player comes closer to one by pressing it: then all stars of its
// sector, the `rotate` of the table, are as near.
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

    // Once, before it's seen: which part it is, and where it stands, from the middle of what it lies in.
    void Begin(StarMapType type, engine::Vec2 place);
    void Stand(Distance distance);

    // Draws what the server holds.
    void SetData();
    void SetSkillTree();
    // Comes closer to a star, and then calls the action. Next to it that is at once; stars of other sectors
    // are out of reach until the player steps back.
    void SetAnimationMiddleToBig(int32_t skill_id, const Callback<void()>& action);
    void SetAnimationBigToMiddle(const Callback<void()>& done);
    void ForgetChosen() { current_skill_id = -1; }
    // While a star is near, the sky can be pulled; nothing is pulled out of sight.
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

// The parts under their names.
using StarMapEndlessBookUI = TalentPage;
using StarMapResourceLeftUI = TalentPage;
using StarMapResourceRightUI = TalentPage;
using StarMapResourceDownUI = TalentPage;
using StarMapHeroBattleUI = TalentPage;
using StarMapHeroAttributeUI = TalentPage;

}  // namespace game
