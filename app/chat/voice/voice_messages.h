#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/chat/chat_sender.h"
#include "base/singleton.h"

namespace game {

// What the player says aloud in the chat. It's written to a file, then sent to where others find it, and then
// said to those for whom he has begun, whatever he looks at by then. Main thread only.
class VoiceMessages : public tolvi::Singleton<VoiceMessages> {
  public:
    VoiceMessages();

    // Ends what GameVoiceManager records.
    void SendMessageRecord(const ChatAddress& to);
    void Clear();

    void MainThreadUpdate();

  private:
    struct Voice {
        ChatAddress to;
        std::string channel;  // of the page when he spoke: his next room isn't meant
        ChatSaying saying;
    };

    void TakeRecorded(int32_t code, const std::string& path);
    void TakeUploaded(int32_t code, const std::string& path, const std::string& url);
    void Drop(const std::string& path);

    std::map<std::string, Voice> sending_;  // by the path of the file
    std::vector<Voice> ready_;
};

}  // namespace game
