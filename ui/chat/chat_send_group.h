#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>

#include "config/constants/chat_channel_type.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Where the player types his line, and sends it to whoever reads the open page. What he hasn't sent stays
// with the page, or with the one for whom it was.
class ChatSendGroup : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Of a page on which he talks with one player alone also with whom; else -1.
    void SetAddress(ChatChannelType page, int32_t session_id);

    Widget<engine::InputField> inputField;
    Widget<Button> send_button;
    Widget<Text> left_cdtime_txt;

  private:
    using Address = std::pair<ChatChannelType, int32_t>;

    bool IsPrivate() const;
    bool HasReader() const;
    void ShowInput();
    void SendMessage();

    Address address_{ChatChannelType::Chat_Channel_Null, -1};
    std::map<Address, std::string> drafts_;
};

}  // namespace game
