#include "engine/video/film_decoder.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <list>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/core/crash.h"
#include "engine/core/error.h"
#include "engine/video/film_reader.h"

namespace engine {

namespace {

constexpr size_t most_ahead = 3;
constexpr int64_t shortest_round = 333'333;  // or one that begins anew would do nothing else
constexpr int most_left_out = 5;             // one after the other: something has to be seen

// What has been shown is painted over: new memory takes longer to come than its pixels.
class UsedFrames : public std::enable_shared_from_this<UsedFrames> {
  public:
    std::shared_ptr<FilmFrame> Take() {
        std::unique_ptr<FilmFrame> frame;
        {
            const std::lock_guard lock(mutex_);
            if (!frames_.empty()) {
                frame = std::move(frames_.back());
                frames_.pop_back();
            }
        }
        if (!frame) frame = std::make_unique<FilmFrame>();
        return {frame.release(), [used = shared_from_this()](FilmFrame* frame) {
                    const std::lock_guard lock(used->mutex_);
                    used->frames_.emplace_back(frame);
                }};
    }

  private:
    std::mutex mutex_;
    std::vector<std::unique_ptr<FilmFrame>> frames_;
};

// Threads of films that nobody sees any more. One that waits for the network takes a moment to end.
class Leaving {
  public:
    struct One {
        std::thread thread;
        std::shared_ptr<std::atomic<bool>> has_ended;
    };
    void Add(One one) {
        const std::lock_guard lock(mutex_);
        all_.push_back(std::move(one));
        for (auto each = all_.begin(); each != all_.end();) {
            if (*each->has_ended) {
                each->thread.join();
                each = all_.erase(each);
            } else {
                ++each;
            }
        }
    }
    ~Leaving() {
        for (One& one : all_) one.thread.join();
    }

    static Leaving& Threads() {
        static Leaving threads;
        return threads;
    }

  private:
    std::mutex mutex_;
    std::list<One> all_;
};

}  // namespace

struct FilmDecoder::Work {
    explicit Work(Film film) : film(std::move(film)) {}

    const Film film;
    std::atomic<bool> cancelled = false;
    std::atomic<int64_t> now = 0;

    std::mutex mutex;
    std::condition_variable changed;
    State state = State::Opening;
    std::string problem;
    std::shared_ptr<const Sound> sound;
    bool looping = false;
    int rewinds = 0;
    int64_t length = 0;
    bool rests = false;                                  // at the end
    std::deque<std::shared_ptr<const FilmFrame>> ahead;  // their stamps count over all rounds

    std::thread thread;
    const std::shared_ptr<std::atomic<bool>> has_ended = std::make_shared<std::atomic<bool>>(false);

    void Run();
    void Play();
    bool MayGoOn(int known_rewinds) const { return cancelled || rewinds != known_rewinds; }
};

void FilmDecoder::Work::Run() {
    BeginThread("film");
    try {
        Play();
    } catch (const std::exception& error) {
        const std::lock_guard lock(mutex);
        state = State::Failed;
        problem = error.what();
        changed.notify_all();
    }
    *has_ended = true;
}

void FilmDecoder::Work::Play() {
    const auto used = std::make_shared<UsedFrames>();
    if (film.with_sound) {
        std::shared_ptr<const Sound> heard = FilmReader::ReadSound(film.source, cancelled);
        const std::lock_guard lock(mutex);
        sound = std::move(heard);
    }
    FilmReader reader(film.source, cancelled);
    int known_rewinds = 0;
    int64_t round_start = 0;
    int pictures = 0;  // of this round
    int left_out = 0;
    while (!cancelled) {
        const bool has_ended = !reader.Next();
        std::shared_ptr<FilmFrame> frame;
        if (has_ended) {
            if (pictures == 0) Throw(ErrorKind::Format, "it has no pictures");
        } else {
            ++pictures;
            if (round_start + reader.End() < now && left_out < most_left_out) {
                ++left_out;
                continue;
            }
            left_out = 0;
            frame = used->Take();
            reader.Paint(*frame);
            if (film.finish) film.finish(*frame);
            frame->stamp += round_start;
        }

        std::unique_lock lock(mutex);
        if (has_ended) {
            length = std::max(reader.End(), shortest_round);
            rests = true;
            changed.notify_all();
            changed.wait(lock, [&] { return looping || MayGoOn(known_rewinds); });
            rests = false;
            round_start += length;
        } else {
            changed.wait(lock, [&] { return ahead.size() < most_ahead || MayGoOn(known_rewinds); });
            if (rewinds == known_rewinds) {
                ahead.push_back(std::move(frame));
                state = State::Open;
                changed.notify_all();
            }
        }
        const bool begins_anew = std::exchange(known_rewinds, rewinds) != rewinds;
        lock.unlock();
        if (begins_anew) round_start = 0;
        if (begins_anew || has_ended) {
            pictures = left_out = 0;
            reader.Rewind();
        }
    }
}

FilmDecoder::FilmDecoder(Film film) : work_(std::make_shared<Work>(std::move(film))) {
    Leaving::Threads();  // lives longer than any decoder
    work_->thread = std::thread([work = work_] { work->Run(); });
}

FilmDecoder::~FilmDecoder() {
    {
        const std::lock_guard lock(work_->mutex);
        work_->cancelled = true;
    }
    work_->changed.notify_all();
    Leaving::Threads().Add({std::move(work_->thread), work_->has_ended});
}

FilmDecoder::State FilmDecoder::Status() const {
    const std::lock_guard lock(work_->mutex);
    return work_->state;
}

std::string FilmDecoder::Problem() const {
    const std::lock_guard lock(work_->mutex);
    return work_->problem;
}

std::shared_ptr<const Sound> FilmDecoder::HeardSound() const {
    const std::lock_guard lock(work_->mutex);
    return work_->sound;
}

void FilmDecoder::SetLooping(bool looping) {
    {
        const std::lock_guard lock(work_->mutex);
        if (std::exchange(work_->looping, looping) == looping) return;
    }
    work_->changed.notify_all();
}

void FilmDecoder::Rewind() {
    {
        const std::lock_guard lock(work_->mutex);
        ++work_->rewinds;
        work_->ahead.clear();
        work_->now = 0;
    }
    work_->changed.notify_all();
}

std::shared_ptr<const FilmFrame> FilmDecoder::Take(int64_t now, bool waits) {
    std::shared_ptr<const FilmFrame> due;
    std::unique_lock lock(work_->mutex);
    work_->now = now;
    while (true) {
        while (!work_->ahead.empty() && work_->ahead.front()->stamp <= now) {
            due = std::move(work_->ahead.front());
            work_->ahead.pop_front();
        }
        if (due) work_->changed.notify_all();
        if (!waits || !work_->ahead.empty() || work_->rests || work_->state == State::Failed) return due;
        work_->changed.wait(lock);
    }
}

void FilmDecoder::AwaitOpening() const {
    std::unique_lock lock(work_->mutex);
    work_->changed.wait(lock, [&] { return work_->state != State::Opening; });
}

int64_t FilmDecoder::Length() const {
    const std::lock_guard lock(work_->mutex);
    return work_->length;
}

}  // namespace engine
