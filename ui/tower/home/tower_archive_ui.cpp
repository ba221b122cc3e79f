#include "ui/tower/home/tower_archive_ui.h"

#include <algorithm>

#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerHomeArchivedItem,
       In(info_gob, icon_item, player_name, offline_gob, online_gob, battle_gob, difficult_text,
          current_level, time_txt, delete_btn, ok_btn),
       In(no_info_gob, creat_archive_btn));
FIELDS(TowerHomeArchivedUI, items, close_btn);

using engine::Concat;

void TowerHomeArchivedItem::OnShow() {
    TowerScreen::OnShow();
    const auto tell = [this](const Widget<Button>& button, const tolvi::Event<int32_t>& event) {
        Listen(button, engine::Callback<void()>([this, &event] { event.Raise(archive_index_); }));
    };
    tell(creat_archive_btn, EVENT_DEFINE::TOWER_CREAT_TEAM_ARCHIVE);
    tell(ok_btn, EVENT_DEFINE::TOWER_TEAM_CONTINUE_ARCHIVE);
    tell(delete_btn, EVENT_DEFINE::TOWER_TEAM_DELETE_ARCHIVE);
}

void TowerHomeArchivedItem::SetData(const S2C_TeamChallengeInfo& info, int32_t archive_index) {
    enum Online { offline, in_game, in_battle };
    archive_index_ = archive_index;
    const bool is_empty = !HasClimb(info);
    no_info_gob.SetActive(is_empty);
    info_gob.SetActive(!is_empty);
    if (is_empty) return;
    icon_item->SetIcon(info.teammate_image);
    player_name->SetValue(info.teammate_name);
    offline_gob.SetActive(info.teammate_online_state == offline);
    online_gob.SetActive(info.teammate_online_state == in_game);
    battle_gob.SetActive(info.teammate_online_state == in_battle);
    difficult_text->SetValue(Concat(TextOf(Concat("TOWER_LEVEL_0", info.difficulty)), ':'));
    current_level->SetValue(TextOf("SYSTEM_TIPS_811", {std::to_string(info.chapter)}));
    std::string start = GameUtils::GetDateTimeText(info.start_time);
    time_txt->SetValue(start.insert(start.find(' '), 1, '/'));  // "2025/12/22/ 18:00"
}

void TowerHomeArchivedUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_btn, Bind<&TowerHomeArchivedUI::Close>(this));
}

void TowerHomeArchivedUI::Open(const std::vector<S2C_TeamChallengeInfo>& climbs) {
    Object().SetActive(true);
    for (size_t i = 0; i < items.size(); ++i) {
        const auto index = static_cast<int32_t>(i);
        const auto climb = std::find_if(climbs.begin(), climbs.end(), [&](const S2C_TeamChallengeInfo& info) {
            return info.index == index;
        });
        items[i]->SetData(climb != climbs.end() ? *climb : S2C_TeamChallengeInfo(), index);
    }
}

}  // namespace game
