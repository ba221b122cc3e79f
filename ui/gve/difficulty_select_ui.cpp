#include "ui/gve/difficulty_select_ui.h"

#include <algorithm>
#include <array>
#include <utility>

#include "app/feature.h"
#include "app/services/red_dot_manager.h"
#include "app/services/sound_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/view_template.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/field/landscape.h"
#include "ui/canvases/hall_screens.h"
#include "ui/gve/chapter_download.h"
#include "ui/gve/gve_final_damage_award_ui.h"
#include "ui/gve/gve_lobby_events.h"
#include "ui/main/level_up_tips.h"
#include "ui/rewards/buy_energy_ui.h"
#include "ui/star_map/star_map_events.h"
#include "ui/star_map/star_map_ui.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

using engine::Concat;

FIELDS(DifficultySelectUI, chapters_gob, close_button, chapter_title, chapter_count, all_level,
       chapterbutton_left, chapterbutton_right, new_chapter_gob, levelhelpbutton,
       In(current_energy_gob, current_energy_text, buy_power_button), In(money_card_gob, money_card_text),
       hall_button, normal_button, endless_book_button, gotoShopButton, info_button, drop_tips_button,
       final_damage_award, rankSmallUI, downloadButton, levelPanel, creatRoomUI);

namespace {

constexpr float turning = 0.2f;  // seconds

}  // namespace

void DifficultySelectUI::OnStart() {
    BasicUIScreen::OnStart();
    auto& pages = engine::AddWidget<engine::ListView>(*chapters_gob, "chapters", engine::AreaLayout::Fill(),
                                                      engine::ScrollView::Axes::Horizontal);
    pages.snaps = true;
    pages.spacing = 0;
    engine::MakeView<GveChapterRootItem>(pages.AddTemplate("chapter", engine::AreaLayout::Fill()));
    pages.snapped.Add(Bind<&DifficultySelectUI::ChapterChange>(this));
    chapters_ = pages.Object().Add<GveChapterListAdapter>();
    if (Visible()) SetGveLevelAdapter();
}

void DifficultySelectUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&DifficultySelectUI::Close>(this));
    Listen(chapterbutton_left, Bind<&DifficultySelectUI::OnChapterLeft>(this));
    Listen(chapterbutton_right, Bind<&DifficultySelectUI::OnChapterRight>(this));
    Listen(hall_button, Bind<&DifficultySelectUI::OnHallClick>(this));
    Listen(normal_button, Bind<&DifficultySelectUI::OnNormalClick>(this));
    Listen(buy_power_button, [] { BuyEnergyUI::Offer(true); });
    Listen(endless_book_button, [] { StarMapUI::EndLessBookOnClick(); });
    const Callback<void()> mark([this] {
        if (endless_book_button)
            RedDotManager::ShowRedDot(endless_book_button->Object(), StarMapUI::HasNews(), {-4, -4});
    });
    for (const auto& changed : {EVENT_DEFINE::REFRESH_ENDLESS_DOT, EVENT_DEFINE::UPDATE_REDDOT})
        Listen(changed, mark);
    mark();
    Listen(info_button, [] { HelpTipUI::ShowHelpTip("SYSTEM_TIPS_466"); });
    Listen(drop_tips_button, Bind<&DifficultySelectUI::OnClickDropTips>(this));
    Listen(final_damage_award, [this] {
        HallScreens::Open<GVEFinalDamageAwardUI>(
            [level = currentLevel](GVEFinalDamageAwardUI& awards) { awards.Open(level); });
    });

    Listen(EVENT_DEFINE::GVE_RANK_OPEN_TYPE, Bind<&DifficultySelectUI::OnOpenRankType>(this));
    Listen(EVENT_DEFINE::SELECT_GVESELECT, Bind<&DifficultySelectUI::RefreshDifficulty>(this));
    Listen(EVENT_DEFINE::GVE_INFO_UPDATA, Bind<&DifficultySelectUI::OnProgress>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&DifficultySelectUI::UpdataMoneyCard>(this));
    if (levelPanel) levelPanel->create_room = [this](int32_t level) { creatRoomUI->Open(level); };
    gotoShopButton.SetActive(HasState("GAME_STATE_MAIN_SHOP"));
}

