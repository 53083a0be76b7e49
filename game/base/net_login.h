// The requests of logging in. The session that a login gives is kept by the connection manager, which resumes
// it.
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <string>

// Callbacks get the error, or nothing and the reply. With a session already held every login only resumes it,
// and calls back without a reply. No password, digest or session id reaches the log.
namespace NetLogin {
using Callback = std::function<void(const Value& error, const Value& reply)>;

// As the guest that this phone knows, or as a new one.
void login(Callback callback);
// "SID为空值" when there is no session.
void resume(Callback callback);
// The reply carries `userName` and `password`, the digest, for the login record.
void loginUserPass(const std::string& user, const std::string& password, Callback callback);
void tolvaniLogin(const std::string& user, const std::string& password, Callback callback);
// With what a channel's own login has given.
void sdkLogin(const Value& data, Callback callback);
// By `phoneNumber` and `code`, or by `phoneNumber` and `authId`; anything else is an error.
void smsLogin(const Value& fields, Callback callback);

void requestSmsCode(const Value& fields, Callback callback);
void getNoticeList(const std::string& type, Callback callback);
void checkWechat(const Value& fields, Callback callback);
void checekIsInnerUser(Callback callback);
void uploadImgUrl(const std::string& headImgUrl);

// "REGISTERED", or "TYPE1" after the login of a channel.
const std::string& getCurrentLoginChannal();

// Whether the server has refused the name, password, token or code. Any other error, that of a busy server as well,
// says nothing about them.
bool isRefusal(const Value& error);

// The digest that stands for a typed password.
std::string accountHash(const std::string& user, const std::string& password);
} // namespace NetLogin
