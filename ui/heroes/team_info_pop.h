#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "ui/heroes/bond_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

// The bonds that are possible for a team this season, and which of its heroes are in each.
class TeamInfoPop : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OpenUI() { Object().SetActive(true); }
    void CloseUI() { Object().SetActive(false); }
    // The bonds of the team's heroes for which `is_possible` is true.
    static std::vector<Bond> BondsOf(const std::vector<int32_t>& team,
                                     const std::function<bool(const Bond&)>& is_possible);
    // May be called while the screen is hidden.
    void SetData(const std::vector<int32_t>& team);

    struct BondListAdapter : ListOf<Bond, FetterItem> {};
    Widget<BondListAdapter> bondListAdapter;
    Widget<Button> close_button;

  private:
    void Fill() { bondListAdapter->SetData(bonds_); }

    std::vector<Bond> bonds_;
};
using BattleArrayFetterUI = TeamInfoPop;
using BattleArrayFetterListAdapter = TeamInfoPop::BondListAdapter;

}  // namespace game
