#include "ui/tower/run/tower_map_ui.h"

#include <algorithm>
#include <map>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/text/text_of.h"
#include "config/managers/levels/fair_tower_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "net/messages/tower.h"
#include "ui/base/ui_utils.h"
#include "ui/tower/heroes/tower_war_hero_ui.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerMapNodeSkillItem, icon, desc_text);
FIELDS(TowerNodeLegendItem, icon, name_text, desc_text);
FIELDS(TowerMapNodeDetailUI, icon, name_text, desc_text, In(skill_parent, skill_template), into_button,
       close_button, mapUI);
FIELDS(TowerMapUI, In(scrollView, floor_template), floor_text, topUI, buttomUI, close_button,
       Hidden(pre_teammate_item), Hidden(next_teammate_item), In(hint_gob, legend), nodeDetailUI, warHeroUI,
       shopUI, eventUI, recruitHeroUI, collectRewardUI, chapterChangeUI);

namespace {

// The text about what the player can win at this kind of node.
std::string GainOf(int32_t type) {
    return TextOf(engine::Concat("TOWER_NODE_", type, "_GAIN"));
}

}  // namespace

// ---- the detail

void TowerMapNodeSkillItem::SetData(const std::string& address, const std::string& text) {
    ShowSign(icon, address);
    desc_text->SetValue(TextOf(text));
}

void TowerNodeLegendItem::SetData(TowerLevelType type) {
    const auto number = static_cast<int32_t>(type);
    const TowerLevelTypeConfigVO* row = TowerConfigManager::Instance().GetLevelTypeConfigVO(number);
    Object().SetActive(row != nullptr);
    if (!row) return;
    ShowSign(icon, row->icon);
    name_text->SetValue(TextOf(row->name));
    desc_text->SetValue(GainOf(number));
}

void TowerMapNodeDetailUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerMapNodeDetailUI::Close>(this));
    Listen(into_button, Bind<&TowerMapNodeDetailUI::IntoClick>(this));
    Listen(EVENT_DEFINE::TOWER_CHOOSE_PATH_BATTLE, Bind<&TowerMapNodeDetailUI::Go>(this));
}

void TowerMapNodeDetailUI::Open(int32_t node) {
    Object().SetActive(true);
    choose_id_ = node;
    const TowerConfigManager& table = TowerConfigManager::Instance();
    const int32_t* type = Climb().GetAllStepEvent(mapUI->ShownChapter()).Find(node);
    choose_type_ = static_cast<TowerLevelType>(type ? *type : 0);
    const TowerLevelTypeConfigVO* row = type ? table.GetLevelTypeConfigVO(*type) : nullptr;
    icon.SetActive(row != nullptr);
    if (row) ShowSign(icon, row->icon);
    name_text->SetValue(TextOf(row ? std::string_view(row->name) : "TOWER_TIP_3"));
    desc_text->SetValue(row ? TextOf(row->desc) : "");

    const bool is_changed =
        choose_type_ == TowerLevelType::battle_normal || choose_type_ == TowerLevelType::battle_hard;
    const TowerRotateBuffVO* week =
        is_changed && !Store().is_activity ? table.GetRotateBuffVO(Store().rotate_buff_id) : nullptr;
    std::vector<std::pair<std::string, std::string>> skills;
    for (size_t i = 0; week && i < std::min(week->icon.size(), week->desc.size()); ++i)
        skills.emplace_back(week->icon[i], week->desc[i]);
    skill_items_.Show(skill_template, skills, [](TowerMapNodeSkillItem& item, const auto& skill) {
        item.SetData(skill.first, skill.second);
    });
}

void TowerMapNodeDetailUI::Close() {
    Object().SetActive(false);
    mapUI->ForgetChosen();
}

void TowerMapNodeDetailUI::IntoClick() {
    const std::vector<int32_t>& history = Climb().GetStepChooseHistory(mapUI->ShownChapter());
    const int32_t last = history.empty() ? -1 : history.back();
    if (choose_id_ == last) {
        if (!Climb().current_event.passed) mapUI->ChoosePathFinish();
    } else if (choose_id_ > last) {
        Go();
    }
}

void TowerMapNodeDetailUI::Go() {
    Ask(into_button, tower::choose_path, choose_id_);
}

// ---- the map

