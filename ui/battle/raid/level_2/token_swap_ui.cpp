#include "ui/battle/raid/level_2/token_swap_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/scene/runtime.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/raid/level_2/token_color.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

FIELDS(RaidAuthenticatingObjectItem, icon);
FIELDS(RaidAuthenticatingObjectSwapItem, object_item, name_text, player_name_text);
FIELDS(RaidAuthenticatingObjectSwapUI, In(window_gob, close_button, items, current_item, desc_text, note_text,
                                          put_button, take_button, Hidden(change_effect_gob)));

namespace {

constexpr int32_t nobody = -1;
constexpr int32_t black = 1, white = 2;

double Seconds() {
    return engine::Runtime::Current().Clock().total;
}

}  // namespace

void RaidAuthenticatingObjectItem::SetData(int32_t color) {
    Object().SetActive(color > 0);
    icon->SetTint(color == black ? engine::Hex(0x8a78c8) : engine::Hex(0xeef4fb));
}

void RaidAuthenticatingObjectSwapItem::SetData(int32_t session_id, int32_t color) {
    const S2C_SimpleUserInfo* player = RaidRooms::FindPlayer(session_id);
    object_item->SetData(player ? color : 0);
    name_text->SetValue(TokenColor::NameOf(color));
    ShowPlayerName(player_name_text, player ? player->name : TextOf("RAID_DRAGONS_NOBODY"));
    player_name_text->SetColor(session_id == RaidRooms::OwnPlayer() ? engine::Hex(0x7bff00)
                               : player                             ? engine::look::text
                                                                    : engine::look::note);
}

void RaidAuthenticatingObjectSwapUI::OnCreate() {
    BasicUIScreen::OnCreate();
    using namespace EVENT_DEFINE;
    ListenForLife(RAID_CHANGE_PLAYER_COLOR, Bind<&RaidAuthenticatingObjectSwapUI::UpdateList>(this));
    ListenForLife(RAID_UPDATE_PLAYER_COLOR, Bind<&RaidAuthenticatingObjectSwapUI::UpdateList>(this));
    ListenForLife(RAID_CHANGE_PLAYER_COLOR_EFFECT, Bind<&RaidAuthenticatingObjectSwapUI::SwapEffect>(this));
}

void RaidAuthenticatingObjectSwapUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [this] { Close(); });
    Listen(put_button, [this] { Send(TokenColor::Own()); });
    Listen(take_button, [this] { Send(nobody); });
    UpdateList();
}

void RaidAuthenticatingObjectSwapUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenVote(*this);
    Object().SetActive(true);
    change_effect_gob.SetActive(false);
    UpdateList();
}

void RaidAuthenticatingObjectSwapUI::UpdateList() {
    if (shows_swap_until_ > Seconds()) return;
    const std::vector<int32_t> offering =
        RaidSyncMeaasgeManager::Instance().Now()->GetNeedChangeDragonColorPlayers();
    items[0]->SetData(offering.empty() ? nobody : offering[0], black);
    items[1]->SetData(offering.size() < 2 ? nobody : offering[1], white);
    const int32_t own = TokenColor::Own();
    const RaidAuthenticatingObjectVO* token =
        RaidBattleConfigManager::Instance().TryGetAuthenticatingObjectVO(own);
    current_item->SetData(own);
    desc_text->SetValue(token ? TextOf(token->desc) : TextOf("SYSTEM_TIPS_1265"));
    const bool offers = Has(offering, RaidRooms::OwnPlayer());
    put_button.SetActive(!offers);
    take_button.SetActive(offers);
    // Only one scale of each colour can be offered at a time.
    const bool is_free = own > 0 && ItemAt(offering, own - 1) == nobody;
    put_button->SetInteractable(is_free);
}

// Shows the two players of a change for a second, with the scales that they had.
void RaidAuthenticatingObjectSwapUI::SwapEffect(int32_t from_black, int32_t from_white) {
    constexpr double stays = 1;
    items[0]->SetData(from_black, black);
    items[1]->SetData(from_white, white);
    change_effect_gob.SetActive(true);
    shows_swap_until_ = Seconds() + stays;
}

void RaidAuthenticatingObjectSwapUI::OnStep() {
    if (shows_swap_until_ == 0 || shows_swap_until_ > Seconds()) return;
    shows_swap_until_ = 0;
    change_effect_gob.SetActive(false);
    EVENT_DEFINE::RAID_UPDATE_PLAYER_COLOR.Queue();
}

// Behind a change, the same offer would be one of the new scale.
void RaidAuthenticatingObjectSwapUI::Send(int32_t offer) {
    constexpr int32_t change_color = 20;  // message between the rooms
    if (!RaidRooms::IsOnItsWay(change_color)) RaidRooms::SendRaidSync(change_color, {offer});
}

}  // namespace game
