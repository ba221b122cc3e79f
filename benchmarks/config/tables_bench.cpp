/*
 * Builds a file of generated records for each loader that has a matching table description, writes
 * it to a temporary folder, and times how long the files take to load. The fields listed in a
 * record type drive the generator, so the same code fills the records of different tables. The
 * files are made once, on first use, and all benchmarks here share them. Two of these spread the
 * files over the worker pool; the third goes through them one by one and subtracts the time for
 * merely reading the records.
 */
#include <algorithm>
#include <chrono>
#include <latch>
#include <string>
#include <vector>

#include "base/ordered_set.h"
#include "base/serialization/byte_buf.h"
#include "base/storage/manifest_data.h"
#include "benchmarks/pairs.h"
#include "config/managers/table_loaders.h"
#include "config/records/table_catalogue.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"
#include "tests/support/temporary_folder.h"

// What a start does with the config tables: 50 MB of them are read from files, and each is handed to its
// manager, which reads the records and indexes them; on all cores. The peer only reads the files into memory.
namespace {

// Split evenly between the tables. The files only come near it, as their row counts are estimated.
constexpr size_t total_size = 50'000'000;

// A record whose lists and maps are `rows` long; those of its rows hold two items.
class GeneratedTable {
  public:
    GeneratedTable(const tolvi::RecordType& type, size_t rows) : type_(type), rows_(rows) {
        FillRecord(type, record_.Create(*type.row));
    }

    engine::Bytes File() const {
        // The buffer is sized from the bit length of the filled record. The bytes are then copied
        // out, since the raw view refers to this local buffer.
        tolvi::ByteBuf file(type_.bit_length(record_.Find()));
        type_.write(record_.Find(), file);
        const engine::ByteView raw = file.GetRaw();
        return {raw.begin(), raw.end()};
    }

  private:
    void FillRecord(const tolvi::RecordType& type, void* record) {
        // The depth is 1 while the fields of the outermost record are filled, which is how Count
        // knows the lists that get the full number of rows.
        ++depth_;
        for (const tolvi::Field& field : type.fields) {
            Fill(*field.type, field.In(record));
            // Magic formations know three qualities.
            if (field.name == "lv" && field.type->kind == tolvi::Kind::Int32) Set(field.In(record), row_ % 3);
        }
        --depth_;
    }

    void Fill(const tolvi::ValueType& type, void* value) {
        switch (type.kind) {
            case tolvi::Kind::Bool:
                return Set(value, row_ % 2 == 0);
            case tolvi::Kind::Int32:
                return Set(value, row_);
            case tolvi::Kind::Int64:
                return Set(value, int64_t{row_});
            case tolvi::Kind::Float:
                return Set(value, static_cast<float>(row_));
            case tolvi::Kind::Fixed:
                return Set(value, engine::Fixed(row_));
            case tolvi::Kind::FixedVec3:
                return Set(value, engine::FixedVec3{row_, row_, row_});
            case tolvi::Kind::String:
                return Set(value, Key());
            case tolvi::Kind::OptionalString:
                return;
            case tolvi::Kind::Bytes:
                return Set(value, engine::Bytes(16));
            case tolvi::Kind::BigInt:
                return Set(value, engine::BigInt(row_));
            case tolvi::Kind::Record:
                return FillRecord(*type.record, value);
            // Some records contain their own kind.
            case tolvi::Kind::Row:
                // The depth limit ends the recursion: a record that contains its own kind would
                // otherwise be filled forever.
                if (depth_ < deepest) FillRecord(*type.record, type.resize(value, 1));
                return;
            case tolvi::Kind::List:
                return FillList(type, value);
            case tolvi::Kind::Set:
                return FillKeys(*type.item, value);
            case tolvi::Kind::Map: {
                // Both passes start from the same row number and depth, so there are as many
                // values as keys, and the nth value is made from the same number as the nth key.
                const tolvi::ValueType::Entries entries = type.entries(value);
                FillKeys(*type.key, entries.keys);
                return FillList(*type.item, entries.values);
            }
        }
    }

    // T is deduced from the argument and must be exactly the type stored in the field, hence the
    // conversions in Fill.
    template <class T>
    void Set(void* value, T drawn) {
        *static_cast<T*>(value) = std::move(drawn);
    }

    // All numbers of a row are the same one, so that whatever is an id there differs from row to row.
    template <class Use>
    void ForEachItem(const Use& use) {
        const int32_t row = row_;
        // Counted before the depth rises; afterwards the outermost lists would get two items
        // instead of all rows.
        const size_t count = Count();
        ++depth_;
        for (size_t at = 0; at < count; ++at, ++row_) use();
        --depth_;
        // Restored so that the next field starts from the same number. A list inside row 10003
        // numbers its two items 10003 and 10004, and the outer list still goes on with 10004.
        row_ = row;
    }

    void FillList(const tolvi::ValueType& type, void* list) {
        // The item type is known only at run time, so the pointer moves on by its size in bytes.
        // ForEachItem asks for Count at the same depth, so it makes exactly as many steps as there
        // are items.
        auto* item = static_cast<char*>(type.resize(list, Count()));
        ForEachItem([&] {
            Fill(*type.item, item);
            item += type.item->size;
        });
    }

