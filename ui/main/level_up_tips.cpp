#include "ui/main/level_up_tips.h"

#include <algorithm>

#include "app/feature.h"
#include "app/services/sound_play_manager.h"
#include "app/states/current_state.h"
#include "app/states/leave_room.h"
#include "app/states/state_events.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/main/hall_events.h"
#include "ui/rewards/reward_tips.h"
#include "ui/settlement/settlement_gve_rank_tips_ui.h"

namespace game {

FIELDS(LevelUpTipUI, oldlevelText, newlevelText, In(scroll, function_tip, rewardIcons), close_button,
       goto_button, Hidden(finger));
FIELDS(PvpLevelUpTipUI, title_text, close_button, goto_button, Hidden(finger));
FIELDS(ModeOpenTipUI, bg, chaptername, tips, close_button);
FIELDS(FunctionOpenItem, functionName, jumpbutton);
FIELDS(LevelUpFuncOpenTipUI, functionText, functions, close_button, goto_button);

namespace {

// ---- the queue

// One that can't be loaded keeps nobody from the next.
Callback<void()> PassOver() {
    return [] { EVENT_DEFINE::POP_TIPUI_CLOSE.Raise(); };
}
template <class Tip, auto value>
void OpenTip(const AnyUpPopData& pop) {
    HallScreens::OpenAnywhere<Tip>([shown = pop.*value](Tip& tip) { tip.Open(shown); }, PassOver());
}
void OpenRankUp(const AnyUpPopData& pop) {
    HallScreens::OpenAnywhere<SettlementGveRankTipsUI>(
        [pop](SettlementGveRankTipsUI& tip) { tip.Open(pop.getGveRankUp, pop.pop_value); }, PassOver());
}
// The lobby may have told it before this one's turn came, or the player has found the way himself.
bool IsNews(const AnyUpPopData& pop) {
    const CampaignProgress& progress = Store<CampaignProgress>();
    if (pop.pop_type == AnyUpPop_Type::HALL_OPEN) return progress.IsShowHallOpenTips(pop.pop_value);
    if (pop.pop_type == AnyUpPop_Type::ENDLESS_OPEN) return progress.IsShowEndlessOpenTips(pop.pop_value);
    return true;
}
template <class Tip>
bool IsTipOpen() {
    return HallScreens::Held<Tip>().Active();
}
struct TipRow {
    AnyUpPop_Type type;
    void (*open)(const AnyUpPopData& pop);
    bool (*is_open)();
};
constexpr TipRow tips[] = {
    {AnyUpPop_Type::LEVELUP, OpenTip<LevelUpTipUI, &AnyUpPopData::levelupData>, IsTipOpen<LevelUpTipUI>},
    {AnyUpPop_Type::PVP_LEVELUP, OpenTip<PvpLevelUpTipUI, &AnyUpPopData::pop_value>,
     IsTipOpen<PvpLevelUpTipUI>},
    {AnyUpPop_Type::HALL_OPEN, OpenTip<HallOpenTipUI, &AnyUpPopData::pop_value>, IsTipOpen<HallOpenTipUI>},
    {AnyUpPop_Type::ENDLESS_OPEN, OpenTip<EndlessOpenTipUI, &AnyUpPopData::pop_value>,
     IsTipOpen<EndlessOpenTipUI>},
    {AnyUpPop_Type::GVE_RANK_UP, OpenRankUp, IsTipOpen<SettlementGveRankTipsUI>},
};

}  // namespace

bool ShowPopTips() {
    if (std::ranges::any_of(tips, [](const TipRow& tip) { return tip.is_open(); })) return false;
    std::vector<AnyUpPopData>& queue = Store<PopUpQueue>().anyUp_PopList;
    while (!queue.empty() && !RewardTips::Instance().HasMore()) {
        const AnyUpPopData pop = std::move(queue.front());
        queue.erase(queue.begin());
        if (!IsNews(pop)) continue;
        for (const TipRow& tip : tips) {
            if (tip.type != pop.pop_type) continue;
            tip.open(pop);
            return true;
        }
    }
    return false;
}

void CheckAnyUpPop() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    if (!battle.is_gve() || BattleReadyManager::Instance().room_id == -1) return;
    const int32_t chapter = LevelCampaignConfigManager::Instance().getChapterByLevel(battle.battle_level);
    if (!Store<CampaignProgress>().IsShowHallOpenTips(chapter)) return;
    Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::HALL_OPEN, .pop_value = chapter});
}

