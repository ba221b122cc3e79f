#include "ui/endless/endless_room_player_ui.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/rooms/rooms.h"
#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/animation/tween.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "net/messages/endless.h"
#include "ui/base/ui_utils.h"
#include "ui/endless/endless_events.h"
#include "ui/endless/endless_levels.h"
#include "ui/team_preparation/skills/pet_use_skill_ui.h"

namespace game {

FIELDS(EndlessRoomUseKeyItem, key_icon, key_name, choose_button);

namespace {

constexpr int32_t secret_room = 16;  // a screen of the scripts
constexpr int32_t first_key = 1;

}  // namespace

// ---- its settings

void EndlessRoomSettingUI::Open(const RoomView& room) {
    GVERoomSettingUI::Open(room);
    room_name->SetValue(EndlessLevels::NameOf(room.level));
    room_chapter_name->SetValue(room_name->Value());
    if (room.has_password) room_password->SetPlaceholder("********");
}

// ---- its key

void EndlessRoomUseKeyItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { chosen(key_info_); });
}

void EndlessRoomUseKeyItem::Open(const S2C_EndlessGVERoomKeyInfo& key) {
    key_info_ = key;
    Object().SetActive(true);
    const EndlessKeyInfo* known =
        EndlessLevelCampaignConfigManager::Instance().TryGetEndlessKeyVO(key.goods_id);
    key_name->SetValue(TextOf(FieldOf(known, &EndlessKeyInfo::name)));
    if (known) SetAddressableRawImage(key_icon, known->icon);
}

// ---- the room

void EndlessRoomPlayerUI::ListFields(engine::FieldList& list) {
    RoomScreen::ListFields(list);
    list.Add(NAMED_FIELDS(level_name, level_desc, best_wave_text, endlessRoomUseKeyItem, player_apply_button,
                          stone_apply_button, dalu_citiao_button, btn_open_room_setting, endlessRoomSettingUI,
                          Hidden(endlessKeyRoomBuffUI), Hidden(In(load_animator, left_leaf, right_leaf))));
}

void EndlessRoomPlayerUI::OnShow() {
    RoomScreen::OnShow();
    YVKBridgeManager& scripts = YVKBridgeManager::Instance();
    Listen(player_apply_button, [&scripts] { scripts.OpenEndlessPlayerApplyUI(); });
    Listen(stone_apply_button, [&scripts] { scripts.OpenEndlessStoneApplyUI(); });
    Listen(dalu_citiao_button, [this, &scripts] { scripts.OpenEndlessDaluTipsUI(roomUI->Room().level); });
    Listen(btn_open_room_setting, [this] { endlessRoomSettingUI->Open(roomUI->Room()); });
    Listen(EVENT_DEFINE::HOME_CHANGE_ANIMATION, Bind<&EndlessRoomPlayerUI::LoadAnimationFinish>(this));
    Listen(S2C_MESSAGE_TYPE::ENDLESS_GVE_REFUSE_ROOM_INVITATION,
           Callback<void()>([] { UIUtils::ShowTip("SYSTEM_TIPS_1626"); }));
    endlessRoomUseKeyItem->chosen = [this](const S2C_EndlessGVERoomKeyInfo& key) {
        endlessKeyRoomBuffUI->Open(key);
    };
    endlessRoomSettingUI->Close();
    is_first_ = true;
    // After a battle the furthest wave has changed, and the next battle is compared with it.
    Listen(EVENT_DEFINE::ENDLESS_UPDATA, Bind<&EndlessRoomPlayerUI::ShowFurthest>(this));
    Server::Send(C2S_MESSAGE_TYPE::GET_ALCHEMY_INFO);
    PetUseSkillUI::CheckSkillItemNum(GameMode::endless);
}

void EndlessRoomPlayerUI::OnHide() {
    endlessKeyRoomBuffUI->Close();
    LoadAnimationFinish();
    RoomScreen::OnHide();
}

void EndlessRoomPlayerUI::Refresh(const RoomView& room) {
    const std::string name = EndlessLevels::NameOf(room.level);
    roomUI->room_name->SetValue(name);
    level_name->SetValue(name);
    std::string desc;
    for (const std::string& line : FieldOf(EndlessLevels::InfoOf(room.level), &EndlessLevelInfo::level_desc))
        desc += (desc.empty() ? "" : "\n") + TextOf(line);
    level_desc->SetValue(desc);
    ShowFurthest();
    btn_open_room_setting.SetActive(roomUI->player_self_is_leader());

    const S2C_EndlessGVERoomInfo& record = Rooms::Of<S2C_EndlessGVERoomInfo>();
    const EndlessType type = EndlessLevels::TypeOf(room.level);
    ShowKey(record, type == EndlessType::USE_KEY);
    ShowSecretRoom(record, type == EndlessType::USE_STONE);
    is_first_ = false;
}

void EndlessRoomPlayerUI::ShowFurthest() {
    const int32_t furthest = EndlessLevels::FurthestWave(roomUI->Room().level);
    best_wave_text->SetValue(furthest > 0 ? TextOf("ENDLESS_ROOM_FURTHEST", {std::to_string(furthest)})
                                          : TextOf("ENDLESS_ROOM_NEW"));
}

void EndlessRoomPlayerUI::ShowKey(const S2C_EndlessGVERoomInfo& room, bool needs_key) {
    const S2C_EndlessGVERoomKeyInfo* key = needs_key ? room.index_to_key_info.Find(first_key) : nullptr;
    if (!key) endlessKeyRoomBuffUI->Close();
    const bool has_key = key && key->goods_id > 0;
    if (!has_key) return endlessRoomUseKeyItem->Close();
    endlessRoomUseKeyItem->Open(*key);
    endlessKeyRoomBuffUI->UpdateInfo(*key);
    if (is_first_) OpenDoor();
}

void EndlessRoomPlayerUI::ShowSecretRoom(const S2C_EndlessGVERoomInfo& room, bool is_secret) {
    const bool is_leader = is_secret && roomUI->player_self_is_leader();
    player_apply_button.SetActive(is_leader && room.select_apply_flag);
    stone_apply_button.SetActive(is_leader);
    dalu_citiao_button.SetActive(false);
    if (!is_secret) return EVENT_DEFINE::YVK_CLOSE_UI.Raise(secret_room);
    Store<CampaignProgress>().SetSecretRoomInfo(room);
    EVENT_DEFINE::YVK_OPEN_UI.Raise(secret_room, room.level);
}

// Opens the door that had closed behind the player in the lobby.
void EndlessRoomPlayerUI::OpenDoor() {
    constexpr float seconds = 0.35f, width = 1200;
    load_animator.SetActive(true);
    const auto slide = [](SceneObject& leaf, float way) {
        engine::Area& area = *engine::Area::Of(leaf);
        area.SetShift({});
        return engine::ChangeTo<&engine::Area::Shift, &engine::Area::SetShift>(area, engine::Vec2{way, 0},
                                                                               seconds);
    };
    engine::PlayTween(engine::Together({slide(*left_leaf, -width), slide(*right_leaf, width)})
                          .WhenDone(Bind<&EndlessRoomPlayerUI::LoadAnimationFinish>(this)));
}

}  // namespace game
