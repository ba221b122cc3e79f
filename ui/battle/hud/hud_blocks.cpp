#include "ui/battle/hud/hud_blocks.h"

#include <algorithm>
#include <optional>
#include <string>
#include <utility>

#include "app/services/scene_object_pool_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/battle_define.h"
#include "config/constants/hero_colour.h"
#include "config/constants/shared_events.h"
#include "config/constants/sound_define.h"
#include "config/managers/lookup.h"
#include "engine/animation/tween.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/templates/view_template.h"
#include "engine/ui/look.h"
#include "ui/battle/effects/drops.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/currency_lerp_item.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/hud/scene_animator.h"
#include "ui/battle/hud/slide_bar.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/battle/shops/shop_ui.h"

namespace game {

using engine::Concat;

FIELDS(EconomyBlock, In(gold_gob, gold_text), In(soul_gob, soul_text, soul_add_text));
FIELDS(PopulationBlock, population_show_text);
FIELDS(EnemyLimitBlock, Hidden(In(limit_gob, enemy_icon, enemy_limit, enemy_limit_bar)),
       Hidden(In(red_tip, txt_red_tip)));
FIELDS(BaseHpBlock, is_beside_waves, Hidden(In(hp_gob, hp_icon, hp_text, hp_bar)));

// ---- money

void EconomyBlock::OnShow() {
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) {
        CurrencyLerpItem::On(gold_text)->InitData(me->gold().ToInt());
        CurrencyLerpItem::On(soul_text)->InitData(me->soul().ToInt());
    }
    OwnPlayerView::OnShow();
}

// Coins that enemies drop fly to this block, where it counts them.
void EconomyBlock::OnStep() {
    OwnPlayerView::OnStep();
    std::optional<engine::Vec2> counter;
    if (gold_gob.Active()) counter = engine::Area::Of(*gold_gob)->ScreenRect().Center();
    Drops::Instance().SetGoal(Drops::Kind::Coin, counter);
}

void EconomyBlock::Refresh(const PlayerInGameVO& me) {
    CurrencyLerpItem::On(gold_text)->SetData(me.gold().ToInt());
    CurrencyLerpItem::On(soul_text)->SetData(me.soul().ToInt());
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const int32_t income = players && players->PaysSouls() ? me.SoulIncome() : 0;
    soul_add_text->SetValue(income > 0 ? Concat("10秒/+", income) : "");
    constexpr float whole = 40, above_income = 24;
    if (soul_text) {
        engine::Area::Of(soul_text->Object())
            ->SetLayout(engine::AreaLayout::At(34, 0, 60, income > 0 ? above_income : whole));
    }
    const bool has_souls = BattleUserDBManager::Instance().HasFunction(ButtonFunctionType::SOULSHOP);
    if (has_souls || !soul_gob.Active()) return;
    soul_gob.SetActive(false);
    engine::Area::Of(Object())->SetSize(engine::Area::Of(*gold_gob)->Size());  // others close up
}

// ---- population

namespace {

// Messages, by their addresses in the pool.
constexpr const char* population_exp = "FX/UI_texiao/song_ge_tan_zi2";
constexpr const char* population_level = "FX/UI_texiao/song_ge_tan_zi";

}  // namespace

void PopulationBlock::OnShow() {
    OwnPlayerView::OnShow();
    engine::DefineView<SceneAnimator>(population_exp);
    engine::DefineView<PopLevelUpSceneAnimator>(population_level);
    Listen(EVENT_DEFINE::HERO_POPULATION_TIP, Bind<&PopulationBlock::HeroPopulationTip>(this));
    Listen(EVENT_DEFINE::POPULATION_CHANGE_TIPS, Bind<&PopulationBlock::ShowPopulationChangeTips>(this));
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    Listen(EVENT_DEFINE::ADD_POP_EXP(own), Bind<&PopulationBlock::PlayPopAddAnimation>(this));
    Listen(EVENT_DEFINE::POPULATION_LEVEL_UP(own), Bind<&PopulationBlock::ShowPopulationLevelUp>(this));
    coming_.clear();
}

