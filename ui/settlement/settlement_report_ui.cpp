#include "ui/settlement/settlement_report_ui.h"

#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/question.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "engine/templates/fields.h"
#include "net/messages/honours.h"
#include "net/messages/shared_records.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/settlement/settlement_events.h"

namespace game {

FIELDS(SettlementReportUI, report_name, note_toggle, report_field, btn_report, btn_close);

namespace {

constexpr uint32_t together =
    ModeFamily::gve | ModeFamily::prologue | ModeFamily::endless | ModeFamily::raid | ModeFamily::mgve;

// Types of battles, as the server numbers them. The first row whose families contain the mode counts.
int32_t BattleType() {
    constexpr struct {
        uint32_t families;
        int32_t type;
    } rows[] = {{ModeFamily::gve | ModeFamily::prologue | ModeFamily::endless, 2},
                {ModeFamily::raid, 5},
                {ModeFamily::mgve, 4},
                {ModeFamily::versus, 1}};
    constexpr int32_t between_servers = 3;
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    if (mode == GameMode::wpvp) return between_servers;
    for (const auto& row : rows) {
        if (IsMode(mode, row.families)) return row.type;
    }
    return 0;
}

}  // namespace

void SettlementReportUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&SettlementReportUI::OnClose>(this));
    Listen(btn_report, Bind<&SettlementReportUI::OnReport>(this));
}

void SettlementReportUI::Open(int32_t session, const std::string& name) {
    constexpr size_t only_together = 3;  // leaving others alone
    Object().SetActive(true);
    player_session_ = session;
    btn_report->SetWaiting(false);  // for the answer about the one before
    ShowPlayerName(report_name, name);
    report_field->SetValue("");
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    for (size_t i = 0; i < note_toggle.size(); ++i) {
        note_toggle[i]->SetOn(false);
        note_toggle[i].SetActive(i != only_together || IsMode(mode, together));
    }
}

void SettlementReportUI::OnReport() {
    std::vector<int32_t> types;
    for (size_t i = 0; i < note_toggle.size(); ++i) {
        if (note_toggle[i]->On()) types.push_back(static_cast<int32_t>(i) + 1);
    }
    if (types.empty()) return UIUtils::ShowTip("SYSTEM_TIPS_125");
    // The server doesn't know robots, so there is nothing to report.
    if (player_session_ <= 0) return Finish(player_session_);
    Question::AskOnce(*this, C2S_MESSAGE_TYPE::BATTLE_RESULT_REPORT,
                      {.the_informant_session_id = player_session_,
                       .report_types = std::move(types),
                       .battle_type = BattleType(),
                       .room_id = BattleReadyManager::Instance().room_id,
                       .remark = report_field->Value()},
                      S2C_MESSAGE_TYPE::BATTLE_RESULT_REPORT,
                      [this](const S2C_IntHolder& reported) { Finish(reported.int_value); },
                      {S2C_MESSAGE_TYPE::BATTLE_RESULT_REPORT_ERROR, &UIUtils::ShowRefusal});
    LockUntilAnswer(btn_report, {S2C_MESSAGE_TYPE::BATTLE_RESULT_REPORT});
}

void SettlementReportUI::Finish(int32_t session) {
    if (session == player_session_) OnClose();  // else he already writes about somebody else
    EVENT_DEFINE::SETTLEMENT_REPORT_FINISH.Raise(session);
    UIUtils::ShowTip("SYSTEM_TIPS_491");
}

}  // namespace game
