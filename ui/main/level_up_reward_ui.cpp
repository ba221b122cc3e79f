#include "ui/main/level_up_reward_ui.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/main/hall_events.h"

namespace game {

FIELDS(LevelItem, browser, leveltext, noreceived, selectbutton);
FIELDS(LevelUpRewardUI, close_button, levelGridAdapter, title_text, need_text,
       In(locktitle, lockimg, lockText), heroIcons, itemIcons, nothing_text);

namespace {

void Show(const Widget<RewardIcons>& icons, const std::vector<ItemAnyInfo>& rewards) {
    icons.SetActive(!rewards.empty());
    icons->SetListed(rewards);
}

}  // namespace

void LevelItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(selectbutton, [this] { EVENT_DEFINE::LEVELUP_SELECT.Raise(level_); });
}

void LevelItem::SetData(int32_t level) {
    level_ = level;
    leveltext->SetValue(TextOf("LEVEL_SHORT", {std::to_string(level)}));
    noreceived.SetActive(Store<UserCurrentDBVO>().level < level);
    selectbutton->SetStyle(browser->Chosen() == level ? Button::Style::Chosen : Button::Style::Row);
}

void LevelUpRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&LevelUpRewardUI::OnClose>(this));
    Listen(EVENT_DEFINE::LEVELUP_SELECT, Bind<&LevelUpRewardUI::UpdateSelect>(this));
    if (auto* strip = levelGridAdapter ? levelGridAdapter->Object().Get<engine::ListView>() : nullptr) {
        strip->snapped.Add(Bind<&LevelUpRewardUI::PageChange>(this));
        WhenItEnds([this, strip = engine::Ref(*strip)] {
            if (strip) strip->snapped.Remove(Bind<&LevelUpRewardUI::PageChange>(this));
        });
    }
    EVENT_DEFINE::START_OFFLINE_TIME_COUNTDOWN.Raise(false);
    FillLater(levelGridAdapter, Bind<&LevelUpRewardUI::FillStrip>(this));
}

void LevelUpRewardUI::OnHide() {
    BasicUIScreen::OnHide();
    EVENT_DEFINE::START_OFFLINE_TIME_COUNTDOWN.Raise(true);
}

void LevelUpRewardUI::Open() {
    Object().SetActive(true);
    SetReward(Store<UserCurrentDBVO>().level);
}

void LevelUpRewardUI::FillStrip() {
    auto* strip = levelGridAdapter->Object().Get<engine::ListView>();
    // Leaves room above and below, so that the first and the last level can come to the middle, too.
    constexpr float row = 56;
    const float room = (engine::Area::Of(strip->Object())->Size().y - row) / 2;
    strip->padding.top = strip->padding.bottom = room;
    strip->snaps = true;
    std::vector<int32_t> levels(static_cast<size_t>(PlayerConfigManager::Instance().GetUserLevelNum()));
    std::iota(levels.begin(), levels.end(), 1);
    levelGridAdapter->SetData(levels);
    levelGridAdapter->ScrollTo(std::max(chosen_, 1) - 1, engine::centred);
}

void LevelUpRewardUI::UpdateSelect(int32_t level) {
    SetReward(level);
    levelGridAdapter->SmoothScrollTo(chosen_ - 1, 0.2f, engine::centred);
}

void LevelUpRewardUI::DrawRow(int32_t level) {
    const auto* strip = levelGridAdapter ? levelGridAdapter->Object().Get<engine::ListView>() : nullptr;
    if (const SceneObject* row = strip ? strip->RowOf(level - 1) : nullptr)
        row->Get<LevelItem>()->SetData(level);
}

void LevelUpRewardUI::SetReward(int32_t level) {
    const PlayerConfigManager& players = PlayerConfigManager::Instance();
    level = std::min(level, players.GetUserLevelNum());
    const PlayerUserExpConfigVO* row = players.GetUserLevelData(level - 1);
    if (!row) return;
    DrawRow(std::exchange(chosen_, level));
    DrawRow(level);
    title_text->SetValue(TextOf("LEVEL_REWARD_TITLE", {std::to_string(level)}));
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const bool is_reached = player.level >= level;
    int64_t missing = -player.exp;
    for (int32_t below = player.level; below < level; ++below)
        missing += players.GetUserLevelUpNeedEXP(below - 1);
    need_text->SetValue(is_reached
                            ? TextOf("LEVEL_REWARD_REACHED")
                            : TextOf("LEVEL_REWARD_NEED", {std::to_string(std::max<int64_t>(missing, 1))}));

    const std::string name(Store<CampaignProgress>().IsOpenSpecialChannel ? row->channel_open_name
                                                                          : row->open_name);
    locktitle.SetActive(name != "empty" && !name.empty());
    lockText->SetValue(TextOf("SYSTEM_TIPS_539") + TextOf(name));
    lockimg.SetActive(!is_reached);

    std::vector<ItemAnyInfo> rewards = RewardLists::GetAnyInfoList(row->reward, row->item_reward);
    const auto others = std::stable_partition(rewards.begin(), rewards.end(), [](const ItemAnyInfo& info) {
        return info.item_type == ITEM_TYPE::hero;
    });
    std::reverse(rewards.begin(), others);  // the last hero stands first
    nothing_text.SetActive(rewards.empty());
    Show(heroIcons, {rewards.begin(), others});
    Show(itemIcons, {others, rewards.end()});
}

}  // namespace game
