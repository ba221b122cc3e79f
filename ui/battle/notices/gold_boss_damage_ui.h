#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "app/services/setting_manager.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/players/player_icon_item.h"

namespace game {

// The damage of a player to a gold boss, and the gold that it has brought him, once that is paid.
struct HrutRankInfo {
    int32_t session_id = 0;
    engine::BigInt hurt_num;
    std::optional<engine::Fixed> gold_num = {};
};

class GoldBossDamageItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // The bar compares the player with the best one.
    void SetData(const HrutRankInfo& info, const engine::BigInt& most);

    Widget<PlayerIconItem> player_icon;
    Widget<Text> name_text, damage_text;
    Widget<Picture> gold_icon;
    Widget<Text> gold_text;
    Widget<ProgressBar> damage_bar;
};
using GoldHurtRankItem = GoldBossDamageItem;

// The damage of each player to a gold boss, while it's there; then, for a while, the gold that each has won.
class GoldBossDamageUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Init();
    void SetRank(engine::BigInt damage, engine::Fixed gold, int32_t session_id);

    Widget<SceneObject> rank_gob;
    Widget<Text> title_text, left_cdtime_txt;
    Widget<Button> close_button;
    engine::Template<GoldBossDamageItem> damage_item;

  private:
    void Close();
    void CloseClick();
    void TakeSetting(Option changed);
    void TakeDeath();
    void Refresh();
    void ShowAll(std::vector<HrutRankInfo> players);

    RowPool<GoldBossDamageItem> item_list_;
    std::vector<HrutRankInfo> paid_;
    bool tells_gold_ = false;  // all have been paid, and the list tells how much
    bool hides_names_ = false;
    float shift_ = 0;         // to make room for loot
    float refresh_time_ = 0;  // seconds until the next look at the damage
};
using GoldHurtRankUI = GoldBossDamageUI;

}  // namespace game
