#include "battle/commands/equipment/wardrobe.h"

#include "battle/commands/equipment/alchemy.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/magic_formations.h"
#include "battle/players/wearing.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/log.h"

namespace game {

using engine::Shared;

namespace {

constexpr int32_t for_everybody = -1;

}  // namespace

Refusal Wardrobe::Load(const Actor& actor, int32_t hero_smid, int32_t smid, int32_t replace_smid) const {
    const Shared<BasicHero> hero = actor ? actor.OwnHero(hero_smid) : nullptr;
    if (!hero) return actor.WhyNotOwn(hero_smid);
    Items* own = owned(*actor.vo);
    if (!own) return Refusal::not_in_this_mode;
    if (replace_smid != -1) UnLoad(actor, hero_smid, replace_smid);
    Items& of_hero = (*hero).*worn;
    if (of_hero.Count() >= slots(*hero)) return Refusal::slots_full;
    const int32_t place = PlaceOf(*own, smid);
    if (place == -1) return Refusal::no_such_thing;
    const Equipment item = (*own)[place];
    const int32_t config_id = item->equipment_config_id;
    if (!Wearing::IsFor(*hero, *item)) return Refusal::for_another_hero;
    const auto is_alike = [&](const Equipment& other) { return other->equipment_config_id == config_id; };
    if (of_hero.GetReadOnlyArray().FindIndex(is_alike) != -1) return Refusal::already_there;
    const int32_t* trigger_id = trigger(config_id);
    if (!trigger_id) {
        engine::LogError(" InGameShopManager LoadEquipment ERROR ", config_id);
        return Refusal::no_such_thing;
    }

    if (item->hero_config_id != for_everybody) hero->is_supper_hero = true;
    own->RemoveAt(place);
    PutOn(actor, *hero, item, *trigger_id);
    actor.vo->trigger_dispatch.DoHeroOnHeroEquipmentItem(hero_smid, smid, item->level, config_id);
    ShowChanged(actor, *hero);
    return Refusal::none;
}

Refusal Wardrobe::UnLoad(const Actor& actor, int32_t hero_smid, int32_t smid) const {
    const Shared<BasicHero> hero = actor ? actor.OwnHero(hero_smid) : nullptr;
    if (!hero) return actor.WhyNotOwn(hero_smid);
    Items* own = owned(*actor.vo);
    const Equipment item = own ? Find((*hero).*worn, smid) : nullptr;
    if (!item) return Refusal::no_such_thing;
    TakeOff(*hero, item);
    own->Add(item);  // however full the backpack is
    actor.vo->trigger_dispatch.DoHeroOnHeroUnEquipmentItem(hero_smid, smid, item->level,
                                                           item->equipment_config_id);
    ShowChanged(actor, *hero);
    return Refusal::none;
}

void Wardrobe::PutOn(const Actor& actor, BasicHero& hero, const Equipment& item, int32_t trigger_id) const {
    (hero.*worn).Add(item);
    hero.SetEquipmentValue();
    hero.equipment_trigger_smid.TrySet(trigger_id, actor.vo->trigger_dispatch.MakeLoadEquipmentPipeline(
                                                       trigger_id, item->smid, hero.SMID()));
}

void Wardrobe::TakeOff(BasicHero& hero, const Equipment& item) const {
    TriggerGameManager::Instance().RemoveSourceDB(item->smid);
    (hero.*worn).Remove(item);
    hero.SetEquipmentValue();
    if (item->hero_config_id != for_everybody) hero.is_supper_hero = false;
}

void Wardrobe::ShowChanged(const Actor& actor, BasicHero& hero) const {
    changed(actor.session_id).Raise(engine::Ref<BasicHero>(hero));
    actor.Tell(EVENT_DEFINE::REFRESH_EQUIP_DRESS);
    actor.vo->RefreshEquipment();
}

int32_t Wardrobe::PlaceOf(const Items& items, int32_t smid) {
    return items.GetReadOnlyArray().FindIndex([&](const Equipment& item) { return item->smid == smid; });
}

Equipment Wardrobe::Find(const Items& items, int32_t smid) {
    return items.GetReadOnlyArray().Find([&](const Equipment& item) { return item->smid == smid; });
}

Outfit::Outfit(const BasicHero& hero)
    : items_(hero.equipment_backpack.GetReadOnlyArray()),
      alchemy_(hero.alchemy_equipment_backpack.GetReadOnlyArray()),
      formation_(FieldOr(hero.magic_formation.Get()->Get(), &PlayerInBattleMagicFormationVO::config_id, -1)) {
}

void Outfit::PutOn(int32_t session_id, int32_t hero_smid) const {
    for (const Equipment& item : items_) {
        InGameShopManager::LoadEquipment(session_id, hero_smid, item->smid, -1);
    }
    for (const Equipment& item : alchemy_) {
        InGameShopManager::LoadAlchemyEquipment(session_id, hero_smid, item->smid, -1);
    }
    if (formation_ != -1) InGameShopManager::LoadMagicFormationToHero(session_id, hero_smid, formation_);
}

const Wardrobe usual_wardrobe{.owned = [](PlayerInGameVO& player) { return &player.equipment_backpack; },
                              .worn = &BasicHero::equipment_backpack,
                              .slots = [](const BasicHero& hero) { return Wearing::PlacesOf(hero).open; },
                              .trigger = [](int32_t config_id) -> const int32_t* {
                                  const EquipmentConfigVO* item =
                                      ShopConfigManager::Instance().TryGetEquipmentVOByID(config_id);
                                  return item ? &item->trigger_id : nullptr;
                              },
                              .changed = EVENT_DEFINE::REFRESH_EQUIP};

}  // namespace game