void TowerMapUI::OnShow() {
    TowerScreen::OnShow();
    for (size_t i = 0; i < legend.size(); ++i) legend[i]->SetData(static_cast<TowerLevelType>(i + 1));
    Listen(close_button, Bind<&TowerMapUI::Leave>(this));
    Listen(tower::choose_path, Bind<&TowerMapUI::TakePath>(this));
    Listen(EVENT_DEFINE::TOWER_COLLECT_REWARD_TIP, Bind<&TowerCollectRewardUI::Open>(&*collectRewardUI));
    Listen(EVENT_DEFINE::TOWER_UPDATE_TEAMMATE, Bind<&TowerMapUI::ShowTeammate>(this));
    // After a refusal the list of heroes opens again: it was closed when the request was sent, and without it
    // the climb couldn't go on.
    using namespace S2C_MESSAGE_TYPE;
    for (const auto refusal : {TOWER_RECRUIT_ERROR, TOWER_TEAM_RECRUIT_ERROR, ACTIVITY_TOWER_RECRUIT_ERROR,
                               TOWER_RECRUIT_GIVE_UP_ERROR, TOWER_TEAM_RECRUIT_GIVE_UP_ERROR,
                               ACTIVITY_TOWER_RECRUIT_GIVE_UP_ERROR})
        Listen(refusal, Bind<&TowerMapUI::OpenRecruits>(this));
}

void TowerMapUI::Open(bool draws_lines) {
    is_battle_continue_ = draws_lines;
    Object().SetActive(true);
    eventUI->Close();
    shopUI->Close();
    warHeroUI.SetActive(false);
    recruitHeroUI.SetActive(false);
    nodeDetailUI.SetActive(false);
    UpdateInfo();

    const TowerInfo& climb = Climb();
    // While the node that led into a new chapter is still being played, the old chapter is shown.
    const bool is_held_back = climb.chapter >= 2 && climb.chapter_level == 0 && !climb.current_event.passed;
    shown_chapter_ = is_held_back ? climb.chapter - 1 : climb.chapter;
    shown_level_ = static_cast<int32_t>(climb.GetStepChooseHistory(shown_chapter_).size());
    InitMapNode(shown_chapter_);

    if (climb.current_event.Type() != TowerLevelType::shop && !climb.recruit_label_to_times.Empty()) {
        eventUI->Open();
        eventUI->SetEventData(climb.current_event.options_event);
        OpenRecruits();
    }
}

void TowerMapUI::OpenRecruits() {
    const auto& waiting = Climb().recruit_label_to_times;
    if (!waiting.Empty()) recruitHeroUI->Open(waiting.Keys().front(), false);
}

void TowerMapUI::UpdateInfo() {
    buttomUI->UpdateInfo();
    topUI->UpdateInfo();
}

std::vector<const TowerNextStepPathVO*> TowerMapUI::PathsIn(int32_t chapter) {
    const int32_t difficulty = Climb().difficulty;
    const TowerConfigManager& table = TowerConfigManager::Instance();
    return Climb().is_team       ? table.GetTeamTowerNextStepPath(difficulty, chapter)
           : Store().is_activity ? FairTowerConfigManager::Instance().GetTowerNextStepPath(chapter)
                                 : table.GetTowerNextStepPath(difficulty, chapter);
}

void TowerMapUI::InitMapNode(int32_t chapter) {
    if (shown_level_ == 0) chapterChangeUI->Open(chapter);
    choose_id_ = 0;
    const std::string name = TextOf("SYSTEM_TIPS_811", {std::to_string(chapter)});
    floor_text->SetValue(
        Store().is_activity
            ? name
            : engine::Concat(TextOf(engine::Concat("TOWER_LEVEL_0", Climb().difficulty)), "-", name));

    std::map<int32_t, std::vector<NodeInfo>> by_floor;
    for (const TowerNextStepPathVO* row : PathsIn(chapter)) {
        by_floor[row->level].push_back(
            {.floor = row->level, .id = row->choose_id, .next_ids = row->next_step_path});
    }
    floor_count_ = static_cast<int32_t>(by_floor.size());
    std::vector<std::vector<NodeInfo>> from_above;
    for (auto& [floor, nodes] : by_floor) from_above.insert(from_above.begin(), std::move(nodes));
    floors_.Show(floor_template, from_above, &TowerMapFloorItem::SetData);
    StartRoutine(DrawLines(std::exchange(is_battle_continue_, false)));
    ShowTeammate();
}

// Waits for the end of the frame, as the floors have no positions before.
engine::Routine TowerMapUI::DrawLines(bool is_animated) {
    co_await engine::EndOfFrame();
    for (int i = floors_.Count() - 1; i >= 0; --i) floors_[i]->SetLine(is_animated);
    MapMove();
}

