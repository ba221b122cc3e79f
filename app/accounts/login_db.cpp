#include "app/accounts/login_db.h"

#include <algorithm>
#include <utility>

#include "app/accounts/login_events.h"
#include "app/platform/sdk_manager.h"
#include "base/serialization/own_records.h"
#include "base/storage/file_system.h"
#include "base/storage/json_manager.h"
#include "base/storage/save_queue.h"
#include "base/utils.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"

namespace game {

RECORD(LoginDBUserData, id, account, pwd, token, type, time);
RECORD(LoginDB::Document, last_account_id, version, inc_id, account_list);

std::optional<LoginDB::Document> LoginDB::Read() {
    const auto text = tolvi::SaveQueue::Instance().ReadEncryptionDB(std::string(DEFINE::LOGIN_DB));
    // A parser's complaint may hold a part of the text.
    try {
        auto document = text ? tolvi::JsonManager::StringToVO<Document>(*text) : std::nullopt;
        if (document && document->version == DEFINE::LOGIN_DB_VERSION) return document;
    } catch (const std::exception&) {
    }
    return std::nullopt;
}

LoginDB::LoginDB() {
    if (std::optional<Document> document = Read()) {
        saved_ = std::move(*document);
        for (const LoginDBUserData& one : saved_.account_list) known_.emplace(one.account, one.type);
        return;
    }
    // Of an account that this client has made, the password may stand nowhere else.
    tolvi::FileSystem::PutAside(std::string(DEFINE::LOGIN_DB));
    saved_ = {.version = DEFINE::LOGIN_DB_VERSION};
    Save();
}

void LoginDB::Login(const std::string& account, const std::string& pwd, const std::string& token,
                    int32_t type) {
    const auto found = std::find_if(
        saved_.account_list.begin(), saved_.account_list.end(),
        [&](const LoginDBUserData& saved) { return saved.account == account && saved.type == type; });
    LoginDBUserData& used =
        found == saved_.account_list.end() ? Add({.account = account, .type = type}) : *found;
    used.pwd = pwd;
    used.token = token;
    saved_.last_account_id = used.id;
    TouchLastAccount();
    SDKManager::OnEventObject("eventID_7", engine::Concat("{\"login_type\":", type, "}"));
}

void LoginDB::AddAccount(const std::string& account, const std::string& pwd) {
    constexpr auto type = static_cast<int32_t>(E_LOGIN_TYPE::ACCOUNT);
    saved_.last_account_id = Add({.account = account, .pwd = pwd, .type = type}).id;
    TouchLastAccount();
}

LoginDBUserData& LoginDB::Add(LoginDBUserData account) {
    account.id = ++saved_.inc_id;
    known_.emplace(account.account, account.type);
    return saved_.account_list.emplace_back(std::move(account));
}

void LoginDB::DeleteAccount(int32_t id) {
    std::vector<LoginDBUserData>& accounts = saved_.account_list;
    if (std::erase_if(accounts, [&](const LoginDBUserData& account) { return account.id == id; }) == 0)
        return;
    if (saved_.last_account_id == id) ChangeAccount(accounts.empty() ? -1 : accounts.front().id);
    Save();
}

void LoginDB::ForgetSignedIn() {
    const LoginDBUserData* last = GetLastAccount();
    if (!last) return;
    const std::string token = last->token;
    std::erase_if(saved_.account_list, [&](const LoginDBUserData& account) {
        return account.id == saved_.last_account_id || (!token.empty() && account.token == token);
    });
    ChangeAccount(-1);
    Save();
}

void LoginDB::ChangeAccount(int32_t id) {
    saved_.last_account_id = id;
    EVENT_DEFINE::GAME_LOGIN_CHANGE_ACCOUNT.Raise();
}

LoginDBUserData* LoginDB::GetLastAccount() {
    for (LoginDBUserData& account : saved_.account_list) {
        if (account.id == saved_.last_account_id) return &account;
    }
    return nullptr;
}

const std::vector<LoginDBUserData>& LoginDB::GetAccountRecords() {
    std::stable_sort(saved_.account_list.begin(), saved_.account_list.end(),
                     [](const LoginDBUserData& a, const LoginDBUserData& b) { return a.time > b.time; });
    return saved_.account_list;
}

void LoginDB::TouchLastAccount() {
    LoginDBUserData* account = GetLastAccount();
    if (!account) return;
    account->time = tolvi::Utils::GetCurrentSecond();
    Save();
}

LoginDB::Document LoginDB::WithThoseOfOthers() const {
    Document all = saved_, there = Read().value_or(Document());
    for (LoginDBUserData& other : there.account_list) {
        const auto own = std::ranges::find_if(all.account_list, [&](const LoginDBUserData& account) {
            return account.account == other.account && account.type == other.type;
        });
        if (own != all.account_list.end()) {
            other.id = own->id;
            if (other.time > own->time) *own = other;
        } else if (!known_.contains({other.account, other.type})) {
            other.id = ++all.inc_id;
            all.account_list.push_back(other);
        }
    }
    return all;
}

void LoginDB::Save() const {
    tolvi::SaveQueue::Instance().SaveEncryptionDB(std::string(DEFINE::LOGIN_DB),
                                                  tolvi::JsonManager::JsonVoToString(WithThoseOfOthers()));
}

}  // namespace game

INSTANCE(game::LoginDB)
