#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A hero who waits beside the field. Pulled onto a pad he fights there.
class BenchHeroCard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t skin);

    Widget<class BattleHeroFace> face;

  private:
    void OpenCardOperation();
    void Over(engine::Vec2 point);
    void Drop(engine::Vec2 point);
    void EndDrag();

    int32_t skin_ = -1;
};
using PveHeroBackPackItem = BenchHeroCard;
using StoryHeroBackPackItem = BenchHeroCard;
using StoryHeroItem = BenchHeroCard;

struct PveHerosBasicListAdapter : ListOf<int32_t, BenchHeroCard> {};

// The heroes whom the player has brought along and who don't fight yet: as many as he likes, so that he pulls
// their row. It's gone when all are on the field.
class BenchList : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<SceneObject> bench_gob, cards_gob;
    Widget<SceneObject> more_gob;  // only when there are more than can be seen at once
    Widget<Button> btn_left, btn_right;
    Widget<Button> btn_open_choose_color;  // opens and closes what can be chosen
    Widget<SceneObject> obj_color;
    std::array<Widget<Button>, 5> color_buttons;  // all, then by colour

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    static constexpr int32_t all = -1;  // colours

    void ScrollBy(int32_t cards);
    void ChooseColor(int32_t color);
    void Fill(const PlayerInGameVO& me, Then then);

    Widget<PveHerosBasicListAdapter> cards_;
    int32_t index_ = 0;  // of the card to which the buttons have led
    int32_t color_ = all;
};

// The hud of battles without a shop: the player places the heroes whom he has brought along, lets the enemies
// come, and as a rule defends a base. Modes derive theirs.
class BenchBattleUI : public BattleHud {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    const HudRules& Rules() const override;

    Widget<BenchList> bench;
    Widget<class BenchTipsUI> benchTipsUI;  // where there is nobody to compare oneself with
    Widget<SceneObject> hp_gob;             // where there is a base
    Widget<Text> blue_enemy_limit_text;
    Widget<ProgressBar> blue_enemy_limit_bar;
    Widget<Button> btn_speed_2, btn_speed_1;
    Widget<Button> btn_saved_heros_go_battle;  // those who last fought a world boss

  protected:
    // Called when the enemies begin to come; if they have begun before, as soon as the hud is there.
    virtual void OnBegin();
    virtual void SetSpeed(int32_t speed);

  private:
    void OfferSpeed() const;  // the other one
    void SavedHerosGoBattleFromBackpack();
    void RestLineUp(float seconds);
    void AnnounceBoss(int32_t frames);  // until he comes

    int32_t hp_ = -1;  // as last shown
    bool has_begun_ = false;
    bool has_tips_ = false;
    bool is_boss_ = false;
    bool is_announced_ = false;
};
using StoneBattleUI = BenchBattleUI;

}  // namespace game
