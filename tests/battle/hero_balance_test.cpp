#include <algorithm>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <tuple>
#include <utility>
#include <vector>

#include "battle/combat/attack/attack_commond_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/equipment_draw.h"
#include "battle/commands/hand_cast.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/mode_rows.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "config/records/shop.h"
#include "engine/core/log.h"
#include "tests/battle/prologue_level.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

// The heroes of the sample content against each other, and what makes them stronger.
namespace game {
namespace {

engine::Shared<BasicHero> HeroOf(int32_t smid) {
    return BasicHeroManager::Instance().GetHero(smid);
}

// What a hero does in a second, who stands in the middle of a crowd or, if that is too far away, close to it.
double DamageOf(int32_t hero) {
    constexpr int32_t in_the_middle = 1, at_the_way = 4;
    for (const int32_t pad : {in_the_middle, at_the_way}) {
        PrologueLevel battle = PrologueLevel::WithCrowd({hero});
        battle.Play(1);
        battle.Place(hero, pad);
        battle.Play(600);  // until all have come
        const int64_t before = battle.Damage();
        battle.Play(900);
        if (battle.Damage() > before) return static_cast<double>(battle.Damage() - before) / 30;
    }
    return 0;
}

TEST(HeroBalance, NobodyIsUselessOrWinsAlone) {
    const engine::LogCapture log;
    std::map<int32_t, double> worth;  // damage for each gold of the price
    std::vector<double> sorted;
    std::pair<double, int32_t> strongest;
    const auto config = TableOf<HeroConfigVO>(SampleContent().Resource("hero_config.bytes"));
    for (const auto& [id, hero] : config.hero) {
        const double damage = DamageOf(id);
        strongest = std::max(strongest, {damage, id});
        worth[id] = damage / hero.gve_cost;
        sorted.push_back(worth[id]);
    }
    std::sort(sorted.begin(), sorted.end());
    const double usual = sorted[sorted.size() / 2];
    for (const auto& [hero, value] : worth) {
        EXPECT_GT(value, usual / 2) << hero;
        EXPECT_LT(value, usual * 2) << hero;
    }

    PrologueLevel battle(2, {strongest.second});
    battle.Play(1);
    battle.Place(strongest.second, 1);
    while (battle.Ended() == PrologueLevel::End::NotYet) battle.Play(300);
    EXPECT_EQ(battle.Ended(), PrologueLevel::End::Lost) << strongest.second;
    for (const auto& line : log.Lines()) EXPECT_NE(line.level, engine::LogLevel::Error) << line.message;
}

TEST(Bonds, LastAsLongAsAllStand) {
    struct Bond {
        std::vector<int32_t> heroes;
        TriggerBuffType gives;
        int32_t value;
    };
    const Bond bonds[] = {
        {{603800, 603900}, TriggerBuffType::add_attack_speed, 20},
        {{603000, 603100, 604400}, TriggerBuffType::add_normal_attack_critical_rate, 15},
        {{602100, 602200, 602400, 602500, 603700}, TriggerBuffType::add_skill_percentage, 50},
    };
    for (const Bond& bond : bonds) {
        PrologueLevel battle = PrologueLevel::WithCrowd(bond.heroes);
        battle.Play(1);
        std::vector<int32_t> smids;
        const auto expect = [&](int32_t value) {
            battle.Play(2);
            for (const int32_t smid : smids) {
                EXPECT_EQ(battle.Do([&] { return HeroOf(smid)->GetBuffValue(bond.gives); }), value)
                    << bond.heroes[0] << " with " << smids.size();
            }
        };
        for (const int32_t hero : bond.heroes) {
            expect(0);
            smids.push_back(battle.Place(hero, static_cast<int32_t>(smids.size())));
        }
        expect(bond.value);
        battle.Do([&] { InGameShopManager::DeleteHero(1, smids.back()); });
        smids.pop_back();
        expect(0);
    }
}

// Also for whoever stands there already: most perks are chosen between waves.
TEST(Perks, ChangeTheHeroesOnTheField) {
    constexpr int32_t swordsman = 604100, archer = 603600, for_archers = 83;
    for (const int32_t perk : {81, for_archers, 91, 92, 93}) {
        const int32_t fighter = perk == for_archers ? archer : swordsman;
        PrologueLevel battle = PrologueLevel::WithCrowd({fighter});
        battle.Play(1);
        const int32_t smid = battle.Place(fighter, 1);
        const auto numbers = [&] {
            battle.Play(8);
            return battle.Do([&] {
                constexpr int32_t usual_attack =
                    AttackCommondUtils::ACTION_TYPE::NORMAL | AttackCommondUtils::TYPE::PHYSIC;
                const auto hero = HeroOf(smid);
                return std::tuple(hero->attack_speed.Get(), hero->GetNormalAttackDamage(false),
                                  hero->GetCriticalRate(usual_attack), hero->attack_range());
            });
        };
        const auto before = numbers();
        battle.Do([&] { HykesInGameManager::Instance().TrainChooseHykes(1, perk); });
        EXPECT_NE(numbers(), before) << perk;
    }
}

TEST(Equipment, StrengthensWhoWearsIt) {
    for (const int32_t line : {1, 2, 3, 4, 5, 6}) {
        int64_t last = 0;
        for (const int32_t level : {0, 1, 3, 5}) {
            // Whose main attribute is that of the item: strength, agility, or intelligence.
            const int32_t hero = line == 2 ? 603600 : line == 3 ? 604300 : 604100;
            PrologueLevel battle = PrologueLevel::WithCrowd({hero});
            battle.Play(1);
            const int32_t smid = battle.Place(hero, 1);
            if (level > 0) {
                battle.Do([&] {
                    const Equipment item = InGameShopManager::CreatEqipment(100 * line + level);
                    PlayerInGameManager::GetPlayer(1)->equipment_backpack.Add(item);
                    EXPECT_EQ(InGameShopManager::LoadEquipment(1, smid, item->smid, -1), Refusal::none);
                });
            }
            battle.Play(3600);
            EXPECT_GT(battle.Damage(), last) << "line " << line << ", level " << level;
            last = battle.Damage();
        }
    }
}

// Some duels bring it for an epic hero whom they draw, and three of the highest items become one.
TEST(Equipment, IsThereForEachEpicHeroAlone) {
    constexpr int32_t epic = 2;
    LoadSampleTables();
    const auto shop = TableOf<ShopConfigVO>(SampleContent().Resource("shop_config.bytes"));
    std::set<int32_t> heroes;
    std::vector<int32_t> items;
    for (const auto& [id, item] : shop.equipment_config) {
        if (item.hero_config_id == -1) continue;
        heroes.insert(item.hero_config_id);
        items.push_back(id);
        EXPECT_TRUE(EndlessLevelCampaignConfigManager::Instance().GetAlchemyInfo(id)) << id;
    }
    for (const int32_t hero : ItemAt(shop.hero_shop_list, epic)) EXPECT_TRUE(heroes.contains(hero)) << hero;
    for (const GameMode mode : {GameMode::pvp_1v1, GameMode::gve, GameMode::endless, GameMode::mgve,
                                GameMode::pve, GameMode::bsyz, GameMode::single_prologue, GameMode::raid}) {
        EXPECT_EQ(FindModeRow(mode)->tables().GetGachaItemList(EquipmentDraw::exclusive_level), items)
            << static_cast<int32_t>(mode);
    }
    EXPECT_EQ(PvpBattleConfigManager::Instance().GetFairGachaItemList(EquipmentDraw::exclusive_level), items);
}

void Aim(PrologueLevel& battle, int32_t hero, int32_t pad) {
    battle.Do([&] { EXPECT_EQ(InGameShopManager::HandUseSkillToGround(1, hero, pad), Refusal::none); });
    battle.Play(2);
}

TEST(AimedSkills, BlessOneHeroAtATime) {
    constexpr int32_t healer = 601500;
    PrologueLevel battle = PrologueLevel::WithCrowd({healer, 604100, 604300});
    battle.Play(1);
    const int32_t caster = battle.Place(healer, 0);
    const int32_t first = battle.Place(604100, 1), second = battle.Place(604300, 2);
    const auto more_speed = [&](int32_t hero) {
        return battle.Do(
            [&] { return HeroOf(hero)->GetBuffValue(TriggerBuffType::add_attack_speed).ToInt(); });
    };
    Aim(battle, caster, 1);
    EXPECT_EQ(more_speed(first), 60);
    Aim(battle, caster, 2);
    EXPECT_EQ(more_speed(first), 0);
    EXPECT_EQ(more_speed(second), 60);
}

TEST(AimedSkills, CallAHeroToAFreePadOnce) {
    constexpr int32_t caller = 600900, called = 604800;
    PrologueLevel battle = PrologueLevel::WithCrowd({caller, called});
    battle.Play(1);
    const int32_t caster = battle.Place(caller, 0);
    const auto at = [&](int32_t pad) {
        return battle.Do([&] {
            const auto hero = HeroOf(PlayerInGameManager::Instance()->GetHeroInBattleSMID(pad));
            return hero ? hero->skin_id : 0;
        });
    };
    Aim(battle, caster, 0);
    EXPECT_EQ(at(0), caller) << "somebody stands there";
    Aim(battle, caster, 5);
    EXPECT_EQ(at(5), called);
    Aim(battle, caster, 6);
    EXPECT_EQ(at(6), 0);
}

}  // namespace
}  // namespace game
