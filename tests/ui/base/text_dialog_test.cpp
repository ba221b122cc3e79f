#include "ui/base/text_dialog.h"

#include <gmock/gmock.h>

#include "app/text/text_of.h"
#include "engine/templates/view_template.h"
#include "engine/ui/look.h"
#include "net/messages/guild.h"
#include "net/messages/refusal_of.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TextDialogTest : public ScreenTest {
  protected:
    static SceneObject& Made(SceneObject& parent) {
        SceneObject& object = SceneObject::Make("dialog", parent);
        engine::MakeView(object, engine::WidgetClass::Of<TextDialog>());
        return object;
    }
    void Send(const std::string& text) { texts.push_back(text); }
    void Open(const TextRequest& request) {
        dialog->Open(request, Bind<&TextDialogTest::Send>(this));
        runtime.Frame();
    }
    static void Answer(int32_t type) {
        S2C_MessageVO message;
        message.type = type;
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    }

    const Widget<TextDialog> dialog = Made(root).Get<TextDialog>();
    std::vector<std::string> texts;
};

TEST_F(TextDialogTest, SendsWhatThePlayerMayHave) {
    const struct {
        const char* typed;
        TextRequest request;
        const char* sent;  // null: can't be
    } cases[] = {
        {"晨星", {}, "晨星"},
        {" 晨 星 ", {}, "晨星"},
        {"来 玩", {.empty_tip = "SYSTEM_TIPS_200"}, "来 玩"},
        {"一二三四", {.limit = 2}, "一二"},
        {"   ", {}, nullptr},
        {"晨星", {.costs = {{.type = 1, .count = 1'000'000}}}, "晨星"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.typed);
        texts.clear();
        Open(c.request);
        Type(dialog->text_input, c.typed);
        EXPECT_EQ(dialog->ok_button->Interactable(), c.sent != nullptr);
        EXPECT_EQ(dialog->cost_gob.Active(), !c.request.costs.empty());
        if (!c.sent) continue;
        Press(dialog->ok_button);
        EXPECT_THAT(texts, ElementsAre(c.sent));
        EXPECT_FALSE(dialog.Active());
    }
}

TEST_F(TextDialogTest, TellsWhatIsMissingWhereTheButtonIsAlwaysOpen) {
    std::string told;
    Hear(EVENT_DEFINE::TIPS,
         engine::Callback<void(std::string_view)>([&](std::string_view tip) { told = tip; }));
    Open({.empty_tip = "SYSTEM_TIPS_200"});
    Press(dialog->ok_button);
    EXPECT_EQ(told, TextOf("SYSTEM_TIPS_200"));
    EXPECT_TRUE(dialog.Active());
    EXPECT_THAT(texts, IsEmpty());
}

// Of one kind he may pay the rest with another, and is asked first.
TEST_F(TextDialogTest, WhatIsShortMayBePaidOtherwise) {
    Open({.text = "晨星", .costs = {{.type = 21, .count = 1'000'000}}});
    EXPECT_TRUE(dialog->ok_button->Interactable());
    Press(dialog->ok_button);
    EXPECT_THAT(texts, IsEmpty());
    EXPECT_TRUE(dialog.Active());
}

TEST_F(TextDialogTest, WaitsForItsOwnAnswer) {
    static constexpr auto answer = S2C_MESSAGE_TYPE::GUILD_UPDATE_GUILD_NAME;
    const auto ask = [this](TextDialog& dialog, const std::string& name) {
        Send(name);
        dialog.AskServer(C2S_MESSAGE_TYPE::GUILD_UPDATE_GUILD_NAME, {.guildName = name}, answer);
    };
    const auto open = [&](const std::string& name) {
        dialog->OpenToAsk({.text = name}, ask);
        runtime.Frame();
    };
    open("晨星");
    Press(dialog->ok_button);
    EXPECT_FALSE(dialog->ok_button->Interactable());
    Answer(RefusalOf(answer));
    EXPECT_TRUE(dialog.Active() && dialog->ok_button->Interactable()) << "refused: another name may do";
    Press(dialog->ok_button);
    open("北辰");
    Answer(answer);
    EXPECT_TRUE(dialog.Active()) << "that was about the name before";
    Press(dialog->ok_button);
    Answer(answer);
    EXPECT_FALSE(dialog.Active());
    EXPECT_THAT(texts, ElementsAre("晨星", "晨星", "北辰"));
}

}  // namespace
}  // namespace game
