#pragma once

#include <cstdint>
#include <string>

#include "ui/base/basic_ui_screen.h"
#include "ui/heroes/hero_face.h"
#include "ui/heroes/skins/hero_video_pop_ui.h"

namespace game {

using BattleBuyFirstChargeItem = HeroFace;

// A hero for those who pay for the first time. He joins the battle at once, and costs less in the first days
// of an account.
class BattleBuyFirstChargeUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    static bool IsOnOffer();
    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<HeroFace> first_charge_reward_item;
    Widget<PlayHeroVideo> playHeroVideo;  // shows what the hero can do, if there is a film of him
    Widget<Text> keeps_text;              // what remains of him after the battle
    Widget<Button> btn_buy;
    Widget<Text> priceItem;
    // Seen in the first days of an account, when the hero costs less.
    Widget<SceneObject> gob_down_time, gob_pay_half;
    Widget<Text> txt_down_time, txt_pay_half_name, txt_pay_name;

  private:
    void ShowPrice();
    void Buy() const;

    int64_t end_time_ = 0;  // ms, of the lower price
    bool is_down_time_ = false;
};

// The button of the offer, which also opens by itself once for each player.
class FirstChargeButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Button> btn_open_buy_first_charge;

  private:
    static void OpenFirstCharge();
    static void BuySuccess();
};

}  // namespace game
