#include "battle/commands/player_skill.h"

#include <algorithm>

#include "base/fake_random.h"
#include "base/string_data.h"
#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment_draw.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/commands/player_skill_commands.h"
#include "battle/loop/draws.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/hero_colour.h"
#include "config/constants/shared_events.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

// The player's own skill.
namespace game {

namespace {

using Kind = PlayerSkillVO::SKILL_TYPE;

constexpr uint32_t modes_with_cards = ModeFamily::with_cards & ~ModeFamily::bsyz;
constexpr int32_t awake = 2;  // the number of heroes or items that an awakened skill is for

struct SkillUse {
    const Actor& actor;
    int32_t wave;
    int32_t target;  // a place on the bench, or an item

    PlayerInGameVO& Player() const { return *actor.vo; }
    bool IsAwake() const { return Player().GetSkillCount() == awake; }
};
// Nothing: it finds nothing to do, and can be used again at once.
enum class Effect { Done, Nothing, Refused };

Effect SayWhyNot(const SkillUse& use, std::string_view why) {
    if (use.actor.IsLocal()) Show(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString(why));
    return Effect::Nothing;
}

Effect CopyHeroes(const SkillUse& use) {
    PlayerInGameVO& player = use.Player();
    const auto field = player.heroInBattleSMID.GetReadOnlyArray();
    if (field.Count() == 0) return SayWhyNot(use, "SYSTEM_TIPS_620");
    const auto bench = player.hero_backpack.GetReadOnlyArray();
    const auto free = std::count(bench.begin(), bench.end(), PlayerInGameVO::empty_place);
    const int32_t copies = player.GetSkillCount();
    if (free < copies) return Effect::Nothing;
    for (int32_t i = 0; i < copies; ++i) {
        const int32_t place = tolvi::FakeRandom::Range(0, field.Count());
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(field[place]);
        // Who has turned into somebody else does so again when he has the stars for it.
        if (hero) {
            player.AddToHeroBackpack(HeroConfigManager::Instance().GetSpecialHeroBattleId(hero->skin_id));
        }
    }
    return Effect::Done;
}

// Now and then an awakened skill brings two.
Effect Recruit(const SkillUse& use) {
    PlayerInGameVO& player = use.Player();
    if (player.HeroBackpackIsFull()) return SayWhyNot(use, "GVE_WARNING_06");
    const int32_t colour = player.UseSkill_ZHAO_BING(use.wave);
    if (colour == -1) return Effect::Nothing;
    BaseGameDataInBattleManager::CardTiers cards = player.GetCardPool(modes_with_cards);
    const std::vector<int32_t>* of_colour = CardsUpTo(cards, colour);
    if (!of_colour) return Effect::Refused;
    player.AddToHeroBackpack(*DrawOne(*of_colour));
    if (!use.IsAwake()) return Effect::Done;
    const int32_t uses_for_more = FieldOf(
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::ZHAOBING), &SystemVO::intvalue);
    player.player_skill.ZHAO_BING_count += 1;
    if (player.player_skill.ZHAO_BING_count < uses_for_more || player.HeroBackpackIsFull())
        return Effect::Done;
    player.player_skill.ZHAO_BING_count = 0;
    player.AddToHeroBackpack(*DrawOne(*of_colour));
    return Effect::Done;
}

void AddItem(const SkillUse& use, const Equipment& item) {
    use.Player().equipment_backpack.Add(item);
    StatisticsManager::Instance().AddObtainEquip(use.actor.session_id, item->equipment_config_id);
}

Effect HuntForTreasure(const SkillUse& use) {
    const int32_t level = use.Player().UseSkillXUN_BAO(use.wave);
    if (level == -1 || use.Player().EquipmentIsFull()) return Effect::Nothing;
    const Equipment item = InGameShopManager::CreateBattleEquipmentVO(use.actor.session_id, level);
    if (!item) return Effect::Nothing;
    AddItem(use, item);
    use.Player().RefreshEquipment();
    return Effect::Done;
}

// Until the player has answered.
template <class IsOpen, class Tell>
void ShowOffer(const SkillUse& use, const IsOpen& is_open, const Tell& tell) {
    const auto asked = [session_id = use.actor.session_id] {
        return PlayerInGameManager::GetPlayer(session_id);
    };
    ShowWhile([=] { return asked() && is_open(*asked()); }, [=] { tell(*asked()); });
}

// Into an item of another kind, one level higher. An awakened skill offers two (UpdateEquipRecast).
Effect RecastEquipment(const SkillUse& use) {
    PlayerInGameVO& player = use.Player();
    constexpr int32_t highest_level = 5;
    const Equipment old = Wardrobe::Find(player.equipment_backpack, use.target);
    if (!old || old->level >= highest_level || player.EquipmentIsFull()) return Effect::Nothing;
    std::set<int32_t> without = {old->equip_index};
    const auto make = [&] {
        const Equipment made =
            InGameShopManager::CreateBattleEquipmentVO(use.actor.session_id, old->level, without);
        if (made) without.insert(made->equip_index);
        return made;
    };
    if (use.IsAwake()) {
        player.equipment_recast_list.Clear();
        player.recast_equipment = old->smid;
        const Equipment first = make();
        const Equipment second = first ? make() : nullptr;
        if (second) {
            for (const Equipment& item : {first, second}) player.equipment_recast_list.Add(item);
            ShowOffer(
                use,
                [item = old->smid, offer = first->smid](const PlayerInGameVO& asked) {
                    return asked.GetRecastEquipment(offer) && Wardrobe::Find(asked.equipment_backpack, item);
                },
                [item = old->smid](const PlayerInGameVO& asked) {
                    EVENT_DEFINE::ZHUANG_BEI_CHONG_ZHU_POP(asked.session_id).Queue(item);
                });
        }
    } else if (const Equipment made = make()) {
        player.equipment_backpack.Remove(old);
        AddItem(use, made);
    }
    player.RefreshEquipment();
    return Effect::Done;
}

// For a card of the next colour. An awakened skill lets the player choose (UpdateHeroReplace).
Effect ChangeHero(const SkillUse& use) {
    PlayerInGameVO& player = use.Player();
    const auto bench = player.hero_backpack.GetReadOnlyArray();
    const bool is_place = use.target >= 0 && use.target < bench.Count();
    if (!is_place || bench[use.target] == PlayerInGameVO::empty_place) return Effect::Nothing;
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(bench[use.target]);
    BaseGameDataInBattleManager::CardTiers cards = player.GetCardPool(modes_with_cards);
    std::vector<int32_t>* of_colour =
        CardsUpTo(cards, std::min(FieldOf(skin, &SkinDataVO::battle_colour) + 1, HeroColour::red));
    if (!of_colour) return Effect::Refused;
    const int32_t hero = *DrawOne(*of_colour);
    if (!player.player_skill.is_wake) {
        player.hero_backpack.Set(use.target, hero);
        return Effect::Done;
    }
    HeroReplacement& offer = player.hero_replacement;
    offer = {.place = use.target, .card = bench[use.target], .heroes = {hero}};
    std::erase(*of_colour, hero);
    if (!of_colour->empty()) offer.heroes.push_back(*DrawOne(*of_colour));
    ShowOffer(
        use,
        [](const PlayerInGameVO& asked) {
            const HeroReplacement& now = asked.hero_replacement;
            return !now.heroes.empty() && asked.hero_backpack[now.place] == now.card;
        },
        [](const PlayerInGameVO& asked) {
            const HeroReplacement& now = asked.hero_replacement;
            EVENT_DEFINE::YING_XIONG_ZHI_HUAN_POP(asked.session_id).Queue(now.place, now.heroes);
        });
    return Effect::Done;
}

Effect BringGold(const SkillUse& use) {
    use.Player().UseSkillZI_YUAN_HUO_QU();
    return Effect::Done;
}
Effect BringSouls(const SkillUse& use) {
    use.Player().UseSkillSoul_HUO_QU();
    return Effect::Done;
}

// Others work by themselves.
struct SkillRow {
    Kind kind;
    Effect (*use)(const SkillUse& use);
};
constexpr SkillRow skills[] = {
    {Kind::FU_ZHI, CopyHeroes},
    {Kind::JING_XI_LIAN_LIAN, [](const SkillUse&) { return Effect::Done; }},
    {Kind::ZHAO_BING, Recruit},
    {Kind::ZI_YUAN_HUO_QU, BringGold},
    {Kind::XUN_BAO, HuntForTreasure},
    {Kind::ZHUANG_BEI_CHONG_ZHU, RecastEquipment},
    {Kind::YING_XIONG_ZHI_HUAN, ChangeHero},
    {Kind::Soul_HUO_QU, BringSouls},
};

}  // namespace

Refusal InGameShopManager::PlayerUseSkill(int32_t session_id, int32_t current_wave, int32_t arg1, int32_t) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    PlayerSkillVO& skill = actor.vo->player_skill;
    if (TimeUtils::GetCurrentTimeIndex() < skill.next_can_use_time_index) return Refusal::too_early;
    const auto row = std::find_if(std::begin(skills), std::end(skills), [&](const SkillRow& candidate) {
        return static_cast<int32_t>(candidate.kind) == skill.skill_type;
    });
    const Effect effect =
        row == std::end(skills) || skill.IsNone() ? Effect::Nothing : row->use({actor, current_wave, arg1});
    if (effect == Effect::Refused) return Refusal::not_on_offer;
    if (effect == Effect::Done) {
        skill.SetNextCanUseTime(actor.vo->GetGuildSkillLevelEffect("guild_skill_6"));
    }
    StatisticsManager::Instance().AddUseHeroSkillCount(session_id);
    actor.Refresh();
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow player_skill_rows[] = {
    {command::player_use_skill, (coop | versus) & ~bsyz, cmd<&InGameShopManager::PlayerUseSkill>},
};
extern const CommandRows player_skill = player_skill_rows;

}  // namespace command_rows

}  // namespace game