void PopulationBlock::OnStep() {
    OwnPlayerView::OnStep();
    if (!coming_.empty() && engine::Runtime::Current().Clock().total >= coming_.front().until)
        ShowPopulationChangeTips();
}

void PopulationBlock::HeroPopulationTip(int32_t population, engine::FixedVec3) {
    constexpr double longest = 1.4;
    coming_.push_back({population, engine::Runtime::Current().Clock().total + longest});
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Count(*me);
}

void PopulationBlock::ShowPopulationChangeTips() {
    if (coming_.empty()) return;
    coming_.pop_front();
    if (population_show_text) {
        SceneObject& counter = population_show_text->Object();
        engine::PlayTween(engine::InTurn(
            {engine::ScaleTo(counter, {1.2f, 1.2f, 1}, 0.1f), engine::ScaleTo(counter, {1, 1, 1}, 0.2f)}));
    }
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Count(*me);
}

void PopulationBlock::PlayPopAddAnimation(int32_t exp) {
    const SceneObject& message =
        SceneObjectPoolManager::Instance().GetGobFromPool(population_exp, {}, &Object());
    message.Get<SceneAnimator>()->Init(population_exp, "zd_shengji_jingyan", Concat('+', exp));
}

void PopulationBlock::ShowPopulationLevelUp() {
    struct Growth {
        int32_t room;
        std::vector<int32_t> odds_before, odds;
    };
    const auto show = [](const Growth& growth) {
        // The message appears above the button that draws cards.
        const BattleHud* hud = BattleHud::Current();
        if (!hud) return;
        const SceneObject& message =
            SceneObjectPoolManager::Instance().GetGobFromPool(population_level, {}, &hud->Object());
        auto& animator = *message.Get<PopLevelUpSceneAnimator>();
        // Panels that are open lie in front of it.
        animator.Object().SetSiblingIndex(hud->shopRefreshButton->Object().SiblingIndex() + 1);
        animator.SetSteps(growth.odds_before, growth.odds);
        const bool is_duel =
            IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus);
        animator.Init(population_level, is_duel ? "zdi_shengji_renkou" : "zd_shengji_jingyan",
                      std::to_string(growth.room));
        SoundPlayManager::Instance().PlayFunctionSound(300);
    };
    // Asks in the battle's thread: only there the cards that are left may be read.
    RunInBattle([show, self = engine::Ref(this), own = BattleUserDBManager::Instance().current_session_id] {
        const PlayerInGameVO* me = PlayerInGameManager::GetPlayer(own);
        if (!me) return;
        const BattleConfigManager& config = BattleConfigManager::Instance();
        const auto room = [&](int32_t level) {
            return FieldOf(config.GetPopulationShopDataByLevel(level), &PopulationShop::population_up);
        };
        const int32_t level = me->population_level();
        const int32_t shop_level = level + me->GetBuffValue(TriggerBuffType::store_hero_level_up).ToInt();
        const auto cards = me->GetCardPool(ModeFamily::with_cards);
        const auto orange_cards = static_cast<int32_t>(ItemAt(cards, HeroColour::orange).size());
        engine::MainThread::Post(
            [show, self,
             growth =
                 Growth{.room = room(level) - room(level - 1),
                        .odds_before = ChancesWith(cards, config.GetHeroStep(shop_level - 1, orange_cards)),
                        .odds = ChancesWith(cards, config.GetHeroStep(shop_level, orange_cards))}] {
                if (self) show(growth);
            });
    });
}

void PopulationBlock::Refresh(const PlayerInGameVO& me) {
    Count(me);
}

void PopulationBlock::Count(const PlayerInGameVO& me) {
    const int32_t limit = me.population_limit;
    int32_t in_use = limit - me.population;
    for (const Change& change : coming_) in_use -= change.population;
    population_show_text->SetValue(Concat(in_use, '/', limit));
    population_show_text->SetColor(in_use < limit ? engine::look::text : engine::look::gold);
}

// ---- enemies

