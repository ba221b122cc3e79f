#include <algorithm>
#include <chrono>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>
#include <thread>

#include "app/accounts/login_db.h"
#include "app/accounts/login_events.h"
#include "app/accounts/login_http.h"
#include "app/text/text_of.h"
#include "base/md5_utils.h"
#include "base/storage/file_system.h"
#include "config/constants/define.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/io/native_calls.h"
#include "tests/app/stores/store_test.h"
#include "tests/support/http_server.h"
#include "tools/local_server/user_centre.h"

namespace game {
namespace {

using test::HttpServer;

// What somebody was answered, once.
template <class Reply>
struct Answer {
    LoginHttp::CallBack<Reply> Take() {
        return [this](const Reply* reply) {
            ++count;
            if (reply) this->reply = *reply;
        };
    }
    int32_t Code() const { return reply ? reply->code : 99; }

    int count = 0;
    std::optional<Reply> reply;
};

struct LoginHttpTest : StoreTest {
    LoginHttpTest() {
        engine::MainThread::Claim();
        DEFINE::USER_CENTER_HOST = http.Url("/uc");
        LoginHttp::TOKEN.clear();
        LoginHttp::timeout = 120;
        players.Register("anna", "secret");
        Forget(LoginDB::Instance());
    }
    ~LoginHttpTest() override { engine::MainThread::Clear(); }

    static void Forget(LoginDB& db) {
        while (!db.GetAccountRecords().empty()) db.DeleteAccount(db.GetAccountRecords().front().id);
    }

    // Waits for the answer, and a little longer, in case there is another one.
    template <class Reply>
    static bool Answered(const Answer<Reply>& answer) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (answer.count == 0 && std::chrono::steady_clock::now() < end) {
            engine::MainThread::Pump();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        engine::MainThread::Pump();
        return answer.count == 1;
    }

