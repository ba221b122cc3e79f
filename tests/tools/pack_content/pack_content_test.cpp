#include "tools/pack_content/pack_content.h"

#include <filesystem>
#include <gmock/gmock.h>

#include "base/storage/json_manager.h"
#include "base/storage/manifest_data.h"
#include "base/string_data.h"
#include "config/constants/define.h"
#include "config/managers/table_loaders.h"
#include "config/records/downloads.h"
#include "config/records/maps.h"
#include "config/records/table_catalogue.h"
#include "engine/io/files.h"
#include "tests/support/record_checks.h"
#include "tests/support/temporary_folder.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(SampleContent, LoadsAllManagers) {
    for (const TableLoader& loader : TableLoaders()) {
        EXPECT_TRUE(loader.manager().Read(SampleContent().Resource(loader.file))) << loader.file;
    }
}

}  // namespace
}  // namespace game
