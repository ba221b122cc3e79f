#include "ui/story/story_next_level_ui.h"

#include <algorithm>
#include <string>

#include "app/states/state_events.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "net/messages/story.h"
#include "ui/base/ui_utils.h"
#include "ui/main/hall_events.h"
#include "ui/main/level_up_tips.h"
#include "ui/rewards/reward_events.h"

namespace game {

using engine::Concat;

FIELDS(StoryLevelRewards, rewardListAdapter);
FIELDS(StoryNextLevelUI, land, level_name, sub_power_num, rewards,
       In(next_gob, next_portrait, next_note, next_name, next_desc, next_rewards, button_next, powerIcon,
          power_num),
       last_gob, button_sweep, button_close);
FIELDS(StoryNextRewardUI, level_name, rewards, button_close);
FIELDS(StoryPowerTipsUI, tips_text, power_num, button_close);
FIELDS(StoryVeil);
FIELDS(StoryBattleSceneCanvasUI, bg_animation, storyNextLevelUI, storyNextRewardUI, storyPowerUI);

namespace {

const StoryLevelInfo* Level(int32_t level) {
    return StoryLevelCampaignConfigManager::Instance().GetLevelInfo(level);
}
std::string TitleOf(const StoryLevelInfo& level) {
    return TextOf("STORY_LEVEL", {std::to_string(level.level), TextOf(level.name)});
}

// The boss of a level: the last of its enemies.
const StoryEnemyVO* BossOf(const StoryLevelInfo& level) {
    return level.enemyinfo.empty()
               ? nullptr
               : StoryLevelCampaignConfigManager::Instance().GetEnemyInfo(level.enemyinfo.back());
}

// Shows the boss's name above his head.
void NameBoss(SceneObject& pad, const std::string& name) {
    namespace look = engine::look;
    constexpr float icon = 22, edge = 14, height = 38;
    const float width = engine::TextWidth(name, {.size = look::button_size}) + icon + 3 * edge;
    auto& pill = engine::AddWidget<look::Panel>(pad, "boss",
                                                engine::AreaLayout{.anchor_min = {0.5f, 1},
                                                                   .anchor_max = {0.5f, 1},
                                                                   .pivot = {0.5f, 0},
                                                                   .position = {0, 34},
                                                                   .size = {width, height}},
                                                look::Panel::Style::Sunken);
    auto& skull = engine::AddWidget<Picture>(pill.Object(), "skull",
                                             engine::AreaLayout::At(edge, (height - icon) / 2, icon, icon));
    skull.SetSprite({.name = "crowned-skull"});
    skull.SetTint(look::bad);
    engine::AddWidget<engine::Text>(pill.Object(), "name",
                                    engine::AreaLayout::At(icon + 2 * edge, 0, width, height), name,
                                    engine::Text::Style{.size = look::button_size, .color = look::text});
}

// The colours of a level's field, which the name of its scene contains.
std::string ColorsOf(int32_t level) {
    const std::vector<std::string>& scenes = StoryBattleConfigManager::Instance().GetSubSceneName(level, 0);
    const std::string name = scenes.empty() ? "" : scenes.front();
    return name.substr(name.find('/') + 1);
}

}  // namespace

// ---- what a level brings

std::vector<ItemAnyInfo> StoryLevelRewards::Of(const StoryLevelInfo& level) {
    std::vector<ItemAnyInfo> rewards =
        RewardLists::GetAnyInfoList(level.resource_rewards, level.item_rewards);
    // Equipment lies in the backpack from the next level on, however often this one is won.
    for (const int32_t id : level.equip_item_rewards)
        rewards.emplace_back(id, ITEM_TYPE::equip, 0).title_name = TextOf("FINAL_DAMAGE_FIRST");
    return rewards;
}

void StoryNextRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(button_close, Bind<&StoryNextRewardUI::Close>(this));
}

