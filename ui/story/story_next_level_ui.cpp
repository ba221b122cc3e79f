#include "ui/story/story_next_level_ui.h"

#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/text/reward_lists.h"
#include "base/string_data.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"
#include "ui/rewards/buy_energy_ui.h"

namespace game {

using engine::Concat;

FIELDS(StoryNextLevelUI, level_name, reward_icons, next_name, sub_power_num, button_close, button_sweep,
       sweep_power_num, button_next, power_num);
FIELDS(StoryVeil);
FIELDS(StoryBattleSceneCanvasUI, bg_animation, storyNextLevelUI);

namespace {

const StoryLevelInfo* Level(int32_t level) {
    return StoryLevelCampaignConfigManager::Instance().GetLevelInfo(level);
}
std::string NameOf(const StoryLevelInfo* level) {
    return tolvi::StringData::Instance().GetString(FieldOf(level, &StoryLevelInfo::name));
}

}  // namespace

void StoryNextLevelUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(button_sweep, Bind<&StoryNextLevelUI::Sweep>(this));
    Listen(EVENT_DEFINE::STORY_REFRESH_DATA, Bind<&StoryNextLevelUI::ShowStamina>(this));
    Listen(EVENT_DEFINE::STORY_SWEEP_REFRESH_DATA, Bind<&StoryNextLevelUI::ShowStamina>(this));
}

void StoryNextLevelUI::Open(int32_t won_level) {
    curLevel = won_level;
    Object().SetActive(true);
    const StoryLevelInfo* won = Level(won_level);
    const StoryLevelInfo* next = Level(won_level + 1);
    level_name->SetValue(NameOf(won));
    if (won) reward_icons->SetData(won->resource_rewards, won->item_rewards);
    next_name->SetValue(next ? Concat("下一关　", NameOf(next)) : "后面的故事，敬请期待");
    button_next.SetActive(next);
    button_close->SetStyle(next ? Button::Style::Plain : Button::Style::Main);
    power_num.SetActive(next);
    ShowStamina();
}

void StoryNextLevelUI::ShowStamina() {
    const StoryDBManager& story = StoryDBManager::Instance();
    sub_power_num->SetValue(Concat(story.infos.used_stamina, '/', story.GetMaxStamina()));
    const auto show_price = [&](engine::Text& text, const StoryLevelInfo* level) {
        const int32_t price = FieldOf(level, &StoryLevelInfo::stamina);
        text.SetValue(Concat("行动力 ", price));
        text.SetColor(story.infos.used_stamina < price ? engine::look::bad : engine::look::note);
    };
    show_price(*power_num, Level(curLevel + 1));
    show_price(*sweep_power_num, Level(curLevel));
}

void StoryNextLevelUI::OfferStamina() {
    UIUtils::ShowTip("SYSTEM_TIPS_976");
    BuyEnergyUI::Offer(false);
}

void StoryNextLevelUI::Sweep() {
    StoryDBManager& story = StoryDBManager::Instance();
    const StoryLevelInfo* won = Level(curLevel);
    if (!won) return;
    if (story.infos.used_stamina < won->stamina) return OfferStamina();
    story.SendSweep(won->chapter, won->level);
}

void StoryVeil::Close(const Callback<void()>& then) {
    Object().SetActive(true);
    Object().GetOrAdd<engine::Area>().SetOpacity(0);
    FadeTo(1, then);
}

void StoryVeil::Part() {
    if (Object().Active()) FadeTo(0, [this] { Object().SetActive(false); });
}

// Whoever sees the field can touch it.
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
