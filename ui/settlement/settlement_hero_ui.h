#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "ui/lists/list_adapter.h"
#include "ui/settlement/settlement_hero_item.h"

namespace game {

class SettlementHeroUI;
class SettlementWaveUI;

// A wave in the list.
class SettlementWaveItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t wave);

    Widget<Text> wave_text;
    Widget<SceneObject> choose_gob;
    Widget<Button> btn_choose;
    Widget<SettlementWaveUI> settlementWaveUI;

  private:
    void SetChoose();
    void ChooseBtnClick();

    int32_t wave_ = 0;
};
struct SettlementWaveListAdapter : ListOf<int32_t, SettlementWaveItem> {};

// The player chooses a wave, or all together.
class SettlementWaveUI : public BasicUIScreen {
  public:
    static constexpr int32_t all_waves = -1;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void InitData(std::vector<int32_t> total_wave);
    void ChooseWave(int32_t wave);
    int32_t CurrentWave() const { return current_wave_; }

    Widget<Text> current_wave_text;
    Widget<Button> btn_dropdown, btn_close_list;
    Widget<SceneObject> list_gob;
    Widget<SettlementWaveListAdapter> settlementWaveListAdapter;
    Widget<SettlementHeroUI> settlementHeroUI;

  private:
    void DropdownBtnClick();
    void CloseListBtnClick();
    void UpdateWaveList();

    std::vector<int32_t> total_wave_;
    int32_t current_wave_ = all_waves;
};

struct SettledHero {
    std::shared_ptr<const HeroInBattleStaisVO> hero, all;
};
class SettlementHeroListAdapter : public ListAdapter<SettledHero, SettlementHeroItem> {
  protected:
    void Draw(SettlementHeroItem& row, const SettledHero& item, int) override {
        row.SetData(*item.hero, *item.all);
    }
};

// The statistics of each hero of a player, wave by wave. Only there as long as the battle's statistics are
// kept.
class SettlementHeroUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t session_id);
    void SetWaveData(int32_t wave);

    Widget<SettlementHeroListAdapter> hero_list;
    Widget<Button> damage_sort, fight_sort, dps_sort, control_sort, gold_sort;
    Widget<SceneObject> damage_choose, fight_choose, dps_choose, control_choose, gold_choose;
    Widget<SettlementWaveUI> settlementWaveUI;
    Widget<Button> close_button;

  private:
    struct SortButton;
    static const SortButton sort_buttons[];

    void Sort(HeroSettlementSort sort);
    void SetData();
    void Close() { Object().SetActive(false); }

    std::vector<std::shared_ptr<const HeroInBattleStaisVO>> heroes_;
    std::shared_ptr<const HeroInBattleStaisVO> total_;
    HeroSettlementSort sort_ = HeroSettlementSort::damage;
    int32_t session_id_ = 0;
};

}  // namespace game
