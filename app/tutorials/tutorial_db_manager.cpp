#include "app/tutorials/tutorial_db_manager.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "app/services/lobby_reports.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/user_db_manager.h"
#include "base/number_set.h"
#include "base/storage/json_manager.h"
#include "config/managers/steps/guide_config_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/io/preferences.h"
#include "net/messages/account.h"

namespace game {

namespace {

uint32_t BitOf(int32_t group) {
    return 1u << (static_cast<uint32_t>(group) % 32);
}

std::string KeyOfChanges() {
    return UserDBManager::Instance().CetUserPlayerPrefsKey("tutorial_changes");
}

}  // namespace

// ---- the words

void TutorialDBManager::SetDataStep(std::vector<int32_t> steps) {
    if (changes_.empty()) LoadChanges();
    singleprologueBaseID = TutorialBattleConfigManager::Instance().GetOpenBase();
    is_check_ver = true;
    Take(std::move(steps));
}

// The record may be older than what has been finished here, or the server may never have heard of it.
void TutorialDBManager::Take(std::vector<int32_t> steps) {
    tutorial_steps = std::move(steps);
    if (changes_.empty()) return;
    bool is_known = true;
    for (size_t type = 0; type < changes_.size(); ++type) {
        if (changes_[type].bits == 0) continue;
        if (type >= tutorial_steps.size()) tutorial_steps.resize(type + 1);
        const int32_t told = tutorial_steps[type];
        tutorial_steps[type] = Applied(told, changes_[type]);
        is_known &= tutorial_steps[type] == told;
    }
    if (!is_known) return SendUpdateTutorial();
    changes_.clear();
    SaveChanges();
}

int32_t TutorialDBManager::GetTutorialFinishValue(TutorialType type) const {
    const auto place = static_cast<size_t>(type);
    return place < tutorial_steps.size() ? tutorial_steps[place] : 0;
}

bool TutorialDBManager::IsFinishGroup(TutorialType type, int32_t group) const {
    return (static_cast<uint32_t>(GetTutorialFinishValue(type)) & BitOf(group)) != 0;
}

void TutorialDBManager::SetTutorialFinishValue(TutorialType type, int32_t group) {
    SetBits(type, BitOf(group), BitOf(group));
}
void TutorialDBManager::SetTutorialResetValue(TutorialType type, int32_t group) {
    SetBits(type, BitOf(group), 0);
}
void TutorialDBManager::SetTutorialVer(TutorialType type, int32_t version) {
    SetBits(type, ~0u, static_cast<uint32_t>(version));
}

void TutorialDBManager::SetBits(TutorialType type, uint32_t bits, uint32_t values) {
    if (type == TutorialType::NONE) return;
    const auto place = static_cast<size_t>(type);
    if (place >= tutorial_steps.size()) tutorial_steps.resize(place + 1);
    if (place >= changes_.size()) changes_.resize(place + 1);
    const Change now = {static_cast<int32_t>(bits), static_cast<int32_t>(values)};
    changes_[place] = {changes_[place].bits | now.bits, Applied(changes_[place].values, now)};
    tutorial_steps[place] = Applied(tutorial_steps[place], now);
    SaveChanges();
}

// What is lost is told again with the next record that comes. A report would be kept, and might later take
// the place of what he has learned on another device.
void TutorialDBManager::SendUpdateTutorial() const {
    // What a guide has taught that ends on the start screen would count for whoever signs in next.
    if (Store<UserCurrentDBVO>().session_id == 0) return;
    Server::Send(C2S_MESSAGE_TYPE::UPDATE_TUTORIAL, {.tutorial_steps = tutorial_steps});
}

// On the device as a plain list, the bits and their values in turn.
void TutorialDBManager::LoadChanges() {
    const std::string saved = engine::Preferences::Shared().GetText(KeyOfChanges());
    if (saved.empty()) return;
    const auto numbers = tolvi::JsonManager::ReadVO<std::vector<int32_t>>("tutorials", saved);
    if (!numbers) return;
    for (size_t place = 0; place + 1 < numbers->size(); place += 2)
        changes_.push_back({(*numbers)[place], (*numbers)[place + 1]});
}
void TutorialDBManager::SaveChanges() const {
    engine::Preferences& preferences = engine::Preferences::Shared();
    if (changes_.empty()) return preferences.Delete(KeyOfChanges());
    std::vector<int32_t> numbers;
    for (const Change& change : changes_) numbers.insert(numbers.end(), {change.bits, change.values});
    preferences.SetText(KeyOfChanges(), tolvi::JsonManager::JsonVoToString(numbers));
}

// ---- newer tables

void TutorialDBManager::CheckVerData() {
    if (!std::exchange(is_check_ver, false)) return;
    bool has_changed = false;
    const auto bring_up = [&](const auto& config, TutorialType type, TutorialType version) {
        if (GetTutorialFinishValue(version) >= config.GetVer()) return;
        const auto before = static_cast<uint32_t>(GetTutorialFinishValue(type));
        for (const int32_t id : config.GetVerUp()) {
            const VerUpDataVO* change = config.GetVerUpData(id);
            const int32_t channel = Store<CampaignProgress>().IsOpenSpecialChannel ? 1 : 0;
            if (!change || change->channel != channel || !(before & BitOf(change->groud_id))) continue;
            constexpr int32_t is_known = 0, is_taught_again = 1;
            if (change->act == is_taught_again) SetTutorialResetValue(type, change->groud_id);
            if (change->act != is_known) continue;
            for (const int32_t group : change->target_id) SetTutorialFinishValue(type, group);
        }
        SetTutorialVer(version, config.GetVer());
        has_changed = true;
    };
    bring_up(TutorialMainConfigManager::Instance(), TutorialType::MAIN, TutorialType::MAIN_VER);
    bring_up(GuideConfigManager::Instance(), TutorialType::GUIDE_MAIN, TutorialType::GUIDE_VER);
    if (has_changed) SendUpdateTutorial();
}

// ---- questions

bool TutorialDBManager::IsFinish(TutorialType type) const {
    if (!is_on) return true;
    if (type != TutorialType::MAIN && type != TutorialType::RAID) return IsFinishGroup(type, 0);
    return std::ranges::all_of(TutorialMainConfigManager::Instance().GetTutorialGroup(type),
                               [&](int32_t group) { return IsFinishGroup(type, group); });
}

bool TutorialDBManager::GetIsOpenTutorial(TutorialType type, bool is_channel) const {
    return is_on && TutorialBaseConfigManager::Instance().GetIsOpenTutorial(type, is_channel);
}

bool TutorialDBManager::IsSinglePrologueTutorial(int32_t level) const {
    return singleprologueBaseID != 0 && level == std::abs(singleprologueBaseID);
}

// ---- statistics

void TutorialDBManager::AddRecordStep(TutorialType type, int32_t step, bool is_skipped) {
    const auto number = static_cast<int32_t>(type);
    const bool is_there = std::ranges::any_of(step_record_list, [&](const C2S_TutorialStep& one) {
        return one.type == number && one.step == step;
    });
    if (!is_there) step_record_list.push_back({.type = number, .step = step, .is_skip = is_skipped});
}

void TutorialDBManager::SendRecordStep() {
    if (step_record_list.empty()) return;
    LobbyReports::Instance().Send(C2S_MESSAGE_TYPE::RECORD_TUTORIAL_STEP,
                                  {.list = std::exchange(step_record_list, {})}, {});
}

}  // namespace game
