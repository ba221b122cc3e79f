#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "app/accounts/login_type.h"
#include "base/serialization/record.h"
#include "base/singleton.h"

namespace game {

// An account that has signed in on this device. A name can have several, of other types.
struct LoginDBUserData {
    int32_t id = 0;
    std::string account;  // the nickname, for all but E_LOGIN_TYPE::ACCOUNT
    std::string pwd;      // the same: empty
    std::string token;
    int32_t type = 0;  // an E_LOGIN_TYPE, or the number of a store
    int64_t time = 0;  // of the last use, in seconds

    bool operator==(const LoginDBUserData&) const = default;
    static const tolvi::RecordType Type;
};

// The accounts that players can return to without typing. Passwords and tokens are among them, so the file is
// enciphered, and nothing of it is ever logged. Main thread only.
class LoginDB : public tolvi::Singleton<LoginDB> {
  public:
    // Reads what the device has.
    LoginDB();

    // After each sign-in: keeps the account, as the last one.
    void Login(const std::string& account, const std::string& pwd, const std::string& token, int32_t type);
    // After a registration.
    void AddAccount(const std::string& account, const std::string& pwd);
    void DeleteAccount(int32_t id);
    // The one that is signed in doesn't exist any more, by whatever name it was saved. The next start signs
    // nobody in.
    void ForgetSignedIn();
    // Counts for later runs once something else is saved.
    void ChangeAccount(int32_t id);

    // Null without one. Valid until accounts come or go.
    LoginDBUserData* GetLastAccount();
    // The latest used first.
    const std::vector<LoginDBUserData>& GetAccountRecords();

    void Save() const;
    // The last account was used right now.
    void TouchLastAccount();

  private:
    struct Document {
        int32_t last_account_id = -1;
        int32_t version = 1;
        int32_t inc_id = 0;
        std::vector<LoginDBUserData> account_list;

        static const tolvi::RecordType Type;
    };

    // Nothing when there is no such file, or it is damaged.
    static std::optional<Document> Read();
    LoginDBUserData& Add(LoginDBUserData account);
    // With what a second client on the same files has saved there: the password of an account that it has
    // made may stand nowhere else.
    Document WithThoseOfOthers() const;

    Document saved_;
    std::set<std::pair<std::string, int32_t>> known_;  // name and type of all that were ever here
};

}  // namespace game
