#include "ui/rooms/room_seat.h"

#include <utility>

#include "app/rooms/room_events.h"
#include "app/rooms/rooms.h"
#include "app/services/player_actions.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "battle/loop/mode_family.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "ui/base/stands_for.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/players/worn_name.h"
#include "ui/team_preparation/skills/pet_use_skill_ui.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

FIELDS(RoomSeat, In(no_body, no_body_text, no_body_note, invite_button, sit_button),
       In(has_body, In(portrait_gob, player_portrait), Hidden(room_effect_gob), player_icon, player_name,
          title_item, room_leader, is_me, resvip_gob, advip_gob, Hidden(speaker_gob), Hidden(mic_gob),
          In(guild_gob, guild_name_text, guild_buff_desc, guild_append), skill_item, skill_button,
          Hidden(In(pet_gob, pet_icon)), readyed, In(no_ready, no_ready_text), frame, kick_up_button,
          transfer_room_leader, add_friend_button),
       btn_open_change, Hidden(In(obj_change, btn_change_index, btn_close_change)));

void SeatFrame::Paint(const engine::Sheet& sheet) {
    sheet.list.Box(sheet.area,
                   {color_.WithAlpha(0), color_.WithAlpha(0), sheet.Size(12), color_, sheet.Line(2)});
}

void RoomSeat::OnCreate() {
    BasicUIScreen::OnCreate();
    if (portrait_gob) engine::Area::Of(*portrait_gob)->SetClips(true);
}

void RoomSeat::OnShow() {
    BasicUIScreen::OnShow();
    Listen(invite_button, [this] { invite(); });
    Listen(sit_button, [this] { sit(static_cast<int32_t>(seat_)); });
    Listen(kick_up_button, [this] { rules_->kick(player_session_id_); });
    Listen(transfer_room_leader, Bind<&RoomSeat::TransferLeader>(this));
    Listen(add_friend_button, Bind<&RoomSeat::AddFriend>(this));
    Listen(skill_button, [this] {
        HallScreens::Open<PetUseSkillUI>([this](PetUseSkillUI& skills) { skills.Open(rules_->mode); });
    });
    Listen(guild_append, [] { HelpTipUI::ShowHelpTip("ROOM_GUILD_HELP"); });
    Listen(btn_open_change, [this] { obj_change.SetActive(true); });
    Listen(btn_close_change, [this] { obj_change.SetActive(false); });
    for (size_t to = 0; to < most; ++to) Listen(btn_change_index[to], [this, to] { ChangeIndex(to); });
    Listen(EVENT_DEFINE::UPDATE_RRIEND, Bind<&RoomSeat::ShowFriend>(this));
}

void RoomSeat::OnHide() {
    SetTitleEffect({}, false);
    ClearOrnament();
    BasicUIScreen::OnHide();
}

void RoomSeat::SetData(const RoomRules& rules, const RoomView& room, size_t seat, bool delay) {
    const RoomMemberView* member = room.At(seat);
    const bool is_led = room.leader == Store<UserCurrentDBVO>().session_id;  // by this player
    rules_ = &rules;
    seat_ = seat;
    player_session_id_ = member ? member->card.session_id : 0;
    StandsFor::On(this)->Set(player_session_id_);
    no_body.SetActive(!member);
    has_body.SetActive(member != nullptr);
    btn_open_change.SetActive(member && is_led && rules.change_sites && room.sites.size() > 1);
    obj_change.SetActive(false);
    const size_t first = seat - seat % most;
    for (size_t to = 0; to < most; ++to)
        btn_change_index[to].SetActive(first + to != seat && first + to < room.sites.size());
    if (!member) return NoBody(rules, room);

    const bool is_me_here = player_session_id_ == Store<UserCurrentDBVO>().session_id;
    kick_up_button.SetActive(is_led && !is_me_here && rules.kick);
    transfer_room_leader.SetActive(is_led && !is_me_here && rules.hand_over);
    ShowPlayer(room, *member);
    SetTitleEffect(member->card.ornaments, delay && !rules.begins_quietly);
    SetRoomEffect(member->card.ornaments);
}

void RoomSeat::NoBody(const RoomRules& rules, const RoomView& room) {
    const bool is_open = (rules.has_company || rules.is_listed) && !room.has_password;
    const bool is_listed_by_call = rules.waiting.ask && !rules.is_listed;
    no_body_note->SetValue(TextOf(!is_open            ? "ROOM_SEAT_INVITED"
                                  : is_listed_by_call ? "ROOM_SEAT_OPEN"
                                                      : "ROOM_SEAT_AWAITS"));
    invite_button.SetActive(invite && rules.level(room.level).hall_type != GVELevelType::SINGLE_PROLOGUE);
    sit_button.SetActive(static_cast<bool>(sit));
    SetTitleEffect({}, false);
    ClearOrnament();
}

