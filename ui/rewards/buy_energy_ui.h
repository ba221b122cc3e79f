#pragma once

#include <cstdint>
#include <string_view>

#include "config/records/shared.h"
#include "ui/base/message_dialogs.h"
#include "ui/rewards/currency_item.h"

namespace game {

// Sells a pack of energy, or of stamina for the story. The caller sends the request.
class BuyEnergyUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    using Action = Callback<void()>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens the screen in any scene, and sends the request when the player buys.
    static void Offer(bool is_energy);
    // Calls `action` when the player buys. Does nothing if the tables have no such pack.
    void Open(bool is_energy, const Action& action);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button, buy_button;
    Widget<CurrencyItem> has_resource;
    Widget<Picture> powerIcon;
    Widget<Text> buy_power_name_text, buy_power_num_text;
    Widget<Text> full_text;  // energy comes back by itself
    Widget<CurrencyItem> cost_item;
    Widget<Text> buy_power_count_text;  // of what can still be bought today
    Widget<MainConfirmUI> confirmUI;

  private:
    // The item that is sold, and how much of it the player has.
    struct Pack {
        int32_t item = 0, size = 0;
        ResourceCountVO price;
        int32_t allowed = 0, bought = 0;  // times a day
        int32_t next_noble_level = -1;    // with which he may buy more often
        int32_t owned = 0, most = 0;
        std::string_view closed_tip, full_tip, overflow_question;
    };
    static Pack Energy();
    static Pack StoryStamina();
    Pack ThisPack() const { return is_energy_ ? Energy() : StoryStamina(); }

    void RefreshUI();
    void OnBuy();
    bool CanBuy(const Pack& pack) const;
    void LocalBuy();

    Action ok_callback_;
    bool is_energy_ = true;
};

}  // namespace game
