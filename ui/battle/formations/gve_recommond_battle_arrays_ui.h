#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

#include "base/event.h"
#include "ui/battle/formations/field_sketch.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/heroes/team_info_pop.h"

namespace game::EVENT_DEFINE {

// Raised while the player makes a line-up. Heroes are told by their ids, pads by their numbers on the map.
EVENT(BATTLE_ARRAY_OPEN_HERO_OPERATION, int32_t)  // a hero was touched
EVENT(BATTLE_ARRAY_IN_BATTLE_EFFECT, int32_t)     // one has come onto this pad
EVENT(BATTLE_ARRAY_REMOVE_HERO, int32_t)          // one has left the line-up

}  // namespace game::EVENT_DEFINE

namespace game {

enum class BattleArrayState : uint8_t { OWNED, NOT_OWNED, BAN };

// A hero of a line-up.
struct BattleArrayHero {
    int32_t hero_id = -1;
    int32_t position = -1;  // his pad; -1 for none
    BattleArrayState state = BattleArrayState::OWNED;
};

// A pad, and who is to stand there.
class GveRecommondBattleArraysItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows the hero after so many seconds; one who is there already stays.
    void SetData(const BattleArrayHero& hero, bool is_can_touch, float delay);
    void Clear();
    int32_t hero_config_id() const { return tmp_hero_config_id_; }

    int32_t ditai_index = -1;

    Widget<SceneObject> hero_gob;
    Widget<Picture> bg_icon, icon;
    Widget<Picture> no_has_gob, ban_gob;
    Widget<Button> click_button;

  private:
    void ShowAnimation(float delay);
    void Remove(int32_t hero_id);
    void OnClick();

    int32_t tmp_hero_config_id_ = -1;
    bool is_can_touch_ = true;
};
using GveRecommondBattleArraysHeroItem = GveRecommondBattleArraysItem;

// A line-up on the pads of a small map. Heroes come onto it one after the other.
//
//     board->Init(field.Pads(), field.Ways());
//     board->SetData(GveRecommondBattleArraysUI::HeroesOf(player.lineup_hero_info_map));
class GveRecommondBattleArraysUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Init(std::span<const BattleField::Pad> pads, std::span<const BattleField::Way> ways);
    // Shows a line-up; heroes without a pad on this map are left out.
    void SetData(const std::vector<BattleArrayHero>& heroes, bool is_can_touch = true);
    // Forgets all heroes, so that the next ones come onto the map anew.
    void Clear();

    // Makes a line-up of a map from heroes to their pads, or to records with a position.
    template <class Map>
    static std::vector<BattleArrayHero> HeroesOf(const Map& map) {
        std::vector<BattleArrayHero> heroes;
        for (const auto& [hero, place] : map) {
            if constexpr (std::is_integral_v<std::remove_cvref_t<decltype(place)>>) {
                heroes.push_back({hero, place});
            } else {
                heroes.push_back({hero, place.position});
            }
        }
        return heroes;
    }

    Widget<FieldSketch> map_image;
    engine::Template<GveRecommondBattleArraysItem> item_template;

  private:
    RowPool<GveRecommondBattleArraysItem> battle_arrays_;
};
using BattleArrayBoard = GveRecommondBattleArraysUI;

// In a battle, the line-up that the player has prepared for it, and the bonds of its heroes.
class GveRecommondBattleArraysMainUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();  // back to the bonds

    Widget<Button> btn_close;
    Widget<Button> ban_pool_button;  // there if the player has left somebody out
    Widget<Text> txt_pop;            // population that all of them take
    Widget<GveRecommondBattleArraysUI> gveRecommondBattleArraysUI;
    Widget<TeamInfoPop::BondListAdapter> battleArrayFetterUI;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};

}  // namespace game
