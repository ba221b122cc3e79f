#include "ui/tower/home/tower_home_ui.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/question.h"
#include "app/text/text_of.h"
#include "config/managers/levels/tower_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/tower.h"
#include "ui/base/ui_utils.h"
#include "ui/tips/help_tip_ui.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerDifficultyItem, skulls, name_text, score_text, desc_text, lock_gob, choose_button);
FIELDS(TowerHomeSelectDifficultyUI, difficulty_template, close_btn);
FIELDS(TowerHomeUI, score_text, coin_text, time_txt, award_btn, collect_btn, shop_btn, rank_btn, help_btn,
       In(Hidden(right_gob), progress_text, single_challenge_button, team_challenge_button,
          In(single_gob, nextAwardUI, skill_btn_icons, skill_text, single_challenge_times_text,
             single_new_challenge_button, single_continue_challenge_button),
          In(Hidden(team_gob), team_challenge_times_text), team_check_button),
       awardPageUI, collectPageUI, shopUI, rankUI, archivedUI, selectDifficultyUI, continueUI, deleteUI);

using engine::Concat;

namespace {

constexpr int32_t unlimited = -1;  // climbs a day

}  // namespace

// ---- how hard

void TowerDifficultyItem::OnShow() {
    TowerScreen::OnShow();
    Listen(choose_button, Bind<&TowerDifficultyItem::Choose>(this));
}

void TowerDifficultyItem::SetData(int32_t difficulty, const engine::Callback<void(int32_t)>& chosen) {
    difficulty_ = difficulty;
    chosen_ = chosen;
    const std::vector<int32_t>& open = Store().unlock_difficultys;
    const bool is_open = std::find(open.begin(), open.end(), difficulty) != open.end();
    const TowerDifficultyInfoVO* row = TowerConfigManager::Instance().GetTowerDifficultyVO(difficulty);
    const int32_t percent = row ? row->score_coefficient : 100;
    name_text->SetValue(TextOf(Concat("TOWER_LEVEL_0", difficulty)));
    score_text->SetValue(is_open ? TextOf("TOWER_SCORE_FACTOR", {Concat(percent, '%')}) : "");
    desc_text->SetValue(!is_open && row && row->unlock_desc != "empty" ? TextOf(row->unlock_desc) : "");
    lock_gob.SetActive(!is_open);
    for (size_t i = 0; i < skulls.size(); ++i) {
        skulls[i].SetActive(static_cast<int32_t>(i) < difficulty);
        skulls[i]->SetTint(is_open ? engine::look::gold : engine::look::note);
    }
}

// Chooses the difficulty, or tells why it's locked.
void TowerDifficultyItem::Choose() {
    if (!lock_gob.Active()) {
        if (chosen_) chosen_(difficulty_);
        return;
    }
    const TowerDifficultyInfoVO* row = TowerConfigManager::Instance().GetTowerDifficultyVO(difficulty_);
    if (row && row->unlock_desc != "empty") UIUtils::ShowTip(row->unlock_desc);
}

void TowerHomeSelectDifficultyUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_btn, Bind<&TowerHomeSelectDifficultyUI::Close>(this));
}

void TowerHomeSelectDifficultyUI::Open(bool is_only_self, int32_t archive_index,
                                       const Widget<Button>& opened_by) {
    opened_by_ = opened_by;
    is_only_self_ = is_only_self;
    archive_index_ = archive_index;
    Object().SetActive(true);
    items_.Show(difficulty_template, TowerConfigManager::Instance().GetDifficultList(),
                [this](TowerDifficultyItem& item, int32_t difficulty) {
                    item.SetData(difficulty, Bind<&TowerHomeSelectDifficultyUI::Choose>(this));
                });
}

void TowerHomeSelectDifficultyUI::Choose(int32_t difficulty) {
    if (is_only_self_) {
        Server::Send(C2S_MESSAGE_TYPE::TOWER_CREATE_SINGLE_ROOM, {.int_value = difficulty});
        LockUntilAnswer(opened_by_, {S2C_MESSAGE_TYPE::TOWER_CREATE_SINGLE_ROOM});
    } else {
        Server::Send(C2S_MESSAGE_TYPE::TOWER_CREATE_TEAM_ROOM,
                     {.archive_index = archive_index_, .difficulty = difficulty});
    }
    Close();
}

// ---- the home

