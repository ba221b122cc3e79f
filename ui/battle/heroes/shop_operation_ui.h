#pragma once

#include <array>
#include <cstdint>

#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/heroes/hero_bonds.h"
#include "ui/battle/heroes/shop_skill_item.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

struct HeroDataVO;
struct HeroStats;

// Describes a hero before he is bought or placed.
class ShopOperationUI : public OwnPlayerView {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `slot` is his place on the bench, if he waits there.
    void Open(int32_t skin_id, ShopOperationOpenType from, int32_t slot = -1);
    void Close() { Object().SetActive(false); }
    // The hero who is shown though he is neither in the shop nor on the bench; -1 without one.
    int32_t Stranger() const {
        return Object().Active() && from_ == ShopOperationOpenType::none ? skin_id_ : -1;
    }

    Widget<SceneObject> card_gob;
    Widget<Button> close_button;
    Widget<BattleHeroFace> face;
    std::array<Widget<Picture>, 3> hero_styles;  // what the hero is good for
    Widget<Picture> obj_is_need;                 // the player wishes for him
    Widget<Text> attack, attack_speed_text, range_text;
    Widget<SceneObject> attributes_gob;
    Widget<Text> strength, agility, ntelligence, magic;
    Widget<TitleSkillShowItem> skill_item, buff_item;  // active and passive
    Widget<Text> cost_text;                            // of somebody who isn't there
    Widget<Button> need_button;                        // wishes for this hero, or no longer
    Widget<HeroBonds> bonds;
    Widget<SceneObject> sell_gob;  // for one of the bench
    Widget<Button> sell_button;
    Widget<Text> sell_gold_text;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void ShowAttributes(const HeroStats& stats, int32_t main_attribute) const;
    void ShowWish(const PlayerInGameVO& me, const HeroDataVO& hero) const;
    void ClickBtnNeed();
    void SellHero();
    // Whether the hero is still where he was: he may have been merged or sold, and another one stands there.
    bool IsThere(const PlayerInGameVO& me) const;

    int32_t skin_id_ = -1;
    int32_t backpack_index_ = -1;
    ShopOperationOpenType from_ = ShopOperationOpenType::none;
};
using GveFetterHeroInfoUI = ShopOperationUI;

}  // namespace game