    HttpServer http;
    Players players{""};
    UserCentre user_centre{http, players};
};

TEST_F(LoginHttpTest, SignsInByNameAndKeepsTheAccount) {
    const engine::LogCapture log;
    Answer<RespLoginByAccount> login;
    LoginHttp::LoginByAccount("anna", "secret", login.Take());
    EXPECT_EQ(login.count, 0);
    ASSERT_TRUE(Answered(login));
    ASSERT_EQ(login.Code(), 0);
    EXPECT_FALSE(login.reply->authorization.empty());
    EXPECT_EQ(LoginHttp::TOKEN, login.reply->token);
    EXPECT_EQ(LoginHttp::serverTime, std::to_string(login.reply->time));

    const LoginDBUserData* account = LoginDB::Instance().GetLastAccount();
    ASSERT_TRUE(account);
    EXPECT_EQ(account->account, "anna");
    EXPECT_EQ(account->pwd, "secret");
    EXPECT_EQ(account->token, login.reply->token);

    // The next run signs in with what it finds.
    Answer<RespLoginByAccount> again;
    LoginHttp::GetTokenInfo(account->token, again.Take());
    ASSERT_TRUE(Answered(again));
    EXPECT_EQ(again.Code(), 0);
    EXPECT_EQ(again.reply->nickname, "anna");

    EXPECT_EQ(log.Count(engine::LogLevel::Info, "secret"), 0);
    EXPECT_EQ(log.Count(engine::LogLevel::Info, login.reply->token), 0);
}

TEST_F(LoginHttpTest, SignsInByTelephone) {
    Answer<RespNone> code;
    LoginHttp::SendSmsLogin("13800138000", code.Take());
    ASSERT_TRUE(Answered(code));
    Answer<RespLoginByAccount> login;
    LoginHttp::LoginByPhone("13800138000", user_centre.CodeFor("13800138000"), login.Take());
    ASSERT_TRUE(Answered(login));
    EXPECT_EQ(login.Code(), 0);
    EXPECT_EQ(LoginDB::Instance().GetLastAccount()->account, login.reply->nickname);
    EXPECT_EQ(LoginDB::Instance().GetLastAccount()->pwd, "");

    Answer<RespQuickRegister> made;
    LoginHttp::QuickRegister(made.Take());
    ASSERT_TRUE(Answered(made));
    EXPECT_TRUE(players.SignIn(made.reply->account, made.reply->pwd));
}

TEST_F(LoginHttpTest, RefusalsChangeNothing) {
    Answer<RespLoginByAccount> wrong;
    LoginHttp::LoginByAccount("anna", "guess", wrong.Take());
    ASSERT_TRUE(Answered(wrong));
    EXPECT_EQ(wrong.Code(), 3);
    Answer<RespNone> taken;
    LoginHttp::RegisterAccount("anna", "other", taken.Take());
    ASSERT_TRUE(Answered(taken));
    EXPECT_EQ(taken.Code(), 4);
    Answer<RespLoginByAccount> stale;
    LoginHttp::GetTokenInfo("1-12", stale.Take());
    ASSERT_TRUE(Answered(stale));
    EXPECT_NE(stale.Code(), 0);

    EXPECT_EQ(LoginHttp::TOKEN, "");
    EXPECT_FALSE(LoginDB::Instance().GetLastAccount());
}

struct LoginHttpUntrusted : LoginHttpTest {};

TEST_F(LoginHttpUntrusted, WhateverHappensTheCallerHearsOfIt) {
    LoginHttp::timeout = 0.3;
    const HttpServer::Reply replies[] = {
        {.status = 0},                             // hangs up
        {.status = 500, .body = R"({"code":0})"},  // fails
        {.body = "<html>secret"},                  // is somebody else
        {.body = "[1,2]"},
        {.body = "null"},
        {.body = ""},
        {.body = R"({"code":"secret"})"},                             // another type
        {.body = R"({"code":0})", .delay = std::chrono::seconds(2)},  // says nothing
    };
    const engine::LogCapture log;
    for (const HttpServer::Reply& reply : replies) {
        http.Serve("/uc/account/loginbyaccount", reply);
        Answer<RespLoginByAccount> login;
        LoginHttp::LoginByAccount("anna", "secret", login.Take());
        ASSERT_TRUE(Answered(login));
        EXPECT_EQ(login.Code(), 99) << reply.body;
    }
    EXPECT_FALSE(LoginDB::Instance().GetLastAccount());
    EXPECT_EQ(log.Count(engine::LogLevel::Warning, "secret"), 0);
}

TEST_F(LoginHttpTest, SignsWhatItSends) {
    http.Serve("/uc/account/loginbyqq", {.body = "{\"code\":1}"});
    http.Serve("/uc/wx/login/result", {.body = "{\"code\":1}"});
    Answer<RespLoginByAccount> qq;
    LoginHttp::LoginByQQ("id", std::string(300, 'a'), "安娜", qq.Take());
    ASSERT_TRUE(Answered(qq));
    Answer<RespLoginByAccount> wechat;
    LoginHttp::LoginByWX_Windows("s", wechat.Take());
    ASSERT_TRUE(Answered(wechat));
    const auto requests = http.Requests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_TRUE(requests[0].headers.at("content-type").starts_with("multipart/form-data"));
    EXPECT_NE(requests[0].body.find(R"({"id":"id","img":"aaa)"), std::string::npos);
    EXPECT_NE(requests[0].body.find(R"("nick":"安娜","source":"qd"})"), std::string::npos);
    EXPECT_NE(requests[0].body.find("name=\"sign\""), std::string::npos);
    EXPECT_EQ(requests[1].body, "state=s");
}

// The last error that screens were asked to show.
struct ShownError {
    ShownError() { EVENT_DEFINE::GAME_LOGIN_SHOW_ERROR.Listen(Handler()); }
    ~ShownError() { EVENT_DEFINE::GAME_LOGIN_SHOW_ERROR.Ignore(Handler()); }
    engine::Callback<void(std::string, bool, engine::Callback<void()>)> Handler() {
        return engine::Bind<&ShownError::Show>(this);
    }
    void Show(std::string shown, bool opens, engine::Callback<void()>) {
        text = std::move(shown);
        opens_login = opens;
    }

    std::string text;
    bool opens_login = false;
};

TEST_F(LoginHttpTest, TellsErrorsByTheirTexts) {
    ShownError shown;
    constexpr struct {
        int32_t code;
        const char* key;
        bool opens_login;
    } rows[] = {{1, "CASE_TIPS_1", true},    {2, "KEY_ERROR_1", true},    {18, "CASE_TIPS_18", true},
                {19, "KEY_ERROR_19", true},  {25, "CASE_TIPS_25", false}, {30, "KEY_ERROR_30", true},
                {32, "CASE_TIPS_32", false}, {100, "KEY_ERROR_100", true}};
    for (const auto& row : rows) {
        LoginHttp::ShowError(row.code, LoginHttp::Then::OpenLoginUI);
        EXPECT_EQ(shown.text, TextOf(row.key));
        EXPECT_EQ(shown.opens_login, row.opens_login) << row.code;
    }
    EXPECT_TRUE(LoginHttp::Failed<RespNone>(nullptr, LoginHttp::Then::Stay));
    EXPECT_EQ(shown.text, TextOf("CASE_TIPS_99"));
    const RespNone fine;
    EXPECT_FALSE(LoginHttp::Failed(&fine));
    EXPECT_EQ(LoginHttp::GetLoginTypeByType(10), "phone");
    EXPECT_EQ(LoginHttp::GetLoginTypeByType(17), "samsung");
    EXPECT_EQ(LoginHttp::GetLoginTypeByType(66), "phone");
}

struct LoginDBTest : StoreTest {};

TEST_F(LoginDBTest, RemembersAccountsOfEachKind) {
    Heard changed(EVENT_DEFINE::GAME_LOGIN_CHANGE_ACCOUNT);
    LoginDB db;
    EXPECT_FALSE(db.GetLastAccount());
    db.Login("anna", "one", "t1", 3);
    db.Login("anna", "", "t2", 0);
    db.Login("anna", "two", "t3", 3);
    db.AddAccount("ben", "three");
    ASSERT_EQ(db.GetAccountRecords().size(), 3u);

    EXPECT_TRUE(db.Save());
    EXPECT_EQ(LoginDB().GetAccountRecords(), db.GetAccountRecords());
    EXPECT_EQ(LoginDB().GetLastAccount()->account, "ben");

    db.ChangeAccount(1);
    EXPECT_EQ(db.GetLastAccount()->pwd, "two");
    EXPECT_EQ(LoginDB().GetLastAccount()->account, "ben");  // not saved yet
    EXPECT_EQ(changed.count, 1);

    db.DeleteAccount(77);
    EXPECT_EQ(changed.count, 1);
    db.DeleteAccount(1);
    EXPECT_EQ(changed.count, 2);
    EXPECT_EQ(db.GetLastAccount(), &db.GetAccountRecords().front());
    db.DeleteAccount(2);
    db.DeleteAccount(3);
    EXPECT_TRUE(db.Save());
    EXPECT_FALSE(LoginDB().GetLastAccount());
    db.AddAccount("carl", "four");
    EXPECT_EQ(db.GetLastAccount()->id, 4);  // ids never return
}

TEST_F(LoginDBTest, AfterTheLastAccountComesTheOneUsedBefore) {
    tolvi::FileSystem::SaveEncryptionDB("LOGIN_DB",
                                        R"({"last_account_id":2,"version":3,"inc_id":3,"account_list":[
        {"id":1,"account":"anna","time":10},{"id":2,"account":"ben","time":30},{"id":3,"account":"carl","time":20}]})");
    LoginDB db;
    db.GetAccountRecords();
    db.DeleteAccount(2);
    EXPECT_EQ(db.GetLastAccount()->account, "carl");
    EXPECT_TRUE(db.Save());
    EXPECT_EQ(LoginDB().GetLastAccount()->account, "carl");
}

// The password of an account that was made by a press stands nowhere else.
TEST_F(LoginDBTest, TwoClientsKeepWhatTheOtherHasChanged) {
    for (const char* name : {"anna", "ben", "carl"}) LoginDB().AddAccount(name, "old");
    LoginDB first, second;
    const auto id_of = [](LoginDB& db, const std::string& name) {
        const auto& accounts = db.GetAccountRecords();
        const auto found = std::ranges::find(accounts, name, &LoginDBUserData::account);
        return found == accounts.end() ? 0 : found->id;
    };
    second.Login("anna", "new", "", 3);
    second.DeleteAccount(id_of(second, "ben"));
    second.AddAccount("dora", "old");
    EXPECT_TRUE(second.Save());

    first.AddAccount("emil", "old");  // has dora's number there
    first.ChangeAccount(id_of(first, "anna"));
    first.UpdateTime();
    EXPECT_TRUE(first.Save());
    first.DeleteAccount(id_of(first, "emil"));
    first.AddAccount("fritz", "old");
    EXPECT_TRUE(first.Save());

    std::map<std::string, std::string> passwords;
    std::set<int32_t> ids;
    LoginDB next_run;
    for (const LoginDBUserData& account : next_run.GetAccountRecords()) {
        passwords[account.account] = account.pwd;
        ids.insert(account.id);
    }
    EXPECT_EQ(passwords, (std::map<std::string, std::string>{
                             {"anna", "new"}, {"carl", "old"}, {"dora", "old"}, {"fritz", "old"}}));
    EXPECT_EQ(ids.size(), 4u);
    EXPECT_EQ(next_run.GetLastAccount()->account, "fritz");
}

TEST_F(LoginDBTest, WhatCannotBeReadIsKept) {
    const std::string path = tolvi::FileSystem::PathOfRecord(std::string(DEFINE::LOGIN_DB));
    enum class Damage { Text, Cipher };
    const auto damaged = [&](Damage damage) {
        LoginDB().AddAccount("anna", "one");
        engine::Bytes file = engine::ReadFile(path).value();
        (damage == Damage::Text ? file.at(3) : file.back()) ^= 1;
        engine::WriteFile(path, file);
        return file;
    };
    const engine::LogCapture log;
    const engine::Bytes first = damaged(Damage::Text);
    EXPECT_FALSE(LoginDB().GetLastAccount());
    const engine::Bytes second = damaged(Damage::Cipher);
    EXPECT_FALSE(LoginDB().GetLastAccount());
    EXPECT_EQ(engine::ReadFile(path + ".damaged"), first);
    EXPECT_EQ(engine::ReadFile(path + ".damaged2"), second);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "put aside"), 2);

    LoginDB().AddAccount("ben", "two");
    EXPECT_EQ(LoginDB().GetLastAccount()->account, "ben");
}

TEST_F(LoginDBTest, FilesTellNothing) {
    LoginDB().Login("anna", "secret-word", "secret-token", 3);
    const std::string folder = engine::PersistentFolder() + "/en_save_db";
    const auto files = engine::ListFiles(folder);
    ASSERT_FALSE(files.empty());
    for (const std::string& file : files) {
        const std::string text = engine::ReadTextFile(folder + "/" + file).value();
        EXPECT_EQ(text.find("secret"), std::string::npos);
        EXPECT_EQ(text.find("anna"), std::string::npos);
    }
}

TEST_F(LoginDBTest, WhatCannotBeReadStaysOutOfTheLog) {
    for (const char* text :
         {R"({"last_account_id":1,"version":2,"inc_id":1,"account_list":[{"id":1,"account":"a"}]})",
          R"({"version":3,"account_list":"secret"})", "secret"}) {
        tolvi::FileSystem::SaveEncryptionDB("LOGIN_DB", text);
        const engine::LogCapture log;
        EXPECT_TRUE(LoginDB().GetAccountRecords().empty());
        EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
        EXPECT_EQ(log.Count(engine::LogLevel::Error, "secret"), 0);
    }
}

}  // namespace
}  // namespace game
