#pragma once

#include "engine/core/callback.h"

namespace game {

struct ResourceCountVO;

// A resource is short: the player may pay the rest in the premium currency, or buy some of that.
//
//     if (!cost_item->SetCostData(cost)) ResourcesCostTipUI::ShowTips(cost, Bind<&ShopUI::Buy>(this));
struct ResourcesCostTipUI {
    using Action = engine::Callback<void()>;

    static void ShowTips(const ResourceCountVO& cost, const Action& confirm, const Action& cancel = {});
    // There's too little of that, too.
    static void ShowEnoughTips(const Action& cancel = {});
};

}  // namespace game
