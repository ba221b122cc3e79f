#include <algorithm>
#include <cstddef>
#include <string>

#include "base/serialization/own_records.h"
#include "battle/loop/mode_family.h"
#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "config/records/items.h"
#include "config/records/pets.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/endless_records.h"
#include "net/messages/gve.h"
#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "net/messages/line_ups.h"
#include "net/messages/pvp.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/local_server/names.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/preparation/preparation.h"
#include "tools/local_server/preparation/refusals.h"
#include "tools/local_server/recharge/stakes.h"
#include "tools/local_server/star_map/star_map.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

struct Preparation {
    S2C_GetPresets gve, pvp;  // empty until he changes something
    int32_t skill = 0;        // 0: that of a new player; -1: none

    static const tolvi::RecordType Type;
};
RECORD(Preparation, gve, pvp, skill);
constexpr Kept<Preparation> preparation{"preparation"};

constexpr int32_t presets = 3, first_pet = 900001;

// The presets of who has changed none yet. Each uses the team, ban pool and page of the star map with its own
// number.
S2C_GetPresets UsualPresets(int32_t map_skin, int32_t pet) {
    S2C_GetPresets usual;
    for (int32_t number = 0; number < presets; ++number) {
        const auto set = [&](PRESET_TYPE setting, int32_t value) {
            usual.presets_info_array.back().set_map[static_cast<int32_t>(setting)] = value;
        };
        usual.presets_info_array.push_back({.name = "empty"});
        set(PRESET_TYPE::PET_EQUIP, 0);
        set(PRESET_TYPE::ENDDLESS, 0);
        set(PRESET_TYPE::MY_TEAM, number);
        set(PRESET_TYPE::BAN_CARD, number);
        set(PRESET_TYPE::MAP_SKIN, map_skin);
        set(PRESET_TYPE::EMOJI, 0);
        set(PRESET_TYPE::PET_SKIN, pet != 0 ? pet : first_pet);
    }
    return usual;
}
S2C_GetPresets& Chosen(Preparation& own, const Player& player, const S2C_SkinPackage& maps, bool is_pvp) {
    S2C_GetPresets& chosen = is_pvp ? own.pvp : own.gve;
    if (chosen.presets_info_array.empty())
        chosen = UsualPresets(is_pvp ? maps.pvp_map_skin : maps.gve_map_skin, player.pets.now_pet_id);
    return chosen;
}

// All players have the same map skins.
S2C_SkinPackage MapsOf(const Asked& asked) {
    return asked.players.Start().Of(answer::PACKAGE_SKIN_SYNC);
}

bool HasPet(const S2C_GvePetPackage& pets, int32_t skin) {
    return std::ranges::any_of(pets.gve_card_package.Values(),
                               [&](const S2C_GvePetInfo& pet) { return Has(pet.skins, skin); });
}

bool MaySet(const Asked& asked, const Player& player, int32_t setting, int32_t value) {
    const auto is_number_from = [&](int32_t least) { return value >= least && value < presets; };
    switch (static_cast<PRESET_TYPE>(setting)) {
        case PRESET_TYPE::PET_EQUIP:
        case PRESET_TYPE::ENDDLESS:
            return is_number_from(0);
        case PRESET_TYPE::MY_TEAM:
        case PRESET_TYPE::BAN_CARD:
            return is_number_from(-1);
        case PRESET_TYPE::MAP_SKIN:
            return std::ranges::count(MapsOf(asked).map_skin, value, &S2C_SkinInfo::skin_id) > 0;
        case PRESET_TYPE::PET_SKIN:
            return HasPet(player.pets, value);
        case PRESET_TYPE::EMOJI:
            break;  // has a list of its own
    }
    return false;
}

Refused Change(const Asked& asked, const Player& player, S2C_GetPresets& all, const C2S_SetPresets& wanted) {
    constexpr size_t longest_name = 12;  // characters
    S2C_PresetsInfo* preset = nullptr;
    const auto place = static_cast<size_t>(wanted.current_presets_index);
    if (place < all.presets_info_array.size()) preset = &all.presets_info_array[place];
    if (!preset) return refused::NoSuchPreset;
    switch (static_cast<SET_TYPE>(wanted.set_type)) {
        case SET_TYPE::SET_PAGE:
            all.used_presets_index = wanted.current_presets_index;
            return Refused::No;
        case SET_TYPE::RENAME: {
            const std::string name = NameIn(wanted.name, longest_name);
            if (name.empty()) return refused::BadName;
            preset->name = name;
            return Refused::No;
        }
        case SET_TYPE::PRESET:
            for (const auto& [setting, value] : wanted.set_map) {
                if (!MaySet(asked, player, setting, value)) return refused::NotHisOwn;
            }
            for (const auto& [setting, value] : wanted.set_map) preset->set_map[setting] = value;
            return Refused::No;
    }
    return refused::NoSuchPreset;
}

