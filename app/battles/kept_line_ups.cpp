#include "app/battles/kept_line_ups.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/loop/time_utils.h"
#include "battle/players/room_players.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"

namespace game {

namespace {

using Commands = std::vector<D2D_CommondVO>;

struct PveHeroBattleVO {
    int32_t skin_id = 0;
    int32_t ditai_index = 0;  // its pad

    static const tolvi::RecordType Type;
};
RECORD(PveHeroBattleVO, skin_id, ditai_index);

int32_t Self() {
    return Store<UserCurrentDBVO>().session_id;
}
std::string BossKey() {
    return engine::Concat(Self(), "gvebattlehero");
}

void Keep(const std::string& key, const std::vector<PveHeroBattleVO>& heroes) {
    engine::Preferences::Shared().SetText(key, tolvi::JsonManager::JsonVoToString(heroes));
}
std::vector<PveHeroBattleVO> Kept(const std::string& key) {
    const std::string text = engine::Preferences::Shared().GetText(key);
    return tolvi::JsonManager::ReadVO<std::vector<PveHeroBattleVO>>("the heroes of a battle", text)
        .value_or(std::vector<PveHeroBattleVO>());
}

// Those of them who are in the hand, as they look by now: heroes change their skins between battles.
std::vector<PveHeroBattleVO> KeptInHand(const std::string& key) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(Self());
    if (!player) return {};
    const auto hand = player->hero_backpack.GetReadOnlyArray();
    std::vector<PveHeroBattleVO> heroes;
    for (const PveHeroBattleVO& hero : Kept(key)) {
        const int32_t place =
            hand.FindIndex([&](int32_t card) { return HeroUtils::IsSameHero(card, hero.skin_id); });
        if (place != -1) heroes.push_back({hand[place], hero.ditai_index});
    }
    return heroes;
}

}  // namespace

bool AreHeroesBack(int32_t called_at) {
    return TimeUtils::GetCurrentTimeIndex() - BATTLE_DEFINE::FRAME_RATE >= called_at;
}

void KeepStoryLineUp(int32_t battle_level) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(Self());
    if (!player) return;
    SaveHeroBattleVO kept{.battle_level = battle_level};
    for (const int32_t smid : player->heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) continue;
        TrainHeroBattleVO& place = kept.heros.emplace_back(TrainHeroBattleVO{
            .hero_config_id = hero->skin_id, .hero_star = hero->star, .ditai_index = hero->ditai_index});
        for (const Equipment& item : hero->equipment_backpack.GetReadOnlyArray())
            place.equips.push_back(item->equipment_config_id);
    }
    BattleReadyManager::Instance().SaveStoryBattleHeros(kept, Self());
}

Commands StoryLineUp(int32_t battle_level) {
    constexpr size_t most_equips = 6;
    Commands commands;
    for (const TrainHeroBattleVO& hero :
         BattleReadyManager::Instance().GetStoryBattleHeros(battle_level, Self())) {
        if (hero.equips.size() > most_equips) continue;
        commands.push_back(command::story_put_save_hero_to_battle(hero.hero_config_id, hero.hero_star,
                                                                  hero.ditai_index, hero.equips));
    }
    return commands;
}

void KeepBossLineUp() {
    const auto* player = dynamic_cast<const PvePlayerInGameVO*>(PlayerInGameManager::GetPlayer(Self()));
    if (!player) return;
    const auto pads = player->pve_hero_dic.Get();
    std::vector<PveHeroBattleVO> kept;
    for (const auto& [skin, pad] : *pads) kept.push_back({skin, pad});
    Keep(BossKey(), kept);
}

bool HasBossLineUp() {
    return !Kept(BossKey()).empty();
}

Commands BossLineUp() {
    const std::vector<PveHeroBattleVO> kept = KeptInHand(BossKey());
    if (kept.empty()) return {};
    std::vector<int32_t> skins_and_pads;
    for (const PveHeroBattleVO& hero : kept)
        skins_and_pads.insert(skins_and_pads.end(), {hero.skin_id, hero.ditai_index});
    return {command::pve_shangzhen_from_backpack(skins_and_pads)};
}

}  // namespace game
