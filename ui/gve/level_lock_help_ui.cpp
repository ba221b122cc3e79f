#include "ui/gve/level_lock_help_ui.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "app/text/unlock_conditions.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "ui/base/page_window.h"
#include "ui/gve/level_choice.h"

namespace game {

using engine::Concat;

FIELDS(ChapterHelpItem, chapterName, leveltext);
FIELDS(LevelLockHelpUI, close_button, all_level, In(info_parent, chapter_template));
FIELDS(LevelUnLockInfoUI, close_button, titletext, unlock, all_level);

namespace {

// The sum of the levels of all heroes, which most conditions are about.
std::string AllHeroLevels() {
    return Concat(Store<HeroCollection>().GetTotalHeroLevel(), TextOf("SYSTEM_TIPS_318"));
}
bool IsBehindPrologue(int32_t level) {
    return Store<CampaignProgress>().IsHasPrologue() && level == Store<UserCurrentDBVO>().normalLevelStartID;
}

std::string ConditionsOf(int32_t level) {
    std::string conditions;
    for (const ConditionLimit& condition : FieldOf(LevelChoice::InfoOf(level), &LevelInfo::limit)) {
        std::string text;
        UnlockConditions::GetGveLevelLimitStr(condition, text);
        if (!conditions.empty()) conditions += "、";
        conditions += text;
    }
    if (!conditions.empty()) return conditions;
    return TextOf(IsBehindPrologue(level) ? "SYSTEM_TIPS_972" : "SYSTEM_TIPS_609");
}

std::string Coloured(bool is_met, const std::string& text) {
    return Concat(is_met ? "<color=#28FF00>" : "<color=#ff0000>", text, "</color>");
}

}  // namespace

void ChapterHelpItem::SetData(const ChapterInfo& chapter) {
    const bool is_hall = Store<CampaignProgress>().isHall;
    const std::vector<LevelOpenData>& levels = is_hall ? chapter.hallLevelList : chapter.levelList;
    std::string text;
    for (const LevelOpenData& level : levels) {
        if (!text.empty()) text += "\n";
        text += Concat(TextOf(FieldOf(LevelChoice::InfoOf(level.levelID), &LevelInfo::name)), "  ",
                       ConditionsOf(level.levelID));
    }
    leveltext->SetValue(text);
    constexpr float head = 36;  // as in its layout
    engine::Area& area = *engine::Area::Of(Object());
    if (leveltext) area.SetSize({area.Size().x, head + leveltext->NaturalSize(area.Size().x).y});
    const LevelInfo* first = levels.empty() ? nullptr : LevelChoice::InfoOf(levels.front().levelID);
    chapterName->SetValue(TextOf(FieldOf(first, &LevelInfo::chapters_name)));
}

void LevelLockHelpUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&LevelLockHelpUI::Close>(this));
}

void LevelLockHelpUI::Open() {
    const CampaignProgress& progress = Store<CampaignProgress>();
    Object().SetActive(true);
    all_level->SetValue(AllHeroLevels());
    std::vector<ChapterInfo> chapters;
    for (const auto& [id, chapter] : progress.GetChapters(true)) {
        if (!progress.isHall || progress.IsHasHallByChapter(id))
            chapters.push_back(*progress.GetChapterInfo(id, true));
    }
    chapters_.Show(chapter_template, chapters, &ChapterHelpItem::SetData);
    info_parent->SetOffset({});
}

void LevelUnLockInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&LevelUnLockInfoUI::Close>(this));
}

namespace {

// Lists the conditions with their numbers, coloured by whether the server says that they are met.
std::string NeedsOf(const tolvi::Rows<ConditionLimit>& limit, const S2C_GVELevelUnlockInfo* told) {
    if (!told) return {};
    std::string text;
    int32_t number = 0;
    for (const ConditionLimit& condition : limit) {
        const auto index = static_cast<size_t>(number++);
        const bool is_met = index < told->is_lock.size() && told->is_lock[index] == 0;
        std::string what;
        UnlockConditions::GetGveLevelLimitStr(condition, what);
        if (number > 1) text += "\n";
        text += Coloured(is_met, Concat(number, ".", what));
    }
    return number > 0 ? text : Coloured(true, TextOf("SYSTEM_TIPS_609"));
}

}  // namespace

void LevelUnLockInfoUI::Open(int32_t level) {
    const CampaignProgress& progress = Store<CampaignProgress>();
    const LevelInfo* info = LevelChoice::InfoOf(level);
    std::string text;
    if (IsBehindPrologue(level)) text = Coloured(false, "1." + TextOf("SYSTEM_TIPS_882"));
    const S2C_GVELevelUnlockInfo* told = progress.gveLevelInfo.unlock_info_map.Find(level);
    if (!progress.GveIsOpenLevel(level) && told) {
        const auto& limit = FieldOf(info, &LevelInfo::limit);
        text = limit.Empty() ? NeedsOf(limit, told) : text + NeedsOf(limit, told);
    }
    Show(FieldOf(info, &LevelInfo::chapters_name), text);
}

void LevelUnLockInfoUI::OpenEndless(int32_t level) {
    const CampaignProgress& progress = Store<CampaignProgress>();
    const EndlessLevelInfo* info = EndlessLevelCampaignConfigManager::Instance().GetLevelInfo(level);
    const S2C_GVELevelUnlockInfo* told = progress.endlessInfo.level_unlock_info.Find(level);
    Show(FieldOf(info, &EndlessLevelInfo::name),
         progress.EndlessIsOpenLevel(level) ? "" : NeedsOf(FieldOf(info, &EndlessLevelInfo::limit), told));
}

void LevelUnLockInfoUI::Show(std::string_view title, const std::string& conditions) {
    Object().SetActive(true);
    titletext->SetValue(TextOf(title));
    all_level->SetValue(AllHeroLevels());
    unlock->SetValue(conditions);
}

}  // namespace game
