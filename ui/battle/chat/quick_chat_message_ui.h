#pragma once

#include <cstdint>
#include <deque>
#include <string>

#include "engine/templates/fields.h"
#include "net/messages/shared_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/players/player_icon_item.h"

namespace game {

struct MsgInfo {
    std::string name, message;
    S2C_ImageInfo image;
};

class QuickChatMessageItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const MsgInfo& info);

    Widget<PlayerIconItem> icon_item;
    Widget<Text> name_text, message_text;
};

// Phrases of team mates who have no place of their own on the screen, and so no bubble: the newest line
// first, each for five seconds.
class QuickChatMessageUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    // Adds a phrase by its number. Phrases of the other side aren't shown.
    void AddMessageById(const std::string& name, int32_t phrase, int32_t session_id);
    void AddMessage(const std::string& name, const std::string& text, int32_t session_id);

    engine::Template<QuickChatMessageItem> item_template;

  private:
    void Hear(const std::string& text, int32_t session_id);
    void HearPhrase(int32_t session_id, int32_t id, int32_t kind);
    void DropOldest();

    std::deque<MsgInfo> msgQueue_;
    std::deque<engine::Ref<SceneObject>> items_;
};

}  // namespace game
