#pragma once

#include <cstdint>
#include <vector>

#include "ui/lists/list_adapter.h"
#include "ui/tower/heroes/tower_hero_info_ui.h"
#include "ui/tower/heroes/tower_hero_item.h"

namespace game {

// A card of a list of heroes to choose from, and what the list does when it's touched.
struct TowerHeroRow {
    TowerHeroItem::Hero hero;
    engine::Callback<void(int32_t)> chosen;
};
struct TowerHeroGridAdapter
    : GridOf<TowerHeroRow, TowerHeroItem, &TowerHeroRow::hero, &TowerHeroRow::chosen> {
    void OnStart() override {
        constexpr float ring = 4;  // around the chosen one
        ItemListAdapter::OnStart();
        if (List()) List()->padding = {ring, ring, ring, ring};
    }
    void SetData(const std::vector<TowerHeroItem::Hero>& heroes,
                 const engine::Callback<void(int32_t)>& chosen) {
        Fill(heroes, [&](const TowerHeroItem::Hero& hero) { return TowerHeroRow{hero, chosen}; });
    }
};
using MPveRecruitHeroGridAdapter = TowerHeroGridAdapter;
using MPveWarHeroGridAdapter = TowerHeroGridAdapter;
using TowerInitHeroGridAdapter = TowerHeroGridAdapter;
using TowerReplaceHeroGridAdapter = TowerHeroGridAdapter;
using TowerWarHeroGridAdapter = TowerHeroGridAdapter;

// Who joins, for gold: before a climb, where picks are only noted, or on the way. Whoever has opened it hears
// TOWER_RECRUIT_HERO or TOWER_RECRUIT_GIVE_UP.
class TowerRecruitHeroUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero_type, bool is_init_recruit);
    void Close() { Object().SetActive(false); }

    // Neither in the climb already, nor kept out of towers.
    static bool MayJoin(int32_t hero);
    // Who could join.
    static std::vector<int32_t> GetHeroList(int32_t hero_type, bool is_init_recruit);
    static int32_t PriceOf(int32_t hero);
    static int32_t GetCostGold();  // of the picks so far
    static int32_t HasGold() { return Climb().gold - GetCostGold(); }
    static bool IsEnough(int32_t hero) { return HasGold() >= PriceOf(hero); }

    void ChooseHero(int32_t hero);

    Widget<Text> title_text, gold_text;
    Widget<TowerHeroGridAdapter> heroGridAdapter;
    Widget<SceneObject> empty_gob;
    Widget<SceneObject> detail_gob;  // of the chosen one
    Widget<Picture> portrait;
    Widget<Text> name_text, desc_text;
    Widget<TowerHeroInfoUI> heroInfoUI;
    Widget<Button> buff_button, give_up_button, recruit_button, close_button;

  private:
    void Fill();
    void RecruitClick();
    void GiveUpClick();

    std::vector<int32_t> heroes_;
    int32_t choose_hero_id_ = -1;
    int32_t hero_type_ = 0;
    bool is_init_recruit_ = false;
};

}  // namespace game
