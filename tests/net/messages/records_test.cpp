#include "net/messages/message_catalogue.h"
#include "tests/support/record_checks.h"

namespace game {
namespace {

TEST(MessageRecords, GoRound) {
    RecordSamples samples(1);
    for (const tolvi::RecordType* type : AllMessageRecords()) {
        for (int i = 0; i < 20; ++i) ExpectGoesRound(*type, samples.Make(*type));
    }
}

TEST(MessageRecordsUntrusted, EveryCutFails) {
    RecordSamples samples(2);
    for (const tolvi::RecordType* type : AllMessageRecords()) ExpectEveryCutFails(*type, samples.Make(*type));
}

}  // namespace
}  // namespace game
