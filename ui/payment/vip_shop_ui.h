#pragma once

#include <cstdint>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/payment/noble_ui.h"
#include "ui/rewards/currency_item.h"
#include "ui/scripts/hosted_state.h"

namespace game {

struct InvestShopVO;
struct S2C_RechargeRewardInfo;

// A pack of the premium currency.
class VipShopItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `place` among all packs, the smallest first.
    void SetData(const InvestShopVO& pack, bool is_frist_charge, int place);

    Widget<SceneObject> more_gob, most_gob;  // a larger pile
    Widget<Text> name_text, diamond_count_text;
    Widget<SceneObject> diamond_obj;  // something comes on top
    Widget<Text> buy_tip_text, cost_text;
    Widget<Button> buy_button;

  private:
    std::string shop_id_;
    int32_t pack_id_ = 0;
};

// Sells the premium currency, and tells what else that brings.
class VipShopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }

    Widget<Button> btn_close;  // its state leads back
    Widget<Button> help_button, shop_button, noble_button;
    Widget<CurrencyItem> has_resource;  // what the packs add to
    Widget<SceneObject> shop_gob;
    Widget<VipShopNoblePanel> noblePanel;  // the player's own
    engine::Template<VipShopItem> item_template;
    Widget<NoblePrivilegeUI> noblePrivilegeUI;
    Widget<NobleScoreSystemUI> nobleScoreSystemUI;
    Widget<NobleWelfareUI> nobleWelfareUI;

  private:
    void UpdateInfo();
    void GetedRewardInfo(const S2C_RechargeRewardInfo& info);

    RowPool<VipShopItem> vip_shop_items_;
};

// Asked for with what follows when it's left, or with nothing.
class GameStateShop : public ScreenState<VipShopUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void OnScreen(VipShopUI& shop) override;
    void Exit() override;

  private:
    void Close() { self.SetState("GAME_STATE_MAIN"); }

    Callback<void()> action_;
};

// The shop of the scripts, which sells everything. Without them it's the one above.
class GameStateMainShop : public ScriptedState<VipShopUI> {
  public:
    using ScriptedState::ScriptedState;

  protected:
    void Enter() override;
    void OnScreen(VipShopUI& shop) override;
    void Back() override;
};

}  // namespace game
