#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "app/handlers/listener.h"
#include "engine/core/callback.h"
#include "engine/core/ref.h"

namespace game {

// The part of PagedItems that doesn't depend on the items. It sends one request at a time. What a lost
// connection has left without an answer is asked again when it's back.
class PageRequests : public engine::Referable, Listener {
  public:
    // Sends the request for a page, by its number or by whatever else the server has called it.
    engine::Callback<void(int64_t next)> ask;

    // The page that was asked for last.
    int64_t Page() const { return next_; }

    // Asks for the next page, if there is one and no answer is awaited. Called when the player pulls the list
    // at its end.
    void More();
    // Asks for the next page when a row near the end is drawn. Bind it to the list's `drawn`.
    void OnDrawn(int row);
    // Stops waiting for an answer. The items stay.
    void Drop();

  protected:
    void Restart(int64_t first);
    bool Accept(int64_t next, size_t count);

  private:
    void Ask();
    void AskAgain();
    void StopWaiting();

    enum class Waits { ForNothing, ForPage, ForOldPage };
    Waits waits_ = Waits::ForNothing;
    int64_t own_ = 0;   // the number of the request that was sent last, if it is known
    int64_t next_ = 0;  // 0: there is no more
    size_t count_ = 0;
};

// A list that comes in pages, each when the player gets near its end.
//
//     PagedItems<S2C_Relation> fans_;
//
//     void FansUI::OnCreate() {
//         BasicUIScreen::OnCreate();
//         fans_.ask = Bind<&FansUI::AskFor>(this);  // void AskFor(int64_t page), sends the request
//         fan_list->drawn = Bind<&PagedItems<Fan>::OnDrawn>(&fans_);
//         // Also while it's hidden, so that it knows what is still on its way.
//         ListenForLife(S2C_MESSAGE_TYPE::RELATIONSHIP, Bind<&FansUI::TakePage>(this));
//     }
//     void FansUI::Open() { fans_.Start(); }  // and for each other search or order
//     void FansUI::TakePage(const S2C_Relations& answer) {
//         const bool is_last = fans_.Page() >= answer.pages;
//         if (fans_.Take(answer.relations, is_last ? 0 : fans_.Page() + 1)) FillLater(fan_list, ...);
//     }
template <class Item>
class PagedItems : public PageRequests {
  public:
    // Begins a new list. An answer that is still on its way is dropped.
    void Start(int64_t first = 1) {
        items_.clear();
        Restart(first);
    }
    // Takes an answer; `next` is the page to ask for next, or 0 at the end. False if the answer was for an
    // older list: then nothing has changed.
    bool Take(std::vector<Item> items, int64_t next) {
        if (!Accept(next, items_.size() + items.size())) return false;
        for (Item& item : items) items_.push_back(std::move(item));
        return true;
    }
    const std::vector<Item>& Items() const { return items_; }
    // To change items that are there already.
    std::vector<Item>& Items() { return items_; }

  private:
    std::vector<Item> items_;
};

}  // namespace game
