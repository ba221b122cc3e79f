#include "ui/settlement/battle_clean_ui.h"

#include <algorithm>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "battle/loop/mode_family.h"
#include "config/constants/battle_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/flat_figure.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(BattleCleanUI, landscape, hero_gob, shade, In(mvp_gob, mvp_name, mvp_desc), stars, win_gob, lose_gob,
       headline_text, level_name, time_text, wave_title, wave_text, In(hp_gob, hp_text),
       In(kill_gob, kill_title, kill_text), In(heroes_gob, In(hero_button, hero_item), no_data_gob),
       In(reward_gob, rewardIcons), In(level_gob, level_text, add_exp_text, progress_text, progress_bar),
       iconItem, clean_gob, In(hint_gob, hint_text), btn_continue);

namespace {

using engine::Concat;

std::string BackdropOf(const BattleEnd& end) {
    return end.HasWon() ? "backdrop/victory" : "backdrop/defeat";
}

// The table counts from 0, the levels of players from 1.
int32_t NeedOf(int32_t level) {
    return PlayerConfigManager::Instance().GetUserLevelUpNeedEXP(level - 1);
}
bool IsHighest(int32_t level) {
    return PlayerConfigManager::Instance().UserLevelLimit(level - 1);
}

}  // namespace

BattleGain BattleGain::Of(const S2C_UserReward& reward) {
    BattleGain gain{.rewards = RewardLists::GetAnyInfoList(reward), .exp = 0};
    std::erase_if(gain.rewards, [&gain](const ItemAnyInfo& info) {
        const bool is_exp = info.item_type == ITEM_TYPE::resource &&
                            info.item_id == static_cast<int32_t>(UserResourcesType::player_exp);
        if (is_exp) gain.exp = info.item_count;
        return is_exp;
    });
    return gain;
}

std::vector<std::string> BattleCleanUI::PicturesOf(const BattleEnd& end) {
    std::vector<std::string> pictures = {BackdropOf(end)};
    const BattleEnd::Hero best = end.BestHero();
    const SkinDataVO* skin = best ? HeroConfigManager::Instance().GetSkinData(best->skin_id) : nullptr;
    if (skin) pictures.insert(pictures.end(), {skin->icon, engine::FlatFigure::PortraitOf(skin->spine)});
    return pictures;
}

void BattleCleanUI::Open(const BattleEnd& end, bool is_main_scene) {
    Object().SetActive(true);
    is_win_ = end.HasWon();
    // A duel may be over before its first one.
    wave_ = IsMode(end.mode, ModeFamily::versus) ? end.wave : std::max(end.wave, 1);
    landscape->SetAddress(BackdropOf(end));
    headline_text->SetValue(end.headline);
    win_gob.SetActive(is_win_ && end.headline.empty());
    lose_gob.SetActive(!is_win_ && end.headline.empty());
    headline_text->SetColor(end.IsGood() ? engine::look::gold : engine::look::soft_text);
    for (const Widget<Picture>& star : stars)
        star->SetTint(end.IsGood() ? engine::look::gold : engine::Hex(0x3a4a66));
    UpdateHeroStatis(end, is_main_scene);
    ShowFacts(end);
    iconItem->SetUserInfo();
    reward_gob.SetActive(false);
    level_gob.SetActive(false);
    has_advice_ = false;
    why_nothing_.clear();
    hint_gob.SetActive(false);
    SetContinue(false);
}

void BattleCleanUI::UpdateHeroStatis(const BattleEnd& end, bool is_main_scene) {
    const BattleEnd::Hero best = end.BestHero();
    const SkinDataVO* skin = best ? HeroConfigManager::Instance().GetSkinData(best->skin_id) : nullptr;
    had_heroes_ = !end.heroes.empty();
    hero_button.SetActive(had_heroes_);
    hero_gob.SetActive(skin != nullptr);
    mvp_gob.SetActive(skin != nullptr);
    hero_item.SetActive(skin != nullptr);
    no_data_gob.SetActive(!skin);
    if (!skin) return;
    if (hero_gob) UIUtils::SetHeroSpine(skin->skin_id, *hero_gob);
    mvp_name->SetValue(TextOf(skin->name));
    mvp_desc->SetValue(TextOf(skin->desc));
    hero_item->SetData(*best, *end.all_heroes);
    hero_item->CountUp(is_main_scene);
}

