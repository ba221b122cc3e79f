#include "ui/players/like_cost_confirm_ui.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/store.h"
#include "app/text/labels.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(LikeCostConfirmUI, own_item, cost_item, cancle_button, ok_button);

void LikeCostConfirmUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(ok_button, Bind<&LikeCostConfirmUI::OnOk>(this));
    Listen(cancle_button, Bind<&LikeCostConfirmUI::Close>(this));
}

void LikeCostConfirmUI::Open(const ResourceCountVO& cost, const Action& ok) {
    cost_data_ = cost;
    ok_cb_ = ok;
    Object().SetActive(true);
    own_item->SetHasData(cost.type);
    cost_item->SetCostDataWithOut(cost, false);
}

void LikeCostConfirmUI::OnOk() {
    if (Store<Backpack>().GetResourceNum(cost_data_.type) < cost_data_.count) {
        return UIUtils::ShowTip(Labels::GetReourcesName(cost_data_.type) + TextOf("SYSTEM_TIPS_166"));
    }
    Close();
    ok_cb_();
}

}  // namespace game
