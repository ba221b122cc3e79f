#pragma once

#include <cstdint>
#include <string>

#include "app/states/turning_page.h"
#include "base/event.h"
#include "base/ordered_map.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"
#include "ui/payment/noble_ui.h"
#include "ui/payment/recharge_track.h"
#include "ui/rewards/currency_item.h"
#include "ui/scripts/hosted_state.h"

namespace game {

struct InvestShopVO;
struct S2C_RechargeRewardInfo;

namespace EVENT_DEFINE {
EVENT(NOBLE_SHOW_NEXT_PREVIEW)  // shows what the next noble level brings
EVENT(REFRESH_VIP_DOUBLE_MARK)  // scripts have changed what the month card brings
EVENT(VIP_SHOP_ONDISABLE)
}  // namespace EVENT_DEFINE

// A pack of the premium currency.
class VipShopItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        const InvestShopVO* pack = nullptr;
        bool is_frist_charge = false;
        int place = 0;  // among all packs, the smallest first
    };
    void SetData(const Shown& shown);

    Widget<SceneObject> more_gob, most_gob;  // a larger pile
    Widget<Text> name_text, diamond_count_text;
    Widget<SceneObject> diamond_obj;             // something comes on top
    Widget<SceneObject> month_card_diamond_obj;  // the month card brings twice as much
    Widget<Text> buy_tip_text, cost_text;
    Widget<Button> buy_button;

  private:
    void RefreshDoubleMark();
    void BuyOnClick();

    Shown shown_;
    int32_t extra_ = 0;
};

struct VipShopGridAdapter : GridOf<VipShopItem::Shown, VipShopItem> {};

// The packs, and the player's progress to the next noble level.
class VipShopBuyUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // How often the player has bought each pack; null until the server has told, when none is said to be
    // doubled.
    void SetData(const tolvi::OrderedMap<std::string, int32_t>* charge_dict);

    Widget<VipShopNoblePanel> noblePanel;
    Widget<Button> btn_preview;
    Widget<VipShopGridAdapter> vip_shop_items;
    Widget<Button> skins_button, crowns_button, stamina_button;  // to what the currency buys

  private:
    void UpdateInfo();
    void OnPreviewNoble() { EVENT_DEFINE::NOBLE_SHOW_NEXT_PREVIEW.Raise(); }
};

// The shop for the premium currency, with a page about the noble levels.
class VipShopUI : public BasicUIScreen {
  public:
    enum E_PAGE { SHOP, NOBLE };

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open() { Object().SetActive(true); }
    void ShowPage(E_PAGE page);
    // Over where the player is, who goes on there afterwards.
    static void OpenHere();

    Widget<Button> btn_close;  // the shop's state listens to it
    Widget<Button> help_button, shop_button, noble_button;
    Widget<CurrencyItem> has_resource;  // the currency that the packs bring
    Widget<VipShopBuyUI> vipShopBuyUI;
    Widget<NoblePrivilegeUI> noblePrivilegeUI;
    Widget<NobleScoreSystemUI> nobleScoreSystemUI;
    Widget<NobleWelfareUI> nobleWelfareUI;
    Widget<RechargeTrack> rechargeTrack;  // for scripts

  private:
    void OnNobleClick() { ShowPage(NOBLE); }
    void HelpBtnClick();
    void ShowNobleScoreSystem() { nobleScoreSystemUI->Open(); }
    void ShowNobleWelfare() { nobleWelfareUI->Open(); }
    void UpdateInfo();
    void GetedRewardInfo(const S2C_RechargeRewardInfo& info);
};

// The argument is called when the player leaves the shop; there may be none.
class GameStateShop : public ScreenState<VipShopUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void DelayEnter(VipShopUI& shop) override;
    void Exit() override;

  private:
    void Close() { BackToChoice(); }

    Callback<void()> action_;
};

// The shop of the scripts, which sells everything. Without scripts, VipShopUI opens, on the page that the
// argument names.
class GameStateMainShop : public ScriptedState<VipShopUI>, public TurningPage {
  public:
    using ScriptedState::ScriptedState;
    void TurnTo(int32_t page) override;

  protected:
    void Init() override { Begin(VipShopUI::SHOP); }
    void InitWith(const tolvi::StateData& data) override { Begin(PageOf(data.Get<int32_t>(0))); }
    void Enter() override;
    void DelayEnter(VipShopUI& shop) override;
    void Back() override;

  private:
    static VipShopUI::E_PAGE PageOf(int32_t page) {
        return page == VipShopUI::NOBLE ? VipShopUI::NOBLE : VipShopUI::SHOP;
    }
    void Begin(VipShopUI::E_PAGE page);

    VipShopUI::E_PAGE page_ = VipShopUI::SHOP;
    std::string way_back_;  // a state
};

}  // namespace game
