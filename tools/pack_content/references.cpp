#include "tools/pack_content/references.h"

#include <algorithm>

#include "base/ordered_set.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

namespace {

using Field = Reference::Field;
using tolvi::Kind;
using tolvi::ValueType;

constexpr Reference references[] = {
    // Heroes
    {"HeroConfigVO.hero", "card_config.hero_level_property"},
    {"CardConfigVO.hero_level_property", "hero_config.hero"},
    {"HeroDataVO.fetters_id", "hero_config.fetters"},
    {"HeroDataVO.attack_sound", "sound.sound_list"},
    {"HeroDataVO.attack_hit_sfx", "sound.sound_list"},
    {"SkinDataVO.hero_config_id", "hero_config.hero", Field::Needed},
    {"SkinDataVO.skill_id", "hero_config.skill"},
    {"SkinDataVO.skill_id", "skill_config.skill_map"},
    {"SkinDataVO.skin_trigger_id", "hero_config.skin_buff"},
    {"SkinDataVO.change_heros", "hero_config.skin_list.skin_id"},
    {"FettersDataVO.hero_compose", "hero_config.skin_list.skin_id"},
    {"*.bullet_id", "hero_config.bullet"},

    // Triggers and skills
    {"*.trigger_id", "trigger_configV2.triggers"},
    {"*.born_trigger_id", "trigger_configV2.triggers"},
    {"*.passive_skill_trigger_id", "trigger_configV2.triggers"},
    {"*.fetters_trigger_id", "trigger_configV2.triggers"},
    {"HeroAccessoriesLevelVO.trigger_id", "card_config.buff_pool.id"},
    {"TriggerPipelineConfigV2VO.event_node_index", "trigger_configV2.base_event_nodes"},
    {"*.skill_damage_id", "trigger_configV2.skill_actions"},
    {"SkillDataVO.skill_damage_id", "hero_config.skill_damage_map"},
    {"FSkillAddBuffEventVO.buff_id", "trigger_configV2.skill_actions"},
    {"FSkillSpellSkillVO.skill_id", "skill_config.skill_map"},
    {"FSummonSoilderEventVO.summon_id", "enemy_config.summon_info"},

    // Battle levels
    {"*.map_key", "map/*", Field::Needed},
    {"*.map_key", "map/camera*"},
    {"*.spawns_path", "battle_spawns/*", Field::Needed},
    {"*.music_background", "sound.sound_list"},
    {"MakeEnemyDoorData.oncePath_name", "map/*.paths"},
    {"MakeEnemyDoorData.loopPaths_names", "map/*.paths"},
    {"DiTaiConfigVO.neighbour", "map/*.di_tai.diTaiConfigVOs.index"},
    {"WaveSVO.enemy_id", "battle_spawns/*.enemys", Field::Needed},
    {"BattleSpawnsConfigVO.gold_boss_info", "battle_spawns/*.enemys"},
    {"BattleSpawnsConfigVO.random_enemy", "battle_spawns/*.enemys"},
    {"RandomEnemyVO.random_enemys", "battle_spawns/*.enemys"},
    {"EnemyVO.prefab", "enemy_config.enemy_prefab", Field::Needed},

    // The lobby
    {"ResourceCountVO.type", "item.resource"},
    {"ItemRewardConfigVO.id", "item.item"},
    {"PlayerConfigVO.default_pet_id", "gve_pet_config.pet"},
    {"LoadingShowVO.index", "hero_config.skin_list.skin_id"},
    {"DownloadExpandVO.assets", "bundles"},

    // Texts
    {"SkinDataVO.name", "string"},
    {"SkinDataVO.skin_name", "string"},
    {"SkinDataVO.desc", "string"},
    {"SkillDataVO.name", "string"},
    {"SkillDataVO.desc", "string"},
    {"BuffShopVO.name", "string"},
    {"BuffShopVO.desc", "string"},
    {"EnemyPrefabVO.name", "string"},
    {"EnemyPrefabVO.desc", "string"},
    {"ItemInfo.item_name", "string"},
    {"ItemInfo.item_desc", "string"},
    {"ResourceInfo.resource_name", "string"},
    {"ResourceInfo.resource_desc", "string"},
    {"LoadingShowVO.loading_title", "string"},
    {"LoadingShowVO.loading_desc", "string"},
    {"StoneStoryCollectionsVO.collection_name", "string"},
    {"StoneStoryCollectionsVO.collection_desc", "string"},
    {"LevelInfo.name", "string"},
    {"LevelInfo.chapters_name", "string"},
    {"PetDataVO.name", "string"},
    {"PetDataVO.pet_buff_desc", "string"},
};

// What is in a table, behind a path of field names.
struct Found {
    const ValueType* type = nullptr;
    const void* value = nullptr;
};

Found FieldOf(const tolvi::RecordType& type, const void* record, std::string_view name) {
    for (const tolvi::Field& field : type.fields) {
        if (field.name == name) return {field.type, field.In(record)};
    }
    engine::Throw(engine::ErrorKind::Argument, engine::Concat("a ", type.name, " has no field ", name));
}

bool IsPlaceIn(size_t count, std::string_view value) {
    size_t place = 0;
    return engine::ParseNumber(value, place) && place < count;
}

// The value is one of those that the path leads to.
bool Holds(Found place, std::string_view path, std::string_view value) {
    const ValueType& type = *place.type;
    const auto in_items = [&](const ValueType& list, const void* items) {
        const ValueType::Items all = list.items(items);
        for (size_t i = 0; i < all.count; ++i) {
            const Found item{list.item, static_cast<const char*>(all.first) + i * list.item->size};
            if (Holds(item, path, value)) return true;
        }
        return false;
    };
    switch (type.kind) {
        case Kind::Record:
        case Kind::Row: {
            const void* record = type.kind == Kind::Row ? type.items(place.value).first : place.value;
            if (!record) return false;
            const size_t end = std::min(path.find('.'), path.size());
            const std::string_view rest = path.substr(std::min(end + 1, path.size()));
            return Holds(FieldOf(*type.record, record, path.substr(0, end)), rest, value);
        }
        case Kind::List:
            if (!path.empty()) return in_items(type, place.value);
            return IsPlaceIn(type.items(place.value).count, value);
        case Kind::Map: {
            const ValueType::Entries entries = type.entries(const_cast<void*>(place.value));
            if (!path.empty()) return in_items(*type.item, entries.values);
            if (type.key->kind == Kind::String) {
                return static_cast<const tolvi::OrderedSet<std::string>*>(entries.keys)->Has(value);
            }
            const auto& keys = *static_cast<const tolvi::OrderedSet<int32_t>*>(entries.keys);
            return std::any_of(keys.begin(), keys.end(),
                               [&](int32_t key) { return engine::Concat(key) == value; });
        }
        case Kind::Int32:
            return engine::Concat(*static_cast<const int32_t*>(place.value)) == value;
        case Kind::String:
            return *static_cast<const std::string*>(place.value) == value;
        default:
            engine::Throw(engine::ErrorKind::Argument, "nothing can be named by such a field");
    }
}

bool IsThere(const Mention& mention, const PackedTables& tables) {
    const size_t end = std::min(mention.to.find('.'), mention.to.size());
    std::string table(mention.to.substr(0, end));
    const size_t star = table.find('*');
    if (end == mention.to.size()) return tables.contains(table.replace(star, 1, mention.value));
    const auto found = tables.find(star == std::string::npos ? table : mention.file);
    if (found == tables.end()) return false;
    const ValueType whole{.kind = Kind::Record, .size = 0, .record = found->second.type};
    return Holds({&whole, found->second.record.Find()}, mention.to.substr(end + 1), mention.value);
}

}  // namespace

std::span<const Reference> References() {
    return references;
}

std::vector<const Reference*> ReferencesOf(std::string_view record, std::string_view field) {
    std::vector<const Reference*> found;
    const auto find = [&](std::string_view wanted) {
        for (const Reference& reference : references) {
            const size_t dot = reference.field.find('.');
            if (reference.field.substr(dot + 1) != field || reference.field.substr(0, dot) != wanted)
                continue;
            found.push_back(&reference);
        }
    };
    find(record);
    if (found.empty()) find("*");
    return found;
}

void CheckMentions(const std::vector<Mention>& mentions, const PackedTables& tables, const OtherKeys& others,
                   Problems& problems) {
    for (const Mention& mention : mentions) {
        const auto other = others.find(mention.to);
        const bool is_there =
            other != others.end() ? other->second.contains(mention.value) : IsThere(mention, tables);
        if (is_there) continue;
        problems.Add(mention.file + ".json", mention.line, mention.where,
                     engine::Concat("there is no ", mention.value, " in ", mention.to));
    }
}

}  // namespace game
