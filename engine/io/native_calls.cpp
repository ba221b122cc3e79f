/*
 * Keeps two tables under one mutex: operations that are called by name, and receivers that wait
 * for answers by object and method. Call runs an operation at once on the calling thread. An
 * operation with more to tell uses Answer, which posts to the main thread, where Deliver looks up
 * the receiver. Functions are copied out of the tables and run without the mutex, so that they may
 * call back into this class.
 */
#include "engine/io/native_calls.h"

#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/io/files.h"

namespace engine {

namespace {

// Facts about a phone that callers wait for. Their argument is the address of the answer. Whatever else a
// phone is asked has no answer here, or "" as its result.
struct DesktopFact {
    const char* operation;
    std::string (*text)();
};

constexpr DesktopFact desktop_facts[] = {
    {"getDeviceBrand", [] { return std::string("Linux"); }},
    {"getDeviceModel", [] { return Device().model; }},
    // As a new phone with room for everything.
    {"getDeviceAndroidVersion", [] { return std::string("12"); }},
    {"getTotalInternalMemorySize", [] { return std::string("64 GB"); }},
    {"getAvailableInternalMemorySize", [] { return std::string("64 GB"); }},
    {"getOAID", [] { return std::string(); }},
};

}  // namespace

NativeCalls::NativeCalls() {
    for (const DesktopFact& fact : desktop_facts) {
        // Call("getDeviceBrand", "Login~OnBrand") returns "" and later brings "Linux" to the
        // receiver of Login and OnBrand.
        Define(fact.operation, [this, fact](std::string_view address) {
            Answer(address, fact.text());
            return std::string();
        });
    }
    Define("getAllAssetsByPath", [](std::string_view folder) {
        const std::string path = Concat(PackagedFolder(), "/", folder);
        std::string names;
        if (!FolderExists(path)) return names;
        // The comma goes before each name but the first: a and b give "a,b".
        for (const std::string& name : ListFiles(path)) names += (names.empty() ? "" : ",") + name;
        return names;
    });
    // Shown to the player, who installs it himself: nothing that has been downloaded runs unasked.
    Define("AutoUpApkInstall", [](std::string_view package) {
        // Keeps the last slash: "/tmp/new.apk" opens "/tmp/". Without a slash rfind gives npos,
        // which wraps to 0 when 1 is added, and the folder is "".
        OpenFolder(std::string(package.substr(0, package.rfind('/') + 1)));
        return std::string();
    });
}

NativeCalls& NativeCalls::Shared() {
    static NativeCalls& calls = *new NativeCalls;
    return calls;
}

void NativeCalls::Define(std::string operation, Operation run) {
    const std::lock_guard lock(mutex_);
    operations_[std::move(operation)] = std::move(run);
}

std::string NativeCalls::Call(std::string_view operation, std::string_view argument) {
    Operation run;
    {
        const std::lock_guard lock(mutex_);
        const auto found = operations_.find(operation);
        if (found == operations_.end()) return "";
        run = found->second;
    }
    std::string result;
    // An operation that throws never gets to assign the result, which stays "".
    Guard(operation, [&] { result = run(argument); });
    return result;
}

void NativeCalls::Listen(std::string object, std::string method, Receiver receiver) {
    const std::lock_guard lock(mutex_);
    receivers_[{std::move(object), std::move(method)}] = std::move(receiver);
}

void NativeCalls::StopListening(std::string_view object) {
    const std::lock_guard lock(mutex_);
    std::erase_if(receivers_, [&](const auto& entry) { return entry.first.first == object; });
}

void NativeCalls::Answer(std::string object, std::string method, std::string text) {
    // The receiver is looked up when the job runs, not here: one that stops listening before then
    // gets nothing.
    MainThread::Post(
        [self = Ref(this), object = std::move(object), method = std::move(method), text = std::move(text)] {
            if (self) self->Deliver(object, method, text);
        });
}

void NativeCalls::Answer(std::string_view address, std::string text) {
    // The first '~' divides: "A~b~c" means object "A" and method "b~c".
    const size_t separator = address.find('~');
    if (separator == std::string_view::npos) {
        LogWarning("a native answer without an address");
        return;
    }
    Answer(std::string(address.substr(0, separator)), std::string(address.substr(separator + 1)),
           std::move(text));
}

void NativeCalls::Deliver(const std::string& object, const std::string& method, std::string_view text) {
    Receiver receiver;
    {
        const std::lock_guard lock(mutex_);
        const auto found = receivers_.find({object, method});
        if (found != receivers_.end()) receiver = found->second;
    }
    // Never the text itself: it may be somebody's login.
    if (!receiver) {
        LogWarning("nobody hears the native answer to ", object, '.', method);
        return;
    }
    // Runs a copy, so a receiver may take itself out of the table with StopListening and still
    // finish.
    receiver(text);
}

}  // namespace engine
