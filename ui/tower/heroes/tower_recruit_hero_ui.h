#pragma once

#include <cstdint>
#include <vector>

#include "ui/lists/list_adapter.h"
#include "ui/tower/heroes/tower_hero_info_ui.h"
#include "ui/tower/heroes/tower_hero_item.h"

namespace game {

// A hero in a list to choose from, and the function to call when he's touched.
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

// Heroes who can join for gold. Before a climb they are only noted, later they join at once. The screen that
// has opened this listens to TOWER_RECRUIT_HERO and TOWER_RECRUIT_GIVE_UP.
class TowerRecruitHeroUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero_type, bool is_init_recruit);
    void Close() { Object().SetActive(false); }

    // Whether the hero isn't in the climb yet, and is allowed in towers.
    static bool MayJoin(int32_t hero);
    // The heroes of this kind who could join.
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
};

}  // namespace game
