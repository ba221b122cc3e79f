#include "battle/robots/pvp_basic_robot.h"

#include <algorithm>
#include <map>
#include <tuple>
#include <utility>

#include "base/fake_random.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/commands/equipment/equipment_commands.h"
#include "battle/commands/equipment/equipment_drops_commands.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/heroes/pool_shop_commands.h"
#include "battle/commands/perks_commands.h"
#include "battle/loop/draws.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/wearing.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/robot_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/shop_config_manager.h"

namespace game {

using tolvi::FakeRandom;

namespace {

constexpr int32_t nothing = -1;
constexpr int32_t care_interval = 60;  // frames between two looks at the equipment
constexpr int32_t command_delay = 4;   // frames until what was sent has been done

const RobotConfigManager& Scores() {
    return RobotConfigManager::Instance();
}

// Nothing at all, unless each of them speaks for it.
int32_t SumOfAll(std::initializer_list<int32_t> scores) {
    int32_t sum = 0;
    for (const int32_t score : scores) {
        if (score == 0) return 0;
        sum += score;
    }
    return sum;
}

bool Suits(int32_t equipment_config_id, const HeroDataVO& hero) {
    enum Rule : int32_t { HEROES, ALL_HEROES_EXCEPT_HEROES, MAIN_ATTRIBUTE_HEROES, STYLE_HEROES };
    const RobotEquipmentConfigVO* rule = Scores().GetRobotEquipmentConfigVO(equipment_config_id);
    if (!rule) return false;
    switch (rule->type) {
        case HEROES:
            return Has(rule->args, hero.hero_config_id);
        case ALL_HEROES_EXCEPT_HEROES:
            return !Has(rule->args, hero.hero_config_id);
        case MAIN_ATTRIBUTE_HEROES:
            return Has(rule->args, hero.main_attribute);
        case STYLE_HEROES:
            return std::any_of(rule->args.begin(), rule->args.end(),
                               [&](int32_t style) { return (hero.hero_style >> (style & 31) & 1) != 0; });
        default:
            return false;
    }
}

int32_t ColourOf(int32_t card) {
    return FieldOf(HeroConfigManager::Instance().GetSkinData(card), &SkinDataVO::battle_colour);
}

int32_t FreeSlots(const BasicHero& hero) {
    return Wearing::PlacesOf(hero).open - hero.equipment_backpack.Count();
}

}  // namespace

struct PvpBasicRobot::View {
    explicit View(const PlayerInGameVO& player) : me(player), heroes(HeroesOnField(player)) {
        const auto bench = me.hero_backpack.GetReadOnlyArray();
        cards = static_cast<int32_t>(
            std::count_if(bench.begin(), bench.end(), [](int32_t card) { return card != nothing; }));
    }

    // The lowest one of this hero on the field; -1 without any.
    int32_t StarOf(int32_t card) const {
        int32_t lowest = nothing;
        for (const engine::Shared<BasicHero>& hero : heroes) {
            const int32_t star = hero->star;
            if (hero->skin_id == card && (lowest == nothing || star < lowest)) lowest = star;
        }
        return lowest;
    }
    // What its bonds with those on the field are worth.
    template <class ScoreOf>
    int32_t BondScore(const HeroDataVO& hero, const ScoreOf& score_of) const {
        const auto ready = me.all_ready_fetter_list.Get();
        int32_t sum = 0;
        for (const std::string& id : hero.fetters_id) {
            if (!ready->contains(id)) continue;
            sum += score_of(
                FieldOf(HeroConfigManager::Instance().GetFettersData(id), &FettersDataVO::fetters_colour));
        }
        return sum;
    }
    int32_t ScoreOfOffer(int32_t card) const;
    int32_t ScoreOfPlacing(int32_t card) const;

