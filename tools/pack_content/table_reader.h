#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/serialization/record.h"
#include "tools/pack_content/references.h"
#include "tools/pack_content/source.h"

namespace game {

// Fills records of any type from a source, by the names of their fields. content/README.md tells how sources
// are written. It goes on after a mistake, so that all of them are found in one go.
class TableReader {
  public:
    TableReader(std::string table, Problems& problems, std::vector<Mention>& mentions)
        : table_(std::move(table)), problems_(problems), mentions_(mentions) {}

    // The record is a new one.
    void Read(const Source& source, const tolvi::RecordType& type, void* record);

  private:
    struct Step;

    void ReadField(const Source& source, const tolvi::RecordType& type, const tolvi::Field& field,
                   void* record);
    void ReadValue(const Source& source, const tolvi::ValueType& type, void* value);
    void ReadSingle(const Source& source, const tolvi::ValueType& type, void* value);
    void ReadItems(const std::vector<Source>& sources, const tolvi::ValueType& list, void* value);
    void ReadMap(const Source& source, const tolvi::ValueType& type, void* map);
    void ReadSet(const Source& source, const tolvi::ValueType& type, void* set);
    void ReadPath(const Source& source, void* points);

    bool Expect(const Source& source, Source::Kind kind, std::string_view wanted);
    void Unfit(const Source& source, std::string_view wanted);
    void AddMentions(const Source& source, std::string_view value);

    std::string table_;
    Problems& problems_;
    std::vector<Mention>& mentions_;
    std::string where_;                         // "skin_list[1].skill_id"
    std::vector<const Reference*> references_;  // of the field
};

}  // namespace game
