#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_face.h"
#include "ui/tower/tower_screen.h"

namespace game {

// Coupons let heroes of certain kinds join before the first floor. These screens only raise events;
// TowerPrepareUI listens and asks the server.

// A coupon with the kinds of heroes that it's for, or one of its places.
class TowerRecruitCouponGetItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t coupon);
    void SetRecruitData(int32_t hero_type, const engine::Callback<void()>& use);

    std::array<Widget<Picture>, 4> type_icons;
    Widget<Text> name_text, desc_text;
    Widget<Button> btn_choose;

  private:
    void Show(const std::string& name, const std::string& desc, const std::vector<int32_t>& hero_types);
    void ChooseBtnClick();

    engine::Callback<void()> use_callback_;
};

class TowerRecruitCouponGetUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const std::vector<int32_t>& coupons);
    void Close() { Object().SetActive(false); }

    engine::Template<TowerRecruitCouponGetItem> coupon_template;

  private:
    RowPool<TowerRecruitCouponGetItem> items_;
};

// A place of the coupon that is being used, with the hero chosen for it.
class TowerRecruitCouponUseItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct Place {
        int32_t index = 0;
        int32_t hero_type = 0;
        int32_t hero = 0;  // 0: nobody yet
    };
    void SetData(const Place& place);

    Widget<TowerRecruitCouponGetItem> slot_item;
    Widget<HeroFace> hero_item;
};

class TowerRecruitCouponUseUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `hero_types` are pairs: a kind of heroes, and how many of them join.
    void Open(int32_t coupon, const std::vector<std::vector<int32_t>>& hero_types);
    void Close() { Object().SetActive(false); }
    // How many heroes join altogether.
    int32_t Count() const { return items_.Count(); }

    engine::Template<TowerRecruitCouponUseItem> place_template;

  private:
    void UseRecruit(int32_t index, int32_t hero_type);
    void ChooseHero(int32_t hero_type, int32_t hero);
    void Draw();

    RowPool<TowerRecruitCouponUseItem> items_;
    tolvi::OrderedMap<int32_t, int32_t> recruit_heros_;  // by place
    std::vector<std::vector<int32_t>> hero_types_;
    int32_t current_index_ = -1;  // for which somebody is being chosen
};

}  // namespace game
