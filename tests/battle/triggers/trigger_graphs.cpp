/*
 * Swaps the trigger table that a test runs with and puts the packed one back when the fixture
 * ends. A JSON source goes through the parser, the shorthand expansion and the table reader into a
 * record, which the shared manager then reads. What graphs print is picked out of the captured
 * log.
 */
#include "tests/battle/triggers/trigger_graphs.h"

#include "config/managers/battles/trigger_config_manager_v2.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"
#include "tools/pack_content/shorthand.h"
#include "tools/pack_content/table_reader.h"

namespace game {

TriggerGraphs::TriggerGraphs() {
    LoadSampleTables();
}

TriggerGraphs::~TriggerGraphs() {
    // The manager outlives the fixture, so a table left here would reach the next test.
    TriggerConfigManagerV2::Instance().Read(SampleContent().Resource("trigger_configV2.bytes"));
}

void TriggerGraphs::LoadTriggers(std::string_view source) {
    Problems problems;
    std::vector<Mention> mentions;
    Source table = Source::Parse(source, "triggers", problems);
    ExpandTriggers(table, problems);
    TriggerConfigV2VO record;
    TableReader("triggers", problems, mentions).Read(table, TriggerConfigV2VO::Type, &record);
    // A source with problems fails the test but is loaded all the same.
    for (const std::string& problem : problems.Lines()) ADD_FAILURE() << problem;
    TriggerConfigManagerV2::Instance().Read(FileOf(record));
}

void TriggerGraphs::LoadPipeline(std::string_view nodes) {
    LoadTriggers(engine::Concat(R"({"triggers": {"1": {"pipelines": {"p": {"nodes": {)", nodes, "}}}}}}"));
}

std::string TriggerGraphs::Printed(const engine::LogCapture& log) {
    constexpr std::string_view mark = "print:";
    std::string printed;
    for (const engine::LogCapture::Line& line : log.Lines()) {
        if (!line.message.starts_with(mark)) continue;
        if (!printed.empty()) printed += ' ';
        printed += line.message.substr(mark.size());
    }
    return printed;
}

}  // namespace game
