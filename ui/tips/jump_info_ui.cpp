#include "ui/tips/jump_info_ui.h"

#include <algorithm>
#include <iterator>

#include "app/feature.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/state_events.h"
#include "app/text/text_of.h"
#include "config/managers/items/item_config_manager.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/mode_card.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

FIELDS(JumpInfoItem, desc, btn_jump);
FIELDS(JumpInfoUI, item_template);

namespace {

// The types of the table item_jump, and the states that they lead to.
struct JumpTarget {
    int32_t type;
    std::string_view state;
};
constexpr JumpTarget targets[] = {
    {1, "GAME_STATE_TOWER_MAIN"},          {2, "GAME_STATE_GVE_CREATROOM"}, {3, "GAME_STATE_ENDLESS_MAIN"},
    {4, "GAME_STATE_MAIN_SHOP"},           {5, "GAME_STATE_GUILD"},         {6, "GAME_STATE_MAIL"},
    {7, "GAME_STATE_GVE_BACK_PACK"},       {8, "GAME_STATE_STORY_PREPAER"}, {9, "GAME_STATE_STONE_PREPARE"},
    {10, "GAME_STATE_WORLD_BOSS_PREPAER"}, {11, "GAME_STATE_BATTLE_PASS"},  {12, "GAME_STATE_MAIN"},
};

// Scripts know the way to all of them, and whether it's open.
bool ScriptsLead() {
    return Serves("Go");
}

// The state that a way leads to; empty if no family has it yet.
std::string_view StateOf(const JumpInfo& jump) {
    const auto target = std::find_if(std::begin(targets), std::end(targets),
                                     [&](const JumpTarget& target) { return target.type == jump.type; });
    return target != std::end(targets) && HasState(target->state) ? target->state : std::string_view();
}

}  // namespace

void JumpInfoItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_jump, Bind<&JumpInfoItem::Jump>(this));
}

void JumpInfoItem::SetData(const JumpInfo* jump) {
    type_ = jump->type;
    state_ = StateOf(*jump);
    page_.reset();
    if (!jump->jump_param.empty() && !jump->jump_param[0].empty()) page_ = jump->jump_param[0][0];
    desc->SetValue(TextOf(jump->jump_desc));
}

void JumpInfoItem::Jump() {
    const bool is_scripted = ScriptsLead();
    if (!is_scripted && HallMode::IsClosed(state_)) return UIUtils::ShowTip("JUMP_CLOSED");
    HallScreens::Close<ItemInfoTipsUI>();
    if (is_scripted) return YVKBridgeManager::Instance().GoToAnywhere(type_);
    page_ ? EVENT_DEFINE::SET_GAME_STATE_PARAM.Raise(state_, *page_)
          : EVENT_DEFINE::SET_GAME_STATE.Raise(state_);
}

void JumpInfoUI::SetData(const std::vector<int32_t>& jump_ids) {
    std::vector<const JumpInfo*> jumps;
    for (const int32_t id : jump_ids) {
        const JumpInfo* jump = ItemConfigManager::Instance().GetJumpInfo(id);
        if (jump && (ScriptsLead() || !StateOf(*jump).empty())) jumps.push_back(jump);
    }
    // The ways begin in the hall, so they are hidden in other scenes.
    Object().SetActive(!jumps.empty() && MainSceneCanvasUI::Instance());
    items_.Show(item_template, jumps, &JumpInfoItem::SetData);
}

}  // namespace game
