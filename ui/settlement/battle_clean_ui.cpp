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
#include "ui/rewards/resources_tip_ui.h"

namespace game {

FIELDS(BattleCleanUI, landscape, hero_gob, monsters_gob, shade, In(mvp_gob, mvp_name, mvp_desc), stars,
       win_gob, lose_gob, headline_text, level_name, time_text, wave_title, wave_text,
       In(hp_gob, hp_title, hp_text), In(kill_gob, kill_text),
       In(heroes_gob, heroes_title, total_damage_text, hero_item, no_data_gob, hero_button, data_button),
       In(reward_gob, rewardIcons, more_button), facts_text,
       In(level_gob, level_text, add_exp_text, progress_text, progress_bar), clean_gob,
       In(hint_gob, hint_text), btn_again, btn_continue);

namespace {

using engine::Concat;

std::string BackdropOf(const BattleEnd& end) {
    return end.IsWon() || end.counts_as_won ? "backdrop/victory" : "backdrop/defeat";
}

// The table counts from 0, the levels of players from 1.
int32_t NeedOf(int32_t level) {
    return PlayerConfigManager::Instance().GetUserLevelUpNeedEXP(level - 1);
}
bool IsHighest(int32_t level) {
    return PlayerConfigManager::Instance().UserLevelLimit(level - 1);
}

}  // namespace

BattleGain BattleGain::Of(const std::vector<ItemAnyInfo>& rewards) {
    BattleGain gain;
    const auto is_exp = [](const ItemAnyInfo& info) {
        return info.item_type == ITEM_TYPE::resource &&
               info.item_id == static_cast<int32_t>(UserResourcesType::player_exp);
    };
    for (const ItemAnyInfo& info : rewards) {
        if (is_exp(info)) {
            gain.exp += info.item_count;
            continue;
        }
        // A first victory brings some things twice, once for itself and once as any victory: they are added
        // up.
        const auto known = std::ranges::find_if(gain.rewards, [&](ItemAnyInfo other) {
            other.item_count = info.item_count;
            return other == info;
        });
        if (known == gain.rewards.end()) {
            gain.rewards.push_back(info);
        } else {
            known->item_count += info.item_count;
        }
    }
    return gain;
}

void BattleCleanUI::OnCreate() {
    BasicUIScreen::OnCreate();
    buttons_ = {btn_continue, btn_again};
}

void BattleCleanUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(more_button, Bind<&BattleCleanUI::ShowAllRewards>(this));
    Listen(btn_again, Callback<void()>([this] { LockUntilAnswer(btn_again, {}); }));
}

std::vector<std::string> BattleCleanUI::PicturesOf(const BattleEnd& end) {
    std::vector<std::string> pictures = {BackdropOf(end)};
    const HeroConfigManager& config = HeroConfigManager::Instance();
    for (const BattleEnd::Hero& hero : end.heroes) {
        const SkinDataVO* skin = config.GetSkinData(hero->skin_id);
        if (!skin) continue;
        pictures.push_back(skin->icon);
        if (hero == end.BestHero()) pictures.push_back(engine::FlatFigure::PortraitOf(skin->spine));
    }
    return pictures;
}

void BattleCleanUI::Open(const BattleEnd& end, bool is_main_scene) {
    Object().SetActive(true);
    is_win_ = end.IsWon() || end.counts_as_won;
    wave_ = std::max(end.wave, 1);
    landscape->SetAddress(BackdropOf(end));
    headline_text->SetValue(end.headline);
    win_gob.SetActive(is_win_ && end.headline.empty());
    lose_gob.SetActive(!is_win_ && end.headline.empty());
    headline_text->SetColor(end.IsGood() ? engine::look::gold : engine::look::soft_text);
    for (const Widget<Picture>& star : stars)
        star->SetTint(end.IsGood() ? engine::look::gold : engine::Hex(0x3a4a66));
    UpdateHeroStatis(end);
    ShowFacts(end);
    ShowHeroes(end, is_main_scene);
    reward_gob.SetActive(false);
    facts_text->SetValue("");
    level_gob.SetActive(false);
    has_advice_ = false;
    why_nothing_.clear();
    hint_gob.SetActive(false);
    btn_again.SetActive(false);
    PlaceButtons(false);
    SetContinue(false);
}

void BattleCleanUI::UpdateHeroStatis(const BattleEnd& end) {
    const BattleEnd::Hero best = end.BestHero();
    const SkinDataVO* skin = best ? HeroConfigManager::Instance().GetSkinData(best->skin_id) : nullptr;
    hero_gob.SetActive(skin != nullptr);
    monsters_gob.SetActive(end.cities_total > 0);
    mvp_gob.SetActive(skin != nullptr);
    if (!skin) return;
    if (hero_gob) UIUtils::SetHeroSpine(skin->skin_id, *hero_gob);
    mvp_name->SetValue(TextOf(skin->name));
    mvp_desc->SetValue(TextOf(skin->desc));
}

