// A letter to support: the profile goes to the server, and the mail program opens with a text that names it.
#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "foundation/GameService.h"
#include "foundation/NativeService.h"

class UserReportController : public SingleService<UserReportController> {
public:
    Event<bool> Preparing;  // the player waits, or no longer
    Event<> MessageWanted;  // no mail program takes it: whoever asks the player calls Send

    static constexpr const char* INTERNET_PERMISSION = "android.permission.INTERNET";
    static constexpr const char* READ_STORAGE_PERMISSION = "android.permission.READ_EXTERNAL_STORAGE";
    static constexpr const char* WRITE_STORAGE_PERMISSION = "android.permission.WRITE_EXTERNAL_STORAGE";

    static Ref<UserReportController> GetInstance() { return Instance; }
    void ReportMail(std::string toEmail = NativeService::AddressOf(OutsideLink::SupportMail));
    void Send(std::string message);  // with the report to the server, and a toast says how that went

    static std::string GetLocalTime();
    static std::string GetServerTime();
    static std::string GetUserId();
    static std::string GetDeviceID();
    static std::string GetCurrentScene();
    static std::string GetUserDataString();
    static bool CheckPermissions(const std::string& permission);

private:
    Routine Report(std::string toEmail, std::string message);
};
