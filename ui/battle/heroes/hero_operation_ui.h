#pragma once

#include <array>
#include <cstdint>

#include "config/constants/battle_define.h"
#include "ui/battle/equipment/operation_equip_item.h"
#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

// One of the player's heroes on the field: what he can do, how far he reaches, and what the player can do
// with him.
class HeroOperationUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    // Whoever is not there closes it.
    void Open(int32_t hero_smid);
    int32_t HeroSmid() const { return hero_smid_; }

    Widget<BattleHeroFace> face;
    Widget<Text> star_text, attack_text, attack_speed_text;
    Widget<Button> level_up_button, sell_button;
    Widget<Text> sell_hero_text;
    std::array<Widget<OperationEquipItem>, BATTLE_DEFINE::HERO_MAX_EQUIP_NUM> operationEquipItems;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Close() { Object().SetActive(false); }
    void LevelUp();
    void Sell();
    // The card on the bench that makes him stronger; -1 without one.
    int32_t FindPartner() const;

    int32_t hero_smid_ = -1;
};

}  // namespace game
