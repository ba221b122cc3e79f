#pragma once

#include <cstdint>

#include "engine/ui/text.h"
#include "ui/base/add_on.h"

namespace game {

// Lets a number count to its new value within half a second.
//
//     CurrencyLerpItem::On(gold_text)->InitData(100);  // at once
//     CurrencyLerpItem::On(gold_text)->SetData(250);
class CurrencyLerpItem final : public AddOn<CurrencyLerpItem> {
  public:
    enum class Form : uint8_t { Plain, TenThousands, Bytes };

    CurrencyLerpItem() = default;
    CurrencyLerpItem(const CurrencyLerpItem& other) : AddOn(other) {}

    // With a total it shows "30/50".
    void InitData(int64_t value, Form form = Form::Plain, int64_t total = 0);
    void SetData(int64_t value);

    void OnStep() override;

  private:
    void Show(int64_t value);
    std::string ProgressTxt(int64_t value) const;

    Form form_ = Form::Plain;
    int64_t total_ = 0;
    int64_t start_ = 0, target_ = 0, shown_ = 0;
    double seconds_left_ = 0;
};

}  // namespace game