void TowerHomeUI::OnShow() {
    TowerScreen::OnShow();
    Listen(single_new_challenge_button, Bind<&TowerHomeUI::NewClimb>(this));
    Listen(single_continue_challenge_button, Bind<&TowerHomeUI::ContinueClimb>(this));
    Listen(help_btn, engine::Callback<void()>([] { HelpTipUI::ShowHelpTip("TOWER_TIP_7"); }));
    for (const Widget<Button>& opens : {award_btn, nextAwardUI->open_button})
        Listen(opens, engine::Callback<void()>([this] { awardPageUI->Open(); }));
    Listen(collect_btn, engine::Callback<void()>([this] { collectPageUI->OpenBook(); }));
    Listen(shop_btn, engine::Callback<void()>([this] { shopUI->Open(); }));
    Listen(rank_btn, engine::Callback<void()>([this] { rankUI->Open(); }));
    Listen(EVENT_DEFINE::TOWER_UPDATE_REWARD_RED_DOT, Bind<&TowerHomeUI::ShowAwardDot>(this));
    for (const auto& asks : {EVENT_DEFINE::TOWER_CHALLENGE_INFO, EVENT_DEFINE::RECONNECT_SUCCESS})
        Listen(asks, Bind<&TowerHomeUI::AskHowThingsStand>());
    Listen(team_check_button, [this] {
        OpenArchives();
        AskHowThingsStand();  // teammates have come and gone since
    });
    Listen(EVENT_DEFINE::TOWER_TEAM_CONTINUE_ARCHIVE, Bind<&TowerHomeUI::ContinueArchive>(this));
    Listen(EVENT_DEFINE::TOWER_CREAT_TEAM_ARCHIVE, Bind<&TowerHomeUI::CreateArchive>(this));
    Listen(EVENT_DEFINE::TOWER_TEAM_DELETE_ARCHIVE, Bind<&TowerHomeUI::AskToDeleteArchive>(this));
    TabPages::On(this)->SetTabs({{.button = single_challenge_button, .page = single_gob},
                                 {.button = team_challenge_button,
                                  .page = team_gob,
                                  .lock = engine::Callback<std::string()>([] { return "SYSTEM_TIPS_13"; })}});
    SetPage(0);
    using namespace S2C_MESSAGE_TYPE;
    Listen(TOWER_CHALLENGE_INFO, Bind<&TowerHomeUI::TakeSummary>(this));
    Listen(TOWER_DELEVE_ARCHIVE, Bind<&TowerHomeUI::ShowProgress>(this));
    Listen(S2C_MESSAGE_TYPE::TOWER_BUY_GOODS, Bind<&TowerHomeUI::ShowCoins>(this));
    Listen(TOWER_RECEIVE_SCORE_REWARDS, Bind<&TowerHomeUI::ShowAwardDot>(this));  // its page may be closed
    for (const auto refusal :
         {TOWER_CREATE_SINGLE_ROOM_ERROR, TOWER_CHALLENGE_INFO_ERROR, TOWER_CONTINUE_ARCHIVE_ERROR,
          TOWER_CREATE_TEAM_ROOM_ERROR, TOWER_TEAM_CONTINUE_ARCHIVE_ERROR, TOWER_TEAM_DELEVE_ARCHIVE_ERROR})
        Listen(refusal, Bind<&SceneScreens::ShowRefusal>());
    // The saved climb no longer exists, so the home asks for the present state.
    Listen(TOWER_CONTINUE_ARCHIVE_ERROR, Bind<&TowerHomeUI::AskHowThingsStand>());
}

void TowerHomeUI::AskHowThingsStand() {
    Server::Send(C2S_MESSAGE_TYPE::TOWER_CHALLENGE_INFO);
}

void TowerHomeUI::Open() {
    Object().SetActive(true);
    right_gob.SetActive(false);
    // The player may have been called away from any of them.
    selectDifficultyUI.SetActive(false);
    shopUI.SetActive(false);
    awardPageUI.SetActive(false);
    collectPageUI.SetActive(false);
    rankUI.SetActive(false);
    archivedUI.SetActive(false);
    continueUI.SetActive(false);
    deleteUI.SetActive(false);
    AskHowThingsStand();
}

void TowerHomeUI::TakeSummary(const S2C_TowerChallengeInfo& info) {
    towerChallengeInfo_ = info;
    right_gob.SetActive(true);
    score_text->SetValue(std::to_string(info.score));
    ShowCoins();
    ShowProgress();
    ShowWeek();
    time_txt->SetValue(SeasonDates());
    ShowAwardDot();
    if (archivedUI.Active()) OpenArchives();
}

void TowerHomeUI::ShowCoins() {
    coin_text->SetValue(std::to_string(Store().coin));
}

void TowerHomeUI::ShowAwardDot() {
    RedDotManager::ShowRedDot(award_btn->Object(), TowerHomeAwardPageUI::IsHaveReceive(), {-16, -12});
    nextAwardUI->UpdateInfo();
}