void EnemyLimitBlock::OnStep() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const BaseGameDataInBattleManager* data = BaseGameDataInBattleManager::Of(battle.current_game_mode);
    const int32_t limit = data ? data->GetEnemyLimit() : 0;
    // The first phase of a raid only warns of too many.
    limit_gob.SetActive(limit > 0 && (!battle.is_raid() || battle.phase > 0));
    if (limit <= 0) return;
    const int32_t alive = GVESoldierSystem::Instance().AliveEnemyCount(battle.is_blue_team);
    Follow(enemy_limit_bar, static_cast<float>(alive) / static_cast<float>(limit));
    FrameCountdown::On(txt_red_tip)->Until(data->game_over_time());
    const bool is_told = TutorialGates::Instance().isShow_LimitTips && !IsTraining(battle.current_game_mode);
    red_tip.SetActive(data->game_over_time() > 0 && is_told);
    CountLastSeconds(data->game_over_time());
    const int32_t last = std::exchange(alive_, alive);
    if (last == alive && limit_ == limit) return;
    if (alive > limit && limit_ >= 0 && last <= limit_ && is_told) {
        constexpr int32_t on_screen = 1;
        EVENT_DEFINE::BATTLE_TIPS.Raise({TextOf("WARNING"), battle.is_blue_team, on_screen});
    }
    limit_ = limit;
    enemy_limit->SetValue(Concat(alive, '/', limit));
    const engine::Color color = alive > limit           ? engine::look::bad
                                : alive * 4 > limit * 3 ? engine::look::gold
                                                        : engine::look::good;
    enemy_icon->SetTint(color);
    enemy_limit->SetColor(alive > limit ? engine::look::bad : engine::look::good);
}

void EnemyLimitBlock::CountLastSeconds(int32_t end) {
    constexpr int32_t heard = 10;
    const int32_t left = end > 0 ? (end - TimeUtils::GetCurrentTimeIndex()) / BATTLE_DEFINE::FRAME_RATE : 0;
    if (std::exchange(seconds_left_, left) == left || left <= 0 || left > heard || !red_tip) return;
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_daojishi);
    constexpr float grows = 0.1f, shrinks = 0.3f;
    engine::PlayTween(engine::InTurn(
        {engine::ScaleTo(*red_tip, {1.4f, 1.4f, 1}, grows), engine::ScaleTo(*red_tip, {1, 1, 1}, shrinks)}));
}

// ---- the base

void BaseHpBlock::OnStep() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const BaseGameDataInBattleManager* rules = BaseGameDataInBattleManager::Of(battle.current_game_mode);
    const bool has_limit = rules && rules->GetEnemyLimit() > 0;
    const bool is_own = has_limit || !is_beside_waves;
    // Duels and raids show the bases of all by themselves.
    const bool is_shown = IsMode(battle.current_game_mode, ModeFamily::versus) || battle.is_raid();
    const auto [left, total] = rules && !is_shown ? rules->BaseOf(battle.is_blue_team == is_own)
                                                  : BaseGameDataInBattleManager::BaseHp();
    hp_gob.SetActive(total > 0 && (is_beside_waves || !has_limit));
    if (total <= 0) return;
    const int32_t shown_left = std::max(left, 0);
    const float share = static_cast<float>(shown_left) / static_cast<float>(total);
    shown_.second == -1 ? hp_bar->SetValue(share) : Follow(hp_bar, share);
    const std::pair shown(is_own, shown_left);  // the side may be known later than the health
    if (std::exchange(shown_, shown) == shown) return;
    hp_icon->SetSprite({.name = is_own ? "hearts" : "broken-heart"});
    hp_icon->SetTint(is_own ? engine::look::bad : engine::Hex(0x7fb4f5));
    const bool is_siege = IsMode(battle.current_game_mode, ModeFamily::bsyz);
    hp_text->SetValue(is_siege ? std::to_string(shown_left) : Concat(shown_left, '/', total));
    hp_text->SetColor(left * 3 <= total && is_own ? engine::look::bad : engine::look::text);
}

}  // namespace game