int32_t SettingOf(const S2C_GetPresets& presets, PRESET_TYPE setting) {
    const auto used = static_cast<size_t>(presets.used_presets_index);
    const auto& all = presets.presets_info_array;
    const int32_t* value =
        used < all.size() ? all[used].set_map.Find(static_cast<int32_t>(setting)) : nullptr;
    return value ? *value : -1;
}

template <bool is_pvp>
Said TellPresets(const S2C_GetPresets& presets) {
    return is_pvp ? Say(answer::PVP_GET_PREPARE_PRESETS, presets)
                  : Say(answer::GVE_GET_PREPARE_PRESETS, presets);
}
template <bool is_pvp>
Messages GetPresets(const Asked& asked) {
    return {TellPresets<is_pvp>(PresetsOf(asked, is_pvp))};
}

// Changes a preset, and sends the list of all presets, which screens read. The pet of the preset in use
// becomes the player's present pet.
template <bool is_pvp>
Messages SetPresets(const Asked& asked, const C2S_SetPresets& wanted) {
    Refused why_not = Refused::No;
    Messages messages = {Say(is_pvp ? answer::PVP_SET_PREPARE_PRESETS : answer::GVE_SET_PREPARE_PRESETS)};
    const S2C_SkinPackage maps = MapsOf(asked);
    asked.players.Change(asked.player, preparation, [&](Preparation& own, Player& player) {
        S2C_GetPresets changed = Chosen(own, player, maps, is_pvp);
        why_not = Change(asked, player, changed, wanted);
        if (why_not != Refused::No) return;
        (is_pvp ? own.pvp : own.gve) = changed;
        messages.push_back(TellPresets<is_pvp>(changed));
        const int32_t pet = SettingOf(changed, PRESET_TYPE::PET_SKIN);
        if (is_pvp || player.pets.now_pet_id == pet) return;
        player.pets.now_pet_id = pet;
        messages.push_back(Say(answer::PACKAGE_GVE_PET_SYNC, player.pets));
    });
    if (why_not == Refused::No) {
        if (!is_pvp) messages.push_back(LitStars::Of(asked).Tell());
        ShowOthers(asked);  // his pet
        return messages;
    }
    // Duels have no error message of their own for this.
    return {is_pvp ? Refuse(answer::GLOBAL_ERROR_MESSAGE, why_not)
                   : Refuse(answer::GVE_SET_PREPARE_PRESETS_ERROR, why_not)};
}

// Chooses the set of equipment that the pet wears.
Messages ChangeSuit(const Asked& asked, const C2S_GveEquipUse& wanted) {
    Messages messages;
    asked.players.Change(asked.player, [&](Player& player) {
        S2C_GvePetInfo* pet = player.pets.gve_card_package.Find(wanted.pet_org_id);
        if (!pet || wanted.suit_id < 1 || wanted.suit_id > presets) return;
        pet->current_suit = wanted.suit_id;
        messages = {Say(answer::PACKAGE_GVE_PET_SYNC, player.pets), Say(answer::GVE_EQUIP_SUIT_USE)};
    });
    if (messages.empty()) return {Refuse(answer::GVE_EQUIP_SUIT_USE_ERROR, refused::NotHisOwn)};
    return messages;
}

// ---- the player's own skill

S2C_BattleSkillInfoShow SkillsOf(const Asked& asked) {
    S2C_BattleSkillInfoShow skills = asked.players.Start().Of(answer::BATTLE_SKILL_ALL_MAP);
    const int32_t chosen = asked.players.Find(asked.player, preparation).skill;
    if (chosen != 0) skills.now_skill_id = chosen;
    return skills;
}

// The item that the skill costs for each battle; null for skills that cost none.
S2C_Item* CardFor(const Asked& asked, Player& player, int32_t skill) {
    constexpr int32_t is_skill_card = 22;  // a use of items
    for (const auto& [id, item] : asked.service.tables.Get<ItemConfigVO>().item) {
        if (item.use_type != is_skill_card || ItemAt(item.knapsack_use, 1) != skill) continue;
        const auto owned = std::ranges::find(player.items.item_package, id, &S2C_Item::pid);
        if (owned != player.items.item_package.end() && owned->num > 0) return &*owned;
    }
    return nullptr;
}
bool HasSkill(const Asked& asked, Player& player, int32_t skill) {
    return SkillsOf(asked).map.Has(skill) || CardFor(asked, player, skill);
}

