#pragma once

#include <array>
#include <vector>

#include "battle/statistics/statis_records.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/players/player_icon_item.h"

namespace game {

// A player, and what he has done for the victory.
class RaidShareItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const StatisVO& entry, float share, float of_most);

    Widget<SceneObject> me_obj;
    Widget<PlayerIconItem> player_icon;
    Widget<Text> name_text, damage_text, share_text;
    Widget<ProgressBar> bar;
};

class RaidShareRoom : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<Text> room_text, total_text;
    engine::Template<RaidShareItem> player_item;
    RowPool<RaidShareItem> players;
};

// The part of each player in the fall of a dragon, beside it: by room, the strongest first.
class RaidShareUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    using Damage = std::vector<std::vector<StatisVO>>;  // by room
    void Open(const Damage& damage);

    std::array<Widget<RaidShareRoom>, 3> rooms;
};

}  // namespace game
