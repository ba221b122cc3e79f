#include "ui/battle/jskp/jskp_battle_ui.h"

#include <algorithm>
#include <numeric>
#include <string>
#include <utility>
#include <vector>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/jskp/jskp_data.h"
#include "battle/players/player_events.h"
#include "config/constants/sound_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/hud_rules.h"
#include "ui/battle/hud/slide_bar.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

FIELDS(MonsterLevelButton, population_level_up_button, icons, population_level_text, population_limit_text,
       soul_add_text, cost);

void JSKPBattleUI::ListFields(engine::FieldList& list) {
    BattleHud::ListFields(list);
    list.Add(NAMED_FIELDS(gve_level_text, battle_level_text, current_hp_bar, current_hp_text, morale_bar,
                          current_morale_text, door_template, monster_level, jskpEnemyBackPackUI,
                          btn_open_monster_manual, btn_open_instructions, monsterManualUI,
                          Hidden(choose_first)));
}

void MonsterLevelButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(population_level_up_button, Bind<&MonsterLevelButton::Rise>(this));
    Listen(EVENT_DEFINE::POPULATION_LEVEL_UP(BattleUserDBManager::Instance().current_session_id),
           Callback<void()>(
               [] { SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_renkoushengji); }));
}

void MonsterLevelButton::Rise() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const PopulationShop* level =
        me ? BattleConfigManager::Instance().GetPopulationShopDataByLevel(me->population_level()) : nullptr;
    if (!level) return;
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_renkoujingyanzengjia);
    SendCommand(command::population_level_up);
}

void MonsterLevelButton::Refresh(const PlayerInGameVO& me) {
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const int32_t coming = OwnPlayer::Current().OnTheirWay(command::population_level_up);
    const int32_t next = me.population_level() + coming;
    const PopulationShop* level = config.GetPopulationShopDataByLevel(me.population_level());
    const PopulationShop* last = config.GetPopulationShopDataByLevel(next);
    const JSKPPhaseVO* phase = JSKPBattleConfigManager::Instance().GetPhaseVO(
        me.battle_level, JSKPGameDataInBattleManager::Instance().phase_index());
    const int32_t income =
        FieldOf(level, &PopulationShop::add_soul_num) + FieldOf(phase, &JSKPPhaseVO::add_gold_by_time_index);
    population_level_text->SetValue(TextOf("LEVEL_SHORT", {std::to_string(me.population_level() + 1)}));
    soul_add_text->SetValue(engine::Concat("10秒/+", income));
    const int32_t limit = FieldOf(config.GetBattleConfigVO(), &BattleConfigVO::population_limit);
    const bool can_rise = last && next < limit && !config.PoplationIsHighestLevel(next);
    const Price price{BattleCurrencyType::gold, FieldOf(last, &PopulationShop::exp)};
    int32_t all = price.amount;
    for (int32_t before = me.population_level(); before < next; ++before)
        all += FieldOf(config.GetPopulationShopDataByLevel(before), &PopulationShop::exp);
    const bool can_pay = can_rise && OwnPlayer::CanPay({price.type, all});
    cost->is_on_gold = can_pay;
    cost->Set(price);
    population_limit_text->SetValue(can_rise ? "" : TextOf("SYSTEM_TIPS_68"));
    if (!can_rise) cost->SetNone("--");
    population_level_up_button->SetInteractable(can_pay);
    population_level_up_button->SetStyle(can_pay ? Button::Style::Main : Button::Style::Plain);
    const engine::Color color = can_pay ? engine::look::text_on_gold : engine::look::text;
    for (const Widget<Picture>& icon : icons) icon->SetTint(color);
    population_level_text->SetColor(color);
    soul_add_text->SetColor(color);
}

namespace {

// Those of the level defend it with all their stars, so nobody draws them once more.
bool HasHeroesToDraw(const PlayerInGameVO& me) {
    const auto& groups = JSKPBattleConfigManager::Instance().GetBattleHeros(me.battle_level);
    return std::ranges::any_of(me.gve_hero_map.Get()->Keys(), [&](int32_t hero) {
        return std::ranges::none_of(groups, [&](const auto& group) { return Has(group, hero); });
    });
}

}  // namespace

const HudRules& JSKPBattleUI::Rules() const {
    static constexpr HudRules rules{.has_perks_of_waves = false, .boss_types = {4, 8}};
    return rules;
}

void JSKPBattleUI::OnShow() {
    BattleHud::OnShow();
    gve_level_text->SetValue(
        TextOf(FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::name)));
    current_hp_bar->SetValue(1);
    const PlayerInGameVO* me = OwnPlayer::Vo();
    shopRefreshButton.SetActive(me && HasHeroesToDraw(*me));
    Listen(btn_open_monster_manual, [this] { monsterManualUI->Open(); });
    Listen(btn_open_instructions, [] { HelpTipUI::ShowHelpTip("JSKP_RULES"); });
    // They lie in front of the battle's result.
    WhenItEnds([] { HallScreens::Close<HelpTipUI>(); });
    std::vector<int32_t> lanes(static_cast<size_t>(JSKPBattleConfigManager::Instance().GetMakeEnemyDoorLength(
        BattleUserDBManager::Instance().userDB.battle_level)));
    std::iota(lanes.begin(), lanes.end(), 0);
    doors_.Show(door_template, lanes, &JSKPMakeEmenyDoorItem::SetLane);
}

void JSKPBattleUI::OnStep() {
    BattleHud::OnStep();
    choose_first.SetActive(HasCards());
    const JSKPGameDataInBattleManager& battle = JSKPGameDataInBattleManager::Instance();
    if (!battle.init_finish()) return;
    const auto show = [](const Widget<Text>& text, int32_t left, int32_t all) {
        left = std::max(left, 0);
        text->SetValue(std::to_string(left));
        return static_cast<float>(left) / static_cast<float>(std::max(all, 1));
    };
    Follow(current_hp_bar, show(current_hp_text, battle.GetCurrentHP(), battle.GetAllHP()));
    morale_bar->SetValue(show(current_morale_text, battle.current_morale(), battle.total_morale()));
    ShowMood(battle.Mood());
    battle_level_text->SetValue(
        TextOf("JSKP_CITY", {std::to_string(battle.max_phase() - battle.phase_index() + 1)}));
}

void JSKPBattleUI::ShowMood(MonsterMood mood) const {
    const engine::Color color = mood == MonsterMood::Low ? engine::look::bad : engine::look::good;
    morale_bar->SetColors(color, color);
}

}  // namespace game
