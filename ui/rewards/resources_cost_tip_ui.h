#pragma once

#include "engine/core/callback.h"

namespace game {

struct ResourceCountVO;

// Opens when a resource is short: the player can pay the rest in the premium currency, or buy some of that.
//
//     if (!cost_item->SetCostData(cost)) ResourcesCostTipUI::ShowTips(cost, Bind<&ShopUI::Buy>(this));
struct ResourcesCostTipUI {
    using Action = engine::Callback<void()>;

    static void ShowTips(const ResourceCountVO& cost, const Action& confirm, const Action& cancel = {});
    // Tells that there is too little of the premium currency.
    static void ShowEnoughTips(const Action& cancel = {});
};

}  // namespace game
