#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

class BenchBattleUI;

// A hero who waits beside the field. Pulled onto a pad he fights there; touched, he takes the first free one.
class BenchHeroCard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t skin);

    Widget<class BattleHeroFace> face;
    Widget<BenchBattleUI> benchUI;

  private:
    void Tap();
    void OpenCardOperation();
    void Over(engine::Vec2 point);
    void Drop(engine::Vec2 point);
    void EndDrag();

    int32_t skin_ = -1;
};
using PveHeroBackPackItem = BenchHeroCard;
using StoryHeroBackPackItem = BenchHeroCard;
using StoryHeroItem = BenchHeroCard;

// The heroes whom the player has brought along and who don't fight yet: as many as he likes, some of them
// seen at a time. The list is gone when all are on the field.
class BenchList : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    bool keeps_colors = false;  // of the layout: they stand beside the cards, and the other buttons elsewhere
    Widget<SceneObject> bench_gob;
    engine::Template<BenchHeroCard> card_template;
    Widget<SceneObject> more_gob;  // only when there are more than can be seen at once
    Widget<Button> btn_left, btn_right;
    Widget<Button> btn_open_choose_color;  // opens and closes what can be chosen
    Widget<SceneObject> obj_color;
    std::array<Widget<Button>, 5> color_buttons;  // all, then by colour

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    static constexpr int32_t all = -1;  // colours

    int32_t Room() const;  // for cards
    void CloseColors() const;
    void Page(int32_t cards);
    void Screen(int32_t color);
    void Draw();

    RowPool<BenchHeroCard> cards_;
    std::vector<int32_t> skins_;  // of the colour
    int32_t first_ = 0;           // place in skins_ of the first card that is seen
    int32_t color_ = all;
};
using PveHerosBasicListAdapter = BenchList;

// The hud of battles without a shop: the player places the heroes whom he has brought along, lets the enemies
// come, and as a rule defends a base. Modes derive theirs.
class BenchBattleUI : public BattleHud {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;

    const HudRules& Rules() const override;

    Widget<BenchList> bench;
    Widget<class BenchTipsUI> benchTipsUI;  // where there is nobody to compare oneself with
    Widget<SceneObject> hp_gob;             // where there is a base
    Widget<Text> blue_enemy_limit_text;
    Widget<ProgressBar> blue_enemy_limit_bar;
    Widget<Button> btn_speed_2, btn_speed_1;

  protected:
    // Called when the enemies begin to come; if they have begun before, as soon as the hud is there.
    virtual void OnBegin();
    virtual void SetSpeed(int32_t speed);

  private:
    void OfferSpeed() const;  // the other one

    int32_t hp_ = -1;  // as last shown
    bool has_begun_ = false;
    bool has_tips_ = false;
};
using StoneBattleUI = BenchBattleUI;

}  // namespace game
