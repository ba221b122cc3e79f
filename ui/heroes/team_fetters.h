#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/bond_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A bond of a hero in a team: what each of its heroes gets, and which of them are in the team, too.
class TeamFetterItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // `number` is its place among the shown bonds, from 1.
    void SetData(const Bond& bond, int32_t number, const std::vector<int32_t>& team);

    Callback<void(int32_t hero)> hero_touched;  // one who is there; without it they can't be

    Widget<Text> fetter_index_txt, title_desc_txt, desc;
    engine::Template<FetterNameItem> member_template;

  private:
    RowPool<FetterNameItem> members_;
};

// The bonds of the chosen hero that are possible this season.
class TeamRightDownInfo : public BasicUIScreen {
  public:
    static constexpr int32_t nobody = -1;

    void ListFields(engine::FieldList& list) override;

    void Refresh(int32_t hero, const std::vector<int32_t>& team);

    Callback<void(int32_t hero)> hero_touched;
    // Which heroes the player can choose, and in which skin they fight. Without these: his own heroes.
    std::function<bool(int32_t hero)> is_there;
    std::function<int32_t(int32_t hero)> skin_of;

    std::array<Widget<TeamFetterItem>, 2> heroFetterItems;
};

using TeamNameInfoItem = FetterItem;
using BanPoolFetterHeroItem = FetterNameItem;

// All bonds of a hero, also impossible ones, for a player who thinks of banning him. A touch on another hero
// of a bond shows that hero's bonds.
class BanPoolHeroInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens the screen from anywhere in the hall.
    static void Tell(int32_t skin_id);
    void Open(int32_t skin_id);
    void Close() { Object().SetActive(false); }

    struct BondListAdapter : ListAdapter<Bond, FetterItem> {
        Callback<void(int32_t hero)> hero_touched;

      protected:
        void Draw(FetterItem& entry, const Bond& bond, int index) override;
    };
    Widget<Text> name_text;
    Widget<BondListAdapter> bondListAdapter;
    Widget<Button> btn_close;
};

}  // namespace game
