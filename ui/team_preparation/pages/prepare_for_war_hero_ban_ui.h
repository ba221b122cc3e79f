#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/line_ups_records.h"
#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"
#include "ui/team_preparation/pages/preset_page.h"

namespace game {

// A hero of the ban pool.
class PrepareForWarHeroBanItem final : public HeroFace {
  public:
    void SetData(int32_t skin_id);
};
struct PrepareForWarHeroBanListAdapter : GridOf<int32_t, PrepareForWarHeroBanItem> {};

// Shows which ban pool a preset uses.
class PrepareForWarHeroBanUI : public PresetPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Turns to the pools for usual duels (0) or for fair ones (1).
    void ModeChange(int32_t value);
    void AskForPools();

    // Sorted by rarity, and then with the newest first.
    static std::vector<int32_t> InOrder(std::vector<int32_t> heroes);

    Widget<Text> pool_name;
    Widget<PrepareForWarHeroBanListAdapter> heroBanListAdapter;
    Widget<SceneObject> no_gob;      // nobody is in the pool
    Widget<SceneObject> no_use_gob;  // the preset has no pool
    Widget<Button> edit_button;

    int32_t choose_pool_index = -1;
    int32_t pvp_mode = -1;

  private:
    void Take(const S2C_BanCardPoolList& pools);
    void UpdateInfo() override;

    std::vector<S2C_BanCardPoolInfo> pools_;  // of this kind
};

}  // namespace game
