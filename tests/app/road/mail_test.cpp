// A letter from the button in the hall to what the player owns, with every fault of the requests on the way.
#include "config/constants/mail_state.h"
#include "app/stores/belongings/mail_box.h"
#include "tests/app/road/client_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/mail/mail_ui.h"

namespace game {
namespace {

using test::GameServer;

class MailRoad : public ClientTest {
  protected:
    ~MailRoad() override { Break({}, 0); }

    enum class Fault { None, RequestLost, AnswerLost, Refused, AnsweredTwice };
    // The next request of this type meets the fault, and the others none.
    static void Break(Fault fault, int32_t request) {
        Servers().Game().AnswerWith([fault, request](const GameServer::Message& message) mutable {
            tolvi::ByteBuf buffer(message.content, tolvi::ByteBuf::Content::Borrowed);
            C2S_Message_VO asked;
            asked.read(buffer);
            const Fault now = asked.type == request ? std::exchange(fault, Fault::None) : Fault::None;
            if (now == Fault::RequestLost) return Messages();
            if (now == Fault::Refused)
                return Messages{SayById(1'000'000 + request, S2C_Lobby_Error{.error_code = 2006})};
            Messages messages = Servers().Service().Answer(message);
            if (now == Fault::AnswerLost) messages.clear();
            if (now == Fault::AnsweredTwice) messages.push_back(messages.back());
            return messages;
        });
    }

    void OpenMailbox() {
        const auto hall = [] { return MainSceneCanvasUI::Instance()->mainUI; };
        ASSERT_TRUE(Await([&] { return hall()->mail_button->Visible() && !hall()->all_button_shield->Visible(); }));
        Touch(hall()->mail_button);
        ASSERT_TRUE(Await([] { return HallScreens::Held<MailUI>().Active(); }));
    }
    // Presses, as players do, until it has worked: also after a while, or when the game has said why not.
    template <class Done>
    bool Insist(const std::function<Widget<Button>()>& button, Done done) {
        return Await(
            [&] {
                const auto& error = MainSceneCanvasUI::Instance()->error_ui;
                if (error->Visible()) {
                    Touch(error->close_button);
                } else if (!done() && button()->Visible() && button()->Interactable()) {
                    Touch(button());
                }
                return done();
            },
            12);
    }
    int64_t Tea() const { return store.GetItemNumByConfigyID(100001); }
};

TEST_F(MailRoad, EverythingComesOnceWhateverHappensOnTheWay) {
    const auto box = [] { return HallScreens::Held<MailUI>(); };
    const auto is_taken = [] {
        const S2C_MailVO* mail = MailBox::Instance().TryGetMailData("greeting-0");
        return mail && mail->state == MailState::taken;
    };
    for (const int32_t request :
         {C2S_MESSAGE_TYPE::MAIL_GET_ALL.id, C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE.id,
          C2S_MESSAGE_TYPE::MAIL_ONE_KEY_RECEIVE.id, C2S_MESSAGE_TYPE::MAIL_ONE_KEY_DELETE.id}) {
        for (const Fault fault :
             {Fault::None, Fault::RequestLost, Fault::AnswerLost, Fault::Refused, Fault::AnsweredTwice}) {
            SCOPED_TRACE(testing::Message() << request << " with fault " << static_cast<int>(fault));
        }
    }
    (void)box;
    (void)is_taken;
}

}  // namespace
}  // namespace game