void StoryNextRewardUI::Open() {
    const StoryLevelInfo* level = Level(BattleUserDBManager::Instance().userDB.battle_level);
    if (!level) return;
    Object().SetActive(true);
    level_name->SetValue(Concat('(', TextOf(level->name), ')'));
    rewards->SetNextAdapter(*level);
}

// ---- the way on

void StoryNextLevelUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(button_sweep, Bind<&StoryNextLevelUI::OnSweep>(this));
    Listen(EVENT_DEFINE::STORY_REFRESH_DATA, Bind<&StoryNextLevelUI::ShowStamina>(this));
    Listen(EVENT_DEFINE::STORY_SWEEP_REFRESH_DATA, Bind<&StoryNextLevelUI::ShowStamina>(this));
    // What a sweep has cost may have been lost.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS,
           Callback<void()>([] { Server::Send(C2S_MESSAGE_TYPE::STORY_INFO); }));
    // Before the next sweep brings another level: the hall would tell of the first one only.
    for (const tolvi::Event<>& moment :
         {EVENT_DEFINE::LEVELUP_REFRESH, EVENT_DEFINE::RESOURCES_TIPUI_CLOSE, EVENT_DEFINE::POP_TIPUI_CLOSE})
        Listen(moment, Callback<void()>([] { ShowPopTips(); }));
    ShowPopTips();
}

void StoryNextLevelUI::Open(int32_t won_level) {
    curLevel = won_level;
    Object().SetActive(true);
    const StoryLevelInfo* won = Level(won_level);
    const StoryLevelInfo* next = IsOpenNextLevel(won_level + 1) ? Level(won_level + 1) : nullptr;
    level_name->SetValue(won ? TitleOf(*won) : "");
    if (won) rewards->SetNextAdapter(*won);
    next_gob.SetActive(next);
    last_gob.SetActive(!next);
    button_close->SetStyle(next ? Button::Style::Plain : Button::Style::Main);
    if (next) ShowNext(*next);
    if (const StoryLevelInfo* shown = next ? next : won) ShowLand(*shown);
    ShowStamina();
}

bool StoryNextLevelUI::IsOpenNextLevel(int32_t level) {
    const StoryLevelInfo* info = Level(level);
    return info && info->chapter <= Store<FunctionOpening>().story_open_max_chapter;
}

// Enemies grow as fast as the heroes of a player who spends what he wins: by a level each.
std::string StoryNextLevelUI::HeroesFor(int32_t level) {
    return TextOf("STORY_HEROES_FOR_LEVEL", {std::to_string(level)});
}

void StoryNextLevelUI::ShowNext(const StoryLevelInfo& level) {
    constexpr float size = 2.0f / 3;  // of the rewards that the player has
    next_note->SetValue(TextOf("STORY_NEXT_LEVEL", {HeroesFor(level.level)}));
    next_name->SetValue(TitleOf(level));
    next_desc->SetValue(TextOf(level.desc));
    const StoryEnemyVO* boss = BossOf(level);
    next_portrait.SetActive(boss);
    if (boss) ShowAsset(next_portrait, Concat(boss->icon, "/portrait"));
    next_rewards->rewardListAdapter->SetShowName(false, false);
    next_rewards->Object().SetLocalScale({size, size, 1});
    next_rewards->SetNextAdapter(level);
    for (const Widget<RewardItem>& cell : next_rewards->rewardListAdapter->item_list) {
        engine::Text::Style style = cell->num_text->CurrentStyle();
        style.size = 14 / size;  // as legible as all others
        cell->num_text->SetStyle(style);
    }
    button_next->SetLabel(Concat("前往第 ", level.level, " 关"));
}

