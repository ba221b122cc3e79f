#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/tower/heroes/tower_coupon_ui.h"
#include "ui/tower/heroes/tower_recruit_hero_ui.h"
#include "ui/tower/run/tower_bars.h"

namespace game {

class TowerInitHeroUI;

// A perk that lasts for the whole climb.
class TowerHykesItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t perk);

    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<Button> btn_choose;

  private:
    void ChooseHykes();

    int32_t hykes_id_ = 0;
};

class TowerHykesSelectUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const std::vector<int32_t>& perks);
    void Close() { Object().SetActive(false); }

    engine::Template<TowerHykesItem> item_template;

  private:
    RowPool<TowerHykesItem> items_;
};

// Replaces a hero of the first line-up by another one of the same colour.
class TowerReplaceHeroUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero);
    void Close() { Object().SetActive(false); }
    void ChooseHero(int32_t hero);

    Widget<Text> replace_num;
    Widget<TowerHeroGridAdapter> towerReplaceHeroGridAdapter;
    Widget<SceneObject> empty_gob;
    Widget<Button> close_btn, replace_btn;

  private:
    std::vector<int32_t> GetHeroList() const;
    void Fill();
    void ReplaceClick();

    int32_t current_skin_id_ = -1, choose_skin_id_ = -1;
};

// How many heroes of a colour can still be exchanged; -1 if that isn't known.
struct TowerReplaceTimes {
    int32_t left = 0, limit = 0;
    static TowerReplaceTimes Of(int32_t colour);
};

// The heroes with whom the climb begins.
class TowerInitHeroUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void ChooseHero(int32_t hero);

    Widget<TowerHeroGridAdapter> towerInitHeroGridAdapter;
    Widget<SceneObject> empty_gob;
    Widget<TowerHeroInfoUI> heroInfoUI;
    Widget<Picture> portrait;
    Widget<Text> name_text, desc_text;
    Widget<Button> replace_button;
    std::array<Widget<Text>, 3> replace_nums;  // by colour: exchanges that are left, and all
    Widget<TowerReplaceHeroUI> replaceHeroUI;

  private:
    void UpdateHeroList();
    void SetLeftNum();
    void Fill();
    void ReplaceClick();
    void ReplaceHero();

    int32_t choose_skin_id_ = -1;
};

// The preparation of a climb: first the perk, then the heroes.
class TowerPrepareUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetStage(int32_t stage);

    Widget<Text> stage_text;
    Widget<ProgressBar> stage_bar;
    // For each stage one of the two is visible: the first one before it's reached, the second one afterwards.
    std::array<Widget<Picture>, 2> stage_points, stage_reach_points;
    Widget<TowerTopUI> topUI;
    Widget<TowerButtomUI> buttomUI;
    Widget<TowerHykesSelectUI> hykesSelectUI;
    Widget<Button> start_battle_button, close_button;
    Widget<TowerInitHeroUI> initHeroUI;
    Widget<TowerRecruitCouponGetUI> couponGetUI;  // nobody opens it yet
    Widget<TowerRecruitCouponUseUI> couponUseUI;
    Widget<TowerRecruitHeroUI> recruitHeroUI;
    Widget<Button> give_up_button;  // the heroes of the coupon

  private:
    void UpdateTowerInfo();
    void UseCoupon(int32_t coupon);
    void ChooseRecruit(int32_t index, int32_t hero_type);
    void NoteRecruit(int32_t hero_type, int32_t hero);
    void StartBattle();
    void Leave();

    int32_t stage_ = -1;
};

}  // namespace game
