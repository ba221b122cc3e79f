#include "ui/base/text_dialog.h"

#include <algorithm>

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/item_any_info.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/records/shared.h"
#include "engine/templates/fields.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"
#include "ui/rewards/resources_cost_tip_ui.h"

namespace game {

FIELDS(TextDialog, title_text, text_input, In(cost_gob, cost_template), close_button, ok_button);

void TextDialog::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(text_input, Bind<&TextDialog::Follow>(this));
    Listen(close_button, Bind<&TextDialog::Close>(this));
    Listen(ok_button, Bind<&TextDialog::Confirm>(this));
}

void TextDialog::Open(const TextRequest& request, const Send& send) {
    OpenToAsk(request, [send](TextDialog& dialog, const std::string& text) {
        dialog.Close();
        if (send) send(text);
    });
}

void TextDialog::OpenToAsk(const TextRequest& request, const Ask& ask) {
    Close();
    question_.Forget();  // it may still wait for the answer to another text
    request_ = request;
    ask_ = ask;
    Object().SetActive(true);
    title_text->SetValue(request.title);
    text_input->SetLimit(request.limit);
    text_input->SetValueSilently(request.text);
    text_input->Focus();
    cost_gob.SetActive(!request.costs.empty());
    costs_.Show(cost_template, request.costs, [](CurrencyItem& item, const TextRequest::Cost& cost) {
        item.SetCostDataWithOut(cost.type, cost.count, true);
    });
    Follow(request.text);
}

void TextDialog::Close() {
    Object().SetActive(false);
}

std::string TextDialog::Typed() const {
    std::string text = text_input->Value();
    if (request_.empty_tip.empty()) std::erase(text, ' ');
    return text;
}

void TextDialog::Follow(const std::string&) {
    ok_button->SetInteractable(!request_.empty_tip.empty() || !Typed().empty());
}

void TextDialog::Confirm() {
    const std::string text = Typed();
    if (text.empty()) return UIUtils::ShowTip(request_.empty_tip);
    if (tolvi::StringData::Instance().CheckHasBadWord(text)) {
        // In a text the player mends the bad words himself; a name is emptied and typed anew.
        if (!request_.empty_tip.empty()) return UIUtils::ShowTip("SYSTEM_TIPS_94");
        const auto clear = [input = text_input] { input->SetValue(""); };
        return UIUtils::ShowError(TextOf("SYSTEM_TIPS_25"), clear, "SYSTEM_TIPS_26");
    }
    const Callback<void()> send_it([this, text] {
        if (const Ask ask = ask_) ask(*this, text);
    });
    const auto missing = std::ranges::find_if(request_.costs, [](const TextRequest::Cost& cost) {
        return cost.type == static_cast<int32_t>(UserResourcesType::brick) &&
               !Store<Backpack>().CurrentResIsEnough(cost.type, cost.count);
    });
    if (missing == request_.costs.end()) return send_it();
    ResourceCountVO cost;
    cost.type = missing->type;
    cost.count = missing->count;
    ResourcesCostTipUI::ShowTips(cost, send_it);
}

}  // namespace game
