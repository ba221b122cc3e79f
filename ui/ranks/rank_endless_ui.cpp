#include "ui/ranks/rank_endless_ui.h"

#include <string>

#include "app/text/text_of.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"
#include "ui/ranks/rank_gve_ui.h"
#include "ui/ranks/run_facts.h"

namespace game {

void RankEndlessUI::ListFields(engine::FieldList& list) {
    RankPage::ListFields(list);
    list.Add(NAMED_FIELDS(numberButton, levelDropDown, keyLevelDropDown));
}

void RankEndlessUI::OnShow() {
    RankPage::OnShow();
    for (const auto type : {Enum_EndlessRankType::OneRank, Enum_EndlessRankType::PeopleRank}) {
        const auto number = static_cast<int32_t>(type);
        Listen(numberButton[static_cast<size_t>(number) - 1], [this, number] { SetPage(number); });
    }
    Listen(levelDropDown, Bind<&RankEndlessUI::LevelDropDownOnValueChanged>(this));
    Listen(keyLevelDropDown, Bind<&RankEndlessUI::KeyLevelDropDownOnValueChanged>(this));
}

void RankEndlessUI::Open() {
    constexpr int32_t of_its_own = 1;  // others belong to an element
    const auto& table = EndlessLevelCampaignConfigManager::Instance();
    curEndlessRankType = Enum_EndlessRankType::OneRank;
    Object().SetActive(true);
    level_list_.clear();
    std::vector<std::string> levels;
    for (const EndlessLevelInfo* level : AllRows(table.GetLevelInfos())) {
        level_list_.push_back(level->level);
        levels.push_back(TextOf(level->name));
    }
    levelDropDown->SetOptions(std::move(levels));
    levelDropDown->SetValueSilently(0);
    key_id_list_ = {every_key};
    std::vector<std::string> keys = {TextOf("SYSTEM_TIPS_1268")};
    for (const EndlessKeyInfo* key : AllRows(table.GetKeyInfos())) {
        if (key->key_type != of_its_own) continue;
        key_id_list_.push_back(key->id);
        keys.push_back(TextOf("SYSTEM_TIPS_1269", {std::to_string(key->level)}));
    }
    keyLevelDropDown->SetOptions(std::move(keys));
    LevelDropDownOnValueChanged(0);
}

void RankEndlessUI::LevelDropDownOnValueChanged(int level) {
    constexpr int32_t with_keys = 3;
    curLevel_ = ItemAt(level_list_, level);
    curKeyId_ = every_key;
    keyLevelDropDown.SetActive(curLevel_ == with_keys);
    keyLevelDropDown->SetValueSilently(0);
    SetPage(static_cast<int32_t>(curEndlessRankType));
}

void RankEndlessUI::KeyLevelDropDownOnValueChanged(int key) {
    curKeyId_ = ItemAt(key_id_list_, key);
    SetPage(static_cast<int32_t>(curEndlessRankType));
}

void RankEndlessUI::SetPage(int32_t type) {
    curEndlessRankType = static_cast<Enum_EndlessRankType>(type);
    Mark(numberButton, type - 1);
    EVENT_DEFINE::RANK_SELECT_PLAYER_RECOMMENDBATTLE.Raise(curLevel_);
    if (!level_list_.empty()) Ask();
}

void RankEndlessUI::SendRequest() {
    board->question.Ask(
        *this, C2S_MESSAGE_TYPE::ENDLESS_SPAN_RANK_LIST,
        {.type = static_cast<int32_t>(curEndlessRankType), .chapter = curLevel_, .key_id = curKeyId_},
        S2C_MESSAGE_TYPE::ENDLESS_SPAN_RANK_LIST, Bind<&RankEndlessUI::GetedRankList>(this),
        {S2C_MESSAGE_TYPE::ENDLESS_SPAN_RANK_LIST_ERROR, Bind<&RankEndlessUI::TakeRefusal>(this)});
}

void RankEndlessUI::GetedRankList(const S2C_GVERankListInfo& ranks) {
    Show(ranks.info_list, Bind<&RankEndlessUI::LineOf>(this), LineOf(ranks.self_info, ranks.self_ranking));
}

RankLine RankEndlessUI::LineOf(const S2C_GVERankPlayerInfo& run, int32_t rank) const {
    const RunFacts facts(run, GameMode::endless);
    return {.rank = rank,
            .player = CardOf(run),
            .facts = RunFacts::Join({facts.server, facts.date, facts.records, facts.hurry}),
            .score = run.wave_index == 0 ? TextOf("SYSTEM_TIPS_1171") : facts.Result(),
            .team = TeamOf(run),
            .is_run = true};
}

}  // namespace game