void DifficultySelectUI::OnHide() {
    CancelCalls();
    creatRoomUI->Close();
    SoundManager::Instance().StopChannel(SoundManager::scene_channel);
    BasicUIScreen::OnHide();
}

void DifficultySelectUI::Open() {
    const DataStateManager& before = DataStateManager::Instance();
    if (before.previousSelectChapter == -1) {
        currentLevel = LevelChoice::GetSelectLevel();
        currentChapter = LevelCampaignConfigManager::Instance().getChapterByLevel(currentLevel);
    } else {
        currentLevel = before.previousSelectLevel;
        currentChapter = before.previousSelectChapter;
    }
    has_chosen_ = false;
    open_levels_ = Store<CampaignProgress>().gveLevelInfo.unlock_gve_level;
    Object().SetActive(true);
    SetGveLevelAdapter();
    UpdataMoneyCard();
    SetEnergy();
}

void DifficultySelectUI::Close() {
    Object().SetActive(false);
    EVENT_DEFINE::GVECHAPTER_CLOSE.Raise();
}

// ---- chapters

int DifficultySelectUI::GetChapterIndex(int32_t chapter) const {
    const auto found = std::ranges::find(gvelist_, chapter, &GveChapterModel::chapter_id);
    return found == gvelist_.end() ? 0 : static_cast<int>(found - gvelist_.begin());
}

void DifficultySelectUI::SetGveLevelAdapter() {
    all_level->SetValue(Concat(Store<HeroCollection>().GetTotalHeroLevel(), TextOf("SYSTEM_TIPS_318")));
    gvelist_ = LevelChoice::Chapters(Store<CampaignProgress>().isHall);
    for (GveChapterModel& chapter : gvelist_) {
        std::shared_ptr<Landscape>& land =
            lands_[{chapter.chapter_id, chapter.is_hall, chapter.Levels().size()}];
        if (!land) land = GveChapterRootItem::LandOf(chapter);
        chapter.land = land;
    }
    if (!gvelist_.empty())
        currentChapter = gvelist_[static_cast<size_t>(GetChapterIndex(currentChapter))].chapter_id;
    ChapterSetLevel();
    if (!chapters_) return;  // OnStart makes it
    FillLater(chapters_, [this] {
        // In the present chapter the chosen level is marked, not the next one to play.
        std::vector<GveChapterModel> chapters = gvelist_;
        for (GveChapterModel& chapter : chapters)
            if (chapter.chapter_id == currentChapter) chapter.curSelect = currentLevel;
        chapters_->SetData(std::move(chapters));
        chapters_->ScrollTo(GetChapterIndex(currentChapter), engine::centred);
    });
}

// Makes one land at a time, with pauses, as each takes a whole frame.
void DifficultySelectUI::MakeNeighbours() {
    constexpr float pause = 0.3f;  // seconds
    const int present = GetChapterIndex(currentChapter);
    for (const int index : {present + 1, present - 1}) {
        if (index < 0 || index >= static_cast<int>(gvelist_.size())) continue;
        Landscape& land = *gvelist_[static_cast<size_t>(index)].land;
        if (land.IsMade()) continue;
        land.MakeOnce();
        return CallLater(pause, Bind<&DifficultySelectUI::MakeNeighbours>(this));
    }
}

// What the player has chosen since he came in stays; else the newest open level is chosen.
void DifficultySelectUI::OnProgress() {
    SetEnergy();
    const std::vector<int32_t>& open = Store<CampaignProgress>().gveLevelInfo.unlock_gve_level;
    if (std::exchange(open_levels_, open) == open) return;
    if (has_chosen_) {
        DataStateManager& before = DataStateManager::Instance();
        before.previousSelectChapter = currentChapter;
        before.previousSelectLevel = currentLevel;
    } else {
        currentLevel = LevelChoice::GetSelectLevel();
        currentChapter = LevelCampaignConfigManager::Instance().getChapterByLevel(currentLevel);
    }
    SetGveLevelAdapter();
}

