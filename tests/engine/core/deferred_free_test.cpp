#include "engine/core/deferred_free.h"

#include <atomic>
#include <gtest/gtest.h>
#include <semaphore>
#include <thread>

namespace engine {
namespace {

struct Item {
    std::atomic<int>& freed;
    ~Item() { ++freed; }
};

TEST(DeferredFreeThreads, WaitsForEveryThreadThatMayHoldAReference) {
    std::atomic<int> freed{0};
    std::binary_semaphore holds{0}, may_rest{0}, rests{0}, may_end{0};
    std::thread reader([&] {
        DeferredFree::Hold();
        holds.release();
        may_rest.acquire();
        DeferredFree::Rest();
        DeferredFree::Hold();  // too late to have found the item
        rests.release();
        may_end.acquire();
    });

    holds.acquire();
    DeferredFree::Free(new Item{freed});
    DeferredFree::Rest();
    EXPECT_EQ(freed, 0);

    may_rest.release();
    rests.acquire();
    DeferredFree::Rest();
    EXPECT_EQ(freed, 1);

    DeferredFree::Free(new Item{freed});
    DeferredFree::Rest();
    EXPECT_EQ(freed, 1);

    // A thread that ends holds nothing any more, and leaves what it gave up to the others.
    may_end.release();
    reader.join();
    std::thread([&] { DeferredFree::Free(new Item{freed}); }).join();
    DeferredFree::Rest();
    EXPECT_EQ(freed, 3);
}

}  // namespace
}  // namespace engine
