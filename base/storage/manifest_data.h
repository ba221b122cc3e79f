#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "base/serialization/byte_buf.h"
#include "base/singleton.h"
#include "engine/core/callback.h"

namespace tolvi {

// What the managers of all config tables have in common, whatever is in the table.
class ManifestFile {
  public:
    using InitFinishCallBack = engine::Callback<void(bool success, const std::string& url)>;

    virtual ~ManifestFile() = default;

    // Fetches the table, or takes it from the cache, and reads it. Everything happens on another thread, the
    // callback too. A file that cannot be read leaves the cache, so that the next try fetches it again; the
    // manager stays as it was.
    virtual void LoadBytesDataFromURL(const std::string& url, InitFinishCallBack init_finish_callback = {});
    // Reads the table, and answers whether it is a good one; otherwise the manager stays as it was.
    bool Read(engine::ByteView file);
    virtual bool IsInitialized() const { return initialized_; }

  protected:
    // Throws when something is wrong with the table.
    virtual void Load(ByteBuf& file) = 0;

  private:
    std::mutex loading_;
    std::atomic<bool> initialized_{false};
};

// What is the same for the table of every type.
class ManifestTables : public ManifestFile {
  protected:
    // Reads the table of a file, or makes an empty one without it.
    using Make = std::shared_ptr<const void> (*)(ByteBuf* file);
    explicit ManifestTables(Make make);

    const void* Now() const { return now_.load(std::memory_order_acquire); }
    void Load(ByteBuf& file) override;

  private:
    void Take(std::shared_ptr<const void> table);

    const Make make_;
    std::vector<std::shared_ptr<const void>> tables_;  // the earlier ones too: somebody may hold their rows
    std::atomic<const void*> now_{nullptr};
};

// For tables that are looked up as they are.
struct NoIndex {
    template <class T1>
    void InitData(const T1&) {}
};

// The manager of a config table, whose file holds one record, and of the index that it is looked up in:
//
//     struct ItemIndex {
//         RowGroups<int32_t, ItemVO> by_type;  // config/managers/lookup.h
//         void InitData(const ItemsConfigVO& table) { by_type = GroupBy(table.items, &ItemVO::type); }
//     };
//     class ItemConfigManager : public ManifestData<ItemConfigManager, ItemsConfigVO, ItemIndex> { ... };
//
// A table is read and indexed aside, and replaces the earlier one at once. What it held stays valid for the
// whole run, so everybody may keep pointers to rows. Lookups work on any thread.
template <class T, class T1, class Index = NoIndex>
class ManifestData : public Singleton<T>, public ManifestTables {
  protected:
    struct Table {
        T1 data;
        Index index;
    };

    ManifestData() : ManifestTables(&Make) {}

    // An empty table until one is loaded. Whoever needs two things that fit together asks once.
    const Table& Now() const { return *static_cast<const Table*>(ManifestTables::Now()); }
    const T1& Data() const { return Now().data; }
    const Index& Lookup() const { return Now().index; }

  private:
    static std::shared_ptr<const void> Make(ByteBuf* file) {
        auto table = std::make_shared<Table>();
        if (file) {
            table->data.read(*file);
            table->index.InitData(table->data);
        }
        return table;
    }
};

}  // namespace tolvi
