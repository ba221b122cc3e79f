#include "ui/profile/game_user_record_page_ui.h"

#include <algorithm>
#include <functional>

#include "app/feature.h"
#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/honours.h"
#include "ui/base/player_name.h"
#include "ui/lists/pull_for_more.h"
#include "ui/main/hall_mode.h"
#include "ui/profile/profile_events.h"

namespace game {

using engine::Concat;

FIELDS(GameUserRecordItem, info_button, win_gob, fail_gob, model_text, wave_text, time_text, use_time_text,
       icon, name_text, level_text, In(hero_parent, heroes));
FIELDS(GameUserRecordPageUI, record_list);

namespace {

// What a hero did in the battle. A hero who isn't in the record did nothing.
struct HeroBattleRecordData {
    int32_t hero_id = 0, star = 0;
    engine::BigInt damage;
};
std::vector<HeroBattleRecordData> BestHeroes(const S2C_BattleRecord& record) {
    std::vector<HeroBattleRecordData> heroes;
    for (const S2C_HeroIdAndStar& hero : record.heros) {
        const auto detail = std::ranges::find(record.details, hero.hero_id, &D2D_BattleArrayDetail::hero_id);
        heroes.push_back(
            {hero.hero_id, hero.star, detail == record.details.end() ? engine::BigInt() : detail->damage});
    }
    std::ranges::stable_sort(heroes, std::greater(), &HeroBattleRecordData::damage);
    return heroes;
}

// ---- what was fought

constexpr int32_t abyss_record = 10;  // a type

template <class Level>
std::string NameOf(const Level* level, std::string_view otherwise) {
    if (!level) return TextOf(otherwise);
    if constexpr (requires { level->chapters_name; }) {
        return Concat(TextOf(level->chapters_name), ' ', TextOf(level->name));
    } else {
        return TextOf(level->name);
    }
}

constexpr struct {
    int32_t type;
    std::string_view text;
} models[] = {{5, "SYSTEM_TIPS_473"}, {13, "SYSTEM_TIPS_473"}, {8, "SYSTEM_TIPS_535"},
              {9, "SYSTEM_TIPS_543"}, {11, "SYSTEM_TIPS_61"},  {19, "SYSTEM_TIPS_1473"}};

}  // namespace

// The name of the level, or of the mode if its levels have none.
std::string GameUserRecordItem::GetModelName(int32_t type, int32_t level) {
    constexpr int32_t campaign = 1, campaign_again = 2;
    if (type == campaign || type == campaign_again)
        return NameOf(LevelCampaignConfigManager::Instance().GetLevelInfo(level), "SYSTEM_TIPS_44");
    if (type == abyss_record)
        return NameOf(EndlessLevelCampaignConfigManager::Instance().GetLevelInfo(level), "SYSTEM_TIPS_899");
    const auto row = std::ranges::find(models, type, [](const auto& row) { return row.type; });
    if (row != std::end(models)) return TextOf(row->text);
    const BattleMode* mode =
        type > static_cast<int32_t>(GameMode::gve) ? FindBattleMode(static_cast<GameMode>(type)) : nullptr;
    return mode && mode->card ? mode->card->Name() : TextOf("SYSTEM_TIPS_43");
}

void GameUserRecordItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(info_button, [this] { EVENT_DEFINE::SHOW_SELF_RECORD.Raise(player_, room_id_); });
}

void GameUserRecordItem::SetData(const RecordListItemModel& model) {
    constexpr int32_t always_won = 101;
    const S2C_BattleRecord& record = model.record;
    room_id_ = record.room_id;
    player_ = model.target_session_id;
    const bool is_won = record.result == 0 || record.type == always_won;
    win_gob.SetActive(is_won);
    fail_gob.SetActive(!is_won);
    model_text->SetValue(GetModelName(record.type, record.level_id));
    wave_text->SetValue(std::to_string(record.wave_index));
    time_text->SetValue(GameUtils::GetDateTimeText(record.time));
    use_time_text->SetValue(GameUtils::GetTimeDownWithHMS(record.use_time / 1000, GameUtils::Form::Short));
    PlayerCard card = CardOf(record);
    icon->SetData(card);
    ShowPlayerName(name_text, card.name);
    level_text->SetValue(TextOf("LEVEL_SHORT", {std::to_string(record.level)}));
    const std::vector<HeroBattleRecordData> best = BestHeroes(record);
    for (size_t i = 0; i < heroes.size(); ++i) {
        heroes[i].SetActive(i < best.size());
        if (i < best.size()) heroes[i]->SetHeroData(best[i].hero_id, best[i].star);
    }
}

void GameUserRecordPageUI::OnCreate() {
    ProfilePage::OnCreate();
    records_.ask = Bind<&GameUserRecordPageUI::AskFor>(this);
    record_list->drawn = Bind<&PagedItems<S2C_BattleRecord>::OnDrawn>(&records_);
    PullForMore(record_list, records_);
    ListenForLife(S2C_MESSAGE_TYPE::BATTLE_RECORDS, Bind<&GameUserRecordPageUI::Take>(this));
}

void GameUserRecordPageUI::Ask() {
    records_.Start();
    record_list.SetActive(false);  // until it's known whether there are any
}

void GameUserRecordPageUI::AskFor(int64_t page) {
    Server::Send(C2S_MESSAGE_TYPE::BATTLE_RECORDS,
                 {.session_id = session_id, .page = static_cast<int32_t>(page)});
}

void GameUserRecordPageUI::Take(const S2C_BattleRecords& answer) {
    if (answer.target_session_id != session_id) {  // the answer is about the player who was shown before
        records_.Drop();
        return records_.More();
    }
    const int64_t page = records_.Page();
    const bool has_more = !answer.records.empty() && page < answer.all_page;
    if (records_.Take(answer.records, has_more ? page + 1 : 0)) Fill(page == 1 ? Then::ToStart : Then::Stay);
}

void GameUserRecordPageUI::Fill(Then then) {
    std::vector<RecordListItemModel> rows;
    for (const S2C_BattleRecord& record : records_.Items()) rows.push_back({record, session_id});
    std::ranges::stable_sort(rows, std::greater(),
                             [](const RecordListItemModel& row) { return row.record.time; });
    record_list.SetActive(true);
    FillLater(
        record_list, [list = record_list, rows] { list->SetData(rows); }, then);
}

}  // namespace game
