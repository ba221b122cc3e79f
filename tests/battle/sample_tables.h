#pragma once

#include "tests/support/table_file.h"

namespace tolvi {
class ManifestFile;
}

namespace game {

// Gives all managers the tables of content/: those that have another one, since a test has replaced it, or
// none yet. Whoever reads another table calls this before, or the next to need the others would replace it.
void LoadSampleTables();

// From now on the manager has any table.
void ForgetSampleTable(const tolvi::ManifestFile& manager);

// Gives a manager another table, until somebody needs those of the content. Answers whether it's a good one.
template <class Manager, class Table>
bool ReplaceTable(const Table& table) {
    ForgetSampleTable(Manager::Instance());
    return Manager::Instance().Read(FileOf(table));
}

}  // namespace game