// ---- what they share

void GrowthTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&GrowthTipUI::OnClose>(this));
    Listen(goto_button, Bind<&GrowthTipUI::OnGoto>(this));
    PlayAnimation();
}

void GrowthTipUI::OnClose() {
    Close();
    EVENT_DEFINE::POP_TIPUI_CLOSE.Raise();
}

void GrowthTipUI::ShowWay(bool has_way, Goal goal) {
    has_way = has_way && !BattleCanvasUI::Instance();  // that one is left by its own way
    goal_ = goal;
    Object().SetActive(true);
    goto_button.SetActive(has_way);
    goto_button->SetInteractable(true);
    finger.SetActive(has_way);
    if (has_way) finger->PointAt(ScreenTarget(engine::Ref<SceneObject>(goto_button->Object())));
}

void GrowthTipUI::OnGoto() {
    goto_button->SetInteractable(false);
    LeaveRoomThen(Bind<&GrowthTipUI::ToJump>(this), Bind<&GrowthTipUI::OnClose>(this));
}

void GrowthTipUI::ToJump() {
    Close();
    EVENT_DEFINE::LEVELUP_GOTO.Raise(static_cast<int32_t>(goal_));
    // Who is there already stays, and hears what comes next.
    if (goal_ == Goal::Hall && CurrentState::Is("GAME_STATE_MAIN")) EVENT_DEFINE::POP_TIPUI_CLOSE.Raise();
}

// ---- each of them

void LevelUpTipUI::Open(const S2C_UserLevelInfo& info) {
    curlevel_ = info.level;
    const PlayerUserExpConfigVO* row = PlayerConfigManager::Instance().GetUserLevelData(info.level - 1);
    const auto name = Store<CampaignProgress>().IsOpenSpecialChannel
                          ? &PlayerUserExpConfigVO::channel_open_name
                          : &PlayerUserExpConfigVO::open_name;
    const std::string opened(FieldOf(row, name));
    const bool has_name = !opened.empty() && opened != "empty";
    const bool opens_function = FieldOf(row, &PlayerUserExpConfigVO::function_activated) != 0;
    ShowWay(opens_function && !TutorialDBManager::Instance().IsFinish(TutorialType::MAIN));
    close_button.SetActive(!goto_button.Active());

    oldlevelText->SetValue(std::to_string(Store<UserCurrentDBVO>().prelevel));
    newlevelText->SetValue(std::to_string(info.level));
    function_tip.SetActive(has_name);
    if (has_name) function_tip->SetValue(TextOf("SYSTEM_TIPS_539") + TextOf(opened));
    std::vector<ItemAnyInfo> rewards =
        RewardLists::GetAnyInfoList(info.up_level_reward_resource, info.up_level_reward_items);
    std::stable_partition(rewards.begin(), rewards.end(),
                          [](const ItemAnyInfo& reward) { return reward.item_type == ITEM_TYPE::hero; });
    rewardIcons.SetActive(!rewards.empty());
    rewardIcons->SetListed(rewards);
    for (const Widget<RewardItem>& cell : rewardIcons->item_list) cell->item_button.SetActive(false);
    SoundPlayManager::Instance().PlayFunctionSound(339);
}

void LevelUpTipUI::Close() {
    Store<UserCurrentDBVO>().prelevel = curlevel_;
    GrowthTipUI::Close();
}

void PvpLevelUpTipUI::Open(int32_t) {
    ShowWay(HasState("GAME_STATE_RANK"), Goal::Ranks);
    // Without the second button, this one stands in the middle.
    if (!goto_button.Active() && close_button) {
        engine::Area& area = *engine::Area::Of(close_button->Object());
        area.SetPosition({0, area.Position().y});
    }
    title_text->SetValue(TextOf("SYSTEM_TIPS_997"));
}

