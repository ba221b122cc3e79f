// The event bus with 400 names, beside thread-safe signals that are found by the same names.
#include <boost/signals2.hpp>
#include <deque>
#include <functional>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>

#include "base/game_event_manager.h"
#include "benchmarks/pairs.h"

namespace {

struct Result {
    int64_t numbers[32] = {1};
};

struct Listener {
    int64_t sum = 0;
    void OnInt(int value) { sum += value; }
    void OnResult(const Result& result) { sum += result.numbers[0]; }
    void OnResultIn(tolvi::In<Result> result) { sum += result->numbers[0]; }
};

const std::vector<std::string>& Names() {
    static const std::vector<std::string> names = [] {
        std::vector<std::string> made;
        for (int i = 0; i < 400; ++i) made.push_back("REFRESH_PLAYER_DATA" + std::to_string(i));
        return made;
    }();
    return names;
}

// So many listeners to every name.
class Listeners {
  protected:
    template <class Connect>
    void Listen(int handlers, Connect connect) {
        listeners_.resize(handlers);
        for (const std::string& name : Names()) {
            for (Listener& listener : listeners_) connect(name, listener);
        }
    }

  private:
    std::vector<Listener> listeners_;
};

class Ours : Listeners {
  public:
    void ListenToInts(int handlers) {
        Listen(handlers, [&](const std::string& name, Listener& listener) {
            events_.RegisterEvent(name, engine::Bind<&Listener::OnInt>(&listener));
        });
    }
    void ListenToResults(int handlers) {
        Listen(handlers, [&](const std::string& name, Listener& listener) {
            events_.RegisterEvent(name, engine::Bind<&Listener::OnResultIn>(&listener));
        });
    }

    void Raise(const std::string& name, int value) { events_.DispatchEvent(name, value); }
    void Raise(const std::string& name, const Result& value) {
        events_.DispatchEvent(name, tolvi::In(value));
    }
    void RaiseLater(const std::string& name, int value) { events_.DispatchEventASync(name, value); }
    void Pump() { events_.MainThreadUpdate(); }

  private:
    tolvi::GameEventManager events_;
};

class Theirs : Listeners {
  public:
    void ListenToInts(int handlers) {
        Listen(handlers, [&](const std::string& name, Listener& listener) {
            ints_[name].connect([&listener](int value) { listener.OnInt(value); });
        });
    }
    void ListenToResults(int handlers) {
        Listen(handlers, [&](const std::string& name, Listener& listener) {
            results_[name].connect([&listener](const Result& value) { listener.OnResult(value); });
        });
    }

    void Raise(const std::string& name, int value) { Find(ints_, name)(value); }
    void Raise(const std::string& name, const Result& value) { Find(results_, name)(value); }
    void RaiseLater(const std::string& name, int value) {
        const std::lock_guard lock(queue_mutex_);
        queue_.push_back([this, name, value] { Raise(name, value); });
    }
    void Pump() {
        std::unique_lock lock(queue_mutex_);
        while (!queue_.empty()) {
            const std::function<void()> action = std::move(queue_.front());
            queue_.pop_front();
            lock.unlock();
            action();
            lock.lock();
        }
    }

  private:
    template <class Signal>
    Signal& Find(std::unordered_map<std::string, Signal>& signals, const std::string& name) {
        const std::shared_lock lock(mutex_);
        return signals.find(name)->second;
    }

    std::shared_mutex mutex_;
    std::unordered_map<std::string, boost::signals2::signal<void(int)>> ints_;
    std::unordered_map<std::string, boost::signals2::signal<void(const Result&)>> results_;
    std::mutex queue_mutex_;
    std::deque<std::function<void()>> queue_;
};

template <class Side, int handlers>
void Dispatch(benchmark::State& state) {
    Side side;
    side.ListenToInts(handlers);
    size_t next = 0;
    for (auto _ : state) side.Raise(Names()[next = (next + 7) % 400], 1);
}

template <class Side, int handlers>
void DispatchByReference(benchmark::State& state) {
    Side side;
    side.ListenToResults(handlers);
    const Result result;
    size_t next = 0;
    for (auto _ : state) side.Raise(Names()[next = (next + 7) % 400], result);
}

template <class Side>
void QueueAndPump(benchmark::State& state) {
    Side side;
    side.ListenToInts(1);
    for (auto _ : state) {
        for (const std::string& name : Names()) side.RaiseLater(name, 1);
        side.Pump();
    }
}

BENCHMARK_PAIR(one_handler, (Dispatch<Ours, 1>), (Dispatch<Theirs, 1>));
BENCHMARK_PAIR(four_handlers, (Dispatch<Ours, 4>), (Dispatch<Theirs, 4>));
BENCHMARK_PAIR(by_reference, (DispatchByReference<Ours, 1>), (DispatchByReference<Theirs, 1>));
BENCHMARK_PAIR(queued, QueueAndPump<Ours>, QueueAndPump<Theirs>);

}  // namespace
