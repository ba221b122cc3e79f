#include "ui/battle/raid/raid_battle_tips_ui.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>

#include "app/text/text_of.h"
#include "battle/raid/raid_events.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(RaidBattleTipsUI, Hidden(In(tip_gob, tip_icon, tip_title, tip_text)));

namespace {

// Each name is part of two texts: RAID_TIP_L2_P1_WIN, and RAID_TIP_L2_P1_WIN_DESC for what follows from it.
constexpr struct {
    int32_t type;
    std::string_view name;
    bool is_won;
} tips[] = {
    {1, "L2_P1_WIN", true},    {2, "L2_P1_LOSE1", false}, {3, "L2_P1_LOSE2", false}, {4, "L2_P2_LOSE", false},
    {5, "L2_P3_WIN", true},    {6, "L2_P3_LOSE", false},  {7, "L2_P3_START", true},  {8, "L3_P1_LOSE", false},
    {9, "L3_P3_WIN", true},    {10, "L3_P2_WIN", true},   {11, "L4_P2_WIN", true},   {12, "L4_P3_WIN", true},
    {13, "L4_P3_LOSE", false},
};

}  // namespace

void RaidBattleTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::RAID_BATTLE_SHOW_TIPS, Bind<&RaidBattleTipsUI::ShowTips>(this));
    Listen(EVENT_DEFINE::RAID_BATTLE_HIDE_TIPS, Bind<&RaidBattleTipsUI::HideTips>(this));
}

void RaidBattleTipsUI::ShowTips(int32_t type) {
    const auto tip = std::ranges::find_if(tips, [&](const auto& known) { return known.type == type; });
    tip_gob.SetActive(tip != std::end(tips));
    if (tip == std::end(tips)) return;
    const std::string key = engine::Concat("RAID_TIP_", tip->name);
    tip_title->SetValue(TextOf(key));
    tip_text->SetValue(TextOf(key + "_DESC"));
    tip_icon->SetSprite({.name = tip->is_won ? "laurel-crown" : "cracked-shield"});
    tip_icon->SetTint(tip->is_won ? engine::look::gold : engine::look::bad);
}

}  // namespace game