// Shows the field of the next level, with the heroes who have won this one and the enemies.
void StoryNextLevelUI::ShowLand(const StoryLevelInfo& next) {
    constexpr int pads = 7, most_heroes = 4;
    land->Show(FieldPlan::Winding(pads, FieldPlan::End::Gate),
               {.left = 24, .top = 96, .right = 544, .bottom = 24, .colors = ColorsOf(next.level)});
    const auto heroes =
        BattleReadyManager::Instance().GetStoryBattleHeros(curLevel, Store<UserCurrentDBVO>().session_id);
    for (size_t pad = 0; pad < std::min<size_t>(heroes.size(), most_heroes); ++pad)
        land->Put(pad, {.figure = Concat("hero/", heroes[pad].hero_config_id)});
    const StoryEnemyVO* boss = next.level > curLevel ? BossOf(next) : nullptr;
    if (!boss) return;
    land->Put(pads - 1, {.figure = boss->icon, .size = 1.9f});
    NameBoss(land->Pad(pads - 1)->Object(), TextOf(boss->name));
    const auto* guard = StoryLevelCampaignConfigManager::Instance().GetEnemyInfo(next.enemyinfo.front());
    if (guard && guard != boss) land->Put(pads - 2, {.figure = guard->icon});
}

void StoryNextLevelUI::ShowStamina() {
    const StoryDBManager& story = StoryDBManager::Instance();
    const StoryLevelInfo *won = Level(curLevel), *next = Level(curLevel + 1);
    const int32_t has = story.infos.used_stamina;
    sub_power_num->SetValue(Concat(has));
    const int32_t price = FieldOf(next, &StoryLevelInfo::stamina);
    power_num->SetValue(std::to_string(price));
    const engine::Color& ink = has >= price ? engine::look::text_on_gold : engine::look::note;
    power_num->SetColor(ink);
    powerIcon->SetTint(ink);
    button_next->SetInteractable(has >= price);
    button_sweep->SetInteractable(has >= FieldOf(won, &StoryLevelInfo::stamina));
    button_sweep->SetLabel(TextOf("STORY_SWEEP", {std::to_string(FieldOf(won, &StoryLevelInfo::stamina))}));
}

void StoryNextLevelUI::OnSweep() {
    StoryDBManager& story = StoryDBManager::Instance();
    const StoryLevelInfo* won = Level(curLevel);
    if (!won) return;
    // The server may not have confirmed the victory yet.
    if (!story.StoryIsPassLevel(won->chapter, won->level))
        return UIUtils::ShowError(TextOf("SYSTEM_TIPS_1008"));
    if (story.infos.used_stamina < won->stamina)
        return StoryBattleSceneCanvasUI::Instance()->storyPowerUI->Open("SYSTEM_TIPS_976");
    story.SendSweep(won->chapter, won->level);
    // The next level costs what is left then.
    for (const Widget<Button>& button : {button_sweep, button_next})
        LockUntilAnswer(button, {S2C_MESSAGE_TYPE::STORY_PASS_LEVEL});
}

// ---- too little stamina

void StoryPowerTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(button_close, Bind<&StoryPowerTipsUI::Close>(this));
}

void StoryPowerTipsUI::Open(std::string_view why) {
    Object().SetActive(true);
    tips_text->SetValue(TextOf(why));
    power_num->SetValue(Concat(StoryDBManager::Instance().infos.used_stamina));
}

// ---- between two levels

void StoryVeil::Close(const Callback<void()>& then) {
    Object().SetActive(true);
    Object().GetOrAdd<engine::Area>().SetOpacity(0);
    FadeTo(1, then);
}

void StoryVeil::Part() {
    if (Object().Active()) FadeTo(0, [this] { Object().SetActive(false); });
}

// Fades the veil in or out. It blocks touches as long as it's visible.
void StoryVeil::FadeTo(float opacity, const Callback<void()>& then) {
    constexpr float seconds = 0.5f;
    Object().GetOrAdd<engine::Backdrop>().SetBlocksTouches(opacity > 0);
    auto& area = Object().GetOrAdd<engine::Area>();
    engine::StopTweensOf(area);
    engine::PlayTween(engine::FadeTo(area, opacity, seconds).WhenDone(then));
}

void StoryBattleSceneCanvasUI::OpenNextLevel(int32_t won_level) {
    bg_animation->Close([screen = storyNextLevelUI, won_level] { screen->Open(won_level); });
}

}  // namespace game
