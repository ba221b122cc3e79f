/*
 * Checks the binary form of the messages: exact bytes, which record an id carries, and what
 * becomes of damaged input. Encoded writes a record into a buffer of just its size, Received wraps
 * given bytes, and S2C_MessageVO reads the record that its type id calls for, so a test typically
 * goes from record to buffer to message and compares. A nested record is led by one byte, 0 when
 * it is there and 1 when it is absent. The list of error types outlives a test, so the one that
 * sets it clears it again.
 */
#include <algorithm>

#include "base/serialization/byte_buf.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/envelopes.h"
#include "net/messages/friends.h"
#include "net/messages/honours.h"
#include "net/messages/message_catalogue.h"
#include "net/messages/profile.h"
#include "net/messages/rooms.h"
#include "net/messages/s2c_message_type_class.h"
#include "net/messages/shared_records.h"
#include "net/messages/win_or_die.h"
#include "tests/support/record_checks.h"

namespace game {
namespace {

using tolvi::ByteBuf;

template <class T>
ByteBuf Encoded(const T& record) {
    // The sizes here count bytes, whatever their names say.
    ByteBuf buffer(ByteBuf::GET_BIT_SIZE(record));
    buffer.Write(record);
    return buffer;
}

ByteBuf Received(const engine::Bytes& bytes) {
    return ByteBuf(bytes, ByteBuf::Content::Copied);
}

template <class Body>
engine::ErrorKind KindOfError(const Body& body) {
    try {
        body();
    } catch (const engine::Error& error) {
        return error.Kind();
    }
    // The default value returned next might equal the kind a caller expects, so a missing error
    // has to be reported here.
    ADD_FAILURE() << "no error";
    return {};
}

TEST(Messages, TravelAsTheirSchemaSays) {
    const D2D_SyncFrameAction frame{.frame_index = 258,
                                    .actions = {{.session_id = -2, .cmds = {.args = {7}}}}};
    // In order: 258, one action, a 0 for a record that is there, -2, another 0 for `cmds`, one
    // argument, 7. Numbers have their highest byte first.
    const engine::Bytes bytes{0, 0, 1, 2, 0, 0, 0, 1, 0, 0xFF, 0xFF, 0xFF, 0xFE, 0, 0, 0, 0, 1, 0, 0, 0, 7};
    ByteBuf buffer(frame.bit_length());
    frame.write(buffer);
    EXPECT_EQ(buffer.GetSafeBytes(), bytes);

    D2D_SyncFrameAction read;
    read.read(buffer);
    EXPECT_EQ(read, frame);
    // The change lies inside nested records, so equality has to look into them.
    read.actions[0].cmds.args[0] = 8;
    EXPECT_NE(read, frame);
}

TEST(Messages, CarryTheRecordOfTheirType) {
    struct Case {
        int32_t type;
        const tolvi::RecordType* record;
    };
    const Case cases[] = {{S2C_MESSAGE_TYPE::LOGIN_FINISH, &S2C_LoginFinish::Type},
                          {S2C_MESSAGE_TYPE::READY_FINISH, &S2C_GzipCompressedData::Type},
                          {S2C_MESSAGE_TYPE::YING_LING_BATTLE_REPORT, &S2C_YingLingBattleResult::Type},
                          {S2C_MESSAGE_TYPE::CREATOR_ROOM_ERROR, &S2C_Lobby_Error::Type},
                          {S2C_MESSAGE_TYPE::NETWORD_ERROR, nullptr},
                          {-1, nullptr},
                          {123456789, nullptr}};
    for (const Case& c : cases) {
        // The record is said to be absent: it comes as a default one, and only that byte is read.
        ByteBuf buffer = Received({1, 9, 9});
        const S2C_MessageVO message(c.type, 5, buffer);
        EXPECT_EQ(message.data.RecordType(), c.record) << c.type;
        // A type without a record leaves even the first byte unread.
        EXPECT_EQ(buffer.ReaderIndex(), c.record ? 1 : 0) << c.type;
    }
}

TEST(Messages, HandOutTheirRecordOnlyAsWhatItIs) {
    ByteBuf buffer = Encoded(S2C_IntHolder{.int_value = 7});
    const S2C_MessageVO message(S2C_MESSAGE_TYPE::BATTLE_RESULT_REPORT, 0, buffer);
    EXPECT_EQ(message.GetData<S2C_IntHolder>().int_value, 7);
    EXPECT_EQ(KindOfError([&] { message.GetData<S2C_NumHolder>(); }), engine::ErrorKind::TypeMismatch);
    // A message built without arguments holds no record at all, which is a different error from
    // holding another one.
    EXPECT_EQ(KindOfError([] { S2C_MessageVO().GetData<S2C_IntHolder>(); }),
              engine::ErrorKind::NullReference);
}

// Whoever knows the id when compiling can't send the wrong one; others learn it from the catalogue.
TEST(Messages, RequestsCarryNoOtherRecord) {
    struct Case {
        int32_t id;
        Payload data;
        bool fits;
    };
    const Case cases[] = {{C2S_MESSAGE_TYPE::LOGIN, C2S_ChannelLoginVO(), true},
                          {C2S_MESSAGE_TYPE::LOGIN, C2S_GameLoginVO(), false},
                          {C2S_MESSAGE_TYPE::LOGIN, {}, false},
                          {C2S_MESSAGE_TYPE::GET_BAN_LIST_FRIEND, D2D_SessionIdHolder(), true},
                          {C2S_MESSAGE_TYPE::GET_BAN_LIST_FRIEND, C2S_EmptyVO(), true},
                          {C2S_MESSAGE_TYPE::GET_BAN_LIST_FRIEND, C2S_ChannelLoginVO(), false},
                          {123456789, C2S_EmptyVO(), false}};
    for (const Case& c : cases) EXPECT_EQ(MessageCatalogue::requests.Carries(c.id, c.data), c.fits) << c.id;
}

TEST(Messages, ErrorsOfPurchasesAreReadAsErrors) {
    const S2C_Lobby_Error error{.error_code = 32, .args = {"gold"}};
    const int32_t bought = S2C_MESSAGE_TYPE::BATTLE_RESULT_REPORT;
    // BATTLE_RESULT_REPORT usually carries an S2C_IntHolder; while listed here it is read as an
    // error instead. The later call replaces the list, and with an empty one the usual record is
    // back.
    S2C_MESSAGE_TYPE_CLASS::SetErrorTypes({5000, bought});
    for (const int32_t type : {5000, bought}) {
        ByteBuf buffer = Encoded(error);
        EXPECT_EQ(S2C_MessageVO(type, 0, buffer).GetData<S2C_Lobby_Error>(), error);
    }
    S2C_MESSAGE_TYPE_CLASS::SetErrorTypes({});
    ByteBuf buffer = Encoded(S2C_IntHolder());
    EXPECT_TRUE(S2C_MessageVO(bought, 0, buffer).data.Is<S2C_IntHolder>());
}

TEST(Messages, SomeCarryOneOfTwoRecords) {
    const S2C_WinOrDieReadyFinishData plain{.reandom_seed = 11, .players = {{}}, .sites = {1, 2}};
    ByteBuf buffer = Encoded(plain);
    EXPECT_EQ(
        S2C_MessageVO(S2C_MESSAGE_TYPE::BSYZ_READY_FINISH, 0, buffer).GetData<S2C_WinOrDieReadyFinishData>(),
        plain);
    // Nothing is left over, so the record was read to its end.
    EXPECT_EQ(buffer.ReadableBytes(), 0);

    const S2C_GzipCompressedData packed{.length = 300, .data = {0x1F, 0x8B, 8, 0, 0, 0, 0, 0, 0, 3, 99, 0}};
    buffer = Encoded(packed);
    EXPECT_EQ(S2C_MessageVO(S2C_MESSAGE_TYPE::BSYZ_READY_FINISH, 0, buffer).GetData<S2C_GzipCompressedData>(),
              packed);
}

TEST(Messages, RequestsTellWhoAsks) {
    const C2S_Message_VO empty{
        .token = "empty", .type = C2S_MESSAGE_TYPE::GET_SERVER_LIST, .data = C2S_EmptyVO()};
    EXPECT_EQ(empty.bit_length(), 25);
    const Accompany_C2S_Message_VO companion{.token = "", .data = C2S_EmptyVO()};
    EXPECT_EQ(companion.bit_length(), 13);

    const C2S_UpdateUserInfo update{.age = -1, .gender = 2};
    const C2S_Message_VO request{.token = "t",
                                 .type = C2S_MESSAGE_TYPE::UPDATE_USER_INFO,
                                 .client_version = 3,
                                 .res_version = 4,
                                 .data = update};
    ByteBuf buffer(request.bit_length());
    request.write(buffer);
    // `bit_length` must foresee exactly what `write` puts out: with less there would be no room,
    // with more this would not be zero.
    EXPECT_EQ(buffer.MaxWritableBytes(), 0);
    C2S_Message_VO received;
    received.read(buffer);
    EXPECT_EQ(received.token, "t");
    EXPECT_EQ(received.res_version, 4);
    EXPECT_EQ(received.GetData<C2S_UpdateUserInfo>(), update);
}

TEST(MessagesUntrusted, HugeCountsAndEndlessNestingAreErrors) {
    // Each item may be one byte, and takes hundreds in memory.
    engine::Bytes many(size_t{8} << 20, 1);
    many[0] = 0;
    // The count 0x7FFFF0 is 8,388,592, and 8,388,603 bytes remain after the flag and the count. So
    // the items could all be there, one byte each, and comparing the count with the bytes left
    // would not refuse it.
    const uint8_t count[] = {0, 0x7F, 0xFF, 0xF0};
    std::copy(std::begin(count), std::end(count), many.begin() + 1);
    ByteBuf buffer = Received(many);
    EXPECT_EQ(KindOfError([&] { S2C_MessageVO(S2C_MESSAGE_TYPE::BATTLE_RECORDS, 0, buffer); }),
              engine::ErrorKind::OutOfRange);

    // Replies to replies to replies...
    S2C_MessageLeave entry;
    // Each turn puts the entry so far into the replies of a new one, 100 deep. Writing it works;
    // it is the reader that must refuse the depth.
    for (int depth = 0; depth < 100; ++depth) {
        S2C_MessageLeave around;
        around.replys.message_leaves.push_back(std::move(entry));
        entry = std::move(around);
    }
    buffer = Encoded(entry);
    EXPECT_EQ(KindOfError([&] { S2C_MessageVO(S2C_MESSAGE_TYPE::MESSAGE_LEAVE, 0, buffer); }),
              engine::ErrorKind::Format);
}

// Changes bytes of real messages in ways that meet counts, flags and lengths.
TEST(MessagesUntrusted, DamagedOnesAreErrorsAtWorst) {
    RecordSamples samples(3);
    int failed = 0;
    for (const MessageType& type : MessageCatalogue::replies.Types()) {
        if (!type.payloads[0]) continue;
        const tolvi::ByteBuf whole = Encode(*type.payloads[0], samples.Make(*type.payloads[0]).Find());
        for (int i = 0; i < 40; ++i) {
            // The leading 0 says that the record is there; the encoded bytes follow it.
            engine::Bytes bytes{0};
            bytes.insert(bytes.end(), whole.GetRaw().begin(), whole.GetRaw().end());
            // The loop runs down to 0 inclusive, so each copy gets one to four changes, though a
            // change may write the value that was there.
            for (int changes = samples.Below(4); changes >= 0; --changes) {
                constexpr uint8_t values[] = {0, 1, 2, 0x7F, 0x80, 0xFF};
                bytes[static_cast<size_t>(samples.Below(static_cast<int>(bytes.size())))] =
                    values[samples.Below(6)];
            }
            ByteBuf buffer = Received(bytes);
            try {
                // An exception of another kind is not caught here and fails the test.
                MessageCatalogue::replies.Read(type.id, buffer);
            } catch (const engine::Error&) {
                ++failed;
            }
        }
    }
    // Some changes still leave a readable message; this bound shows that plenty of them did reach
    // the error paths.
    EXPECT_GT(failed, 1000);
}

}  // namespace
}  // namespace game
