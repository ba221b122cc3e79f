#pragma once

#include <array>
#include <cstdint>

#include "ui/base/message_dialogs.h"
#include "ui/battle_pass/hero_choice.h"
#include "ui/battle_pass/pass_shop.h"
#include "ui/battle_pass/reward_row.h"
#include "ui/tips/help_tip_ui.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

// The battle pass uses common screens for its rules, its questions and the contents of boxes.
using BattlePassRuleUI = HelpTipUI;
using BattlePassBuyTipsUI = MainConfirmUI;
using BattlePassBoxTipUI = ItemInfoTipsUI;

// The season, the player's progress, and the levels that lie before him.
class BattlePassRewardUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> hero_gob;      // the showcase
    Widget<Picture> showcase_picture;  // the same, for a reward that is no hero
    Widget<Text> hero_name, hero_title;
    Widget<Button> btn_showcase;
    Widget<Text> season_title, season_text, season_days;
    Widget<Text> gold_crown_text, today_text;
    Widget<Button> btn_gold_crown_tip, btn_buy_gold_crown, btn_rule;
    Widget<Button> btn_receive_all;
    Widget<SceneObject> waiting_gob;
    Widget<Text> waiting_text;  // how many rewards
    Widget<Text> senior_note;
    std::array<Widget<RewardItem>, 3> highlights;
    Widget<Text> left_text;  // how many more lie on the way
    Widget<Button> btn_senior;
    Widget<PassPrice> senior_price;
    Widget<Text> track_note;  // whether the lower row is open
    Widget<SceneObject> way_root;
    Widget<BattlePassShopUI> battlePassShopUI;
    Widget<BattlePassGoldCrownTipUI> goldCrownTipUI;
    Widget<BattlePassSelectHeroUI> selectHeroUI;

  private:
    void MakeWay();
    void SetData();
    void ShowShowcase();
    void ShowSeason();
    void ShowSenior();
    void UpdateData();
    void UpdateBattlePass();
    void FillWay();

    void ReceiveAll();
    void OpenBuyTips_GoldCrown();
    void BuyGoldCrown();
    void OpenGoldCrownTip();
    void OpenBattlePassShop() { battlePassShopUI->Open(); }
    void OpenBattlePassRule();
    void OpenSelectHeroUI() { selectHeroUI->Open(); }
    void OpenBoxUI(const ItemAnyInfo& reward);
    void ShowBoxInfo();

    Widget<BattlePassRewardBasicListAdapter> way_;
};

}  // namespace game
