#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Reports another player's misconduct in a battle to the server.
class SettlementReportUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t session, const std::string& name);

    Widget<Text> report_name;
    std::vector<Widget<Toggle>> note_toggle{5};  // kinds of misconduct, in the server's order
    Widget<engine::InputField> report_field;
    Widget<Button> btn_report, btn_close;

  private:
    void OnReport();
    void Finish(int32_t session);
    void OnClose() { Object().SetActive(false); }

    int32_t player_session_ = 0;
};

}  // namespace game
