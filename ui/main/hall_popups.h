#pragma once

#include <cstdint>
#include <vector>

#include "app/states/screen_state.h"
#include "app/stores/player/data_state_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/rewards/currency_item.h"
#include "ui/rewards/reward_item.h"

namespace game {

// Tells that the player has reached an achievement.
class AchievementTipUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t achievement_id);
    void Close() { Object().SetActive(false); }

    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<Button> btn_close;
};

// Asks whether the player wants to pay, or to watch an advert instead.
class AdvertiseTipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    using Action = Callback<void()>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowTipUI(const ResourceCountVO& cost, const Action& confirm, const Action& cancel);
    void ConfirmClick() { Answer(confirm_cb_); }
    void CancelClick() { Answer(cancel_cb_); }

    Widget<CurrencyItem> cost_item;
    Widget<Button> btn_confirm, btn_cancel, btn_close;

  private:
    void Answer(const Action& action);

    Action confirm_cb_, cancel_cb_;
};

// Asks for a rating in a store of games. Nothing opens it, as this build belongs to none.
class AppStoreCommentPopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OpenTap(AppCommentType type);
    void OpenIOS_Jump();
    void OpenIOS_GetReward();
    void OnClose() { Object().SetActive(false); }

    Widget<SceneObject> tap_gob;
    Widget<Text> tap_des;
    Widget<Button> btn_tap_jump, btn_tap_close;
    Widget<SceneObject> ios_jump_gob;
    engine::Template<RewardItem> jump_reward_template;
    Widget<Button> btn_ios_jump, btn_ios_jump_close;
    Widget<SceneObject> ios_reward_gob;
    engine::Template<RewardItem> reward_template;
    Widget<Button> btn_ios_get, btn_ios_reward_close;
    std::vector<ItemAnyInfo> rewardList, jump_rewardList;

  private:
    void ShowPanel(const Widget<SceneObject>& panel);

    RowPool<RewardItem> rewards_, jump_rewards_;
};

// The extra gift for the first purchase.
class FirstChargeUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    // GameStateFirstCharge listens to these.
    Widget<Button> go_to_button, close_button;
};

class GameStateFirstCharge : public ScreenState<FirstChargeUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void DelayEnter(FirstChargeUI& screen) override;
};

}  // namespace game
