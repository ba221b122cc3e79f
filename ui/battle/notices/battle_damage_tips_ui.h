#pragma once

#include <array>

#include "battle/statistics/statis_records.h"
#include "engine/templates/fields.h"
#include "ui/base/quality_frame.h"
#include "ui/base/row_pool.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/players/player_icon_item.h"

namespace game {

// The stars of a hero on the field; in another colour if he wears an item of his own.
class StarRow final : public engine::Graphic {
  public:
    void Show(int32_t stars, bool is_super);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    int32_t stars_ = 0;
    bool is_super_ = false;
};

// An entry of a ranking: a hero on the field, or a player. The bar compares it with the first.
class TipsItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Hides when the hero has left the field, or has done nothing.
    void SetData(const StatisVO& entry, float share);
    void SetData2(const StatisVO& entry, float share);
    void SetRaidData(const StatisVO& entry, float share);  // of any room

    Widget<QualityFrame> color;
    Widget<Picture> hero_icon;
    Widget<PlayerIconItem> player_icon;
    Widget<Text> name_text, damage_text;
    Widget<StarRow> stars;
    Widget<ProgressBar> scrollbar;

  private:
    void ShowPlayer(const auto* player, const StatisVO& entry, float share);
};

// Who has done most damage in this battle: heroes by wave and in all, and players where several fight.
class BattleDamageTipsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetPage(int32_t page);

    Widget<SceneObject> window_gob;
    Widget<Button> close_button;
    Widget<Text> title, empty_text;
    std::array<Widget<Button>, 5> page_buttons;
    engine::Template<TipsItem> item_template;
    Widget<SceneObject> room_obj;  // a raid's players are ranked by room
    std::array<Widget<Button>, 3> room_buttons;

  private:
    void UpdateDamage();
    void ChangeRoomIndex(int32_t room);

    RowPool<TipsItem> items_;
    int32_t page_index_ = 1;
    int32_t current_room_index_ = 0;
    double updated_at_ = 0;  // seconds of the runtime
};

using RaidBattleDamageTipsUI = BattleDamageTipsUI;

class DamageButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> damage_button;
};

}  // namespace game
