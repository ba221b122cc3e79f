#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_StrHolder;

// Tells where to pay, as this client can't do it: on a phone in the app, on a computer on a page that the
// server names.
class PayPopAndroidUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();

    Widget<Button> confirmBtn, closeBtn;
};

class PayPopPCUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();

    Widget<Button> confirmBtn, closeBtn;

  private:
    void Jump();
    void PCRechargeLink(const S2C_StrHolder& link);
};

}  // namespace game
