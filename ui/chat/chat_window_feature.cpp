#include "app/feature.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/chat/chat_battle_bg_ui.h"
#include "ui/chat/chat_ui.h"

// The window of the chat.
namespace game {

// Opens the chat in a battle: with those who fight beside the player, or else with his friends.
class BattleChatButton final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> chat_button;
};
FIELDS(BattleChatButton, chat_button);

void BattleChatButton::OnShow() {
    BasicUIScreen::OnShow();
    const bool is_raid = IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::raid);
    Listen(chat_button, [from = is_raid ? ChatFromUI::RAID_BATTLE : ChatFromUI::BATTLE] {
        ChatUI::OpenChatUIToPage(from, ChatChannelType::Chat_Channel_Null, -1);
        if (BattleHud* hud = BattleHud::Current()) hud->GoBehindPage();
    });
}

namespace {

constexpr uint32_t with_chat = ModeFamily::with_cards | ModeFamily::tower;
constexpr HudPartRow hud_parts[] = {HudPart<BattleChatButton>(with_chat, "buttons"),
                                    HudPart<ChatBattleBGUI>(ChatBattleBGUI::modes)};
constexpr HallScreenRow screens[] = {HallScreen<ChatUI>("main/chatUI", "chatUIRoot")};

}  // namespace

namespace features {
extern const Feature chat_window{.screens = screens, .hud_parts = hud_parts};
}

}  // namespace game
