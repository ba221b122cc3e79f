#include "ui/profile/achieve_tips_ui.h"

#include <utility>

#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/templates/backdrop.h"
#include "engine/ui/look.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

FIELDS(AchieveTipItem, m_animation, m_icon, m_name, m_desc, rewards);
FIELDS(AchieveTipsUI, m_bg);

namespace {

// Lets touches through, so that the player can go on with what he does.
void LetTouchesThrough(SceneObject& object) {
    if (auto* graphic = object.Get<engine::Graphic>()) graphic->SetBlocksTouches(false);
    for (SceneObject* child : object.Children()) LetTouchesThrough(*child);
}

}  // namespace

void AchieveTips::Add(int32_t trophy, int32_t tier, int64_t) {
    const TrophyConfigVO* row = PlayerConfigManager::Instance().GetTrophyByIdAndLevel(trophy, tier);
    const std::vector<int32_t>& targets = FieldOf(row, &TrophyConfigVO::trophy_value);
    const auto place = static_cast<size_t>(tier) - 1;
    if (!Store<FunctionOpening>().IsFunctionOpen(GameFunction::achievements) || place >= targets.size())
        return;
    Store<AchieveTips>().msgQueue.push_back(
        {.name = TextOf(row->name),
         .desc = TextOf(row->desc, {GameUtils::GetSimpleValue(engine::BigInt(targets[place]))}),
         .achieve_id = trophy,
         .newLevel = tier});
}

void AchieveTipItem::OnCreate() {
    BasicUIScreen::OnCreate();
    LetTouchesThrough(Object());
}

void AchieveTipItem::Show(const AchieveGetedInfo& info) {
    const PlayerConfigManager& config = PlayerConfigManager::Instance();
    Object().SetActive(true);
    m_name->SetValue(info.name);
    m_desc->SetValue(info.desc);
    const TrophyConfigVO* trophy = config.GetTrophyByIdAndLevel(info.achieve_id, info.newLevel);
    const std::vector<std::string>& icons = FieldOf(trophy, &TrophyConfigVO::icons);
    const auto place = static_cast<size_t>(info.newLevel) - 1;
    const std::string& icon = place < icons.size() ? icons[place] : FieldOf(trophy, &TrophyConfigVO::icon);
    SetAddressableRawImage(m_icon, icon, {icon.substr(icon.rfind('/') + 1), engine::look::gold});
    const TrophyCaseVO* reward = config.GetTrophyCaseByLevel(info.achieve_id, info.newLevel);
    const std::vector<ItemAnyInfo> items =
        reward ? RewardLists::GetAnyInfoList(reward->resource, reward->item_reward)
               : std::vector<ItemAnyInfo>();
    for (size_t i = 0; i < rewards.size(); ++i) {
        rewards[i].SetActive(i < items.size());
        if (i < items.size()) rewards[i]->SetData(items[i]);
    }
    PlayAnimation();
}

void AchieveTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Object().GetOrAdd<engine::StaysInFront>();
    m_bg.SetActive(false);
    is_show_ing_ = false;
}

// The player may be about to accept a new friend.
void AchieveTipsUI::LeaveRoomForRequests() {
    constexpr float gap = 8;  // points
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!hall) return;
    engine::Area& own = *engine::Area::Of(m_bg->Object());
    float lower = 0;
    for (const Widget<FriendApplyTipUI>& request : {hall->friendApplyTipUI, hall->friendApplyTipUI_alone}) {
        if (!request.Active()) continue;
        const engine::Rect card = engine::Area::Of(*request->card)->ScreenRect(), place = own.ScreenRect();
        lower = (place.Max().y - card.y) * own.Size().y / place.height + gap;
    }
    own.SetShift({0, -lower});
}

void AchieveTipsUI::OnStep() {
    constexpr float seconds = 2;
    LeaveRoomForRequests();
    std::deque<AchieveGetedInfo>& waiting = Store<AchieveTips>().msgQueue;
    if (is_show_ing_ || waiting.empty()) return;
    is_show_ing_ = true;
    m_bg->Show(waiting.front());
    waiting.pop_front();
    CallLater(seconds, [this] {
        is_show_ing_ = false;
        m_bg.SetActive(false);
    });
}

}  // namespace game
