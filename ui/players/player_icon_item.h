#pragma once

#include <cstdint>
#include <string>

#include "app/stores/people/player_card.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/players/face_ring.h"

namespace game {

// A player's face with its frame and badge, and whatever else the layout shows of him. A touch opens his
// page.
//
//     icon_item->SetData(CardOf(visitor));
class PlayerIconItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Most screens show names plain, not in the colour that the player wears.
    enum class NameColor { Plain, Worn };
    // Sets everything; the setters below change a part of it.
    void SetData(const PlayerCard& card, NameColor color = NameColor::Plain);

    void SetIcon(const S2C_ImageInfo& image);
    void SetIconFrame(const Ornaments& ornaments);
    void SetVipLevel(int32_t level);
    void SetVip(int32_t level) { SetVipLevel(level); }
    void SetClosure(bool is_closure);
    void SetLevel(int32_t level);
    void SetSex(int32_t gender);
    void SetName(const std::string& name, const Ornaments& ornaments, NameColor color);
    void SetNameChat(const std::string& name, const tolvi::OrderedMap<int32_t, int32_t>& ornament_ids);
    void SetAccompanyName(const std::string& name) { aname_text->SetValue(name); }
    void SetAge(int32_t age);  // -1: not told
    void SetLocation(const std::string& location);
    void SetSessionId(int32_t id);                           // the shown text
    void SetUserSessionId(int32_t id) { session_id_ = id; }  // the player whose page opens
    void SetDamage(const std::string& text, bool is_shown);
    void SetWave(const std::string& text, bool is_shown);

    // The same setters under the names of the records that they take.
    void SetUserInfo() { SetData(OwnCard(), NameColor::Worn); }
    void SetSelfPlayWithInfo() { SetData(OwnCard()); }
    void SetHomeLoftOrnamentInfo() { SetIcon(OwnCard().image); }
    void SetUserPanelInfo(const auto& panel) { SetData(CardOf(panel), NameColor::Worn); }
    void SetUserLikeInfo(const auto& like) { SetData(CardOf(like)); }
    void SetMessageLikeUserInfo(const auto& like) { SetData(CardOf(like)); }
    void SetUserVisitorInfo(const auto& visitor) { SetData(CardOf(visitor)); }
    void SetUserRelationInfo(const auto& relation) { SetData(CardOf(relation)); }
    void SetUserMessageInfo(const auto& message) { SetData(CardOf(message)); }
    void SetUserMessageBlackInfo(const auto& player) { SetData(CardOf(player)); }
    void SetUserNearInfo(const auto& player) { SetData(CardOf(player)); }
    void SetRadarInfo(const auto& player) { SetData(CardOf(player)); }
    void SetShakeFriendInfo(const auto& player) { SetData(CardOf(player)); }
    void SetRecommondFriendInfo(const auto& player) { SetData(CardOf(player)); }
    void SetGuildSecrchInfo(const auto& member) { SetData(CardOf(member)); }
    void SetOnlineRemindInfo(const auto& remind) { SetData(CardOf(remind)); }

    engine::Callback<void()> touched;  // what happens then instead

    Widget<Button> click_btn;
    Widget<FaceRing> ring;  // in the colour of the frame
    Widget<Picture> icon, frame_icon;
    Widget<SceneObject> preview_gob;  // holds a frame that moves
    Widget<Picture> vip_icon;
    Widget<Text> txt_vip_level;
    Widget<SceneObject> closureImg;
    // Only some layouts have these.
    Widget<Text> lv_text, name_text, aname_text, age_text, session_id_text, location_text;
    Widget<Picture> sex_icon;
    Widget<SceneObject> damage_gob, wave_gob;
    Widget<Text> damage_text, wave_text;

  private:
    void OpenUserInfo();

    int32_t session_id_ = PlayerCard::nobody;
};
using PlayerIcon = PlayerIconItem;

}  // namespace game
