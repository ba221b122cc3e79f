#include "ui/rewards/buy_energy_ui.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/reward_look.h"
#include "app/text/text_of.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/assets/placeholder.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/gve.h"
#include "net/messages/items.h"
#include "net/messages/story.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/rewards/resources_cost_tip_ui.h"
#include "ui/rewards/reward_events.h"

namespace game {

FIELDS(BuyEnergyUI, close_button, has_resource, powerIcon, buy_power_name_text, buy_power_num_text, full_text,
       cost_item, buy_power_count_text, buy_button, confirmUI);

namespace {

constexpr auto premium = static_cast<int32_t>(UserResourcesType::gou_yu);

ResourceCountVO FirstOf(const tolvi::Rows<ResourceCountVO>& prices) {
    const ResourceCountVO* first = RowAt(prices, 0);
    return first ? *first : ResourceCountVO();
}

}  // namespace

BuyEnergyUI::Pack BuyEnergyUI::Energy() {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const EnergyAndLimits& energy = Store<EnergyAndLimits>();
    return {.item = player.energy_id,
            .size = player.energy_buy_num,
            .price = FirstOf(player.energy_cost),
            .allowed = energy.GetBuyEnergyMaxCount(),
            .bought = energy.GetBuyEnergyCurrentCount(),
            .next_noble_level = energy.GetNoblelevelByBuyEnergyCountUp(),
            .owned = Store<CampaignProgress>().gveLevelInfo.energy,
            .most = energy.GetTopMaxEnergy(),
            .closed_tip = "SYSTEM_TIPS_981",
            .full_tip = "SYSTEM_TIPS_1018",
            .overflow_question = "SYSTEM_TIPS_987"};
}

BuyEnergyUI::Pack BuyEnergyUI::StoryStamina() {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const StoryDBManager& story = StoryDBManager::Instance();
    return {.item = player.story_stamina_id,
            .size = player.story_stamina_buy_num,
            .price = FirstOf(player.story_stamina_cost),
            .allowed = story.GetBuyStaminaMaxCount(),
            .bought = story.GetBuyStaminaCurrentCount(),
            .next_noble_level = story.GetNoblelevelByBuyStaminaCountUp(),
            .owned = story.infos.used_stamina,
            .most = story.GetTopMaxStamina(),
            .closed_tip = "SYSTEM_TIPS_1002",
            .full_tip = "SYSTEM_TIPS_1019",
            .overflow_question = "SYSTEM_TIPS_1020"};
}

void BuyEnergyUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(confirmUI);
    Listen(close_button, Bind<&BuyEnergyUI::Close>(this));
    Listen(buy_button, Bind<&BuyEnergyUI::OnBuy>(this));
    Listen(EVENT_DEFINE::RESOURCES_TIPUI_CLOSE, Bind<&BuyEnergyUI::RefreshUI>(this));
    // The stores hear these messages first, so their data is new when these functions are called.
    Listen(S2C_MESSAGE_TYPE::GVE_INFO, Bind<&BuyEnergyUI::RefreshUI>(this));
    Listen(S2C_MESSAGE_TYPE::STORY_INFO, Bind<&BuyEnergyUI::RefreshUI>(this));
}

void BuyEnergyUI::Offer(bool is_energy) {
    // Asks how many packs are left today, as the stored number may be that of another day.
    Server::Send(is_energy ? C2S_MESSAGE_TYPE::GVE_INFO : C2S_MESSAGE_TYPE::STORY_INFO);
    HallScreens::OpenAnywhere<BuyEnergyUI>([is_energy](BuyEnergyUI& screen) {
        screen.Open(is_energy, [is_energy] {
            const EnergyAndLimits& energy = Store<EnergyAndLimits>();
            is_energy ? energy.SendBuyEnergy() : energy.SendBuyStoryStamina();
        });
    });
}

void BuyEnergyUI::Open(bool is_energy, const Action& action) {
    is_energy_ = is_energy;
    ok_callback_ = action;
    const Pack pack = ThisPack();
    if (pack.price.count < 1 || !ItemConfigManager::Instance().GetItemInfoByID(pack.item)) return;
    Object().SetActive(true);
    RefreshUI();
}

void BuyEnergyUI::RefreshUI() {
    const Pack pack = ThisPack();
    const ItemInfo* item = ItemConfigManager::Instance().GetItemInfoByID(pack.item);
    has_resource->SetHasData(premium, false);
    const std::string& icon = FieldOf(item, &ItemInfo::icon);
    SetAddressableRawImage(powerIcon, icon, {engine::IconNamedIn(icon), engine::look::good});
    buy_power_name_text->SetValue(TextOf(FieldOf(item, &ItemInfo::item_name)));
    buy_power_num_text->SetValue(std::to_string(pack.size));
    full_text.SetActive(is_energy_);
    full_text->SetValue(TextOf("SYSTEM_TIPS_1017"));
    cost_item->SetCostDataWithOut(pack.price, false);
    buy_power_count_text.SetActive(pack.allowed != 0);
    buy_power_count_text->SetValue(
        TextOf("ENERGY_LEFT", {std::to_string(std::max(pack.allowed - pack.bought, 0))}));
}

bool BuyEnergyUI::CanBuy(const Pack& pack) const {
    // In battles a message that disappears by itself wouldn't be seen, so a dialog opens.
    const bool is_in_hall = MainSceneCanvasUI::Instance();
    const auto refuse = [&](const std::string& text) {
        is_in_hall ? UIUtils::ShowTip(text) : UIUtils::ShowError(text);
        return false;
    };
    if (pack.allowed == 0) return refuse(TextOf(pack.closed_tip));
    if (pack.bought >= pack.allowed) {
        return refuse(pack.next_noble_level == -1
                          ? TextOf("SYSTEM_TIPS_986")
                          : TextOf("SYSTEM_TIPS_985", {std::to_string(pack.next_noble_level)}));
    }
    // Of other resources the server tells when there are too few.
    if (pack.price.type != premium) return true;
    if (Store<Backpack>().GetResourceNum(pack.price.type) >= pack.price.count) return true;
    if (!is_in_hall) {
        return refuse(
            TextOf("RESOURCE_SHORT", {RewardLook::GetName(ItemAnyInfo::OfResource(pack.price.type, 0))}));
    }
    ResourcesCostTipUI::ShowEnoughTips();
    return false;
}

void BuyEnergyUI::OnBuy() {
    const Pack pack = ThisPack();
    if (!CanBuy(pack)) return;
    if (pack.owned >= pack.most) return UIUtils::ShowError(TextOf(pack.full_tip));
    if (pack.owned + pack.size < pack.most) return LocalBuy();
    confirmUI->ShowConfirm(TextOf(pack.overflow_question), Bind<&BuyEnergyUI::LocalBuy>(this),
                           TextOf("SYSTEM_TIPS_1"));
}

void BuyEnergyUI::LocalBuy() {
    if (const Action buy = ok_callback_) buy();
    // For who opens it again before he has got this one.
    LockUntilAnswer(buy_button, {is_energy_ ? S2C_MESSAGE_TYPE::BUY_ENERGY_HOT.id
                                            : S2C_MESSAGE_TYPE::BUY_STORY_STAMINA.id});
    Close();
}

}  // namespace game
