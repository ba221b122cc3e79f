#include "engine/core/crash.h"

#include <array>
#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <execinfo.h>
#include <fcntl.h>
#include <memory>
#include <pthread.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/guard.h"
#include "engine/core/log_file.h"

extern "C" const char __executable_start, _end;  // of the program in memory, made by the linker

namespace engine {

namespace {

constexpr int crashes[] = {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT};
std::array<char, 4096> program;  // its path

sigset_t AllCrashes() {
    sigset_t all;
    sigemptyset(&all);
    for (const int crash : crashes) sigaddset(&all, crash);
    return all;
}

// ---- in the handler: nothing here allocates or locks

// Where the callers are within the program's file, as addr2line wants it.
struct Backtrace {
    std::array<std::array<char, 20>, 64> places;
    size_t count = 0;
};

[[gnu::noinline]] void FindCallers(Backtrace& found) {
    std::array<void*, 128> frames;
    const auto count = static_cast<size_t>(backtrace(frames.data(), frames.size()));
    // The first is this function, then come the handler, and what the system calls it with.
    constexpr size_t faulty = 3;
    for (size_t i = faulty; i < count && found.count < found.places.size(); ++i) {
        const char* frame = static_cast<const char*>(frames[i]);
        if (frame < &__executable_start || frame >= &_end) continue;  // of a library
        // Callers are at the instruction behind the call.
        const auto place = static_cast<size_t>(frame - &__executable_start) - (i == faulty ? 0 : 1);
        auto& text = found.places[found.count++];
        std::snprintf(text.data(), text.size(), "0x%zx", place);
    }
}

// Has addr2line tell their names and lines. False when it can't.
bool WriteNames(Backtrace& callers) {
    char name[] = "addr2line", options[] = "-Cfipse";
    std::array<char*, std::tuple_size_v<decltype(callers.places)> + 4> words{name, options, program.data()};
    for (size_t i = 0; i < callers.count; ++i) words[i + 3] = callers.places[i].data();
    int ends[2];
    if (callers.count == 0 || pipe2(ends, O_CLOEXEC) != 0) return false;
    const pid_t helper = _Fork();
    if (helper == 0) {
        alarm(60);  // the crashed process waits for it
        dup2(ends[1], STDOUT_FILENO);
        execvp(name, words.data());
        _exit(1);
    }
    close(ends[1]);
    bool is_told = false;
    std::array<char, 4096> text;
    for (ssize_t size = 0; (size = read(ends[0], text.data(), text.size())) > 0; is_told = true) {
        WriteToLog({text.data(), static_cast<size_t>(size)});
    }
    close(ends[0]);
    if (helper > 0) waitpid(helper, nullptr, 0);
    return is_told;
}

void OnCrash(int signal, siginfo_t* what, void*) {
    static constinit std::atomic_flag is_told;
    while (is_told.test_and_set()) pause();  // another thread tells of its own, and ends the process
    AwaitLog();
    std::array<char, 160> title;
    const int size =
        std::snprintf(title.data(), title.size(), "crash: SIG%s at %p, thread %s\n", sigabbrev_np(signal),
                      signal == SIGABRT ? nullptr : what->si_addr, ThreadInLog().data());
    WriteToLog({title.data(), static_cast<size_t>(size)});
    Backtrace callers;
    FindCallers(callers);
    if (!WriteNames(callers)) {
        // For whoever has the program and addr2line.
        WriteToLog("addr2line -Cfipse ");
        WriteToLog(program.data());
        for (size_t i = 0; i < callers.count; ++i) {
            WriteToLog(" ");
            WriteToLog(callers.places[i].data());
        }
        WriteToLog("\n");
    }
    // The usual end of such a signal, as soon as this one lets it through.
    std::signal(signal, SIG_DFL);
    raise(signal);
}

// ---- before

[[noreturn]] void OnUncaught() {
    if (std::current_exception()) LogCaught("nobody caught");
    std::abort();
}

// A handler needs room of its own when the crash is that the stack is full.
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
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    action.sa_mask = AllCrashes();  // a crash of the handler ends the process
    for (const int crash : crashes) sigaction(crash, &action, nullptr);
    std::set_terminate(OnUncaught);
}

void BeginThread(std::string_view name) {
    pthread_setname_np(pthread_self(), std::string(name.substr(0, 15)).c_str());  // the system keeps no more
    MakeCrashStack();
    // Also where a thread leaves all other signals to the main thread.
    const sigset_t let_through = AllCrashes();
    pthread_sigmask(SIG_UNBLOCK, &let_through, nullptr);
}

}  // namespace engine