void RoomSeat::ShowPlayer(const RoomView& room, const RoomMemberView& member) {
    constexpr int32_t visiting_card = 3;
    constexpr int32_t VIP_SILVER = 1, VIP_GOLD = 2;  // kinds of cards
    const PlayerCard& card = member.card;
    const bool is_me_here = card.session_id == Store<UserCurrentDBVO>().session_id;
    player_icon->SetData(card);
    ShowPlayerName(player_name, card.name, rules_->has_plain_names ? Ornaments() : card.ornaments);
    is_me.SetActive(is_me_here);
    room_leader.SetActive(card.session_id == room.leader);
    resvip_gob.SetActive(Has(member.vip_types, VIP_SILVER));
    advip_gob.SetActive(Has(member.vip_types, VIP_GOLD));
    const bool has_skills = HasPlayerSkills(rules_->mode) && Store<FunctionOpening>().ArePlayerSkillsOpen() &&
                            rules_->level(room.level).hall_type != GVELevelType::PROLOGUE;
    skill_item.SetActive(has_skills && member.skill.id != -1);
    skill_item->SetData(member.skill.id, member.skill.level, member.skill.is_break);
    skill_button.SetActive(has_skills && is_me_here);
    skill_button->SetIcon(member.skill.id == -1 ? "health-normal" : "");
    const PetDataVO* pet = PetConfigManager::Instance().GetPet(member.pet.pet_id);
    const bool has_pet = rules_->shows_pets && member.pet.pet_id != 0 && pet;
    pet_gob.SetActive(has_pet);
    if (has_pet) ShowAsset(pet_icon, pet->icon);
    namespace look = engine::look;
    frame->SetBlocksTouches(false);
    frame->SetColor(is_me_here ? look::gold : member.is_ready ? look::good : look::line);
    readyed.SetActive(member.is_ready);
    no_ready.SetActive(!member.is_ready);
    no_ready_text->SetValue(TextOf(is_me_here ? "ROOM_WAITS_FOR_YOU" : "ROOM_NOT_READY"));

    const S2C_AccompanyOrnament* worn = card.ornaments.Find(visiting_card);
    const PlayWithOrnament* picture =
        worn ? PlaywithConfigManager::Instance().GetPlayWithOrnament(worn->id) : nullptr;
    if (player_portrait) {
        std::string address = picture ? picture->icon : UserDBManager::Instance().RoomDefaultPath;
        // Visiting cards have a second, narrow picture for rooms.
        if (const size_t dot = address.find('.'); dot != address.npos) address.insert(dot, "_room");
        engine::PaintedPicture::On(*player_portrait, engine::PaintedPicture::Style::Portrait)
            .SetAddress(std::move(address));
    }
    ShowGuild(room, member);
    ShowFriend();
}

// Shows the bonus that members of the same guild have in one room.
void RoomSeat::ShowGuild(const RoomView& room, const RoomMemberView& member) {
    const bool is_shown = rules_->has_guild_bonus && member.guild_id != 0;
    guild_gob.SetActive(is_shown);
    if (!is_shown) return;
    const int32_t count = room.GetGuildAddonPlayerCount(member.guild_id);
    guild_name_text->SetValue(member.card.guild_name);
    const int32_t bonus = Store<Guild>().GuildAddonDamage() * count;
    guild_buff_desc.SetActive(count > 1 && bonus > 0);
    guild_buff_desc->SetValue(engine::Concat(TextOf("SYSTEM_TIPS_542"), '+', bonus, '%'));
    const bool is_own = member.guild_id == Store<Guild>().guild_info.guild_id;
    guild_buff_desc->SetColor(engine::Hex(is_own ? 0x64ff00 : 0xffffff));
}

// Does nothing while the same title stays; a new one appears after a while.
void RoomSeat::SetTitleEffect(const Ornaments& ornaments, bool delay) {
    constexpr float later = 1.5;  // seconds
    const S2C_AccompanyOrnament* worn = ornaments.Find(OrnamentKind::title);
    const int32_t title = worn ? worn->id : 0;
    if (title == title_id_) return;
    title_id_ = title;
    CancelCalls();
    title_item.SetActive(false);
    if (title == 0) return;
    const auto show = [this, ornaments] { title_item->SetData(ornaments, true); };
    delay ? CallLater(later, show) : show();
}

void RoomSeat::SetRoomEffect(const Ornaments& ornaments) {
    constexpr int32_t room_effect = 4;
    if (!room_effect_gob) return;
    const S2C_AccompanyOrnament* worn = ornaments.Find(room_effect);
    const PlayWithOrnament* effect =
        worn ? PlaywithConfigManager::Instance().GetPlayWithOrnament(worn->id) : nullptr;
    const int32_t id = effect ? worn->id : 0;
    if (std::exchange(Ornament_id_, id) == id) return;
    UIUtils::ClearSpine(*room_effect_gob);
    room_effect_gob.SetActive(effect != nullptr);
    if (effect)
        UIUtils::SetSpineUrl(*room_effect_gob, engine::Concat("ui_prefabs/", effect->effect, ".prefab"));
}

void RoomSeat::ShowFriend() {
    const bool is_stranger = player_session_id_ != 0 &&
                             player_session_id_ != Store<UserCurrentDBVO>().session_id &&
                             !Store<Friends>().IsHasFriend(player_session_id_);
    add_friend_button.SetActive(is_stranger);
}

void RoomSeat::AddFriend() {
    PlayerActions::Instance().Befriend({.session_id = player_session_id_});
}

// A room for new players ends when its leader isn't a new one, so the player is asked first.
void RoomSeat::TransferLeader() {
    const RoomView& room = Rooms::Present();
    const RoomMemberView* next = room.Find(player_session_id_);
    if (!room.is_new_room || (next && next->is_new)) return rules_->hand_over(player_session_id_);
    EVENT_DEFINE::NEWPLAYERROOM_TRANSFER_LEADER_TIPS.Raise(player_session_id_);
}

void RoomSeat::ChangeIndex(size_t to) {
    obj_change.SetActive(false);
    rules_->change_sites(static_cast<int32_t>(seat_), static_cast<int32_t>(seat_ - seat_ % most + to));
}

void RoomSeat::SetMicState(int32_t state) {
    constexpr int32_t talks = 1, listens = 2;
    mic_gob.SetActive(state == talks);
    speaker_gob.SetActive(state == listens);
}

}  // namespace game