void TowerMapUI::UpdateFloorList() {
    EVENT_DEFINE::TOWER_UPDATE_MAP_NODE.Raise();
    for (int i = floors_.Count() - 1; i >= 0; --i) floors_[i]->SetLine(true);
}

Widget<TowerMapNodeItem> TowerMapUI::GetMapNodeItem(int32_t id) const {
    for (int i = 0; i < floors_.Count(); ++i) {
        if (const Widget<TowerMapNodeItem> node = floors_[i]->GetNodeItem(id)) return node;
    }
    return {};
}

// ---- what the player does

void TowerMapUI::ChooseNode(int32_t node) {
    choose_id_ = node;
    nodeDetailUI->Open(node);
    EVENT_DEFINE::TOWER_CHOOSE_MAP_NODE.Raise();
}

void TowerMapUI::ForgetChosen() {
    choose_id_ = 0;
    EVENT_DEFINE::TOWER_CHOOSE_MAP_NODE.Raise();
}

void TowerMapUI::Leave() {
    Close();
    if (Store().is_activity) return YVKBridgeManager::Instance().OpenActivityTowerUI();
    EVENT_DEFINE::TOWER_CHALLENGE_INFO.Raise();
}

// ---- what comes of it

// Follows the climb after the server has accepted the chosen node. If the climb has gone on into the next
// chapter, that one is shown.
void TowerMapUI::TakePath() {
    const TowerInfo& climb = Climb();
    if (IsHeldBack() && climb.current_event.passed) {
        FollowClimb();
    } else {
        shown_level_ = static_cast<int32_t>(climb.GetStepChooseHistory(shown_chapter_).size());
        UpdateFloorList();
    }
    ChoosePathFinish();
    UpdateInfo();
}

void TowerMapUI::ChoosePathFinish() {
    nodeDetailUI->Close();
    const TowerCurrentEvent& event = Climb().current_event;
    if (event.passed) return MapMove();
    if (event.Battle()) {
        if (event.IsBattle() && event.battle_event.is_2p) {
            Server::Send(C2S_MESSAGE_TYPE::TOWER_BATTLE_CREATE_TEAM_ROOM,
                         {.archive_index = Store().team_archive_index, .is_outer = false});
        } else {
            warHeroUI->Open(true);
        }
    } else if (event.Type() == TowerLevelType::shop) {
        shopUI->Open();
    } else if (event.Type() == TowerLevelType::gamble) {
        eventUI->Open();
        eventUI->SetGambleData(event.gamble_event);
    } else if (event.HasOptions()) {
        eventUI->Open();
        eventUI->SetEventData(event.options_event);
    }
}

void TowerMapUI::LeaveNode() {
    choose_id_ = 0;
    Climb().current_event.passed = true;
    if (IsHeldBack()) {
        FollowClimb();
    } else {
        ChoosePathFinish();
        UpdateFloorList();
    }
    UpdateInfo();
}

void TowerMapUI::FollowClimb() {
    shown_chapter_ = Climb().chapter;
    shown_level_ = Climb().chapter_level;
    nodeDetailUI->Close();
    InitMapNode(shown_chapter_);
}

// Scrolls the player's floor into the middle, as far as the map reaches.
void TowerMapUI::MapMove() {
    int32_t floor = 0;
    if (shown_level_ >= 2) {
        const bool goes_on = shown_level_ < floor_count_ && Climb().current_event.passed;
        floor = shown_level_ - 1 + (goes_on ? 1 : 0);
    }
    const Widget<TowerMapFloorItem> row = floors_[floors_.Count() - 1 - floor];
    if (!row) return;
    const auto middle = [](const SceneObject& object) {
        return engine::Area::Of(object)->ScreenRect().Center().y;
    };
    const float scale = engine::Area::Of(scrollView->Object())->ScreenRect().height /
                        std::max(1.0f, engine::Area::Of(scrollView->Object())->Size().y);
    const float away = (middle(scrollView->Object()) - middle(row->Object())) / std::max(scale, 0.01f);
    scrollView->SetOffset({scrollView->Offset().x, scrollView->Offset().y + away});
}

void TowerMapUI::ShowTeammate() {
    const S2C_TowerTeammateProgressSync& mate = Store().teammateInfo;
    const bool has_mate = Climb().is_team && mate.teammate_chapter_level >= 1;
    pre_teammate_item.SetActive(has_mate && mate.teammate_chapter < shown_chapter_);
    next_teammate_item.SetActive(has_mate && mate.teammate_chapter > shown_chapter_);
    if (has_mate) {
        pre_teammate_item->SetData();
        next_teammate_item->SetData();
    }
}

}  // namespace game
