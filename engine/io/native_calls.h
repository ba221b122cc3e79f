#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/ref.h"

namespace engine {

// The way to services outside the client: an operation by name with one text, and answers that come back to
// (object name, method name, text) on the main thread in a later frame. On the desktop most operations are
// ignored; those that must answer have a row in the table of the source file.
class NativeCalls : public Referable {
  public:
    using Operation = std::function<std::string(std::string_view argument)>;
    using Receiver = std::function<void(std::string_view text)>;

    // Knows what a desktop answers.
    NativeCalls();
    NativeCalls(const NativeCalls&) = delete;
    NativeCalls& operator=(const NativeCalls&) = delete;

    static NativeCalls& Shared();

    // What the native side can do. A later definition replaces an earlier one.
    void Define(std::string operation, Operation run);
    // Unknown operations answer "", and so do failing ones, which are logged.
    std::string Call(std::string_view operation, std::string_view argument = "");

    // Hands the answers for this object and method to the receiver. An answer to nobody is logged.
    void Listen(std::string object, std::string method, Receiver receiver);
    void StopListening(std::string_view object);
    // From any thread.
    void Answer(std::string object, std::string method, std::string text);
    // The same to an address as operations get it: "object~method".
    void Answer(std::string_view address, std::string text);

  private:
    void Deliver(const std::string& object, const std::string& method, std::string_view text);

    std::mutex mutex_;
    std::map<std::string, Operation, std::less<>> operations_;
    std::map<std::pair<std::string, std::string>, Receiver> receivers_;
};

}  // namespace engine
