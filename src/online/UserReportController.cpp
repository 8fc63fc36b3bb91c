#include "online/UserReportController.h"

#include <ctime>

#include "engine/core/Device.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/TimeService.h"
#include "online/SaveReport.h"
#include "online/ServerConnection.h"
#include "online/link/Link.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(UserReportController);

namespace {

constexpr double LONGEST_UPLOAD = 15;  // seconds
constexpr const char* KEEP_THIS = " ------- PLEASE, DO NOT DELETE -------\n";

std::string Opening(const std::string& message) {
    using Report = UserReportController;
    Device::Backend& device = Device::Get();
    std::string text = "User Report For \"Crestfall\"!\n\n -------  Your Message -------\n" + message + "\n\n";
    text += KEEP_THIS;
    text += "\t- Device ID: " + Report::GetDeviceID() + "\n";
    text += "\t- User ID: " + Report::GetUserId() + "\n";
    text += "\t- LocalTime: " + Report::GetLocalTime() + "\n";
    text += "\t- ServerTime: " + Report::GetServerTime() + "\n";
    text += Text::Fill("\t- AppVersion: {0}\n\t- EngineVersion: {0}\n", {NativeService::GetAppVersion()});
    text += Text::Fill("\t\t[Device:{0} OS:{1} deviceType:{2}  deviceModel:{3}]\n",
                       {device.Name(), device.System(), "Desktop", device.Name()});
    text += Text::Fill("\t\t[Time:{0} RealTime:{1}  CurrentScene:{2}]\n",
                       {Text::Of(float(World::Time())), Text::Of(float(World::RealTime())), Report::GetCurrentScene()});
    return text;
}

std::string MailCommand(const std::string& toEmail, const std::string& opening, const std::string& reportName) {
    using Report = UserReportController;
    const std::string subject = "[Crestfall-UserReport] " + Report::GetDeviceID() + " | " + Report::GetUserId() +
                                " | " + Report::GetServerTime();
    const std::string body = opening + "DownloadURL=" + reportName + "\n" + KEEP_THIS + "\nThanks,\nFriendly Gamer.\n";
    return "mailto:" + toEmail + "?subject=" + online::UrlEncoded(subject) + "&body=" + online::UrlEncoded(body);
}

}  // namespace

void UserReportController::ReportMail(std::string toEmail) {
    if (toEmail.empty() && MessageWanted.Count() > 0) return MessageWanted();
    StartRoutine(*this, Report(std::move(toEmail), ""));
}

void UserReportController::Send(std::string message) {
    StartRoutine(*this, Report("", std::move(message)));
}

Routine UserReportController::Report(std::string toEmail, std::string message) {
    Preparing(true);
    const std::string opening = Opening(message);
    std::string bytes;
    const std::string name = SaveReport::GetFullJsonData(bytes, opening);
    Log::Info("GetFullJsonData: len:" + std::to_string(bytes.size()));
    co_await RealSeconds{0.1f};

    const auto isSent = std::make_shared<std::optional<bool>>();
    if (online::Link* const link = online::Link::Current; link != nullptr && !name.empty()) {
        link->Upload("USER_REPORT/" + name, std::move(bytes), [isSent](const online::Result<std::string>& upload) {
            if (!upload.Ok()) Log::Warning("storage_ref IsCompleted:False ex:" + upload.message);
            *isSent = upload.Ok();
        });
        const double end = World::RealTime() + LONGEST_UPLOAD;
        while (!isSent->has_value() && World::RealTime() < end) co_await NextFrame{};
    }

    Preparing(false);
    if (toEmail.empty())
        NativeDialog::Toast(LocalizeService::Instance->GetText(*isSent != true                 ? "report_not_sent"
                                                               : ServerConnection::OwnServer() ? "report_kept"
                                                                                               : "report_sent"));
    else
        NativeService::OpenLink(MailCommand(toEmail, opening, name));
}

std::string UserReportController::GetLocalTime() {
    const std::time_t now = World::Now();
    std::tm wall{};
    char text[96];
    return {text, std::strftime(text, sizeof text, "%A, %d %B %Y|%H:%M:%S", localtime_r(&now, &wall))};
}

std::string UserReportController::GetServerTime() {
    return std::to_string(TimeService::GetCurrentTimeStampUTC());
}

std::string UserReportController::GetUserId() {
    if (!PlayerData::Instance) return "";
    return PlayerData::Instance->PlayerDataFile ? PlayerData::Instance->GetValidUserUID() : GetDeviceID();
}

std::string UserReportController::GetDeviceID() {
    return PlayerData::GetDeviceId();
}

std::string UserReportController::GetCurrentScene() {
    return Scenes::Current();
}

std::string UserReportController::GetUserDataString() {
    return " Main:" + SaveReport::GetMainDataString() + "\n Deck:" + SaveReport::GetDeckDataString() +
           "\n Stuff:" + SaveReport::GetStuffDataString();
}

bool UserReportController::CheckPermissions(const std::string& permission) {
    return Device::Get().HasPermission(permission);
}
