#include "ui/battle/hud/currency_lerp_item.h"

#include <algorithm>
#include <cmath>

#include "app/text/game_utils.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "ui/base/number_text.h"

namespace game {

namespace {
constexpr double counting_seconds = 0.5;
}

void CurrencyLerpItem::InitData(int64_t value, Form form, int64_t total) {
    form_ = form;
    total_ = total;
    target_ = value;
    seconds_left_ = 0;
    Show(value);
}

void CurrencyLerpItem::SetData(int64_t value) {
    if (value == target_) return;
    start_ = shown_;
    target_ = value;
    seconds_left_ = counting_seconds;
}

void CurrencyLerpItem::OnStep() {
    if (seconds_left_ == 0) return;
    seconds_left_ = std::max(seconds_left_ - engine::Runtime::Current().Clock().delta, 0.0);
    // With no time left this is exactly the target, without rounding.
    const double to_go = static_cast<double>(start_ - target_) * seconds_left_ / counting_seconds;
    Show(target_ + static_cast<int64_t>(std::floor(to_go)));
}

void CurrencyLerpItem::Show(int64_t value) {
    shown_ = value;
    const auto with_total = [&](const auto& text_of) {
        return total_ > 0 ? engine::Concat(text_of(value), "/", text_of(total_)) : text_of(value);
    };
    ShowNumber(Object().Get<engine::Text>(), with_total([&](int64_t amount) { return ProgressTxt(amount); }),
               with_total([](int64_t amount) { return GameUtils::GetSimpleValue(amount); }));
}

std::string CurrencyLerpItem::ProgressTxt(int64_t value) const {
    switch (form_) {
        case Form::TenThousands:
            return GameUtils::Simple10K(value);
        case Form::Bytes:
            return GameUtils::GetSizeStr(value);
        default:
            return std::to_string(value);
    }
}

}  // namespace game
