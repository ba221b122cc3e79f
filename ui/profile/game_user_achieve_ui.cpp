#include "ui/profile/game_user_achieve_ui.h"

#include <algorithm>
#include <utility>

#include "app/services/red_dot_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/honours.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(GameUserAchieveItem, disc, achieve_icon, noGetTagMask, lvText, rankAry, infoButton);
FIELDS(GameUserSelfAchieveItem, lvText, rankAry, desc, bar, curNum, jifenText, timeText, rewards, getButton);
FIELDS(GameUserAchievePopUI, titleText, achieveItems, wear_button, closeButton);
FIELDS(GameUserAchieveUI, points_text, achieveAdapter, closeButton, achievePopUI);
FIELDS(GameUserAchieveRewardItem, lvText, weidacheng, getend, getButton);
FIELDS(GameUserAchieveRewardUI, achieveAdapter, closeButton);

// ---- one

void GameUserAchieveItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(infoButton, [this] {
        if (model_.s_id == Store<UserCurrentDBVO>().session_id) EVENT_DEFINE::SHOW_SELF_ACHIEVE.Raise(model_);
    });
}

void GameUserAchieveItem::SetData(const AchieveListItemModel& model) {
    model_ = model;
    const engine::Color color =
        model.isGet ? QualityColors::GetHeroColorByIndex(model.level - 1) : engine::look::note;
    disc->SetTint(color);
    const std::string& icon = FieldOf(model.Trophy(), &TrophyConfigVO::icon);
    SetAddressableRawImage(achieve_icon, icon, {icon.substr(icon.rfind('/') + 1), color});
    lvText->SetValue(model.Name());
    noGetTagMask.SetActive(!model.isGet);
    for (size_t tier = 0; tier < rankAry.size(); ++tier)
        rankAry[tier].SetActive(std::cmp_equal(tier + 1, model.isGet ? model.level : 1));
    RedDotManager::ShowRedDot(Object(), model.isredpoint, {-12, -4});
}

// ---- its tiers

void GameUserSelfAchieveItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(getButton, [this] {
        Server::Send(C2S_MESSAGE_TYPE::RECEIVE_ACHIEVEMENT_HONOR_REWARDS,
                     {.honor_id = honor_id_, .level = index_ + 1});
        LockUntilAnswer(getButton, {S2C_MESSAGE_TYPE::RECEIVE_ACHIEVEMENT_HONOR_REWARDS});
    });
}

bool GameUserSelfAchieveItem::SetData(int32_t index, const AchieveListItemModel& model) {
    honor_id_ = model.honor_id;
    index_ = index;
    const TrophyConfigVO* trophy = model.Trophy();
    const auto place = static_cast<size_t>(index);
    const std::vector<int32_t>& targets = FieldOf(trophy, &TrophyConfigVO::trophy_value);
    // Rows without a tier stay hidden, as some trophies have fewer.
    Object().SetActive(place < targets.size());
    if (place >= targets.size()) return false;
    const int32_t target = targets[place];
    constexpr float pale = 0.6f;
    engine::Area::Of(Object())->SetOpacity(model.count < target ? pale : 1);
    lvText->SetValue(model.Name());
    for (size_t mark = 0; mark < rankAry.size(); ++mark) rankAry[mark].SetActive(mark == place);
    desc->SetValue(TextOf(trophy->desc, {std::to_string(target)}));
    curNum->SetValue(engine::Concat('(', model.count, '/', target, ')'));
    bar->SetValue(std::min(static_cast<float>(model.count) / static_cast<float>(std::max(target, 1)), 1.0f));
    const std::vector<int32_t>& points = trophy->achievement_exp;
    jifenText->SetValue(place < points.size() ? std::to_string(points[place]) : "");
    const int32_t tier = index + 1;
    const int64_t* time = model.get_honor_time.Find(tier);
    timeText->SetValue(time ? GameUtils::GetDateText(*time, '-') + TextOf("SYSTEM_TIPS_7") : "");
    const TrophyCaseVO* reward = PlayerConfigManager::Instance().GetTrophyCaseByLevel(model.honor_id, tier);
    const std::vector<ItemAnyInfo> items =
        reward ? RewardLists::GetAnyInfoList(reward->resource, reward->item_reward)
               : std::vector<ItemAnyInfo>();
    for (size_t i = 0; i < rewards.size(); ++i) {
        rewards[i].SetActive(i < items.size());
        if (i < items.size()) rewards[i]->SetData(items[i]);
        rewards[i]->ShowName(false);
    }
    const bool can_take = model.CanTake(tier);
    getButton.SetActive(can_take);
    return can_take;
}

void GameUserAchievePopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(closeButton, Bind<&GameUserAchievePopUI::Close>(this));
    Listen(wear_button, [this] {
        constexpr int32_t trophy = 1;  // a type
        Question::AskOnce(*this, C2S_MESSAGE_TYPE::SETTING_DECORATION, {.type = trophy, .id = honor_id},
                          S2C_MESSAGE_TYPE::SETTING_DECORATION,
                          [] { UIUtils::ShowTip("PROFILE_TROPHY_WORN"); });
        Close();
    });
}

void GameUserAchievePopUI::Open(const AchieveListItemModel& model) {
    honor_id = model.honor_id;
    Object().SetActive(true);
    titleText->SetValue(model.Name());
    wear_button.SetActive(model.isGet);
    for (size_t tier = 0; tier < achieveItems.size(); ++tier)
        achieveItems[tier]->SetData(static_cast<int32_t>(tier), model);
}

// ---- all

void GameUserAchieveUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(closeButton, Bind<&GameUserAchieveUI::Close>(this));
    Listen(EVENT_DEFINE::SHOW_SELF_ACHIEVE, Bind<&GameUserAchievePopUI::Open>(achievePopUI.Get()));
    Listen(S2C_MESSAGE_TYPE::RECEIVE_ACHIEVEMENT_HONOR_REWARDS, Bind<&GameUserAchieveUI::TakeReward>(this));
    Listen(S2C_MESSAGE_TYPE::HONOR_LEVEL_UP_SYNC, Bind<&GameUserAchieveUI::Ask>(this));
}

void GameUserAchieveUI::Open(int32_t player) {
    session_id_ = player;
    honours_ = {};
    Object().SetActive(true);
    achievePopUI.SetActive(false);
    points_text->SetValue("");
    achieveAdapter.SetActive(false);  // until it's known which of them he has
    Ask();
}

void GameUserAchieveUI::Ask() {
    trophies_.Ask(*this, C2S_MESSAGE_TYPE::BATTLE_HONOR, {.session_id = session_id_},
                  S2C_MESSAGE_TYPE::BATTLE_HONOR, Bind<&GameUserAchieveUI::Take>(this));
}

void GameUserAchieveUI::Take(const S2C_HonorInfos& honours) {
    honours_ = honours;
    achieveAdapter.SetActive(true);
    Show();
}

void GameUserAchieveUI::TakeReward(const S2C_HonorInfo& changed) {
    const auto info = std::ranges::find(honours_.honors, changed.honor_id, &S2C_HonorInfo::honor_id);
    if (info == honours_.honors.end()) return;
    *info = changed;
    Show();
}

void GameUserAchieveUI::Show() {
    points_text->SetValue(TextOf("PROFILE_POINTS", {GameUtils::GetFullValue(honours_.honor_exp)}));
    const std::vector<AchieveListItemModel> models = AchievementsOf(honours_, session_id_);
    FillLater(achieveAdapter, [list = achieveAdapter, models] { list->SetData(models); });
    if (!achievePopUI.Active()) return;
    const auto shown = std::ranges::find(models, achievePopUI->honor_id, &AchieveListItemModel::honor_id);
    if (shown != models.end()) achievePopUI->Open(*shown);
}

// ---- for all of them together

void GameUserAchieveRewardItem::SetData(const AchieveRewardItemModel& model) {
    lvText->SetValue(TextOf("LEVEL_SHORT", {std::to_string(model.level)}));
    weidacheng.SetActive(model.state == AchieveRewardItemModel::unreached);
    getend.SetActive(model.state == AchieveRewardItemModel::claimed);
    getButton.SetActive(model.state == AchieveRewardItemModel::claimable);
}

void GameUserAchieveRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(closeButton, Bind<&GameUserAchieveRewardUI::Close>(this));
}

void GameUserAchieveRewardUI::Open(const std::vector<int32_t>& levels, int32_t level) {
    Object().SetActive(true);
    std::vector<AchieveRewardItemModel> rows;
    for (const int32_t one : levels)
        rows.push_back(
            {one, one <= level ? AchieveRewardItemModel::claimable : AchieveRewardItemModel::unreached});
    FillLater(achieveAdapter, [list = achieveAdapter, rows] { list->SetData(rows); });
}

}  // namespace game