void BattleCleanUI::ShowFacts(const BattleEnd& end) {
    level_name->SetValue(end.level_name);
    // A battle that the server has fought has no length.
    time_text->SetValue(end.frames > 0 ? GameUtils::GetSecondDesc(end.frames / BATTLE_DEFINE::FRAME_RATE)
                                       : TextOf("SETTLEMENT_SKIPPED"));
    // A duel ends in the middle of a wave, for both.
    const bool has_beaten = end.IsWon() && !IsMode(end.mode, ModeFamily::versus);
    // The headline of a lost battle counts the waves that were endured, not the last one.
    const bool tells_endured = has_beaten || !end.headline.empty();
    const int32_t waves = has_beaten || !tells_endured ? wave_ : wave_ - 1;
    wave_title->SetValue(TextOf(has_beaten      ? "SETTLEMENT_BEATEN"
                                : tells_endured ? "SETTLEMENT_ENDURED"
                                                : "SETTLEMENT_REACHED"));
    wave_text->SetValue(TextOf(tells_endured ? "SETTLEMENT_WAVES" : "WAVE_NUMBER", {std::to_string(waves)}));
    if (end.boss_damage > 0) {
        wave_title->SetValue(TextOf("SETTLEMENT_BOSS_DAMAGE"));
        wave_text->SetValue(HeroMeasure::Of(HeroSettlementSort::damage).text(end.boss_damage));
    }
    const bool is_siege = end.cities_total > 0;
    if (is_siege) {
        wave_title->SetValue(TextOf("SETTLEMENT_CITIES"));
        wave_text->SetValue(Concat(end.cities, " / ", end.cities_total));
    }
    heroes_title->SetValue(TextOf(is_siege ? "SETTLEMENT_DEFENDERS" : "SETTLEMENT_HEROES"));
    hp_title->SetValue(TextOf(is_siege ? "SETTLEMENT_MORALE" : "SETTLEMENT_CRYSTAL"));
    hp_gob.SetActive(end.hp_total > 0);
    kill_gob.SetActive(end.hp_total <= 0);
    hp_text->SetValue(Concat(std::max(end.hp, 0), " / ", end.hp_total));
    kill_text->SetValue(GameUtils::GetFullValue(end.all_heroes ? end.all_heroes->kill.Get() : 0));
}

void BattleCleanUI::ShowHeroes(const BattleEnd& end, bool is_main_scene) {
    for (size_t i = 0; i < hero_item.size(); ++i) {
        const bool is_there = i < end.heroes.size();
        hero_item[i].SetActive(is_there);
        if (!is_there) continue;
        hero_item[i]->SetData(*end.heroes[i], *end.heroes.front());
        hero_item[i]->best_gob.SetActive(end.heroes[i] == end.BestHero());
        hero_item[i]->CountUp(is_main_scene);
    }
    if (heroes_gob) {
        constexpr float head = 52, row = 55;
        const size_t rows = std::clamp<size_t>(end.heroes.size(), 1, hero_item.size());
        engine::Area& panel = *engine::Area::Of(*heroes_gob);
        panel.SetSize({panel.Size().x, head + row * static_cast<float>(rows)});
    }
    no_data_gob.SetActive(end.heroes.empty());
    hero_button.SetActive(!end.heroes.empty());
    data_button.SetActive(false);
    const HeroMeasure& damage = HeroMeasure::Of(HeroSettlementSort::damage);
    total_damage_text->SetValue(
        TextOf("SETTLEMENT_TOTAL", {end.all_heroes ? damage.text(damage.of(*end.all_heroes)) : "0"}));
}

void BattleCleanUI::SetContinue(bool is_continue) {
    constexpr float rest = 1;
    if (is_continue && !btn_continue.Active()) {
        rests_ = rest;
        LetPress(false);
    }
    clean_gob.SetActive(!is_continue);
    btn_continue.SetActive(is_continue);
}

void BattleCleanUI::LetPress(bool may_press) {
    for (const Widget<Button>& button : {btn_continue, btn_again}) button->SetInteractable(may_press);
}

void BattleCleanUI::UpdateReward(const BattleGain& gain) {
    constexpr size_t room = 5;
    rewards_ = gain.rewards;
    GameUtils::SortRewards(rewards_);
    const bool has_more = rewards_.size() > room;
    const auto shown = static_cast<int64_t>(has_more ? room - 1 : rewards_.size());
    reward_gob.SetActive(!rewards_.empty());
    rewardIcons->SetShowName(true, true);
    rewardIcons->SetData(std::vector<ItemAnyInfo>(rewards_.begin(), rewards_.begin() + shown));
    more_button.SetActive(has_more);
    more_button->SetLabel(Concat('+', rewards_.size() - static_cast<size_t>(shown)));

    facts_text->SetValue(gain.facts);
    why_nothing_ = gain.why_nothing;

    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    level_gob.SetActive(gain.exp > 0);
    add_exp_text->SetValue(gain.exp > 0 ? Concat('+', gain.exp) : "");
    level_bar_.Start(LevelUpSteps(player.level, player.exp, gain.exp, 1, NeedOf));
    UpdatePlayerInfo();
    ShowHint();
}

void BattleCleanUI::ShowAllRewards() const {
    ResourcesTipUI::Open(rewards_);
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
    const auto delta = static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (level_bar_.Advance(delta)) UpdatePlayerInfo();
    if (rests_ > 0 && (rests_ -= delta) <= 0) LetPress(true);
}

void BattleCleanUI::Advise(const std::string& hint) {
    has_advice_ = true;
    const bool was_empty = no_data_gob.Active();
    hint_text->SetValue(Concat(TextOf("WAVE_NUMBER", {std::to_string(wave_)}), " · ",
                               was_empty ? TextOf("SETTLEMENT_HINT_NOBODY") : hint));
    ShowHint();
}

void BattleCleanUI::OfferAgain(const std::string& hint) {
    btn_again.SetActive(true);
    Advise(hint);
    PlaceButtons(!is_win_);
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

void BattleCleanUI::PlaceButtons(bool is_again_first) {
    buttons_.PutFirst(is_again_first ? btn_again : btn_continue);
    btn_continue->SetLabel(TextOf(is_again_first ? "SETTLEMENT_BACK" : "SETTLEMENT_GO_ON"));
}

}  // namespace game