void DifficultySelectUI::TurnTo(int index) {
    if (!chapters_ || index < 0 || index >= static_cast<int>(gvelist_.size())) return;
    chapters_->SmoothScrollTo(index, turning, engine::centred);
    ChapterChange(index);
}

void DifficultySelectUI::ChapterChange(int index) {
    if (index < 0 || index >= static_cast<int>(gvelist_.size())) return;
    const int32_t chapter = gvelist_[static_cast<size_t>(index)].chapter_id;
    if (std::exchange(currentChapter, chapter) == chapter) return;
    has_chosen_ = true;
    EVENT_DEFINE::GVE_CHAPTER_MOVEFINISH.Raise(chapter);
    ChapterSetLevel();
}

void DifficultySelectUI::ChapterSetLevel() {
    normal_button.SetActive(Store<CampaignProgress>().isHall);
    const auto chapter = std::ranges::find(gvelist_, currentChapter, &GveChapterModel::chapter_id);
    if (chapter != gvelist_.end()) {
        currentLevel = chapter->curSelect;
        SetChapter();
        SetlevelData();
        EVENT_DEFINE::INITSELECT_GVESELECT.Raise(currentChapter, currentLevel);
        // For a map that is drawn later.
        if (chapters_ && chapters_->Data) {
            for (GveChapterModel& shown : *chapters_->Data)
                if (shown.chapter_id == currentChapter) shown.curSelect = currentLevel;
        }
    }
    CheckShowHallTips();
    constexpr float until_it_stands = 0.5f;  // seconds
    CancelCalls();
    CallLater(until_it_stands, Bind<&DifficultySelectUI::MakeNeighbours>(this));
    // The level that was remembered from before only counts once.
    DataStateManager& before = DataStateManager::Instance();
    if (before.previousSelectChapter == -1) return;
    before.previousSelectChapter = before.previousSelectLevel = -1;
    for (GveChapterModel& model : gvelist_)
        model.curSelect = LevelChoice::GetSelectLevelByChapter(model.chapter_id, model.is_hall);
}

void DifficultySelectUI::SetChapter() {
    const LevelInfo* info = LevelChoice::InfoOf(currentLevel);
    chapter_title->SetValue(TextOf(FieldOf(info, &LevelInfo::chapters_name)));
    const auto chapter = std::ranges::find(gvelist_, currentChapter, &GveChapterModel::chapter_id);
    if (chapter != gvelist_.end()) {
        const auto passed = std::ranges::count_if(chapter->Levels(), [](const LevelOpenData& level) {
            return Store<CampaignProgress>().GveIsPassLevel(level.levelID);
        });
        chapter_count->SetValue(Concat(passed, '/', chapter->Levels().size()));
    }
    constexpr int32_t first_with_tips = 7;
    drop_tips_button.SetActive(currentChapter >= first_with_tips && Is(info, GVELevelType::NORMAL));
    SetLeftRight();

    CampaignProgress& progress = Store<CampaignProgress>();
    const bool is_hall = progress.isHall;
    const int32_t newest = is_hall ? progress.newChpater_Redpointhall() : progress.newChpater_Redpoint();
    int32_t& seen = is_hall ? progress.preChpater_Redpointhall() : progress.preChpater_Redpoint();
    if (newest != seen && newest == currentChapter) {
        seen = newest;
        progress.SaveGveData();
    }
    new_chapter_gob.SetActive(newest != seen);
}

void DifficultySelectUI::SetLeftRight() {
    if (gvelist_.empty()) return;
    chapterbutton_left->SetInteractable(gvelist_.front().chapter_id < currentChapter);
    chapterbutton_right->SetInteractable(currentChapter < gvelist_.back().chapter_id);

    const int64_t missing = ChapterDownload::MissingSize(currentChapter);
    downloadButton.SetActive(missing > 0);
    if (missing == 0) return;
    const std::string label = ChapterDownload::LabelOf(currentChapter);
    downloadButton->SetData(label, label, missing, [this](const std::string&) { SetLeftRight(); });
    levelPanel->RightState(GveLevelPanel::GVE_RIGHT_STATE::REWARD);
}

