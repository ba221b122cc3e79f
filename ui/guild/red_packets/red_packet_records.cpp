#include "ui/guild/red_packets/red_packet_records.h"

#include <algorithm>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"

namespace game {

FIELDS(RedPackRecordItem, icon_item, player_name, best, go_noget, In(go_diamon, diamondnum_text));
FIELDS(RedPackRecordUI, recordAdapter, btn_close);

void RedPackRecordItem::SetData(const RedPackRecordModel& model) {
    const S2C_RedPacketReceiveInfo& record = model.info;
    icon_item->SetData(CardOf(record));
    ShowPlayerName(player_name, record.name);
    player_name->SetColor(record.session_id == Store<UserCurrentDBVO>().session_id ? engine::look::good
                                                                                   : engine::look::text);
    best.SetActive(model.is_max);
    go_noget.SetActive(model.is_exclusive && record.ingot_count < 1);
    go_diamon.SetActive(record.ingot_count > 0);
    diamondnum_text->SetValue(std::to_string(record.ingot_count));
}

void RedPackRecordUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&RedPackRecordUI::Close>(this));
}

void RedPackRecordUI::Open(const std::vector<S2C_RedPacketReceiveInfo>& records, int32_t total_count,
                           bool is_exclusive, bool is_timed_out) {
    Object().SetActive(true);
    const auto fill = [this, rows = Sorted(records, total_count, is_exclusive, is_timed_out)] {
        recordAdapter->SetData(rows);
    };
    FillLater(recordAdapter, fill, Then::ToStart);
}

std::vector<RedPackRecordModel> RedPackRecordUI::Sorted(const std::vector<S2C_RedPacketReceiveInfo>& records,
                                                        int32_t total_count, bool is_exclusive,
                                                        bool is_timed_out) {
    std::vector<RedPackRecordModel> rows;
    for (const S2C_RedPacketReceiveInfo& record : records)
        rows.push_back({.info = record, .is_exclusive = is_exclusive});
    const bool is_over = is_exclusive ? std::ranges::all_of(records, &S2C_RedPacketReceiveInfo::claim_status)
                                      : is_timed_out || std::ssize(records) == total_count;
    const auto amount = [](const RedPackRecordModel& row) { return row.info.ingot_count; };
    const auto best = std::ranges::max_element(rows, {}, amount);
    if (is_over && best != rows.end() && amount(*best) > 0) best->is_max = true;
    std::ranges::stable_sort(rows, [&](const RedPackRecordModel& a, const RedPackRecordModel& b) {
        if (a.is_max != b.is_max) return a.is_max;
        return is_exclusive && amount(a) > amount(b);
    });
    return rows;
}

}  // namespace game
