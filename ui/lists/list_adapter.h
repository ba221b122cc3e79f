#pragma once

#include <iterator>
#include <optional>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/type_name.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/view.h"
#include "engine/ui/list_view.h"

namespace game {

using engine::Edge;

// Where a list is after it has been filled.
enum class Then { Stay, ToStart };

// The part of every list that doesn't depend on its items. Calls before it has started do nothing, like those
// on an absent list.
class AnyListAdapter : public engine::View {
  public:
    bool IsInitialized() const { return started_ && list_; }
    // How many items the view shows, by the last call of TellChanged.
    int GetItemsCount() const;

    // For a vertical list 1 is the top and 0 the end; for a horizontal one 0 is the start.
    double GetNormalizedPosition() const;
    void SetNormalizedPosition(double position);
    void ScrollTo(int index, engine::ItemSpot spot = engine::at_start);
    // The same as engine::ListView::SmoothScrollTo.
    bool SmoothScrollTo(int index, float seconds, engine::ItemSpot spot = engine::at_start,
                        engine::Callback<void()> done = {});
    bool IsScrolling() const { return list_ && list_->Scrolling(); }
    bool IsDragging() const { return list_ && list_->Dragged(); }
    // Called for each row that is drawn; PagedItems::OnDrawn uses it.
    engine::Callback<void(int index)> drawn;

    void OnCreate() override;
    void OnShow() override;
    void OnStart() override;

  protected:
    AnyListAdapter();
    // A copied adapter has to start anew, and to be filled.
    AnyListAdapter(const AnyListAdapter& other);
    ~AnyListAdapter() override;

    // The view on the same object, or on one below it.
    const engine::Ref<engine::ListView>& List() const { return list_; }
    // Tells the view that the items have changed: it draws each visible row again.
    void TellChanged(int count, Edge held);

    Edge held_on_fill = Edge::Start;  // the end that SetData leaves in its place
    bool is_grid = false;             // as many items side by side as there is room for

    void WarnOfRowWithout(std::string_view entry_view);

  private:
    friend void FillLater(const engine::Ref<AnyListAdapter>& list, engine::Callback<void()> fill, Then then);
    void StartFill();
    engine::Routine FillAtEndOfFrame();

    engine::Ref<engine::ListView> list_;
    engine::Callback<void()> next_fill_;  // stays until it's done
    int64_t fill_routine_ = 0;            // hiding ends it
    bool to_start_ = false;               // after the next fill
    bool started_ = false;
    bool warned_ = false;
};

// Fills a list at the end of the frame, as a screen that has just been shown can't do it earlier.
//
//     FillLater(mail_list, Bind<&MailUI::FillList>(this), Then::ToStart);
//
// Of several calls only the last one counts. A hidden list is filled when it's shown again.
void FillLater(const engine::Ref<AnyListAdapter>& list, engine::Callback<void()> fill,
               Then then = Then::Stay);

// A list with its items: what all kinds of adapters have in common, whatever their rows look like.
template <class Model>
class ItemListAdapter : public AnyListAdapter {
  public:
    // Absent until the adapter starts. After changing it directly, call ListChanged.
    std::optional<std::vector<Model>> Data;

    // Replaces all items. Screens that have just been shown wait for the end of the frame before they do it:
    // until the adapter has started, this does nothing.
    void SetData(std::vector<Model> items) {
        if (!Data) return;
        Data = std::move(items);
        ListChanged(held_on_fill);
    }
    void SetItems(std::vector<Model> items) {
        if (!Data) return;
        Data = std::move(items);
        ListChanged();
    }
    void ListChanged(Edge held = Edge::Start) {
        if (Data) TellChanged(static_cast<int>(Data->size()), held);
    }

    void AddItemsAt(int index, std::vector<Model> items, Edge held = Edge::Start) {
        if (!Data) return;
        const auto place = Place(index, 0);
        const auto count = static_cast<int>(items.size());
        Data->insert(place, std::move_iterator(items.begin()), std::move_iterator(items.end()));
        if (List()) List()->Insert(index, count, held);
    }
    void RemoveItemsFrom(int index, int count, Edge held = Edge::Start) {
        if (!Data) return;
        const auto first = Place(index, count);
        Data->erase(first, first + count);
        if (List()) List()->Remove(index, count, held);
    }
    void InsertOneAtEnd(Model item, Edge held = Edge::Start) {
        if (!Data) return;
        std::vector<Model> one;
        one.push_back(std::move(item));
        AddItemsAt(static_cast<int>(Data->size()), std::move(one), held);
    }
    void RemoveOne(int index) { RemoveItemsFrom(index, 1); }

    // For lists that load more at their end: adds so many empty items after half a second.
    void RetrieveDataAndUpdate(int count) { StartRoutine(Retrieve(count)); }
    void OnDataRetrieved(std::vector<Model> items) {
        if (Data) AddItemsAt(static_cast<int>(Data->size()), std::move(items));
    }

    void OnStart() override {
        Data.emplace();
        AnyListAdapter::OnStart();
        if (!List()) return;
        List()->draw = engine::Bind<&ItemListAdapter::DrawAt>(this);
        List()->kind = engine::Bind<&ItemListAdapter::KindAt>(this);
    }

