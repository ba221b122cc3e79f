#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "battle/players/jskp_players.h"
#include "engine/templates/fields.h"
#include "ui/base/quality_frame.h"
#include "ui/base/row_pool.h"
#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game::EVENT_DEFINE {

EVENT(JSKP_SHOW_DOOR_EFFECT, bool)  // whether the player holds monsters, and looks for a gate

}  // namespace game::EVENT_DEFINE

namespace game {

// Shows a monster's picture, and its name and frame in the colour of its strength.
void ShowMonster(const std::string& enemy_id, const Widget<Picture>& icon, const Widget<Text>& name_text,
                 const Widget<QualityFrame>& color_box);

// A group of monsters that the player can send. Pulled to a gate where no other group waits, it comes through
// there; a touch only shows the gates.
class JSKPEnemyBackPackItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const EnemyCard& card);
    // Lets the card slide into its place from so many points to the right.
    void PlayEnterAnimation(float way);
    float Way() const;  // how far the card still is from its place

    Widget<SceneObject> parent;
    Widget<QualityFrame> color_box;
    Widget<Picture> icon;
    Widget<Text> name_text;  // in the colour of the monsters
    Widget<Text> txt_count;
    Widget<CostView> cost;

  private:
    bool IsInPlace() const { return Way() == 0; }  // before, it can't be held
    void ShowGates(const engine::PointerEvent& event);
    void Over(engine::Vec2 point);
    void Drop(engine::Vec2 point);
    void EndDrag();

    EnemyCard card_;
    bool shows_gates_ = false;
};

// The monsters that the player can send, in the order in which they came.
class JSKPEnemyBackPackUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;

    engine::Template<JSKPEnemyBackPackItem> card_template;
    Widget<Text> txt_lock;  // with which level better ones come

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    // How far each card is from its place: a new one comes from the end of the row, the others close the gaps
    // of those that have gone.
    std::vector<float> WaysTo(const tolvi::FixedArray<EnemyCard>& hand) const;

    RowPool<JSKPEnemyBackPackItem> cards_;
    std::vector<EnemyCard> shown_;
};

}  // namespace game
