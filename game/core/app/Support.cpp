/*
 * Builds addresses from table rows and hands them to GlobalFunces::OpenUrl. The terms and the
 * policy use the row whose index is the number of the current language, while the support address
 * has index 0.
 */
#include "game/core/app/Support.h"

#include "engine/Engine.h"
#include "engine/device/Bytes.h"
#include "engine/device/Device.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"

namespace Support {

static std::string Address(std::string_view key, int index) {
    auto row = TableMgr::Get<tc_const_string>(key, index);
    // A missing row gives an empty text, so callers need no check for null.
    return row ? row->VALUE : "";
}

void OpenTerms() {
    GlobalFunces::OpenUrl(Address("terms_url", int(LocalizeHelper::Locale())));
}

void OpenPolicy() {
    GlobalFunces::OpenUrl(Address("policy_url", int(LocalizeHelper::Locale())));
}

void WriteMail(const std::string& subject) {
    auto user = AppLinks::SignedInUser();
    auto& device = *Engine::I().device;
    constexpr const char* rule = "________________________";
    auto body = fmt::format("{}\n{}\n{}\n\n\n\n{}\nDevice Model : {}\n\nDevice OS : {}\n\n{}\n{}",
                            LocalizeHelper::Format("유저번호 : {0}", user->uid),
                            LocalizeHelper::Format("닉네임 : {0}", std::string(user->nick)),
                            LocalizeHelper::GetText("이 곳에 내용을 작성해주세요."), rule, device.Model(),
                            device.System(), rule, LocalizeHelper::GetText("항상 쿠뮬라을 플레이해주셔셔 감사합니다"));
    // The body has line breaks and spaces, and a nickname may contain a character such as & that
    // would end the parameter. So subject and body are encoded, each by itself, after translation.
    GlobalFunces::OpenUrl(fmt::format("mailto:{}?subject={}&body={}", Address("support_mail", 0),
                                      UrlEncode(LocalizeHelper::GetText(subject)), UrlEncode(body)));
}

}  // namespace Support
