#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

class BenchBattleUI;

// A hero who waits beside the field. Pulled onto a pad he fights there; touched, he takes the first free one.
class BenchHeroCard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t skin);

    Widget<BattleHeroFace> face;
    Widget<BenchBattleUI> benchUI;

  private:
    void Tap();
    void Over(engine::Vec2 point);
    void Drop(engine::Vec2 point);
    void EndDrag();

    int32_t skin_ = -1;
};

// All whom the player has brought along and who don't fight yet: as many as he likes, in a row that is
// pulled.
class BenchList : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;

    engine::Template<BenchHeroCard> card_template;
    Widget<Text> empty_text;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    RowPool<BenchHeroCard> cards_;
};

// The hud of battles without a shop: the player places those whom he has brought along, lets the enemies
// come, and as a rule defends a base. Modes derive theirs.
class BenchBattleUI : public BattleHud {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    const HudRules& Rules() const override;

    Widget<BenchList> bench;
    Widget<SceneObject> hp_gob;  // where there is a base
    Widget<Text> blue_enemy_limit_text;
    Widget<ProgressBar> blue_enemy_limit_bar;
    Widget<Button> btn_speed_2, btn_speed_1;

  private:
    void SetSpeed(int32_t speed);
    void OfferSpeed() const;  // the other one

    int32_t hp_ = -1;  // as shown
    bool has_begun_ = false;
};

}  // namespace game
