#include "ui/battle/heroes/shop_operation_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/hero_info_vo.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/heroes/card_stack.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/heroes/hero_traits.h"

namespace game {

using engine::Fixed;

FIELDS(ShopOperationUI,
       In(card_gob, close_button, face, hero_styles, Hidden(obj_is_need), attack, attack_speed_text,
          range_text, In(attributes_gob, strength, agility, ntelligence, magic), skill_item, cost_text,
          buff_item, bonds, need_button, In(sell_gob, sell_button, sell_gold_text)));

namespace {

constexpr float below_face = 146;

// The attack that the hero has when he comes onto the field.
Fixed AttackOf(const HeroStats& stats, int32_t main_attribute) {
    const Fixed each[] = {stats.strength[0], stats.agility[0], stats.intelligence[0]};
    if (main_attribute < 0 || main_attribute >= 3) return stats.base_damage[0] + each[0] + each[1] + each[2];
    return stats.base_damage[0] +
           each[main_attribute] * SystemConfigManager::Instance().GetMainAttributeCoefficient();
}

}  // namespace

void ShopOperationUI::Open(int32_t skin_id, ShopOperationOpenType from, int32_t slot) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    skin_id_ = skin_id;
    from_ = from;
    backpack_index_ = slot;
    if (!me || skin_id == PlayerInGameVO::empty_place) return Close();
    if (BattleHud* hud = BattleHud::Current()) hud->OpenSidePanel(*this);
    Object().SetActive(true);
    Refresh(*me);
}

void ShopOperationUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&ShopOperationUI::Close>(this));
    Listen(need_button, Bind<&ShopOperationUI::ClickBtnNeed>(this));
    Listen(sell_button, Bind<&ShopOperationUI::SellHero>(this));
}

bool ShopOperationUI::IsThere(const PlayerInGameVO& me) const {
    if (from_ == ShopOperationOpenType::none) return true;
    if (from_ == ShopOperationOpenType::hero_shop) {
        const auto is_he = [&](const HeroShopVO& offer) { return offer.hero_skin_id == skin_id_; };
        return me.special_hero_shop.Contains(skin_id_) ||
               me.hero_shop.GetReadOnlyArray().FindIndex(is_he) != -1;
    }
    // In battles without a shop, all heroes wait in a list without fixed places.
    if (from_ == ShopOperationOpenType::pve) return me.hero_backpack.Contains(skin_id_);
    const auto bench = me.hero_backpack.GetReadOnlyArray();
    return backpack_index_ >= 0 && backpack_index_ < bench.Count() && bench[backpack_index_] == skin_id_;
}

void ShopOperationUI::Refresh(const PlayerInGameVO& me) {
    // Bonds name heroes, who may wear something else.
    const int32_t worn =
        from_ == ShopOperationOpenType::none ? me.GetCurrentHeroIDBySkinID(skin_id_) : skin_id_;
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(worn);
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(worn);
    if (!hero || !skin || !IsThere(me)) return Close();
    if (face->Skin() != worn) face->ShowCard(worn);
    ShowHeroStyles(hero_styles, skin_id_);

    const int32_t quality = me.GetHeroQuality(skin_id_);
    const std::shared_ptr<const HeroInfoVO> own = me.GetHeroInfoVO(skin_id_);
    const HeroInfoVO profile = own ? *own : HeroInfoVO(skin_id_, me.GetHeroLevel(skin_id_), quality);
    const HeroStats& stats = profile.StatsIn(me.game_mode);
    attack->SetValue(std::to_string(AttackOf(stats, hero->main_attribute).ToInt()));
    const int32_t tenths = (stats.attack_speed[0] * 10).ToInt();
    attack_speed_text->SetValue(engine::Concat(tenths / 10, '.', tenths % 10, 's'));
    range_text->SetValue(std::to_string(ReachOf(hero->attack_range, hero->skill_range).ToInt()));
    ShowAttributes(stats, hero->main_attribute);

    skill_item->SetSkillData(skin->skill_id, worn, quality);
    buff_item->SetSkillData(skin->passive_skill_id, worn, quality);
    bonds->Show(skin_id_, me);
    sell_gob.SetActive(from_ == ShopOperationOpenType::hero_backpack);
    const int32_t worth = HeroPrices::Sale(me, *hero, 1);  // nothing where heroes are free
    sell_gold_text.SetActive(worth > 0);
    sell_gold_text->SetValue(engine::Concat('+', worth));
    ShowWish(me, *hero);
    StackInCard(card_gob, below_face,
                {attributes_gob, cost_text, skill_item, buff_item, bonds, need_button, sell_gob});
}

// The attribute that makes this hero's attack stands out.
void ShopOperationUI::ShowAttributes(const HeroStats& stats, int32_t main_attribute) const {
    const auto show = [](const Widget<Text>& text, const Fixed& value, bool is_main) {
        text->SetValue(std::to_string(value.ToInt()));
        text->SetColor(is_main ? engine::look::gold : engine::look::text);
    };
    const bool all = main_attribute < 0 || main_attribute >= 3;
    show(strength, stats.strength[0], all || main_attribute == 0);
    show(agility, stats.agility[0], all || main_attribute == 1);
    show(ntelligence, stats.intelligence[0], all || main_attribute == 2);
    show(magic, stats.mp[0], false);
}

// The button tells mates that the player wishes for this hero.
void ShopOperationUI::ShowWish(const PlayerInGameVO& me, const HeroDataVO& hero) const {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const bool is_nowhere = from_ == ShopOperationOpenType::none;
    const int32_t price = HeroPrices::Listed(me, hero);
    cost_text.SetActive(is_nowhere && price > 0);  // not every mode sells heroes
    cost_text->SetValue(TextOf("HERO_COSTS", {std::to_string(price)}));
    need_button.SetActive(is_nowhere && battle.CanShare());
    const bool is_wished = me.IsNeedHero(skin_id_);
    need_button->SetInteractable(!OwnPlayer::Current().IsOnItsWay(command::update_need_hero(skin_id_)));
    need_button->SetLabel(TextOf(is_wished ? "HERO_WISHED" : "HERO_WISH"));
    obj_is_need.SetActive(is_wished);
}

void ShopOperationUI::ClickBtnNeed() {
    SendCommand(command::update_need_hero, skin_id_);
}

void ShopOperationUI::SellHero() {
    SendCommand(command::sell_hero_from_backpack, backpack_index_);
    Close();
}

}  // namespace game
