#pragma once

#include <array>
#include <cstdint>

#include "config/constants/battle_define.h"
#include "ui/battle/equipment/operation_equip_item.h"
#include "ui/battle/formations/operation_magic_formation_item.h"
#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/heroes/change_pos_hero_item.h"
#include "ui/battle/heroes/hero_bonds.h"
#include "ui/battle/heroes/hero_details.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/players/player_icon_item.h"

namespace game::EVENT_DEFINE {

// Opens the panel of a hero by his kind, in modes where players choose their heroes from a pool.
EVENT(OPEN_HERO_OPERATION_UI, int32_t)
EVENT(CLOSE_HERO_OPERATION_UI)

}  // namespace game::EVENT_DEFINE

namespace game {

class BasicHero;

// A skill of a hero on the field. A touch tells what it does, and how far a passive one reaches.
class SkillShowItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const BasicHero& hero, const std::string& skill_id);

    Widget<Picture> icon;
    Widget<Button> skill_button;

  private:
    void Explain() const;

    int32_t hero_smid_ = -1;
    std::string skill_id_;
};

// The panel of a hero on the field: what he can do, how far he reaches, and, if he is the player's own, what
// the player can do with him.
class HeroOperationUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    // Opens the panel of a hero; closes it when he is not on the field.
    void Open(int32_t hero_smid);
    int32_t HeroSmid() const { return hero_smid_; }

    Widget<SceneObject> card_gob;
    Widget<BattleHeroFace> face;
    std::array<Widget<Picture>, 3> hero_styles;  // what the hero is good for
    Widget<Picture> big_star;                    // the hero wears an item that only he can wear
    Widget<Text> star_text, attack_text, magic;
    Widget<Text> strength, agility, ntelligence;
    Widget<SceneObject> smelt_gob;  // where there is smelting
    Widget<Text> smelt_text;        // points that he uses for smelted items, and has
    Widget<SceneObject> owner_gob;  // of somebody else's, whom one only looks at
    Widget<PlayerIconItem> player_icon;
    Widget<Text> player_name;
    Widget<SkillShowItem> show_skill_item, show_passive_skill_item;
    Widget<Text> skill_cd_text;       // while it rests
    Widget<ProgressBar> skill_cd;     // how much of that is left
    Widget<Button> use_skill_button;  // by hand, or by himself
    Widget<HeroBonds> bonds;
    // Texts about the hero, a page at a time; others' heroes have one.
    Widget<SceneObject> pages_gob;
    Widget<Button> btn_show_buff, btn_show_task, property_tip_button, btn_show_formation;
    Widget<HeroDetailList> detail_list;
    Widget<SceneObject> buttons_gob;
    Widget<Button> level_up_button;
    Widget<ChangePosHeroItem> changePosHeroItem;
    Widget<SceneObject> sell_gob;
    Widget<Button> sell_button;
    Widget<Button> take_back_button;  // in place of it, where the hero comes back to the bench
    Widget<Text> sell_hero_text;
    Widget<SceneObject> equip_gob;
    std::array<Widget<OperationEquipItem>, BATTLE_DEFINE::HERO_MAX_EQUIP_NUM> operationEquipItems;
    Widget<SceneObject> alchemy_gob;  // where there is alchemy
    std::array<Widget<OperationAlchemyEquipItem>, 4> operationAlchemyEquipItems;
    Widget<OperationMagicFormationItem> operationMagicFormationItem;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Close() { Object().SetActive(false); }
    void SetPage(int page);
    void UpdateHeroBuff(const BasicHero& hero);
    void ShowValues(const BasicHero& hero) const;
    void ShowOwner(const PlayerInGameVO& owner) const;
    void UpdateEquip(const PlayerInGameVO& me, const BasicHero& hero) const;
    void LevelUp();
    void UpdateSkillButtonState(const BasicHero& hero) const;
    void BtnSetUseSkillClick();
    void Sell();

    int32_t hero_smid_ = -1;
    int32_t property_current_page_ = 0;
    bool need_open_shop_ui_ = false;  // the cards come back when the panel closes
    double updated_at_ = 0;           // seconds of the runtime
};
using HeroOtherOperationUI = HeroOperationUI;

}  // namespace game
