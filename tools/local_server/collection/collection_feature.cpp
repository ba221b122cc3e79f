#include <algorithm>
#include <vector>

#include "config/managers/lobby/illustrated_rules.h"
#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "config/records/pets.h"
#include "config/records/shop.h"
#include "net/messages/gve.h"
#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "tools/local_server/collection/collected.h"
#include "tools/local_server/collection/refusals.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/heroes/formations.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/local_server/raids/raid_results.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- the illustrated book

// An entry that can be made in the book. An item can be entered several times.
struct Entry {
    IllustratedType type = IllustratedType::Fetters;
    int32_t colour = 0;
    bool can_be_drawn = false;
};
Entry EntryOf(const Asked& asked, const Player& player, const S2C_PetAccessory& accessories, int32_t id,
              int32_t drawn) {
    if (const PetAccessories* row = asked.service.tables.Get<GvePetConfigVO>().pet_accessories.Find(id)) {
        const int32_t star = FieldOf(accessories.bag_map.Find(id), &S2C_PetAccessoryItem::star);
        return {IllustratedType::PetAccessory, row->colour, IllustratedRules::CanDrawAccessory(star, drawn)};
    }
    const HeroConfigVO& heroes = asked.service.tables.Get<HeroConfigVO>();
    const SkinDataVO* skin = FirstWhere(heroes.skin_list, &SkinDataVO::hero_original_id, id);
    const S2C_GveHeroInfo* owned = skin ? player.heroes.gve_card_package.Find(skin->hero_config_id) : nullptr;
    if (!owned || owned->count != -1) return {};  // -1: he's no longer on trial
    return {IllustratedType::Hero, FieldOf(heroes.hero.Find(skin->hero_config_id), &HeroDataVO::colour),
            IllustratedRules::CanDrawHero(owned->quality, drawn)};
}

Messages TellBook(const Asked& asked) {
    return {Say(answer::ILLUSTRATED_INFO, asked.players.Find(asked.player, illustrated_book))};
}
Messages Welcome(const Asked& asked) {
    Messages messages = TellBook(asked);
    messages.push_back(Say(answer::PET_ACCESSORY_PUSH, PetAccessoriesOf(asked, asked.Self())));
    return messages;
}

Messages Draw(const Asked& asked, const C2S_IntHolder& wanted) {
    const S2C_PetAccessory accessories = PetAccessoriesOf(asked, asked.Self());
    const auto& gains = asked.service.tables.Get<PlayerConfigVO>().illustrated_exp;
    bool is_drawn = false;
    asked.players.Change(asked.player, illustrated_book, [&](S2C_Illustrated& book, Player& player) {
        const int32_t* const drawn = book.draw_map.Find(wanted.int_value);
        const Entry entry = EntryOf(asked, player, accessories, wanted.int_value, drawn ? *drawn : 0);
        if (!entry.can_be_drawn) return;
        ++book.draw_map[wanted.int_value];
        book.exp += FieldOf(FirstWhere(gains, &IllustratedExpConfigVO::type, static_cast<int32_t>(entry.type),
                                       &IllustratedExpConfigVO::colour, entry.colour),
                            &IllustratedExpConfigVO::exp);
        is_drawn = true;
    });
    if (!is_drawn) return {Refuse(answer::ILLUSTRATED_DRAW_ERROR, refused::NothingToEnter)};
    Messages messages = TellBook(asked);
    messages.insert(messages.begin(), Say(answer::ILLUSTRATED_DRAW));
    return messages;
}

// Gives the next reward. Rewards are taken in order, so a request for another one only gets the present
// state.
Messages Claim(const Asked& asked, const C2S_IntHolder& wanted) {
    const auto& rewards = asked.service.tables.Get<PlayerConfigVO>().illustrated;
    Messages messages;
    asked.players.Change(asked.player, illustrated_book, [&](S2C_Illustrated& book, Player& player) {
        const IllustratedConfigVO* next = IllustratedRules::NextReward(rewards, book.exp, book.dawn_exp);
        if (!next || next->id != wanted.int_value) return;
        ++book.dawn_exp;
        const Goods goods = GoodsOf(next->resource, next->item_reward);
        messages = Players::Give(player, goods.resources, goods.items);
        messages.push_back(Say(answer::PET_ACCESSORY_PUSH, PetAccessoriesOf(asked, player)));
        messages.push_back(Say(answer::ILLUSTRATED_DRAW_BOX));
    });
    const Messages book = TellBook(asked);
    messages.insert(messages.end(), book.begin(), book.end());
    return messages;
}

