#include "engine/core/crash.h"

#include <array>
#include <csignal>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <execinfo.h>
#include <memory>
#include <pthread.h>
#include <string_view>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/guard.h"
#include "engine/core/log.h"

extern "C" const char __executable_start, end;  // of the program in memory, made by the linker

namespace engine {

namespace {

constexpr int crashes[] = {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT};
std::array<char, 4096> program;  // its path

// Everything from here to OnCrash runs in a signal handler: nothing that allocates or locks.

void Write(std::string_view text) {
    for (const int file : {STDERR_FILENO, LogFileDescriptor()}) {
        if (file >= 0 && write(file, text.data(), text.size()) < 0) continue;
    }
}

// Where a frame is within the program's file, as addr2line wants it.
using Places = std::array<std::array<char, 20>, 64>;

int FindPlaces(Places& places) {
    std::array<void*, 128> frames;
    const int count = backtrace(frames.data(), frames.size());
    int found = 0;
    // The first is this function, then come the handler, and what the system calls it with.
    constexpr int faulty = 3;
    for (int i = faulty; i < count && found < static_cast<int>(places.size()); ++i) {
        const char* frame = static_cast<const char*>(frames[static_cast<size_t>(i)]);
        if (frame < &__executable_start || frame >= &end) continue;  // of a library
        // Callers are at the instruction behind the call.
        const size_t place = static_cast<size_t>(frame - &__executable_start) - (i == faulty ? 0 : 1);
        auto& text = places[static_cast<size_t>(found++)];
        std::snprintf(text.data(), text.size(), "0x%zx", place);
    }
    return found;
}

// Has addr2line tell of them. False when it isn't there.
bool WriteLines(Places& places, int count) {
    char name[] = "addr2line", options[] = "-Cfipse";
    std::array<char*, std::tuple_size_v<Places> + 4> words{name, options, program.data()};
    for (int i = 0; i < count; ++i) words[static_cast<size_t>(i) + 3] = places[static_cast<size_t>(i)].data();
    int ends[2];
    if (pipe(ends) != 0) return false;
    const pid_t helper = _Fork();
    if (helper == 0) {
        dup2(ends[1], STDOUT_FILENO);
        close(ends[0]);
        close(ends[1]);
        execvp(name, words.data());
        _exit(1);
    }
    close(ends[1]);
    bool told = false;
    std::array<char, 4096> text;
    for (ssize_t size = 0; (size = read(ends[0], text.data(), text.size())) > 0; told = true) {
        Write({text.data(), static_cast<size_t>(size)});
    }
    close(ends[0]);
    if (helper > 0) waitpid(helper, nullptr, 0);
    return told;
}

void OnCrash(int signal, siginfo_t* what, void*) {
    alarm(30);  // at most, whatever comes now
    std::array<char, 160> title;
    const int size =
        std::snprintf(title.data(), title.size(), "crash: SIG%s at %p, thread %s\n", sigabbrev_np(signal),
                      signal == SIGABRT ? nullptr : what->si_addr, ThreadInLog().data());
    Write({title.data(), static_cast<size_t>(size)});
    Places places;
    const int count = FindPlaces(places);
    if (!WriteLines(places, count)) {
        Write("addr2line -Cfipse ");
        Write(program.data());
        for (int i = 0; i < count; ++i) {
            Write(" ");
            Write(places[static_cast<size_t>(i)].data());
        }
        Write("\n");
    }
    // The usual end of such a signal, which has its usual handler again.
    raise(signal);
}

[[noreturn]] void OnUncaught() {
    if (std::current_exception()) LogCaught("nobody caught");
    std::abort();
}

class CrashStack {
  public:
    CrashStack() {
        const stack_t own{.ss_sp = memory_.get(), .ss_flags = 0, .ss_size = size};
        sigaltstack(&own, &outer_);
    }
    ~CrashStack() { sigaltstack(&outer_, nullptr); }

  private:
    static constexpr size_t size = 64 << 10;
    std::unique_ptr<char[]> memory_ = std::make_unique_for_overwrite<char[]>(size);
    stack_t outer_{};
};

void MakeCrashStack() {
    static thread_local const CrashStack stack;
}

}  // namespace

void TellOfCrashes() {
    MakeCrashStack();
    if (readlink("/proc/self/exe", program.data(), program.size() - 1) < 0) program[0] = '\0';
    void* frame = nullptr;
    backtrace(&frame, 1);  // the first one loads a library
    struct sigaction action {};
    action.sa_sigaction = OnCrash;
    action.sa_flags = static_cast<int>(SA_SIGINFO | SA_ONSTACK | SA_RESETHAND);
    for (const int crash : crashes) sigaction(crash, &action, nullptr);
    std::set_terminate(OnUncaught);
}

void BeginThread(std::string_view name) {
    pthread_setname_np(pthread_self(), std::string(name.substr(0, 15)).c_str());  // the system keeps no more
    MakeCrashStack();
    // Also where a thread leaves all other signals to the main thread.
    sigset_t let_through;
    sigemptyset(&let_through);
    for (const int crash : crashes) sigaddset(&let_through, crash);
    pthread_sigmask(SIG_UNBLOCK, &let_through, nullptr);
}

}  // namespace engine
