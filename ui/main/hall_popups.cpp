#include "ui/main/hall_popups.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/templates/picture_loader.h"

namespace game {

FIELDS(AchievementTipUI, icon, name_text, desc_text, btn_close);
FIELDS(AdvertiseTipUI, cost_item, btn_confirm, btn_cancel, btn_close);
FIELDS(AppStoreCommentPopUI, In(tap_gob, tap_des, btn_tap_jump, btn_tap_close),
       In(ios_jump_gob, jump_reward_template, btn_ios_jump, btn_ios_jump_close),
       In(ios_reward_gob, reward_template, btn_ios_get, btn_ios_reward_close));
FIELDS(FirstChargeUI, go_to_button, close_button);

// ---- something reached, something to pay

void AchievementTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&AchievementTipUI::Close>(this));
}

void AchievementTipUI::Open(int32_t achievement_id) {
    const TrophyConfigVO* trophy = PlayerConfigManager::Instance().GetTrophyById(achievement_id);
    if (!trophy) return;
    Object().SetActive(true);
    ShowAsset(icon, trophy->icon);
    name_text->SetValue(TextOf(trophy->name));
    desc_text->SetValue(TextOf(trophy->desc, {std::to_string(ItemAt(trophy->trophy_value, 0))}));
}

void AdvertiseTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_confirm, Bind<&AdvertiseTipUI::ConfirmClick>(this));
    Listen(btn_cancel, Bind<&AdvertiseTipUI::CancelClick>(this));
    Listen(btn_close, Bind<&AdvertiseTipUI::CancelClick>(this));
}

void AdvertiseTipUI::ShowTipUI(const ResourceCountVO& cost, const Action& confirm, const Action& cancel) {
    Object().SetActive(true);
    confirm_cb_ = confirm;
    cancel_cb_ = cancel;
    cost_item->SetCostDataWithOut(cost, false);
}

void AdvertiseTipUI::Answer(const Action& action) {
    const Action answer = action;  // a copy, as it may open this question anew
    Object().SetActive(false);
    if (answer) answer();
}

// ---- ratings

void AppStoreCommentPopUI::OnShow() {
    BasicUIScreen::OnShow();
    // This build belongs to no store that could be opened.
    for (const auto& button :
         {btn_tap_jump, btn_tap_close, btn_ios_jump, btn_ios_jump_close, btn_ios_reward_close})
        Listen(button, Bind<&AppStoreCommentPopUI::OnClose>(this));
}

void AppStoreCommentPopUI::ShowPanel(const Widget<SceneObject>& panel) {
    for (const auto& other : {tap_gob, ios_jump_gob, ios_reward_gob}) other.SetActive(other == panel);
    Object().SetActive(true);
}

void AppStoreCommentPopUI::OpenTap(AppCommentType type) {
    static constexpr struct {
        AppCommentType type;
        std::string_view text;
        std::array<bool DataStateManager::*, 2> reasons = {};  // flags that this text answers
    } rows[] = {
        {AppCommentType::PASS1_10, "SYSTEM_TIPS_883", {&DataStateManager::isAppStoreComment_GvePassLevel}},
        {AppCommentType::PVPLEVEL6,
         "SYSTEM_TIPS_884",
         {&DataStateManager::isAppStoreComment_PvpWin, &DataStateManager::isAppStoreComment_PvpLevelUp}},
        {AppCommentType::PETPASS,
         "SYSTEM_TIPS_885",
         {&DataStateManager::isAppStoreComment_GvePassLevel_PET900024}},
        {AppCommentType::GACHA_CARD10_2, "SYSTEM_TIPS_886"},
        {AppCommentType::HEROACCESSORIES, "SYSTEM_TIPS_887"},
        {AppCommentType::ACHIEVE500, "SYSTEM_TIPS_888"},
    };
    ShowPanel(tap_gob);
    DataStateManager& states = DataStateManager::Instance();
    const auto row =
        std::find_if(std::begin(rows), std::end(rows), [&](const auto& row) { return row.type == type; });
    tap_des->SetValue(row == std::end(rows) ? std::string() : TextOf(row->text));
    if (row != std::end(rows)) {
        for (bool DataStateManager::*reason : row->reasons) {
            if (reason) states.*reason = false;
        }
    }
    states.SetAppStoreCommentPop();
}

void AppStoreCommentPopUI::OpenIOS_Jump() {
    ShowPanel(ios_jump_gob);
    jump_rewards_.Show(jump_reward_template, jump_rewardList, &RewardItem::SetData);
    DataStateManager::Instance().SetAppStoreCommentPop();
}

void AppStoreCommentPopUI::OpenIOS_GetReward() {
    ShowPanel(ios_reward_gob);
    rewards_.Show(reward_template, rewardList, &RewardItem::SetData);
}

// ---- the first purchase

void GameStateFirstCharge::DelayEnter(FirstChargeUI& screen) {
    screen.Open();
    Listen(screen.close_button, [this] { self.SetState("GAME_STATE_MAIN"); });
    Listen(screen.go_to_button, [this] { self.SetState("GAME_STATE_SHOP"); });
    TellGuides();
}

}  // namespace game