struct ModeOpenTipUI::Row {
    TutorialType hint;  // under which it's remembered as seen
    std::array<std::string_view, 3> tips;
};
const ModeOpenTipUI::Row ModeOpenTipUI::hall = {TutorialType::HALL_TIPS,
                                                {"SYSTEM_TIPS_815", "SYSTEM_TIPS_816", "SYSTEM_TIPS_817"}};
const ModeOpenTipUI::Row ModeOpenTipUI::endless = {TutorialType::ENDLESS,
                                                   {"SYSTEM_TIPS_907", "SYSTEM_TIPS_908", "SYSTEM_TIPS_909"}};

void ModeOpenTipUI::Show(const Row& row, int32_t value) {
    ShowWay(false);
    TutorialDBManager& seen = TutorialDBManager::Instance();
    seen.SetTutorialFinishValue(row.hint, value);
    seen.SendUpdateTutorial();
    for (size_t i = 0; i < tips.size(); ++i) tips[i]->SetValue(TextOf(row.tips[i]));
    SoundPlayManager::Instance().PlayFunctionSound(336);
}

void HallOpenTipUI::Open(int32_t chapter) {
    Show(hall, chapter);
    const std::optional<ChapterInfo> info = Store<CampaignProgress>().GetChapterInfo(chapter, false);
    if (!info || info->hallLevelList.empty()) return;
    const LevelInfo* level =
        LevelCampaignConfigManager::Instance().GetLevelInfo(info->hallLevelList.front().levelID);
    SetAddressableRawImage(bg, FieldOf(level, &LevelInfo::difficulty_bkg_icon));
    chaptername->SetValue(TextOf(FieldOf(level, &LevelInfo::chapters_name)));
}

void EndlessOpenTipUI::OnClose() {
    GrowthTipUI::OnClose();
    EVENT_DEFINE::ENDLESS_OPENTIPS_CLOSE.Raise();
}

// ---- what levels open

namespace {

struct OpenedFunction {
    int32_t level;
    std::string_view name;
    bool has_way = true;
};
constexpr std::array<OpenedFunction, 4> opened_functions = {{
    {2, "SYSTEM_TIPS_445"},
    {5, "SYSTEM_TIPS_451"},
    {6, "SYSTEM_TIPS_452", false},
    {100, "SYSTEM_TIPS_460"},
}};

}  // namespace

void FunctionOpenItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(jumpbutton, Bind<&FunctionOpenItem::OnJump>(this));
    Listen(EVENT_DEFINE::TOUCH_JUMP_BUTTON, Bind<&FunctionOpenItem::CloseJump>(this));
    CloseJump(false);
}

void FunctionOpenItem::SetData(int32_t level) {
    const auto opened = std::ranges::find(opened_functions, level, &OpenedFunction::level);
    const bool is_known = opened != opened_functions.end();
    if (is_known) functionName->SetValue(TextOf(opened->name));
    jumpbutton.SetActive(is_known && opened->has_way &&
                         !TutorialDBManager::Instance().IsFinish(TutorialType::MAIN));
}

void FunctionOpenItem::OnJump() {
    EVENT_DEFINE::TOUCH_JUMP_BUTTON.Raise(true);
    const auto stay = [] { EVENT_DEFINE::TOUCH_JUMP_BUTTON.Raise(false); };
    const auto jump = [stay] {
        stay();
        EVENT_DEFINE::LEVELUP_GOTO.Raise(static_cast<int32_t>(GrowthTipUI::Goal::Hall));
    };
    LeaveRoomThen(jump, stay);
}

void LevelUpFuncOpenTipUI::Open() {
    ShowWay(false);
    for (size_t i = 0; i < functions.size(); ++i) {
        const int32_t level = opened_functions[i].level;
        functions[i].SetActive(Store<UserCurrentDBVO>().level >= level);
        functions[i]->SetData(level);
    }
}

}  // namespace game