void BattleCleanUI::ShowFacts(const BattleEnd& end) {
    level_name->SetValue(end.level_name);
    // A battle that the server has fought has no length.
    time_text->SetValue(end.frames > 0 ? GameUtils::GetSecondDesc(end.frames / BATTLE_DEFINE::FRAME_RATE)
                                       : TextOf("SETTLEMENT_SKIPPED"));
    // A duel ends in the middle of a wave, for both.
    const bool has_beaten = end.IsWon() && !IsMode(end.mode, ModeFamily::versus);
    // The headline of a lost battle counts the waves that were endured, as rankings and prizes do.
    const bool tells_endured = has_beaten || !end.headline.empty();
    const int32_t waves =
        has_beaten || !tells_endured ? wave_ : end.told_waves.value_or(std::max(wave_ - 1, 0));
    wave_title->SetValue(TextOf(has_beaten      ? "SETTLEMENT_BEATEN"
                                : tells_endured ? "SETTLEMENT_ENDURED"
                                                : "SETTLEMENT_REACHED"));
    wave_text->SetValue(TextOf(tells_endured ? "SETTLEMENT_WAVES" : "WAVE_NUMBER", {std::to_string(waves)}));
    hp_gob.SetActive(end.hp_total > 0);
    kill_gob.SetActive(end.hp_total <= 0);
    hp_text->SetValue(Concat(std::max(end.hp, 0), " / ", end.hp_total));
    kill_title->SetValue(TextOf("STATISTICS_KILLS"));
    kill_text->SetValue(std::to_string(end.all_heroes ? end.all_heroes->kill.Get() : 0));
    if (end.boss_damage <= 0) return;
    // The boss of the day comes alone, that of the week behind waves that are counted, too.
    const bool has_waves = !IsMode(end.mode, ModeFamily::pve);
    (has_waves ? kill_title : wave_title)->SetValue(TextOf("SETTLEMENT_BOSS_DAMAGE"));
    (has_waves ? kill_text : wave_text)->SetValue(GameUtils::GetSimpleValue(end.boss_damage));
}

void BattleCleanUI::SetContinue(bool is_continue) {
    clean_gob.SetActive(!is_continue);
    btn_continue.SetActive(is_continue);
}

void BattleCleanUI::UpdateReward(const BattleGain& gain) {
    std::vector<ItemAnyInfo> rewards = gain.rewards;
    GameUtils::SortRewards(rewards);
    reward_gob.SetActive(!rewards.empty());
    rewardIcons->SetShowName(true, true);
    rewardIcons->SetData(rewards);
    why_nothing_ = gain.why_nothing;

    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const int64_t exp = gain.exp.value_or(0);
    level_gob.SetActive(gain.exp.has_value());
    add_exp_text->SetValue(exp > 0 ? Concat('+', exp) : "");
    level_bar_.Start(LevelUpSteps(player.level, player.exp, exp, 1, NeedOf));
    UpdatePlayerInfo();
    ShowHint();
}

void BattleCleanUI::UpdatePlayerInfo() {
    const int32_t level = level_bar_.Level();
    const bool is_highest = IsHighest(level);
    level_text->SetValue(TextOf("SETTLEMENT_LEVEL", {std::to_string(level)}));
    const int64_t need = NeedOf(level);
    progress_text->SetValue(is_highest ? TextOf("SYSTEM_TIPS_24")
                                       : Concat(std::min(level_bar_.Exp(), need), '/', need));
    progress_bar->SetValue(is_highest ? 1 : level_bar_.Share());
}

void BattleCleanUI::OnStep() {
    if (level_bar_.Advance(static_cast<float>(engine::Runtime::Current().Clock().delta))) UpdatePlayerInfo();
}

void BattleCleanUI::Advise(const std::string& hint) {
    has_advice_ = true;
    const std::string where = wave_ > 0 ? TextOf("WAVE_NUMBER", {std::to_string(wave_)}) + " · " : "";
    hint_text->SetValue(where + (had_heroes_ ? hint : TextOf("SETTLEMENT_HINT_NOBODY")));
    ShowHint();
}

// The hint takes the place of the rewards, beside the experience if there's some.
void BattleCleanUI::ShowHint() {
    constexpr float whole = 640, beside_level = 496;
    const bool is_advised = !is_win_ && has_advice_;
    if (!is_advised) hint_text->SetValue(why_nothing_);
    hint_gob.SetActive((is_advised || !why_nothing_.empty()) && !reward_gob.Active());
    if (!hint_gob) return;
    engine::Area& area = *engine::Area::Of(*hint_gob);
    engine::AreaLayout layout = area.Layout();
    const float width = level_gob.Active() ? beside_level : whole;
    layout.position.x += (width - layout.size.x) * layout.pivot.x;  // its left edge stays
    layout.size.x = width;
    area.SetLayout(layout);
}

}  // namespace game
