/*
 * Decides in each frame what a robot asks of the battle, and sends that as commands; by itself it
 * only sorts two of the player's lists. Update drives it: when a reaction time is over,
 * UpdateCurrentScore weighs the choices with a View made for that moment, while merging is tried
 * in each frame and equipment is seen to at fixed intervals. A hero who arrives starts a second
 * path, from the event through a flag to AllHeroLoadEquipment. Both ways of handing out items ask
 * Accepts, which keeps state between calls, so the order of those calls matters.
 */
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
#include "engine/core/log.h"

namespace game {

using engine::Shared;
using tolvi::FakeRandom;

namespace {

const RobotConfigManager& Scores() {
    return RobotConfigManager::Instance();
}

// Nothing at all, unless each of them speaks for it.
int32_t SumOfAll(std::initializer_list<int32_t> scores) {
    int32_t sum = 0;
    for (const int32_t score : scores) {
        // A single zero is a veto: {5, 0, 7} gives 0, while {5, 1, 7} gives 13.
        if (score == 0) return 0;
        sum += score;
    }
    return sum;
}

// What the args of a rule hold depends on its type: hero ids, main attributes or numbers of
// styles. A type that isn't listed suits nobody.
bool Suits(const RobotEquipmentConfigVO& rule, const HeroDataVO& hero) {
    enum RobotLoadEquipType : int32_t {
        HEROES,
        ALL_HEROES_EXCEPT_HEROES,
        MAIN_ATTRIBUTE_HEROES,
        STYLE_HEROES
    };
    switch (rule.type) {
        case HEROES:
            return Has(rule.args, hero.hero_config_id);
        case ALL_HEROES_EXCEPT_HEROES:
            return !Has(rule.args, hero.hero_config_id);
        case MAIN_ATTRIBUTE_HEROES:
            return Has(rule.args, hero.main_attribute);
        case STYLE_HEROES:
            // A style is the number of a bit in hero_style, so a hero with 6 has the styles 1 and
            // 2. The mask keeps the shift within 0 to 31, as a larger one would be undefined.
            return std::any_of(rule.args.begin(), rule.args.end(),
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

// A snapshot for one decision: money, level, room and the count of cards are copied when it is
// made and don't follow the player afterwards. The reference `me` has to stay the first member,
// since the initial values of those below read from it.
struct PvpBasicRobot::View {
    explicit View(const PlayerInGameVO& player) : me(player), heroes(HeroesOnField(player)) {
        const auto bench = me.hero_backpack.GetReadOnlyArray();
        cards = static_cast<int32_t>(
            std::count_if(bench.begin(), bench.end(), [](int32_t card) { return card != nothing; }));
    }

    // The lowest one of this hero on the field, also if he has turned into somebody else; -1 without any.
    int32_t StarOf(int32_t card) const {
        int32_t lowest = nothing;
        for (const Shared<BasicHero>& hero : heroes) {
            // The first match has to be taken whatever its star, because no star is below the -1
            // that stands for none. Stars 3 and 1 of the same hero give 1.
            const int32_t star = hero->star;
            if (HeroUtils::IsSameHero(hero->skin_id, card) && (lowest == nothing || star < lowest))
                lowest = star;
        }
        return lowest;
    }
    // What those of its bonds are worth that the heroes on the field have.
    template <class ScoreOf>
    int32_t BondScore(int32_t card, const ScoreOf& score_of) const {
        const HeroConfigManager& config = HeroConfigManager::Instance();
        const auto ready = me.all_ready_fetter_list.Get();
        int32_t sum = 0;
        for (const std::string& id : FieldOf(config.GetHeroData(card), &HeroDataVO::fetters_id)) {
            // A bond that isn't ready yet adds nothing, even if this card would complete it.
            if (!ready->contains(id)) continue;
            sum += score_of(FieldOf(config.GetFettersData(id), &FettersDataVO::fetters_colour));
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
    const int32_t star = StarOf(card), colour = ColourOf(card);
    // The lowest star decides: with one hero at the maximum and another at 1, a further card is
    // still weighed. Only when all of them are at the maximum is it worth nothing.
    if (star >= BATTLE_DEFINE::HERO_MAX_STAR) return 0;
    int32_t score = SumOfAll(
        {Scores().GetBuyCardCionScore(level, gold, soul), Scores().GetBuyCardColorScore(level, colour),
         Scores().GetBuyCardHandcardCountScore(cards), Scores().GetBuyCardPopScore(level, colour, room)});
    const auto score_of_bond = [&](int32_t bond) { return Scores().GetBuyCardFetterScore(level, bond); };
    // Bonds can raise a score but can't undo a veto of the sum above.
    if (score != 0) score += BondScore(card, score_of_bond);
    // The score for levelling up is added after the veto. A card of a hero on the field with a
    // base of 0 and 8 for levelling up is thus worth 8.
    return star == nothing ? score : score + Scores().GetBuyCardLevelUpScore(level, colour, star);
}

int32_t PvpBasicRobot::View::ScoreOfPlacing(int32_t card) const {
    // A hero who is on the field already isn't placed a second time; his further cards are left to
    // HeroLevelUp.
    if (StarOf(card) != nothing) return 0;
    const int32_t score = Scores().GetPutHeroPopScore(level, ColourOf(card), room);
    if (score == 0) return 0;
    return score +
           BondScore(card, [&](int32_t colour) { return Scores().GetPutHeroFetterScore(level, colour); });
}

// ReactionTime reads robot_level_, so that has to be declared, and thereby initialised, before
// next_do_action_. The first action is due at the drawn frame itself, counted from 0 and not from
// now.
PvpBasicRobot::PvpBasicRobot(const PlayerInGameVO& player, int32_t site)
    : Robot(player.session_id),
      robot_level_(player.robot_level),
      site_(site),
      mode_(player.game_mode),
      next_do_action_(ReactionTime()) {
    engine::LogInfo("site======", site_);
    const PvpRandomEventsManager& events = PvpRandomEventsManager::Instance();
    // The later of the two ends counts, and the vote falls into the second half of that time: an
    // end at 600 gives a frame from 300 on. Without any end votes_at_ stays -1.
    if (const int32_t end = std::max(events.GetGodBlessEndTime(), events.GetCardPoolEndTime()); end > 0) {
        votes_at_ = FakeRandom::Range(end / 2, end);
    }
    EVENT_DEFINE::HERO_IN_GROUND_CALL_BACK(session_id_)
        .Listen(engine::Bind<&PvpBasicRobot::HeroInBattleGround>(this));
}

// The event holds a callback bound to this object, so it has to be taken off again with the same
// session id and method. Otherwise the next hero to arrive would call into a robot that is gone.
PvpBasicRobot::~PvpBasicRobot() {
    EVENT_DEFINE::HERO_IN_GROUND_CALL_BACK(session_id_)
        .Ignore(engine::Bind<&PvpBasicRobot::HeroInBattleGround>(this));
}

int32_t PvpBasicRobot::ReactionTime() const {
    return FakeRandom::Range(Scores().GetReactionMinTime(robot_level_),
                             Scores().GetReactionMaxTime(robot_level_));
}

void PvpBasicRobot::Update() {
    constexpr int32_t equip_interval = 60;  // frames
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    if (!player) return;
    // Since the frames are compared for equality, the reaction time has to be at least 1. A 0
    // would leave the due frame at the present one, and it would never come again.
    if (Now() == next_do_action_) {
        if (D2D_CommondVO action = UpdateCurrentScore(*player); !action.args.empty()) Send(std::move(action));
        // Moves on also when there was nothing to send, so the robot weighs everything anew after
        // another reaction time.
        next_do_action_ += ReactionTime();
    }
    HeroLevelUp(*player);
    // Reading the flag clears it, so several heroes who came since the last check cause a single
    // new distribution.
    if (std::exchange(all_hero_need_load_equipment_, false)) AllHeroLoadEquipment(*player);
    if (Now() % equip_interval == 0) {
        ChooseEquip(*player);
        LoadEquipment(*player);
    }
    if (Now() == votes_at_) Vote();
}

// Draws new offers, makes room for more heroes, buys one or puts one onto the field. Of equal scores the
// first counts. A hero who is worth more than all before, and has a pad, isn't compared with those behind
// him. Without a pad he still keeps the robot from all that is worth less.
D2D_CommondVO PvpBasicRobot::UpdateCurrentScore(const PlayerInGameVO& player) const {
    const View view(player);
    // Starting from 0 means that an action worth 0 is never taken, and with nothing above it the
    // command stays empty.
    int32_t best = 0;
    D2D_CommondVO action;
    const auto weigh = [&](int32_t score, D2D_CommondVO what) {
        if (score <= best) return;
        best = score;
        action = std::move(what);
    };
    weigh(SumOfAll({Scores().GetRefreshShopHandcardCountScore(view.cards),
                    Scores().GetRefreshShopPopScore(view.level, view.room),
                    Scores().GetRefreshShopCionScore(view.level, view.gold, view.soul)}),
          command::refresh_hero_shop(false, false));
    weigh(SumOfAll({Scores().GetPopLevelUpWishPopScore(view.level, view.room),
                    Scores().GetPopLevelUpWishCoin(view.level, view.gold, view.soul)}),
          command::pvp_population_level_up());
    for (const HeroShopVO& offer : player.hero_shop.GetReadOnlyArray()) {
        if (offer.IsEmpty()) continue;
        weigh(view.ScoreOfOffer(offer.hero_skin_id), command::buy_hero_shop(offer.hero_skin_id));
    }
    const auto bench = player.hero_backpack.GetReadOnlyArray();
    for (int32_t slot = 0; slot < bench.Count(); ++slot) {
        const int32_t score = bench[slot] == nothing ? 0 : view.ScoreOfPlacing(bench[slot]);
        if (score <= best) continue;
        if (const std::optional<int32_t> pad = FreePad(view)) {
            return command::shangzhen_from_backpack(slot, *pad);
        }
        // The empty command displaces whatever was found before: with a purchase at 5 and a card
        // at 8, best becomes 8 and nothing is sent. Cards behind it can't change that, as FreePad
        // doesn't depend on the card and has already tried every pad.
        weigh(score, {});
    }
    return action;
}

// One of the first group that has any. Every pad that it looks at is drawn, also those of larger fields.
std::optional<int32_t> PvpBasicRobot::FreePad(const View& view) const {
    // The field is asked first whether it has the index, because the groups may name pads that
    // this one lacks.
    const auto is_free = [&](int32_t index) {
        const DitaiManager& field = DitaiManager::Instance();
        const DiTaiConfigVO* pad = field.Has(index) ? field.GetDitaiConfigVO(index) : nullptr;
        return pad && pad->is_blue_team == view.me.is_blue_team &&
               std::none_of(view.heroes.begin(), view.heroes.end(),
                            [&](const auto& hero) { return hero->ditai_index == index; });
    };
    for (std::vector<int32_t>& group : Scores().GetDitaiIndexBySite(static_cast<int32_t>(mode_), site_)) {
        while (!group.empty()) {
            // Drawn without putting back: a pad that isn't free leaves its group, so each entry is
            // tried at most once and the loop ends. The upper end of the range has to be excluded,
            // since the result is dereferenced.
            const auto drawn = group.begin() + FakeRandom::Range(0, static_cast<int32_t>(group.size()));
            if (is_free(*drawn)) return *drawn;
            group.erase(drawn);
        }
    }
    return std::nullopt;
}

// The robot asks in every frame until two heroes have merged. What it has asked since then is refused.
void PvpBasicRobot::HeroLevelUp(const PlayerInGameVO& player) const {
    const auto bench = player.hero_backpack.GetReadOnlyArray();
    const FieldHeroes heroes = HeroesOnField(player);
    for (int32_t slot = 0; slot < bench.Count(); ++slot) {
        // An empty slot ends the inner loop before its first turn, so no hero is compared with it.
        for (size_t place = 0; bench[slot] != nothing && place < heroes.size(); ++place) {
            const BasicHero& hero = *heroes[place];
            if (hero.star >= BATTLE_DEFINE::HERO_MAX_STAR) continue;
            if (!HeroUtils::HeroCanLevelUp(hero.heroConfigData->index, bench[slot])) continue;
            // Slot and place are positions, valid for the lists as they are in this frame. After
            // the first pair it stops, and other pairs wait for a later frame.
            return Send(command::hero_in_battle_field_and_backpack_levelup, slot,
                        static_cast<int32_t>(place));
        }
    }
}

// Whoever comes may deserve what others wear.
void PvpBasicRobot::HeroInBattleGround(engine::Ref<BasicHero>) {
    // The items have to be back in the backpack before they can be handed out anew, as
    // AllHeroLoadEquipment plans only with what lies there. That is why this only sets a flag for
    // Update.
    Send(command::all_hero_unload_equipment);
    all_hero_need_load_equipment_ = true;
}

// The best items to the best heroes. The player's own lists keep that order, on all clients. Where an item is
// meant for several heroes, the one with the lowest id gets it.
void PvpBasicRobot::AllHeroLoadEquipment(PlayerInGameVO& player) {
    const auto order = [](const auto& a, const auto& b) { return a < b ? -1 : a == b ? 0 : 1; };
    player.equipment_backpack.Sort([&](const Equipment& a, const Equipment& b) {
        // Negated levels put the highest first, and the id settles ties, so the order doesn't
        // depend on how the list was sorted before. Levels 3, 5, 5 with ids 1, 9, 4 become the ids
        // 4, 9, 1.
        return order(std::pair(-a->level, a->smid), std::pair(-b->level, b->smid));
    });
    player.heroInBattleSMID.Sort([&](int32_t a, int32_t b) {
        const auto rank = [](int32_t smid) {
            const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
            // False sorts before true, so ids without a hero go to the end. The others follow by
            // falling colour, then by rising id.
            return std::tuple(!hero, hero ? -hero->heroConfigData->colour : 0, smid);
        };
        return order(rank(a), rank(b));
    });
    std::map<int32_t, std::vector<int32_t>> planned;  // items, by hero
    const FieldHeroes heroes = HeroesOnField(player);
    for (const Equipment& item : player.equipment_backpack.GetReadOnlyArray()) {
        for (const Shared<BasicHero>& hero : heroes) {
            const auto plan = planned.find(hero->SMID());
            // Nothing is put on while planning, so the free slots stay the same and the planned
            // items have to be counted against them. With 2 free slots, a third item is passed
            // over.
            const bool is_full =
                plan != planned.end() && static_cast<int32_t>(plan->second.size()) >= FreeSlots(*hero);
            if (is_full || !Accepts(item->equipment_config_id, *hero->heroConfigData)) continue;
            // The search goes on after a hero has been found, so one item may be in several plans.
            // The map is walked by rising id: item 7, planned for heroes 3 and 8, is asked for 3
            // first.
            planned[hero->SMID()].push_back(item->smid);
        }
    }
    for (const auto& [hero, items] : planned) {
        for (const int32_t item : items) Send(command::equipment_load, hero, item, nothing);
    }
}

// Of four items, the one for most of its heroes, or the one that was made for one of them.
void PvpBasicRobot::ChooseEquip(const PlayerInGameVO& player) const {
    constexpr int32_t offered = 4, exclusive = 6;  // items, and the level of those for one hero
    constexpr int32_t score_of_exclusive = 100;
    const auto keys = player.equipment_key.GetReadOnlyArray();
    const FieldHeroes heroes = HeroesOnField(player);
    int32_t best = 0, chosen = nothing;
    for (int32_t place = 0; place < std::min(offered, keys.Count()); ++place) {
        const Equipment* item = player.equipment_dict.TryGetRefValue(keys[place]);
        if (!item) continue;
        const EquipmentConfigVO* config =
            ShopConfigManager::Instance().TryGetEquipmentVOByID((*item)->equipment_config_id);
        if (!config) {
            engine::LogError("BasicRobot.ChooseEquip ERROR", (*item)->equipment_config_id);
            continue;
        }
        int32_t score = 0;
        for (const Shared<BasicHero>& hero : heroes) {
            if (config->lv == exclusive) {
                if (hero->heroConfigData->hero_config_id != config->hero_config_id) continue;
                // Doesn't ask for a free slot, and leaves only the loop over the heroes. Later
                // items are still looked at: an ordinary one needs more than 100 to win, but
                // another one made for a hero on the field replaces this in any case.
                best = score_of_exclusive;
                chosen = place;
                break;
            }
            if (FreeSlots(*hero) <= 0) continue;
            for (int32_t style = 0; style < hero_styles; ++style) {
                // The shift binds tighter than the masks, so this tests one style that hero and
                // item must share. Styles 6 and 3 have only bit 1 in common, and only that one
                // scores, by the level of the item.
                if ((hero->heroConfigData->hero_style & config->style & 1 << style) == 0) continue;
                score += ItemAt(Scores().GetEquipScore(style), config->lv - 1);
            }
            // The sum runs on over the heroes: two of them worth 4 and 3 make 7 for the item. An
            // equal sum leaves the earlier item chosen, and a sum of 0 chooses none.
            if (score <= best) continue;
            best = score;
            chosen = place;
        }
    }
    if (chosen != nothing) Send(command::pvp_choose_drop_equipment, chosen);
}

// Each item has a hero who would take it. Only the last one is worn now.
void PvpBasicRobot::LoadEquipment(const PlayerInGameVO& player) {
    const FieldHeroes heroes = HeroesOnField(player);
    int32_t hero_smid = nothing, item_smid = nothing;
    for (const Equipment& item : player.equipment_backpack.GetReadOnlyArray()) {
        const auto taker = std::find_if(heroes.begin(), heroes.end(), [&](const Shared<BasicHero>& hero) {
            // The slots are checked first, so a hero without room never gets to Accepts and can't
            // set its flag.
            return FreeSlots(*hero) > 0 && Accepts(item->equipment_config_id, *hero->heroConfigData);
        });
        if (taker == heroes.end()) continue;
        hero_smid = (*taker)->SMID();
        item_smid = item->smid;
    }
    if (hero_smid == nothing) return;
    Send(command::equipment_load, hero_smid, item_smid, nothing);
    load_equip_score_ = false;
}

// The answer depends on earlier calls: after one match the flag stays set, and a later pair that
// doesn't suit is accepted too. An item without a rule is refused even then.
bool PvpBasicRobot::Accepts(int32_t equipment_config_id, const HeroDataVO& hero) {
    const RobotEquipmentConfigVO* rule = Scores().GetRobotEquipmentConfigVO(equipment_config_id);
    if (!rule) return false;
    load_equip_score_ |= Suits(*rule, hero);
    return load_equip_score_;
}

// On what the event of the duel offers.
void PvpBasicRobot::Vote() const {
    const PvpRandomEventsManager& events = PvpRandomEventsManager::Instance();
    const std::vector<int32_t> blessings = events.GetCurrentGodBlessList();
    const std::vector<int32_t> cards = events.GetCurrentCardPoolList();
    // Blessings go before cards when both are on offer. The reference points to one of the two
    // local lists, so nothing is copied.
    const std::vector<int32_t>& offer = blessings.empty() ? cards : blessings;
    // There has to be something to draw from, as the result is dereferenced below. The vote isn't
    // made up for later, since votes_at_ is a single frame.
    if (offer.empty()) return;
    Send(blessings.empty() ? command::card_pool_select : command::god_bless_select, *DrawOne(offer));
}

void PvpBasicRobot::AddTo(StateDigest& digest) const {
    // Level, site and mode are const and left out. A new field that changes during the battle
    // belongs here, or a difference in it wouldn't show in the digest.
    digest.AddAll(session_id_, next_do_action_, votes_at_, all_hero_need_load_equipment_, load_equip_score_);
}

}  // namespace game
