#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

struct BoardPoint;
class HeroBackPackUI;

// A place of the bench where nobody waits: only an outline, as more would hide the field.
class EmptyPlace final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// A place of the bench. Its hero is pulled onto a pad, into the bin, or onto what the mates can have.
class HeroBackPackItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows a hero and his place on the bench; a skin of -1 is an empty place.
    void SetData(int32_t skin, int32_t slot);

    Widget<HeroBackPackUI> heroBackPackUI;  // around it
    Widget<EmptyPlace> empty_gob;
    Widget<BattleHeroFace> face;
    Widget<Button> level_up_button;  // seen when he merges with somebody on the field

  private:
    void ShowMerge() const;
    void FlyIn();
    void Press();
    void ShowDetails();
    void LevelUp();
    void Tap();
    void Over(engine::Vec2 point);
    void Drop(engine::Vec2 point);
    void EndDrag();

    int32_t skin_ = 0;  // as last shown
    int32_t slot_ = -1;
};
using PvpBackPackItem = HeroBackPackItem;

// The heroes that the player has and that don't fight yet.
class HeroBackPackUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;

    // The next hero who comes onto the bench flies there from this pixel, as he was bought there.
    void ExpectFrom(engine::Vec2 pixel) { comes_from_ = pixel; }
    std::optional<engine::Vec2> TakeOrigin() { return std::exchange(comes_from_, std::nullopt); }

    // Marks the pads where the hero may stand, from the press on, and for a while when it was only a tap.
    void LightPads(int32_t slot);
    // Shows a dragged card's hero on the field.
    void ShowDrag(int32_t skin, int32_t slot, const BoardPoint& point);
    void EndDrag();
    // The player has dropped the card, and the battle hasn't answered yet: the card doesn't come back
    // meanwhile.
    void LetGo(int32_t slot);
    void HasLeft(int32_t slot);
    bool IsLeaving(int32_t slot) const { return slot == leaving_; }

    std::array<Widget<HeroBackPackItem>, 6> heroBackPackItems;

    void OnStep() override;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    // Merges cards without the player, one pair at a time, when he has chosen that option.
    void CheckIsAutoCardLevelUp(const PlayerInGameVO& me);
    void ShowLimit(int32_t skin);  // whether there is no room for this hero; -1 for nobody
    void LeadToPlan(const BattleHeroFace& face) const;
    void ShowFaces();

    std::optional<engine::Vec2> comes_from_;
    std::vector<int32_t> merged_from_;  // the bench when the last merge was asked for
    int32_t merge_again_at_ = 0;        // frame
    int32_t leaving_ = -1;              // a slot
    float leaving_seconds_ = 0;         // until its card comes back, once the battle has answered
    float lit_seconds_ = 0;             // how much longer the pads glow after a tap
    bool is_limit_shown_ = false;       // as other screens have been told
};
using PvpHeroBackPackUI = HeroBackPackUI;

}  // namespace game
