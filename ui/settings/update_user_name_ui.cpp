#include "ui/settings/update_user_name_ui.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "engine/templates/fields.h"
#include "net/messages/account.h"
#include "net/messages/profile.h"
#include "net/messages/shared_records.h"
#include "ui/base/ui_utils.h"
#include "ui/rewards/resources_cost_tip_ui.h"

namespace game {

FIELDS(UpdateUserNameUI, user_name, need_diamond, need_item, has_diamond, has_item, btn_update_name,
       btn_close);

void UpdateUserNameUI::OnShow() {
    constexpr int longest = 14;  // UTF-16 units
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&UpdateUserNameUI::Close>(this));
    Listen(btn_update_name, Bind<&UpdateUserNameUI::UpdateName>(this));
    Listen(S2C_MESSAGE_TYPE::UPDATE_USER_NAME_ERROR, &UIUtils::ShowRefusal);
    Listen(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, Bind<&UpdateUserNameUI::UpdateUserInfo>(this));
    user_name->SetLimit(longest);
}

void UpdateUserNameUI::Open() {
    Object().SetActive(true);
    user_name->SetValue("");
    user_name->Focus();
    wanted_.clear();
    ShowPrice();
}

void UpdateUserNameUI::ShowPrice() {
    constexpr auto price_of_name = static_cast<SYSTEMCONFIG_ID>(10000);
    const SystemVO* price = Setting(price_of_name);
    const bool has_price = price && !price->resource.Empty();
    const bool has_card = price && !price->item_rewards.Empty();
    costResVO = has_price ? price->resource[0] : ResourceCountVO();
    has_item.SetActive(has_card);
    need_item.SetActive(false);
    if (has_card) {
        const ItemRewardConfigVO& card = price->item_rewards[0];
        has_item->SetHasItemData(card.id);
        need_item.SetActive(need_item->SetCostItemData(card, false));
    }
    need_diamond.SetActive(has_price && !need_item.Active());
    has_diamond.SetActive(has_price);
    need_diamond->SetCostDataWithOut(costResVO, false);
    has_diamond->SetHasData(costResVO.type);
}

void UpdateUserNameUI::UpdateName() {
    if (tolvi::StringData::Instance().CheckHasBadWord(user_name->Value())) {
        const auto clear = [input = user_name] { input->SetValue(""); };
        return UIUtils::ShowError(TextOf("SYSTEM_TIPS_25"), clear, "SYSTEM_TIPS_26");
    }
    const bool is_short =
        need_diamond.Active() && !Store<Backpack>().CurrentResIsEnough(costResVO.type, costResVO.count);
    if (is_short) {
        ResourcesCostTipUI::ShowTips(costResVO, Bind<&UpdateUserNameUI::Send>(this));
    } else {
        Send();
    }
}

void UpdateUserNameUI::Send() {
    wanted_ = user_name->Value();
    name_before_ = Store<UserCurrentDBVO>().name;
    Server::Send(C2S_MESSAGE_TYPE::UPDATE_USER_NAME, {.name = wanted_});
    LockUntilAnswer(btn_update_name,
                    {S2C_MESSAGE_TYPE::UPDATE_USER_DATA, S2C_MESSAGE_TYPE::UPDATE_USER_NAME_ERROR});
}

// The message comes for many reasons: only one with another name closes the dialog. That may differ from the
// wanted one, as the server leaves out signs that nobody sees.
void UpdateUserNameUI::UpdateUserInfo(const S2C_UserInfo& player) {
    if (!wanted_.empty() && (player.name == wanted_ || player.name != name_before_)) Close();
}

}  // namespace game
