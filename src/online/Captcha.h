// Codes that tell a person from a program.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Math.h"
#include "foundation/TimeService.h"

struct CaptchaResult {
    std::string CaptchaCode;
    std::string CaptchaByteData;  // a picture of the code
    DateTime Timestamp{};

    std::string CaptchBase64Data() const;
};

namespace Captcha {
constexpr std::string_view Letters = "2346789ABCDEFGHJKLMNPRTUVWXYZ";  // none that looks like another

std::string GenerateCaptchaCode(int len);
bool ValidateCaptchaCode(std::string_view userInputCaptcha, CaptchaResult& cachedResult);  // one try for each code

int GetFontSize(int imageWidth, int captchCodeCount);
Color GetRandomDeepColor();
Color GetRandomLightColor();
}  // namespace Captcha
