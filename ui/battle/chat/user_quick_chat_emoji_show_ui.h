#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "ui/battle/chat/user_emoji_animation_ui.h"
#include "ui/players/player_icon_item.h"
#include "ui/players/title_icon_item.h"

namespace game {

class PlayerInGameVO;

// A phrase beside whoever says it.
class QuickChatDialogItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::string& content);  // or its key
    void Hide() { dialog_gob.SetActive(false); }

    Widget<SceneObject> dialog_gob;
    Widget<Text> dialog_text;
};

// A player of the battle, and what he says: an emoji that all see, or a phrase for his own side.
class UserQuickChatEmojiShowItemUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void SetData(int32_t index, const PlayerInGameVO& player);
    int32_t SessionId() const { return session_id_; }
    void ShowAnimation(int32_t session_id, int32_t emoji_id);
    void ShowQuickChat(int32_t session_id, int32_t msg_id);
    void SetMicState(int32_t state);
    void SpeakBehind(float width);
    void ShowName(bool is_shown);  // with the title

    Widget<PlayerIconItem> icon_item;
    Widget<Text> txt_index, name_text;
    Widget<Picture> name_ground;
    Widget<TitleIconItem> title_item;
    Widget<SceneObject> obj_is_me, obj_choosed;
    Widget<Picture> ad_vip_gob, res_vip_gob, offline_gob;
    Widget<SceneObject> voice_gob;
    Widget<Button> btn_choose, btn_reply;
    Widget<SceneObject> obj_emoji;
    Widget<UserEmojiAnimationUI> emoji_animation;
    Widget<QuickChatDialogItem> quickChatDialogItem;

  private:
    bool IsOnOwnSide(int32_t session_id) const;
    void HideEmoji();
    void ShowPhrase(const std::string& text);
    void Say(const std::string& text, int32_t session_id);
    void ShowQuickChatNeedHero(int32_t session_id, int32_t skin_id, int32_t cost);
    void ChatMessageToQuick(const std::string& text, int32_t session_id);
    void Choose();
    void Choosed(int32_t session_id) { obj_choosed.SetActive(session_id == session_id_); }
    void QuickChatEmojiReply();
    void UpdateOnline();
    void UpdateVip(const std::vector<int32_t>&);
    void HideTitle();
    void FitGround() const;

    int32_t session_id_ = 0;
    bool has_title_ = false;  // which hasn't been seen yet
    float speaks_behind_ = 0;
    float emoji_left_show_time_ = 0, quickchat_left_show_time_ = 0;  // seconds
};

// All players of the battle, where it has more than one.
class UserQuickChatEmojiShowUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData();
    // Not where something else beside the faces tells them.
    void ShowNames(bool are_shown);
    // What players say stands beside their names, or behind something of this width there.
    void SpeakBehind(float width);
    // Absent for players who have no place here.
    Widget<UserQuickChatEmojiShowItemUI> GetItemBySessionid(int32_t session_id) const;

    std::array<Widget<UserQuickChatEmojiShowItemUI>, 4> user_list;

  private:
    void ShowQuickChatEmoji(int32_t session_id, int32_t id, int32_t kind);
};

}  // namespace game
