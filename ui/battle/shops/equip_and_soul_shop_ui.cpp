#include "ui/battle/shops/equip_and_soul_shop_ui.h"

#include <string>
#include <utility>

#include "app/services/sound_play_manager.h"
#include "app/tutorials/guide_manager.h"
#include "battle/commands/challenges_commands.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment_purchase_commands.h"
#include "battle/commands/soul_shop_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/sound_define.h"
#include "engine/templates/fields.h"
#include "ui/base/tab_pages.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(EquipAndSoulShopUI,
       In(window_gob, btn_equip, btn_soul, btn_gold_tower, btn_close, equipShopUI, soulShopUI, goldTowerUI));
FIELDS(ShopButton, soulshop_button);

namespace {

struct Shop {
    ButtonFunctionType function;
    FrameSyncActionType buys;
};
constexpr Shop equipment{ButtonFunctionType::EQUIPSHOP, command::buy_box},
    souls{ButtonFunctionType::SOULSHOP, command::buy_soul_buff},
    towers{ButtonFunctionType::GOLDSHOP, command::buy_gold_tower};

// Duels go without shops, although they know the command that buys boxes.
bool IsOpen(const Shop& shop) {
    const BattleUserDBManager& db = BattleUserDBManager::Instance();
    const GameMode mode = db.userDB.current_game_mode;
    return !IsMode(mode, ModeFamily::versus) && db.HasFunction(shop.function) &&
           CommandsOf(mode).Find(shop.buys);
}

// Levels may show a shop that is still closed: then this is the reason.
std::string WhyClosed(const Shop& shop) {
    const auto function = BattleUserDBManager::Instance().GetBattleFunctionByType(shop.function);
    return std::string(function.state == ButtonFunctionValue::LOCK ? function.tips : "");
}

}  // namespace

bool EquipAndSoulShopUI::IsThere() {
    return IsOpen(equipment) || IsOpen(souls) || IsOpen(towers);
}

bool EquipAndSoulShopUI::SellsBoxes() {
    return IsOpen(equipment);
}

void EquipAndSoulShopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&EquipAndSoulShopUI::Close>(this));
    Listen(EVENT_DEFINE::BATTLE_MOUSE_DOWN, Bind<&EquipAndSoulShopUI::Close>(this));
    std::vector<Tab> tabs;
    int first = TabPages::none;
    const auto add = [&](const Widget<Button>& button, SceneObject& page, const Shop& shop) {
        button.SetActive(IsOpen(shop));
        if (first == TabPages::none && IsOpen(shop)) first = static_cast<int>(tabs.size());
        tabs.push_back({.button = button, .page = page, .lock = [shop] { return WhyClosed(shop); }});
    };
    add(btn_equip, equipShopUI->Object(), equipment);
    add(btn_soul, soulShopUI->Object(), souls);
    add(btn_gold_tower, goldTowerUI->Object(), towers);
    const auto pages = TabPages::On(this);
    pages->SetTabs(std::move(tabs));
    pages->Select(first);
}

void EquipAndSoulShopUI::Open() {
    constexpr int32_t opened_sound = SOUND_DEFINE::function_dakaishangdian;
    BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    hud->OpenSidePanel(*this);  // a touch on the field closes it
    hud->OpenLeftPanel(*this);
    SoundPlayManager::Instance().PlayFunctionSound(opened_sound);
}

void EquipAndSoulShopUI::SetChosedUI(int tab) {
    TabPages::On(this)->Select(tab);
}

// ---- the button

void ShopButton::OnShow() {
    BasicUIScreen::OnShow();
    is_closed_ = false;
    soulshop_button.SetActive(EquipAndSoulShopUI::IsThere());
    Listen(soulshop_button, [] {
        BattleHud* hud = BattleHud::Current();
        if (!hud) return;
        if (hud->equipAndSoulShopUI.Active()) return hud->equipAndSoulShopUI->Close();
        hud->equipAndSoulShopUI->Open();
    });
}

// A guide may keep the player out of it for a while.
void ShopButton::OnStep() {
    constexpr int32_t in_guides = 4;
    const bool is_closed = GuideManager::Instance().IsFunctionClose(in_guides);
    if (std::exchange(is_closed_, is_closed) != is_closed)
        soulshop_button.SetActive(!is_closed && EquipAndSoulShopUI::IsThere());
}

}  // namespace game
