#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/templates/fields.h"
#include "net/messages/heroes_records.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_quality_item.h"
#include "ui/heroes/soul_rows.h"
#include "ui/ranks/rank_board.h"

namespace game {

using PlayerHeroSoulBuffItem = SoulBuffRow;

// A soul of another player's hero, with the colours of the buffs in its places.
class PlayerHeroSoulItem : public SoulRow {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t soul_id, bool is_unlock, const SoulState& state);

    std::array<Widget<Picture>, 5> color;  // of each place
    Widget<SceneObject> full_all_gob;      // nothing is better

  private:
    using SoulRow::SetData;
};

// Another player's hero, and his souls.
class HeroSoulRankDetailUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t session_id, int32_t hero_id);
    void Close() { Object().SetActive(false); }
    void ChooseSoul(int32_t index);

    Widget<SceneObject> hero_preview_parent;
    Widget<Picture> wing_icon;
    Widget<Text> name_text, level_text;
    Widget<HeroQualityItem> qualityItem;
    std::array<Widget<PlayerHeroSoulItem>, 4> items;
    Widget<Text> base_buff_text, score_text;
    engine::Template<PlayerHeroSoulBuffItem> item_gob;
    Widget<Button> close_button;

  private:
    void GetedHeroSoulDetaiInfo(const S2C_GetPlayerSoulRankInfo& told);
    void UpdateSoulList();
    void UpdateBuffList();
    SoulState StateOf(int32_t slot) const;

    int32_t hero_id_ = 0;
    int32_t choose_soul_index_ = -1;
    S2C_HeroSoulInfo hero_soul_info_;
    Question question_;
    RowPool<PlayerHeroSoulBuffItem> item_list_;
};

// A player and his rank. A touch shows his souls.
class HeroSoulRankItem : public RankFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        RankLine line;
        int32_t hero_id = 0;
    };
    void SetData(const Shown& shown);

    Widget<Button> check_button;

  private:
    void CheckClick();

    Shown shown_;
};
struct HeroSoulRankListAdapter : ListOf<HeroSoulRankItem::Shown, HeroSoulRankItem> {};

// The players with the best souls of a hero.
class HeroSoulRankUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero_id);
    void Close() { Object().SetActive(false); }

    Widget<HeroSoulRankListAdapter> rankListAdapter;
    Widget<HeroSoulRankItem> self_rank_item;
    Widget<Button> close_button;

  private:
    void GetedRankList(const S2C_HeroSoulRankListInfo& ranks);

    int32_t hero_id_ = 0;
    Question question_;
};

}  // namespace game