Messages TellSkills(const Asked& asked) {
    return {Say(answer::BATTLE_SKILL_ALL_MAP, SkillsOf(asked))};
}

Messages ChangeSkill(const Asked& asked, const C2S_ChangePlayerSkill& wanted) {
    Player self = asked.Self();
    const bool is_none = wanted.skill_id == -1;
    if (!is_none && !HasSkill(asked, self, wanted.skill_id)) {
        return {Refuse(answer::GLOBAL_ERROR_MESSAGE, refused::NotHisOwn), TellSkills(asked).front()};
    }
    asked.players.Change(asked.player, preparation,
                         [&](Preparation& own, Player&) { own.skill = wanted.skill_id; });
    if (const Room* room = asked.service.rooms.Of(asked.player)) asked.service.rooms.TellAll(*room);
    return TellSkills(asked);
}

// Sends what all players have from the start.
Messages Greet(const Asked& asked) {
    return {Say(answer::PACKAGE_SKIN_SYNC, MapsOf(asked))};
}

constexpr ServerAnswer answers[] = {
    On<ask::GVE_GET_PREPARE_PRESETS, GetPresets<false>>(),
    On<ask::PVP_GET_PREPARE_PRESETS, GetPresets<true>>(),
    On<ask::GVE_SET_PREPARE_PRESETS, SetPresets<false>>(),
    On<ask::PVP_SET_PREPARE_PRESETS, SetPresets<true>>(),
    On<ask::GVE_EQUIP_SUIT_USE, ChangeSuit>(),
    On<ask::BATTLE_SKILL_ALL_MAP, TellSkills>(),
    On<ask::CHANGE_PLAYER_SKILL, ChangeSkill>(),
    On<ask::PVP_CHANGE_PLAYER_SKILL, ChangeSkill>(),
};

}  // namespace

S2C_GetPresets PresetsOf(const Asked& asked, bool is_pvp) {
    Preparation own = asked.players.Find(asked.player, preparation);
    return Chosen(own, asked.Self(), MapsOf(asked), is_pvp);
}

int32_t PresetInUse(const Asked& asked, GameMode mode, PRESET_TYPE setting) {
    return SettingOf(PresetsOf(asked, HasPvpPresets(mode)), setting);
}

Messages UseInPreset(const Asked& asked, PRESET_TYPE setting, int32_t value) {
    return SetPresets<false>(asked, {.current_presets_index = PresetsOf(asked, false).used_presets_index,
                                     .set_map = {{static_cast<int32_t>(setting), value}},
                                     .set_type = static_cast<int32_t>(SET_TYPE::PRESET)});
}

std::vector<S2C_GveEquipBattle> PetAccessoriesInUse(const Asked& asked, GameMode mode) {
    return PetAccessoryBuffs(asked.service.tables, PetAccessoriesOf(asked, asked.Self()),
                             PresetInUse(asked, mode, PRESET_TYPE::PET_EQUIP) + 1);
}

S2C_SkillInfo SkillInUse(const Asked& asked, GameMode mode) {
    if (!HasPlayerSkills(mode)) return {.id = -1};
    Player self = asked.Self();
    const S2C_BattleSkillInfoShow skills = SkillsOf(asked);
    const int32_t id = skills.now_skill_id;
    if (const S2C_BattleSkillShow* learned = skills.map.Find(id)) {
        const PetExpVO* level = asked.service.tables.Get<GvePetConfigVO>().pet_exp.Find(learned->level);
        return {.id = id,
                .level = std::max(FieldOf(level, &PetExpVO::skill_level) - 1, 0),
                .is_break = learned->is_break};
    }
    if (CardFor(asked, self, id)) return {.id = id, .is_skill_card = true};
    return {.id = -1};
}

void SpendSkillCard(const Asked& asked, GameMode mode) {
    const S2C_SkillInfo skill = SkillInUse(asked, mode);
    const Room* room = asked.service.rooms.Of(asked.player);
    if (!skill.is_skill_card || !room) return;
    asked.players.Change([&](Changes& all) {
        Player& player = all.Of(asked.player);
        S2C_Item* card = CardFor(asked, player, skill.id);
        if (!card) return;
        --card->num;
        StakeIn(all, asked.player, room->battle_uid).skill_card = card->pid;
        std::erase_if(player.items.item_package, [](const S2C_Item& item) { return item.num == 0; });
    });
    // Not all battles bring something, with which he would be told.
    asked.service.Tell(asked.player, Say(answer::PACKAGE_BASE_SYNC, asked.Self().items));
}

namespace server_features {
extern const ServerFeature preparation{.answers = answers, .after_login = Greet};
}

}  // namespace game
