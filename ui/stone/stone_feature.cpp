/*
 * Offers a page on which the player picks one of his heroes and fights for that hero's stone, and
 * registers it as a game state with a shortcut for developers. Page builds the rows from the
 * stores; a row's start action raises STONE_STORY_BATTLE_INFO with the hero's id, and
 * OnStartBattle, bound in Enter, starts the battle. The hero is noted in BattleReadyManager,
 * outside this state, so his row can be marked when the page is built again. The battle's result
 * comes back through InitWith, is shown by Enter and forgotten by Exit.
 */
#include <algorithm>
#include <iterator>

#include "app/battles/local_battles.h"
#include "app/feature.h"
#include "app/services/sound_play_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_events.h"
#include "config/constants/resources.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "net/messages/tower.h"
#include "ui/scripts/hosted_state.h"

namespace game {

namespace {

// The trials of the heroes' stones: each hero has one, and fights for it.
class GameStateStonePrepare final : public HostedState {
  public:
    using HostedState::HostedState;

  protected:
    // Arguments: the result of the battle that leads here, or none.
    void InitWith(const tolvi::StateData& data) override {
        battle_result_type_ = data.Count() > 0 ? data.Get<int32_t>(0) : none;
    }
    void Enter() override {
        HostedState::Enter();
        ShowRefusals({S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO_ERROR});
        Listen(EVENT_DEFINE::STONE_STORY_BATTLE_INFO, Bind<&GameStateStonePrepare::OnStartBattle>());
        if (battle_result_type_ != none) YVKBridgeManager::Instance().OpenStoneStoryUI(battle_result_type_);
    }
    void Exit() override {
        battle_result_type_ = none;
        NextBattle();  // drops the next battle that was planned
        HostedState::Exit();
    }
    HostedPage Page() const override {
        HostedPage page{.title = "英雄之石", .backdrop = "backdrop/summon"};
        // Counts today's victories for this session's player, not those of a single hero, so the
        // sentence built from it is the same in each row.
        const int32_t won = BattleReadyManager::Today(BattleReadyManager::Daily::StoneVictories,
                                                      Store<UserCurrentDBVO>().session_id);
        // With 2 victories the text ends in "今天赢过 2 场。"; with 0 it says instead that later ones
        // bring nothing. The 3 is part of the text and isn't read from a setting.
        const std::string rewarded = engine::Concat(
            "\n每天前 3 场胜利有奖励，", won > 0 ? engine::Concat("今天赢过 ", won, " 场。") : "之后没有。");
        for (const auto& [id, hero] : Store<HeroCollection>().gve_card_package) {
            const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(hero.wear_skin_id);
            // A hero without a skin record gets no row. This has to come before the check for the
            // chosen hero, or chosen could point at a row that is never added.
            if (!skin) continue;
            // The row isn't added yet, so the present size is its index: after two rows, chosen
            // becomes 2, the third. If no hero matches, chosen keeps its default.
            if (id == BattleReadyManager::Instance().stone_hero_id)
                page.chosen = static_cast<int>(page.rows.size());
            const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(hero.wear_skin_id);
            const Trial& trial = TrialOf(FieldOf(data, &HeroDataVO::colour));
            // Levels are stored from 0 and shown from 1. The action takes its own copy of the id,
            // as it runs long after this loop.
            page.rows.push_back(
                {.picture = engine::Concat("hero/", skin->skin_id),
                 .name = TextOf(skin->name),
                 .note = engine::Concat(TextOf("LEVEL_SHORT", {std::to_string(hero.level + 1)}), " · ",
                                        trial.difficulty),
                 .desc = trial.desc + rewarded,
                 // The amounts depend on the hero, so only the kinds are shown.
                 .rewards = {ItemAnyInfo::OfItem(id, 0), ItemAnyInfo::OfItem(spirit_stone, 0),
                             ItemAnyInfo::OfItem(HeroStep::experience_item, 0),
                             ItemAnyInfo::OfResource(Resource::silver, 0)},
                 .start_text = "挑战",
                 .start = [hero_id = id] { EVENT_DEFINE::STONE_STORY_BATTLE_INFO.Raise(hero_id); }});
        }
        return page;
    }

  private:
    // Name and description of a trial, by the colour of its hero.
    struct Trial {
        const char *difficulty, *desc;
    };
    static const Trial& TrialOf(int32_t colour) {
        static constexpr Trial trials[] = {
            {"普通", "空谷采石场里，石像从两头围上来。别让最后那尊进门，夺回灵石。"},
            {"困难", "守着这块灵石的怪物更多，也更快。两头的路都要有人看着。"},
            {"噩梦", "整座采石场都会醒来。带上最强的英雄，一个位置也别放错。"},
        };
        // A colour out of range gets the nearest trial: -1 gives the first, 5 is clamped to 2, the
        // last of the three.
        return trials[std::clamp(colour, 0, static_cast<int32_t>(std::size(trials)) - 1)];
    }

    // As -1 means that no battle led here, Enter shows nothing for a result of that value.
    static constexpr int32_t none = -1, spirit_stone = 100004;

    static void OnStartBattle(int32_t hero) {
        SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_zhandoukaishi);
        // Set before the start, so the hero is already known while the battle is being set up.
        BattleReadyManager::Instance().stone_hero_id = hero;
        FindBattle("stone")->start(0);
    }

    int32_t battle_result_type_ = none;
};

// The name raised here must be the same as in the states row below.
constexpr DeveloperRow developer[] = {{"关卡", "英雄之石", [](const std::string&) {
                                           EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_STONE_PREPARE");
                                       }}};
constexpr StateRow states[] = {GameState<GameStateStonePrepare>("GAME_STATE_STONE_PREPARE")};

}  // namespace

namespace features {
// A const at namespace scope is visible in its own source file alone unless it is declared extern.
extern const Feature stone{.states = states, .developer = game::developer};
}

}  // namespace game
