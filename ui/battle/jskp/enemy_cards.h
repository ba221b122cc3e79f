#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "battle/players/jskp_players.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game::EVENT_DEFINE {

EVENT(JSKP_SHOW_DOOR_EFFECT, bool)  // whether the player holds monsters, and looks for a gate

}  // namespace game::EVENT_DEFINE

namespace game {

// Its picture, and its name in the colour of how strong it is.
void ShowMonster(const std::string& enemy_id, const Widget<Picture>& icon, const Widget<Text>& name_text);

// Monsters that wait for the player's word. Pulled onto the field they come through the nearest gate with
// room; touched, through the first one.
class JSKPEnemyBackPackItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const EnemyCard& card);
    // It slides into its place from so many points to the right.
    void PlayEnterAnimation(float way);
    float Way() const;  // that is left of it

    Widget<SceneObject> parent;
    Widget<Picture> icon;
    Widget<Text> name_text;  // in the colour of the monsters
    Widget<Text> txt_count;
    Widget<CostView> cost;

  private:
    void Tap();
    void Over(engine::Vec2 point);
    void Drop(engine::Vec2 point);
    void EndDrag();

    EnemyCard card_;
    bool is_held_ = false;
};

// All of them, in the order in which they came.
class JSKPEnemyBackPackUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;

    engine::Template<JSKPEnemyBackPackItem> card_template;
    Widget<Text> txt_lock;  // with which level better ones come

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    // How far each is from its place: who has just come, from the end of the row; the others, if somebody
    // before them has gone.
    std::vector<float> WaysTo(const tolvi::FixedArray<EnemyCard>& hand) const;

    RowPool<JSKPEnemyBackPackItem> cards_;
    std::vector<EnemyCard> shown_;
};

}  // namespace game