std::string TowerHomeUI::TimesLeft(int32_t page) const {
    const int32_t kind = page + 1;
    const int32_t limit = TowerConfigManager::Instance().GetChallengeNum(kind);
    const int32_t* used = towerChallengeInfo_.difficulty_to_used_times.Find(kind);
    return limit == unlimited ? "" : Concat(limit - (used ? *used : 0), '/', limit);
}

void TowerHomeUI::ShowProgress() {
    const bool has_climb = Store().has_single_progress;
    const std::string times = TimesLeft(0);
    single_challenge_times_text.SetActive(!times.empty());
    single_challenge_times_text->SetValue(times);
    team_challenge_times_text->SetValue(TimesLeft(1));
    progress_text->SetValue(TextOf(has_climb ? "TOWER_HAS_CLIMB" : "TOWER_NO_CLIMB"));
    single_continue_challenge_button.SetActive(has_climb);
    single_new_challenge_button->SetStyle(has_climb ? Button::Style::Plain : Button::Style::Main);
    if (single_new_challenge_button) {
        constexpr float height = 64, beside_the_other = 160, alone = 504;
        engine::Area::Of(single_new_challenge_button->Object())
            ->SetSize({has_climb ? beside_the_other : alone, height});
    }
}

void TowerHomeUI::ShowWeek() {
    const TowerRotateBuffVO* week = TowerConfigManager::Instance().GetRotateBuffVO(Store().rotate_buff_id);
    skill_text->SetValue("");
    for (size_t i = 0; i < skill_btn_icons.size(); ++i) {
        const bool is_there = week && i < week->icon.size();
        skill_btn_icons[i].SetActive(is_there);
        if (!is_there) continue;
        skill_btn_icons[i]->SetIcon(week->icon[i].substr(week->icon[i].find('/') + 1));
        const std::string text = i < week->desc.size() ? TextOf(week->desc[i]) : "";
        if (i == 0) skill_text->SetValue(text);
        Listen(skill_btn_icons[i], engine::Callback<void()>([this, text] { skill_text->SetValue(text); }));
    }
}

void TowerHomeUI::ContinueClimb() {
    Server::Send(C2S_MESSAGE_TYPE::TOWER_CONTINUE_ARCHIVE);
    LockUntilAnswer(single_continue_challenge_button, {S2C_MESSAGE_TYPE::TOWER_CONTINUE_ARCHIVE});
}

// A new climb replaces the saved one, so the player is asked first: whether to continue that one, and then
// whether to drop it.
void TowerHomeUI::NewClimb() {
    if (!Store().has_single_progress) return selectDifficultyUI->Open(true, 0, single_new_challenge_button);
    const engine::Callback<void()> ask_for_end([this] {
        deleteUI->ShowConfirm(TextOf("TOWER_ASK_END"), engine::Callback<void()>([] {
                                  Server::Send(C2S_MESSAGE_TYPE::TOWER_DELEVE_ARCHIVE);
                              }),
                              TextOf("SYSTEM_TIPS_1"));
    });
    continueUI->ShowConfirm(TextOf("TOWER_ASK_CONTINUE"), Bind<&TowerHomeUI::ContinueClimb>(this),
                            TextOf("SYSTEM_TIPS_1"), ask_for_end);
}

// ---- climbs of two

void TowerHomeUI::ContinueArchive(int32_t index) {
    Server::Send(C2S_MESSAGE_TYPE::TOWER_TEAM_CONTINUE_ARCHIVE, {.int_value = index});
    archivedUI->Close();
}

void TowerHomeUI::CreateArchive(int32_t index) {
    selectDifficultyUI->Open(false, index);
}

void TowerHomeUI::AskToDeleteArchive(int32_t index) {
    const engine::Callback<void()> end([this, index] {
        Question::AskOnce(*this, C2S_MESSAGE_TYPE::TOWER_TEAM_DELEVE_ARCHIVE, {.int_value = index},
                          S2C_MESSAGE_TYPE::TOWER_TEAM_DELEVE_ARCHIVE,
                          [this, index] { ForgetArchive(index); });
    });
    deleteUI->ShowConfirm(TextOf("TOWER_ASK_END"), end, TextOf("SYSTEM_TIPS_1"));
}

void TowerHomeUI::ForgetArchive(int32_t index) {
    std::erase_if(towerChallengeInfo_.team_infos,
                  [&](const S2C_TeamChallengeInfo& info) { return info.index == index; });
    if (Store().team_archive_index == index) Store().ForgetClimb();
    if (archivedUI.Active()) OpenArchives();
}

}  // namespace game