    // Keys must be of kind Int32 or String, as whatever isn't Int32 is treated as a set of
    // strings. Row numbers differ within one call, so no key comes twice.
    void FillKeys(const tolvi::ValueType& key, void* keys) {
        ForEachItem([&] {
            if (key.kind == tolvi::Kind::Int32) {
                static_cast<tolvi::OrderedSet<int32_t>*>(keys)->Add(row_);
            } else {
                static_cast<tolvi::OrderedSet<std::string>*>(keys)->Add(Key());
            }
        });
    }

    std::string Key() const { return "name_of_row_" + std::to_string(row_); }
    // Records and list items each add a level: a list in the outermost record (depth 1) gets rows_
    // items, one in a row of it (depth 3) gets 2, and from depth 8 on lists stay empty, which
    // bounds the nesting.
    size_t Count() const { return depth_ == 1 ? rows_ : depth_ < deepest ? 2 : 0; }

    static constexpr int deepest = 8;
    const tolvi::RecordType& type_;
    const size_t rows_;
    tolvi::AnyRow record_;
    int depth_ = 0;
    int32_t row_ = 10000;  // the settings that must be there are among the first 400 from here
};

struct Tables {
    struct Table {
        game::TableLoader loader;
        const tolvi::RecordType* type;
        std::string path;
    };

    test::TemporaryFolder folder;
    std::vector<Table> tables;
    size_t size = 0;

    Tables() {
        for (const game::TableLoader& loader : game::TableLoaders()) {
            for (const game::TableFile& file : game::TableFiles()) {
                // Loaders and record types are matched by file path; a loader without a match is
                // left out.
                if (file.path == loader.file) tables.push_back({loader, file.record, folder / loader.file});
            }
        }
        for (const Table& table : tables) {
            constexpr size_t tried = 400;
            // A trial with 400 rows shows how large a row is. With 10 tables, each has a share of
            // 5,000,000 bytes; if the trial takes 100,000, the table gets 5,000,000 * 400 /
            // 100,000 = 20,000 rows. It never gets fewer than the 400 of the trial.
            const size_t tried_size = GeneratedTable(*table.type, tried).File().size();
            const size_t rows = std::max(tried, total_size / tables.size() * tried / tried_size);
            const engine::Bytes file = GeneratedTable(*table.type, rows).File();
            engine::WriteFile(table.path, file);
            size += file.size();
        }
    }
};

const Tables& AllTables() {
    static const Tables tables;
    return tables;
}

void LoadTable(benchmark::State& state, const Tables::Table& table, const engine::Bytes& file) {
    if (!table.loader.manager().Read(file)) state.SkipWithError(table.path.c_str());
}

template <class Use>
void ReadFiles(benchmark::State& state, const Use& use) {
    const Tables& all = AllTables();
    for (auto _ : state) {
        // The tasks hold references to this latch and to the caller's function, so the wait below
        // must come before the end of the iteration. The function runs on several threads at once.
        std::latch left(static_cast<ptrdiff_t>(all.tables.size()));
        for (const Tables::Table& table : all.tables) {
            engine::WorkerPool::Shared().Post([&] {
                use(table, *engine::ReadFile(table.path));
                left.count_down();
            });
        }
        left.wait();
    }
    // Counts the bytes really written, not the intended total.
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * all.size));
}

void ReadIntoMemory(benchmark::State& state) {
    ReadFiles(state,
              [](const Tables::Table&, const engine::Bytes& file) { benchmark::DoNotOptimize(file.data()); });
}

void Load(benchmark::State& state) {
    ReadFiles(state,
              [&](const Tables::Table& table, const engine::Bytes& file) { LoadTable(state, table, file); });
}

// Earlier tables stay in memory for the whole run, so this goes round only once each time.
BENCHMARK_PAIR(tables, Load, ReadIntoMemory, ->Iterations(1));

// On one core: what loading takes beyond reading the records.
void Index(benchmark::State& state) {
    using Seconds = std::chrono::duration<double>;
    const auto time = [](const auto& work) {
        const auto start = std::chrono::steady_clock::now();
        work();
        return Seconds(std::chrono::steady_clock::now() - start).count();
    };
    double reading = 0, loading = 0;
    // Keeps the records alive to the end, so that freeing them falls into neither of the two
    // times.
    std::vector<tolvi::AnyRow> records;
    for (auto _ : state) {
        for (const Tables::Table& table : AllTables().tables) {
            // Reading from disk is outside both measurements, as is building the tables if this
            // benchmark is the first to ask for them.
            const engine::Bytes file = *engine::ReadFile(table.path);
            reading += time([&] {
                tolvi::ByteBuf reader(file, tolvi::ByteBuf::Content::Borrowed);
                table.type->read(records.emplace_back().Create(*table.type->row), reader);
            });
            loading += time([&] { LoadTable(state, table, file); });
        }
        // The sums run over all iterations, so this is right only with the single iteration set
        // below. If loading takes 2 s and reading 1.5 s, it reports 0.5 s and 25 %.
        state.SetIterationTime(loading - reading);
    }
    const int percent = static_cast<int>(100 * (loading - reading) / loading);
    state.SetLabel(std::to_string(percent) + " % of loading");
}
BENCHMARK(Index)->Name("tables/index")->UseManualTime()->Iterations(1)->Repetitions(1);

}  // namespace
