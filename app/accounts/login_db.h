#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/accounts/login_type.h"
#include "base/serialization/record.h"
#include "base/singleton.h"
#include "engine/io/shared_file.h"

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
// enciphered, and nothing of it is ever logged. Two windows may share it. Main thread only.
class LoginDB : public tolvi::Singleton<LoginDB> {
  public:
    // Reads what the device has.
    LoginDB();

    // After each sign-in: keeps the account, as the last one.
    void Login(const std::string& account, const std::string& pwd, const std::string& token, int32_t type);
    // After a registration.
    void AddAccount(const std::string& account, const std::string& pwd);
    void DeleteAccount(int32_t id);
    // Counts for later runs once something else is saved.
    void ChangeAccount(int32_t id);

    // Null without one. Valid until accounts come or go.
    const LoginDBUserData* GetLastAccount() const;
    // The latest used first.
    const std::vector<LoginDBUserData>& GetAccountRecords();

    // The last account was used right now.
    void UpdateTime();
    // Returns when the disk has all changes: false when it can't take them.
    bool Save() { return file_.Finish(); }

  private:
    struct Document {
        int32_t last_account_id = -1;
        int32_t version = 1;
        int32_t inc_id = 0;
        std::vector<LoginDBUserData> account_list;

        LoginDBUserData& Add(LoginDBUserData account);
        // Null without it. Its id may be another one in the file than here, as other windows add accounts,
        // too.
        LoginDBUserData* Find(const LoginDBUserData& wanted);

        static const tolvi::RecordType Type;
    };

    static std::optional<Document> Read();
    const LoginDBUserData* FindOwn(int32_t id) const;
    void Change(engine::SharedFile<Document>::ChangeOf change);

    engine::SharedFile<Document> file_;
};

}  // namespace game