void DifficultySelectUI::CheckShowHallTips() {
    if (!Store<CampaignProgress>().IsShowHallOpenTips(currentChapter)) return;
    if (!Store<CampaignProgress>().isHall) {
        return HallScreens::Open<HallOpenTipUI>(
            [chapter = currentChapter](HallOpenTipUI& tip) { tip.Open(chapter); });
    }
    TutorialDBManager& seen = TutorialDBManager::Instance();
    seen.SetTutorialFinishValue(TutorialType::HALL_TIPS, currentChapter);
    seen.SendUpdateTutorial();
}

// ---- a level

void DifficultySelectUI::RefreshDifficulty(int32_t level) {
    if (level == currentLevel) return;
    has_chosen_ = true;
    currentLevel = level;
    currentChapter = LevelCampaignConfigManager::Instance().getChapterByLevel(level);
    SetChapter();
    SetlevelData();
}

void DifficultySelectUI::SetlevelData() {
    const LevelInfo* info = LevelChoice::InfoOf(currentLevel);
    levelPanel->SetLevel(currentLevel);
    final_damage_award.SetActive(!Is(info, GVELevelType::SINGLE_PROLOGUE));
    EVENT_DEFINE::GVE_RANK_OPEN_TYPE.Raise(Is(info, GVELevelType::NORMAL) ? GVE_Rank_Type::SMALL
                                                                          : GVE_Rank_Type::Nothing);
    hall_button.SetActive(!Store<CampaignProgress>().isHall && !Is(info, GVELevelType::SINGLE_PROLOGUE) &&
                          !Is(info, GVELevelType::PROLOGUE));
    current_energy_gob.SetActive(!Is(info, GVELevelType::HALL) && !Is(info, GVELevelType::WEEKCHALLENGE));
}

// ---- the hard variant

void DifficultySelectUI::OnHallClick() {
    if (!Store<CampaignProgress>().IsHasHallByChapter(currentChapter))
        return UIUtils::ShowTip("SYSTEM_TIPS_825");
    if (!Store<CampaignProgress>().IsOpenHallByChapter(currentChapter))
        return UIUtils::ShowTip("SYSTEM_TIPS_850");
    constexpr int32_t change = 284, dark_land = 285;
    SoundPlayManager::Instance().PlayFunctionSound(change);
    SoundPlayManager::Instance().PlaySound(dark_land, turning);
    Store<CampaignProgress>().isHall = true;
    has_chosen_ = true;
    SetGveLevelAdapter();
}

void DifficultySelectUI::OnNormalClick() {
    SoundManager::Instance().StopChannel(SoundManager::scene_channel);
    Store<CampaignProgress>().isHall = false;
    has_chosen_ = true;
    SetGveLevelAdapter();
}

void DifficultySelectUI::OnOpenRankType(GVE_Rank_Type type) {
    rankSmallUI->Close();
    HallScreens::Close<GveRankUI>();
    if (type == GVE_Rank_Type::SMALL) rankSmallUI->Open(currentLevel);
    if (type == GVE_Rank_Type::BIG)
        HallScreens::Open<GveRankUI>([level = currentLevel](GveRankUI& ranks) { ranks.Open(level); });
}

// ---- the bars

void DifficultySelectUI::SetEnergy() {
    current_energy_text->SetValue(
        Concat(Store<CampaignProgress>().gveLevelInfo.energy, '/', Store<EnergyAndLimits>().GetMaxEnergy()));
}

void DifficultySelectUI::UpdataMoneyCard() {
    const int32_t left = Store<Backpack>().GetMoneyCardResidueNum();
    money_card_gob.SetActive(left > 0);
    money_card_text->SetValue(TextOf("SYSTEM_TIPS_506", {std::to_string(left)}));
}

void DifficultySelectUI::OnClickDropTips() {
    constexpr int32_t first = 7;
    static constexpr std::array tips = {"SYSTEM_TIPS_1759", "SYSTEM_TIPS_1760", "SYSTEM_TIPS_1761"};
    const int32_t index = currentChapter - first;
    if (index >= 0 && index < static_cast<int32_t>(tips.size()))
        HelpTipUI::ShowHelpTip(tips[static_cast<size_t>(index)]);
}

}  // namespace game
