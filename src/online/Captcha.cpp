#include "online/Captcha.h"

#include <algorithm>
#include <utility>

#include "engine/core/Random.h"
#include "online/Base64.h"

static int UpTo(int most) {
    return Random::Shared().Int(0, most + 1);
}

std::string CaptchaResult::CaptchBase64Data() const {
    return online::ToBase64(CaptchaByteData);
}

std::string Captcha::GenerateCaptchaCode(int len) {
    std::string code;
    for (int i = 0; i < len; ++i) code += Letters[size_t(UpTo(int(Letters.size()) - 1))];
    return code;
}

bool Captcha::ValidateCaptchaCode(std::string_view userInputCaptcha, CaptchaResult& cachedResult) {
    const std::string code = std::exchange(cachedResult.CaptchaCode, "");
    return !code.empty() && userInputCaptcha == code;
}

int Captcha::GetFontSize(int imageWidth, int captchCodeCount) {
    return imageWidth / std::max(1, captchCodeCount);
}

Color Captcha::GetRandomDeepColor() {
    return {UpTo(160) / 255.0f, UpTo(100) / 255.0f, UpTo(160) / 255.0f, 1};
}

Color Captcha::GetRandomLightColor() {
    const auto light = [] { return (UpTo(255) % 75 + 181) / 255.0f; };
    return {light(), light(), light(), 1};
}