    const PlayerInGameVO& me;
    FieldHeroes heroes;
    int32_t cards;  // on the bench
    int32_t gold = me.gold().ToInt(), soul = me.soul().ToInt();
    int32_t level = me.population_level(), room = me.population;
};

int32_t PvpBasicRobot::View::ScoreOfOffer(int32_t card) const {
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(card);
    const int32_t star = StarOf(card), colour = ColourOf(card);
    if (!hero || star >= BATTLE_DEFINE::HERO_MAX_STAR || gold < HeroPrices::Purchase(me, *hero)) return 0;
    if (star == nothing && room < hero->population) return 0;
    const int32_t score = SumOfAll(
        {Scores().GetBuyCardCionScore(level, gold, soul), Scores().GetBuyCardColorScore(level, colour),
         Scores().GetBuyCardHandcardCountScore(cards), Scores().GetBuyCardPopScore(level, colour, room)});
    if (score == 0) return 0;
    const int32_t merging = star == nothing ? 0 : Scores().GetBuyCardLevelUpScore(level, colour, star);
    return score + merging + BondScore(*hero, [&](int32_t bond_colour) {
               return Scores().GetBuyCardFetterScore(level, bond_colour);
           });
}

int32_t PvpBasicRobot::View::ScoreOfPlacing(int32_t card) const {
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(card);
    if (!hero || StarOf(card) != nothing || room < hero->population) return 0;
    const int32_t score = Scores().GetPutHeroPopScore(level, ColourOf(card), room);
    if (score == 0) return 0;
    return score +
           BondScore(*hero, [&](int32_t colour) { return Scores().GetPutHeroFetterScore(level, colour); });
}

PvpBasicRobot::PvpBasicRobot(const PlayerInGameVO& player, int32_t seat)
    : Robot(player.session_id),
      robot_level_(player.robot_level),
      seat_(seat),
      mode_(player.game_mode),
      next_deed_(ThinkingTime()),
      next_care_(care_interval) {
    const PvpRandomEventsManager& events = PvpRandomEventsManager::Instance();
    if (const int32_t end = std::max(events.GetGodBlessEndTime(), events.GetCardPoolEndTime()); end > 0) {
        votes_at_ = FakeRandom::Range(end / 2, end);
    }
    EVENT_DEFINE::HERO_IN_GROUND_CALL_BACK(session_id_)
        .Listen(engine::Bind<&PvpBasicRobot::OnHeroPlaced>(this));
}

PvpBasicRobot::~PvpBasicRobot() {
    EVENT_DEFINE::HERO_IN_GROUND_CALL_BACK(session_id_)
        .Ignore(engine::Bind<&PvpBasicRobot::OnHeroPlaced>(this));
}

int32_t PvpBasicRobot::ThinkingTime() const {
    return std::max(1, FakeRandom::Range(Scores().GetReactionMinTime(robot_level_),
                                         Scores().GetReactionMaxTime(robot_level_)));
}

void PvpBasicRobot::Update() {
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    if (!player) return;
    const View view(*player);
    if (Now() >= next_deed_) {
        DoBest(view);
        next_deed_ = Now() + ThinkingTime();
    }
    if (Now() >= next_merge_) Merge(view);
    if (Now() == equips_all_at_) EquipAll(*player);
    if (Now() == votes_at_) Vote();
    if (Now() >= next_care_) {
        TakeOffer(view);
        Equip(view);
        next_care_ = Now() + care_interval;
    }
}

// Draws new offers, makes room for more heroes, buys one or puts one onto the field.
void PvpBasicRobot::DoBest(const View& view) const {
    int32_t best = 0;
    D2D_CommondVO deed;
    const auto weigh = [&](int32_t score, D2D_CommondVO what) {
        if (score <= best) return;
        best = score;
        deed = std::move(what);
    };
    weigh(SumOfAll({Scores().GetRefreshShopHandcardCountScore(view.cards),
                    Scores().GetRefreshShopPopScore(view.level, view.room),
                    Scores().GetRefreshShopCionScore(view.level, view.gold, view.soul)}),
          command::refresh_hero_shop(false, false));
    weigh(SumOfAll({Scores().GetPopLevelUpWishPopScore(view.level, view.room),
                    Scores().GetPopLevelUpWishCoin(view.level, view.gold, view.soul)}),
          command::pvp_population_level_up());
    for (const HeroShopVO& offer : view.me.hero_shop.GetReadOnlyArray()) {
        if (offer.IsEmpty()) continue;
        weigh(view.ScoreOfOffer(offer.hero_skin_id), command::buy_hero_shop(offer.hero_skin_id));
    }
    const auto bench = view.me.hero_backpack.GetReadOnlyArray();
    for (int32_t slot = 0; slot < bench.Count(); ++slot) {
        if (bench[slot] == nothing || view.ScoreOfPlacing(bench[slot]) <= best) continue;
        const std::optional<int32_t> pad = FreePad(view);
        if (!pad) break;
        return Send(command::shangzhen_from_backpack, slot, *pad);
    }
    if (best > 0) Send(std::move(deed));
}

// On what the event of the duel offers.
void PvpBasicRobot::Vote() const {
    const PvpRandomEventsManager& events = PvpRandomEventsManager::Instance();
    const std::vector<int32_t> blessings = events.GetCurrentGodBlessList();
    const std::vector<int32_t> cards = events.GetCurrentCardPoolList();
    const int32_t* choice = DrawOne(blessings.empty() ? cards : blessings);
    if (choice) Send(blessings.empty() ? command::card_pool_select : command::god_bless_select, *choice);
}

// One of the first group that has any. Every pad that it looks at is drawn.
std::optional<int32_t> PvpBasicRobot::FreePad(const View& view) const {
    const auto is_free = [&](int32_t index) {
        const DiTaiConfigVO* pad = DitaiManager::Instance().GetDitaiConfigVO(index);
        return pad && pad->is_blue_team == view.me.is_blue_team &&
               std::none_of(view.heroes.begin(), view.heroes.end(),
                            [&](const auto& hero) { return hero->ditai_index == index; });
    };
    for (std::vector<int32_t>& group : Scores().GetDitaiIndexBySite(static_cast<int32_t>(mode_), seat_)) {
        while (!group.empty()) {
            const auto drawn = group.begin() + FakeRandom::Range(0, static_cast<int32_t>(group.size()));
            if (is_free(*drawn)) return *drawn;
            group.erase(drawn);
        }
    }
    return std::nullopt;
}

void PvpBasicRobot::Merge(const View& view) {
    const auto bench = view.me.hero_backpack.GetReadOnlyArray();
    for (int32_t slot = 0; slot < bench.Count(); ++slot) {
        for (size_t place = 0; bench[slot] != nothing && place < view.heroes.size(); ++place) {
            const BasicHero& hero = *view.heroes[place];
            if (hero.star >= BATTLE_DEFINE::HERO_MAX_STAR) continue;
            if (!HeroUtils::HeroCanLevelUp(hero.heroConfigData->index, bench[slot])) continue;
            next_merge_ = Now() + command_delay;
            return Send(command::hero_in_battle_field_and_backpack_levelup, slot,
                        static_cast<int32_t>(place));
        }
    }
}

// Of four items, the one for most of its heroes, or the one that was made for one of them.
void PvpBasicRobot::TakeOffer(const View& view) const {
    constexpr int32_t offered = 4, exclusive = 6;  // items, and the level of those for one hero
    const auto keys = view.me.equipment_key.GetReadOnlyArray();
    int32_t best = 0, chosen = nothing;
    for (int32_t place = 0; place < std::min(offered, keys.Count()); ++place) {
        const Equipment* item = view.me.equipment_dict.TryGetRefValue(keys[place]);
        const EquipmentConfigVO* config =
            item ? ShopConfigManager::Instance().TryGetEquipmentVOByID((*item)->equipment_config_id)
                 : nullptr;
        if (!config) continue;
        int32_t score = 0;
        for (const engine::Shared<BasicHero>& hero : view.heroes) {
            if (config->lv == exclusive) {
                if (hero->heroConfigData->hero_config_id == config->hero_config_id) {
                    return Send(command::pvp_choose_drop_equipment, place);
                }
                continue;
            }
            if (FreeSlots(*hero) <= 0 || !Suits(config->id, *hero->heroConfigData)) continue;
            for (int32_t style = 0; style < hero_styles; ++style) {
                if ((hero->heroConfigData->hero_style & config->style & 1 << style) == 0) continue;
                score += ItemAt(Scores().GetEquipScore(style), config->lv - 1);
            }
        }
        if (score <= best) continue;
        best = score;
        chosen = place;
    }
    if (chosen != nothing) Send(command::pvp_choose_drop_equipment, chosen);
}

void PvpBasicRobot::Equip(const View& view) const {
    for (const Equipment& item : view.me.equipment_backpack.GetReadOnlyArray()) {
        for (const engine::Shared<BasicHero>& hero : view.heroes) {
            if (FreeSlots(*hero) <= 0 || !Suits(item->equipment_config_id, *hero->heroConfigData)) continue;
            return Send(command::equipment_load, hero->SMID(), item->smid, nothing);
        }
    }
}

// Whoever comes may deserve what others wear.
void PvpBasicRobot::OnHeroPlaced(engine::Ref<BasicHero>) {
    Send(command::all_hero_unload_equipment);
    equips_all_at_ = Now() + command_delay;
}

// The best items to the best heroes. The player's own lists keep that order, on all clients.
void PvpBasicRobot::EquipAll(PlayerInGameVO& player) const {
    const auto order = [](const auto& a, const auto& b) { return a < b ? -1 : a == b ? 0 : 1; };
    player.equipment_backpack.Sort([&](const Equipment& a, const Equipment& b) {
        return order(std::pair(-a->level, a->smid), std::pair(-b->level, b->smid));
    });
    player.heroInBattleSMID.Sort([&](int32_t a, int32_t b) {
        const auto rank = [](int32_t smid) {
            const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
            return std::tuple(!hero, hero ? -hero->heroConfigData->colour : 0, smid);
        };
        return order(rank(a), rank(b));
    });
    std::map<int32_t, std::vector<int32_t>> planned;  // items, by hero
    for (const Equipment& item : player.equipment_backpack.GetReadOnlyArray()) {
        for (const engine::Shared<BasicHero>& hero : HeroesOnField(player)) {
            std::vector<int32_t>& items = planned[hero->SMID()];
            const bool has_slot = static_cast<int32_t>(items.size()) < FreeSlots(*hero);
            if (!has_slot || !Suits(item->equipment_config_id, *hero->heroConfigData)) continue;
            items.push_back(item->smid);
            break;
        }
    }
    for (const auto& [hero, items] : planned) {
        for (const int32_t item : items) Send(command::equipment_load, hero, item, nothing);
    }
}

}  // namespace game
