#include "config/records/table_catalogue.h"
#include "tests/support/record_checks.h"

namespace game {
namespace {

TEST(TableRecords, GoRound) {
    RecordSamples samples(1);
    for (const tolvi::RecordType* type : AllTableRecords()) {
        for (int i = 0; i < 20; ++i) ExpectGoesRound(*type, samples.Make(*type));
    }
}

TEST(TableRecordsUntrusted, EveryCutFails) {
    RecordSamples samples(2);
    for (const tolvi::RecordType* type : AllTableRecords()) ExpectEveryCutFails(*type, samples.Make(*type));
}

}  // namespace
}  // namespace game
