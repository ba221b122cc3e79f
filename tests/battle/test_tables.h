#pragma once

#include <gtest/gtest.h>
#include <string>
#include <string_view>

#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"
#include "tools/pack_content/shorthand.h"
#include "tools/pack_content/table_reader.h"

namespace game {

// Another table for a manager while it lives, written as in content/; afterwards the manager has that of the
// content again.
//
//     const TestTable<ShopConfigManager, ShopConfigVO> shop("shop_config", R"({"equipment_config": {...}})");
template <class Manager, class Record>
class TestTable {
  public:
    TestTable(std::string name, std::string_view source) : name_(std::move(name)) {
        LoadSampleTables();  // not later, in place of this one
        Problems problems;
        std::vector<Mention> mentions;
        Source table = Source::Parse(source, name_, problems);
        if (name_ == "skill_config") ExpandSkills(table, problems);
        if (name_ == "trigger_configV2") ExpandTriggers(table, problems);
        if (name_.starts_with("behavior/")) ExpandBehaviours(table, problems);
        Record record;
        TableReader(name_, problems, mentions).Read(table, Record::Type, &record);
        for (const std::string& problem : problems.Lines()) ADD_FAILURE() << problem;
        Manager::Instance().Read(FileOf(record));
    }
    ~TestTable() { Manager::Instance().Read(SampleContent().Resource(name_ + ".bytes")); }
    TestTable(const TestTable&) = delete;
    TestTable& operator=(const TestTable&) = delete;

  private:
    const std::string name_;
};

}  // namespace game
