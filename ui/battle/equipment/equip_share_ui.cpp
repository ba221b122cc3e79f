#include "ui/battle/equipment/equip_share_ui.h"

#include <algorithm>
#include <utility>

#include "app/text/text_of.h"
#include "battle/commands/sharing_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/sharing_events.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/base/player_name.h"
#include "ui/battle/equipment/mates.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(EquipShareItem, equipShareUI, face, Hidden(marks), player_icon, name_text);
FIELDS(EquipShareUI, In(window_gob, close_button, equipShareItems, heroShareItems, hint_text, descUI,
                        heroCardDescUI, receive_button));
FIELDS(ShareButton, Hidden(share_equip_button));

// ---- one of them

void EquipShareItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&EquipShareItem::Choose>(this);
    marks->SetBlocksTouches(false);
}

void EquipShareItem::Clear() {
    id_ = -1;
    Object().SetActive(false);
}

void EquipShareItem::Show(int32_t id, int32_t session_id, bool raises) {
    id_ = id;
    Object().SetActive(true);
    face->Mark({.chosen = equipShareUI->IsChosen(id), .raises = raises});
    const PlayerInGameVO* mate = PlayerInGameManager::GetPlayer(session_id);
    ShowPlayerName(name_text, mate ? mate->name : "");
    player_icon.SetActive(mate != nullptr);
    if (!mate) return;
    player_icon->SetIcon(mate->image);
    player_icon->SetIconFrame(mate->ornament_map);
}

void EquipShareItem::ShowItem(const SharePlayerInBattleEquipmentVO& share) {
    face->Show(EquipmentLook::Of(*share.playerInBattleEquipmentVO));
    Show(share.playerInBattleEquipmentVO->smid, share.share_player_session_id);
}

void EquipShareItem::ShowHero(const ShareHeroVO& share) {
    constexpr int32_t first_colour = 2;  // equipment has one below those of heroes
    const HeroConfigManager& table = HeroConfigManager::Instance();
    const PlayerInGameVO* me = OwnPlayer::Vo();  // whoever takes him has him in his own skin
    const SkinDataVO* skin =
        table.GetSkinData(me ? me->GetCurrentHeroIDBySkinID(share.share_hero_id) : share.share_hero_id);
    EquipmentLook look;
    if (skin) {
        look.icon = skin->icon;
        look.name = TextOf(skin->name);
    }
    look.level = first_colour + FieldOf(table.GetHeroData(share.share_hero_id), &HeroDataVO::colour);
    face->Show(look);
    face->level_stars->SetLevel(0);
    marks.SetActive(true);
    marks->Show(share.share_hero_id, false);
    Show(share.share_herosmid, share.share_player_session_id,
         OwnPlayer::MergesWith(share.share_hero_id) != -1);
}

void EquipShareItem::Choose() {
    equipShareUI->Choose(id_);
}

// ---- all of them

void EquipShareUI::OnShow() {
    chosen_ = -1;
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&EquipShareUI::Close>(this));
    Listen(receive_button, Bind<&EquipShareUI::ReceiveEquipmentOrHeroCard>(this));
    Listen(EVENT_DEFINE::REFRESH_SHARE_EQUIPMENT_AND_HERO, Bind<&EquipShareUI::Draw>(this));
    Listen(EVENT_DEFINE::BATTLE_MOUSE_DOWN, Bind<&EquipShareUI::Close>(this));
}

void EquipShareUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*this);
}

void EquipShareUI::Draw() {
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void EquipShareUI::Choose(int32_t id) {
    chosen_ = id == chosen_ ? -1 : id;
    Draw();
}

void EquipShareUI::Refresh(const PlayerInGameVO& me) {
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    const std::vector<SharePlayerInBattleEquipmentVO> items = players.GetShareEquipemntList(me.is_blue_team);
    const std::vector<ShareHeroVO> heroes = players.GetShareHeroList(me.is_blue_team);
    const auto show = [](const auto& places, const auto& shares, auto draw) {
        for (size_t i = 0; i < places.size(); ++i) {
            if (i < shares.size()) {
                (places[i].operator->()->*draw)(shares[i]);
            } else {
                places[i]->Clear();
            }
        }
    };
    show(equipShareItems, items, &EquipShareItem::ShowItem);
    show(heroShareItems, heroes, &EquipShareItem::ShowHero);
    const auto item = std::find_if(items.begin(), items.end(), [&](const auto& share) {
        return share.playerInBattleEquipmentVO->smid == chosen_;
    });
    const auto hero = std::find_if(heroes.begin(), heroes.end(),
                                   [&](const ShareHeroVO& share) { return share.share_herosmid == chosen_; });
    receive_button->SetInteractable(item != items.end() || hero != heroes.end());
    hint_text.SetActive(item == items.end() && hero == heroes.end());
    hint_text->SetValue(TextOf(items.empty() && heroes.empty() ? "SHARES_ARE_GONE" : "SHARES_WAIT"));
    if (item == items.end()) {
        descUI->Close();
    } else {
        descUI->SetData(item->playerInBattleEquipmentVO, -1);
    }
    if (hero == heroes.end()) {
        heroCardDescUI->Close();
    } else {
        heroCardDescUI->SetData(me.GetCurrentHeroIDBySkinID(hero->share_hero_id), me);
    }
}

// Takes the chosen item or hero. Mates::Take asks first about a hero whom the battle may refuse: he would be
// gone for the mates, too.
void EquipShareUI::ReceiveEquipmentOrHeroCard() {
    if (chosen_ == -1) return;
    const int32_t hero = PlayerInGameManager::Instance()->GetShareHeroSkinId(chosen_);
    if (hero == -1) {
        SendCommand(command::recvive_share_equipment, chosen_);
    } else if (Mates::CheckRedCardValidation(hero)) {
        Mates::Take(hero, [card = chosen_] { SendCommand(command::receive_share_backpack_heroid, card); });
    }
}

// ---- the button

void ShareButton::OnShow() {
    OwnPlayerView::OnShow();
    share_equip_button.SetActive(BattleUserDBManager::Instance().userDB.CanShare());
    Listen(share_equip_button, [] {
        if (BattleHud* hud = BattleHud::Current()) hud->equipShareUI->Open();
    });
    Listen(EVENT_DEFINE::REFRESH_SHARE_EQUIPMENT_AND_HERO, Bind<&ShareButton::Draw>(this));
}

void ShareButton::OnStep() {
    OwnPlayerView::OnStep();
    const BattleHud* hud = BattleHud::Current();
    const bool is_target = DragItem::IsDragging() && hud && hud->HasBackpackOpen();
    if (std::exchange(is_target_, is_target) != is_target) Draw();
}

void ShareButton::Draw() {
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void ShareButton::Refresh(const PlayerInGameVO& me) {
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    const size_t count = players.GetShareEquipemntList(me.is_blue_team).size() +
                         players.GetShareHeroList(me.is_blue_team).size();
    share_equip_button->SetLabel(is_target_ ? TextOf("SHARE_HERE")
                                            : TextOf("SHARED_THINGS", {engine::Concat(count)}));
}

}  // namespace game