  protected:
    ItemListAdapter() = default;
    ItemListAdapter(const ItemListAdapter& other) : AnyListAdapter(other) {}

    // SetData for adapters whose items are made from records: one for each, in their order.
    //
    //     Fill(players, [&](const Player& player) { return RankRow{player, ++rank}; });
    template <class Records, class MakeItem>
    void Fill(const Records& records, MakeItem make) {
        if (!Data) return;
        std::vector<Model> items;
        for (const auto& record : records) items.push_back(make(record));
        SetData(std::move(items));
    }

    virtual void DrawRow(engine::SceneObject& row, const Model& item, int index) = 0;
    // Which of the list's templates an item takes.
    virtual int KindOf(const Model&) const { return 0; }

  private:
    engine::Routine Retrieve(int count) {
        co_await engine::Seconds(0.5);
        OnDataRetrieved(std::vector<Model>(static_cast<size_t>(count)));
    }
    auto Place(int index, int count) {
        if (index < 0 || count < 0 ||
            static_cast<size_t>(index) + static_cast<size_t>(count) > Data->size()) {
            engine::Throw(engine::ErrorKind::OutOfRange, "a list has no such items");
        }
        return Data->begin() + index;
    }
    void DrawAt(engine::SceneObject& row, int index) {
        // The view may still ask for items that were taken out of Data before it was told.
        if (static_cast<size_t>(index) >= Data->size()) return;
        DrawRow(row, (*Data)[static_cast<size_t>(index)], index);
        if (drawn) drawn(index);
    }
    int KindAt(int index) {
        return static_cast<size_t>(index) < Data->size() ? KindOf((*Data)[static_cast<size_t>(index)]) : 0;
    }
};

// Base of an adapter that draws its rows itself. Entry is the component on each row.
template <class Model, class Entry>
class ListAdapter : public ItemListAdapter<Model> {
  public:
    using EntryView = Entry;
    using EntryViews = std::tuple<Entry*>;  // of each template of the list

  protected:
    // Has to set everything that the row shows, as it may have held another item before.
    virtual void Draw(Entry& entry, const Model& item, int index) = 0;

  private:
    void DrawRow(engine::SceneObject& row, const Model& item, int index) final {
        if (Entry* entry = row.Get<Entry>()) {
            Draw(*entry, item, index);
        } else {
            this->WarnOfRowWithout(engine::ShortTypeName(typeid(Entry)));
        }
    }
};

// Calls SetData of a row with the whole item, or with these of its fields.
template <auto... fields, class Entry, class Model>
void ShowOn(Entry& entry, const Model& item) {
    if constexpr (sizeof...(fields) == 0) {
        entry.SetData(item);
    } else {
        entry.SetData(item.*fields...);
    }
}

// An adapter that is nothing but a declaration. Its entry view has a SetData that takes an item:
//
//     struct TrainFetterListAdapter : ListOf<std::string, TrainFetterItem> {};
//
// or the fields of an item that are named here:
//
//     struct RankListAdapter : ListOf<RankRow, RankItem, &RankRow::player, &RankRow::rank> {};
template <class Model, class Entry, auto... fields>
class ListOf : public ListAdapter<Model, Entry> {
  protected:
    void Draw(Entry& entry, const Model& item, int) override { ShowOn<fields...>(entry, item); }
};

// Makes a grid of a list adapter.
template <class Adapter>
struct AsGrid : Adapter {
    static constexpr bool rows_are_cells = true;

    AsGrid() { this->is_grid = true; }
};
template <class Model, class Entry, auto... fields>
using GridOf = AsGrid<ListOf<Model, Entry, fields...>>;

// Makes a list keep the place of its end, instead of its start, when it's filled again.
template <class Adapter>
struct HoldingEnd : Adapter {
    HoldingEnd() { this->held_on_fill = Edge::End; }
};

// One kind of row in a list with several kinds. Entry is void for rows that are only empty space.
template <class Model, class Entry, auto... fields>
struct Kind {
    using Item = Model;
    using EntryView = Entry;
    static void Show(auto& entry, const Model& item) { ShowOn<fields...>(entry, item); }
};

// A list with several kinds of rows; its view has a template for each, in this order.
//
//     struct RewardListAdapter : MixedListOf<Kind<LevelReward, LevelRewardItem>, Kind<Gap, void>> {};
template <class... Kinds>
class MixedListOf : public ItemListAdapter<std::variant<typename Kinds::Item...>> {
    using Model = std::variant<typename Kinds::Item...>;

  public:
    using EntryViews = std::tuple<typename Kinds::EntryView*...>;

  protected:
    int KindOf(const Model& item) const final { return static_cast<int>(item.index()); }
    void DrawRow(engine::SceneObject& row, const Model& item, int) final {
        (DrawAs<Kinds>(row, std::get_if<typename Kinds::Item>(&item)), ...);
    }

  private:
    template <class Shown>
    void DrawAs(engine::SceneObject& row, const typename Shown::Item* item) {
        using Entry = typename Shown::EntryView;
        if constexpr (!std::is_void_v<Entry>) {
            if (!item) return;
            if (Entry* entry = row.Get<Entry>()) {
                Shown::Show(*entry, *item);
            } else {
                this->WarnOfRowWithout(engine::ShortTypeName(typeid(Entry)));
            }
        }
    }
};

}  // namespace game