// ---- what somebody has collected: any player

std::vector<int32_t> FormulaProducts(const Asked& asked, const ShopConfigVO& table) {
    std::vector<int32_t> kinds;
    for (const S2C_EquipCombineInfo& formula : FormulasOf(asked)) {
        if (const EquipmentFormulaVO* row = table.equipment_formula.Find(formula.id))
            kinds.push_back(row->index);
    }
    return kinds;
}

// Lists the kinds of equipment instead of the ids, as a kind has several.
Messages TellEquipment(const Asked& asked, const D2D_SessionIdHolder& whose) {
    const ShopConfigVO& table = asked.service.tables.Get<ShopConfigVO>();
    const Asked owner = asked.service.For(whose.session_id);
    const Player player = owner.Self();
    std::vector<int32_t> kinds = FormulaProducts(owner, table);
    for (const int32_t id : player.items.equip_package_map.Keys()) {
        const EquipmentConfigVO* item = table.equipment_config.Find(id);
        if (item && !Has(kinds, item->index)) kinds.push_back(item->index);
    }
    return {Say(answer::GET_EQUIP_FETTER, {.equip_id_list = kinds})};
}
Messages TellFormulas(const Asked& asked, const C2S_IntHolder& whose) {
    return {Say(answer::GET_TARGET_EQUIP_COMBINE,
                {.equip_combine_info = FormulasOf(asked.service.For(whose.int_value))})};
}
Messages TellHeroes(const Asked& asked, const C2S_IntHolder& whose) {
    const S2C_GveHeroesPackage heroes = asked.service.For(whose.int_value).Self().heroes;
    return {Say(answer::GVE_HERO_INFO, {.heroes = {.gve_card_package = heroes.gve_card_package,
                                                   .gve_crown_level = heroes.gve_crown_level}})};
}
Messages TellPetEquipment(const Asked& asked, const D2D_SessionIdHolder& whose) {
    return {Say(answer::GVE_EQUIP_PICTORIALS_HOT,
                {.session_id = whose.session_id, .equips = PiecesOf(asked.service.For(whose.session_id))})};
}
Messages TellEnemies(const Asked& asked) {
    return {Say(answer::ENEMY_HAND_BOOK, asked.players.Find(asked.player, enemies_met))};
}

constexpr ServerAnswer answers[] = {
    On<ask::ILLUSTRATED_INFO, TellBook>(),
    On<ask::ILLUSTRATED_DRAW, Draw>(),
    On<ask::ILLUSTRATED_DRAW_BOX, Claim>(),
    On<ask::GET_EQUIP_FETTER, TellEquipment>(),
    On<ask::GET_TARGET_EQUIP_COMBINE, TellFormulas>(),
    On<ask::GVE_HERO_INFO, TellHeroes>(),
    On<ask::GVE_EQUIP_PICTORIALS_HOT, TellPetEquipment>(),
    On<ask::ENEMY_HAND_BOOK, TellEnemies>(),
};

}  // namespace

// Those with which everybody begins, and what lies at the end of the raids that he has won.
std::vector<int32_t> PiecesOf(const Asked& owner) {
    std::vector<int32_t> pieces;
    const auto at_first = owner.players.Start().Of(answer::PACKAGE_GVE_EQUIP_SYNC).new_equip_map;
    for (const S2C_GveEquip& piece : at_first.Values()) {
        if (!Has(pieces, piece.id)) pieces.push_back(piece.id);
    }
    const std::vector<int32_t> raids = RaidsWonBy(owner);
    for (const auto& [id, piece] : owner.service.tables.Get<GvePetConfigVO>().gve_new_equip) {
        if (Has(raids, piece.chapter) && !Has(pieces, id)) pieces.push_back(id);
    }
    return pieces;
}

namespace server_features {
extern const ServerFeature collection{.answers = answers, .after_login = Welcome, .after_return = Welcome};
}

}  // namespace game
