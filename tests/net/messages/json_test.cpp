/*
 * Writes sample records of each type in the catalogue as JSON, reads them back and expects equal
 * ones, with five samples a type.
 */
#include "base/storage/json_manager.h"
#include "net/messages/message_catalogue.h"
#include "tests/support/record_checks.h"

namespace game {
namespace {

TEST(MessageRecords, GoRoundAsJson) {
    RecordSamples samples(3);
    for (const tolvi::RecordType* type : AllMessageRecords()) {
        const tolvi::ValueType value{tolvi::Kind::Record, 0, type};
        for (int i = 0; i < 5; ++i) {
            const tolvi::AnyRow record = samples.Make(*type);
            const std::string text = tolvi::JsonManager::JsonVoToString(value, record.Find());
            tolvi::AnyRow read;
            // `read` first gets a row of the same type, which StringToVO then fills.
            EXPECT_TRUE(tolvi::JsonManager::StringToVO(text, value, read.Create(*type->row)));
            EXPECT_TRUE(AreEqual(*type, record.Find(), read.Find())) << type->name << ' ' << text;
        }
    }
}

}  // namespace
}  // namespace game
