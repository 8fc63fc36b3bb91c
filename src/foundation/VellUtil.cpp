/*
 * Helpers without state of their own that format amounts and colours, do plane geometry, and
 * report on screen, clock and connection. The rich text overloads build on ColorToHex and Replace,
 * the corner functions on the main camera, the ratio tests on the current screen size. Only
 * CheckConnection may answer later, through its callback.
 */
#include "foundation/VellUtil.h"

#include <cmath>
#include <cstdio>
#include <ctime>
#include <fstream>

#include "engine/core/Device.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "foundation/NativeService.h"
#include "foundation/TimeService.h"
#include "online/link/Link.h"

namespace {

std::string InGroups(unsigned amount, char separator) {
    std::string digits = std::to_string(amount);
    // Works from the right, so insertions do not shift the places still to come: 1234567 becomes
    // 1234,567 and then 1,234,567.
    for (int place = static_cast<int>(digits.size()) - 3; place > 0; place -= 3)
        digits.insert(static_cast<size_t>(place), 1, separator);
    return digits;
}

bool IsScreenRatio(float ratio) {
    const Vec2 screen = Input::ScreenSize();
    // Width over height, so an upright screen matches none of the ratios; 1920 by 1080 is 1.7778
    // and passes for 1.78.
    return std::abs(screen.x / screen.y - ratio) <= 0.01f;
}

Vec3 ScreenCorner(Vec2 viewport) {
    const Ref<Camera> camera = Camera::Main();
    return camera ? Vec3(camera->FromViewport(viewport).xy()) : Vec3();
}

// On which sides of the rectangle a point lies; 0 inside and on the border.
int ComputeOutCode(float x, float y, float xmin, float ymin, float xmax, float ymax) {
    return (x < xmin ? 1 : x > xmax ? 2 : 0) | (y < ymin ? 4 : y > ymax ? 8 : 0);
}

}  // namespace

namespace VellUtil {

std::string CreateStrings(std::initializer_list<std::string_view> strs) {
    std::string text;
    for (const std::string_view part : strs) text += part;
    return text;
}

std::string ConvertMoney(int money, char key, bool shortcut) {
    const std::string sign = money < 0 ? "-" : "";
    // Negated as unsigned, because the lowest int has no positive counterpart.
    const unsigned amount = money < 0 ? 0u - static_cast<unsigned>(money) : static_cast<unsigned>(money);
    if (!shortcut || amount < 10000) return sign + InGroups(amount, key);
    // 12345 gives 3 and so "12.3K"; 12045 gives 0 and so "12K".
    const unsigned hundreds = amount / 100 % 10;
    return sign + InGroups(amount / 1000, key) + (hundreds > 0 ? "." + std::to_string(hundreds) : "") + "K";
}

std::string ColorToHex(Color color) {
    const auto byte = [](float part) { return static_cast<unsigned>(std::lround(Clamp01(part) * 255)); };
    char hex[7];
    std::snprintf(hex, sizeof hex, "%02X%02X%02X", byte(color.r) & 255, byte(color.g) & 255, byte(color.b) & 255);
    return hex;
}

std::string CreateRichTextColorString(std::string_view text, Color color) {
    return CreateRichTextColorString(text, ColorToHex(color));
}
std::string CreateRichTextColorString(std::string_view text, std::string_view hexColor) {
    return "<color=#" + std::string(hexColor) + ">" + std::string(text) + "</color>";
}
std::string CreateRichTextColorString(std::string_view text, std::string_view replaceStr,
                                      std::string_view replaceStrValue, Color color) {
    return Replace(std::string(text), replaceStr, CreateRichTextColorString(replaceStrValue, color));
}

std::string Replace(std::string text, std::string_view old, std::string_view fresh) {
    // An empty text is found everywhere, and the loop would not end.
    if (old.empty()) return text;
    // The search goes on behind the inserted text, so replacing "a" by "aa" in "aba" ends with
    // "aabaa".
    for (size_t place = text.find(old); place != text.npos; place = text.find(old, place + fresh.size()))
        text.replace(place, old.size(), fresh);
    return text;
}

int convertTimeToFrames(float timeValue, int FPS) {
    return static_cast<int>(std::floor(timeValue / (1 / static_cast<float>(FPS))));
}

std::vector<Vec3> GetArrangePositionCircle(int size, float radius) {
    std::vector<Vec3> positions;
    for (int i = 0; i < size; ++i) {
        // Starts on the right and runs anticlockwise: four points lie at 0, 90, 180 and 270
        // degrees. A size of 0 or less gives no points.
        const float angle = 2 * PI / static_cast<float>(size) * static_cast<float>(i);
        positions.push_back({std::cos(angle) * radius, std::sin(angle) * radius});
    }
    return positions;
}

// Cohen and Sutherland: moves the ends that lie outside onto the border until the answer is plain.
bool CheckLineIntersectRectangle(float x0, float y0, float x1, float y1, float xmin, float ymin, float xmax,
                                 float ymax) {
    int code0 = ComputeOutCode(x0, y0, xmin, ymin, xmax, ymax), code1 = ComputeOutCode(x1, y1, xmin, ymin, xmax, ymax);
    while ((code0 | code1) != 0) {
        // Both ends lie beyond the same side, so no part can touch. With a rectangle from 0 to 2,
        // the line from (-1, 1.5) to (1, 3.5) is cut to (0, 2.5), and then both ends lie above.
        if ((code0 & code1) != 0) return false;
        const int outside = code0 != 0 ? code0 : code1;
        float x = 0, y = 0;
        // The other end is not beyond this same side, so the two heights differ and the divisor is
        // not 0.
        if (outside & 12) {
            y = outside & 8 ? ymax : ymin;
            x = x0 + (x1 - x0) * (y - y0) / (y1 - y0);
        } else {
            x = outside & 2 ? xmax : xmin;
            y = y0 + (y1 - y0) * (x - x0) / (x1 - x0);
        }
        const int code = ComputeOutCode(x, y, xmin, ymin, xmax, ymax);
        if (code0 != 0)
            x0 = x, y0 = y, code0 = code;
        else
            x1 = x, y1 = y, code1 = code;
    }
    return true;
}

Vec3 GetThirdPointOfTriangle(Vec3 firstPoint, Vec3 secondPoint, float strength) {
    const Vec3 middle = (firstPoint + secondPoint) / 2;
    const Vec3 half = middle - firstPoint;
    // The sign makes a positive strength bend upwards whichever point comes first, as long as
    // their x differ: (0, 0) and (2, 0) at strength 1 give (1, 1).
    const float side = firstPoint.x > secondPoint.x ? 1 : -1;
    return middle + Vec3(side * half.y, -side * half.x) * strength;
}

float GetRotationAnim(Vec3 position, Vec3 desPosition) {
    const Vec3 way = desPosition - position;
    return std::atan2(way.y, way.x) * 57.29578f;
}

bool VectorsSameDirection(Vec3 u, Vec3 v) {
    // With both z at 0 the sum is the cross product, which is 0 only for parallel vectors: (1, 2)
    // and (2, 4) pass.
    return u.x * v.x > 0 && u.y * v.y > 0 && -u.y * v.x + u.x * v.y + u.z * v.z == 0;
}

Vec3 GetTopRightScreenPosition() {
    return ScreenCorner({1, 1});
}
Vec3 GetBottomLeftScreenPosition() {
    return ScreenCorner({0, 0});
}

bool Is4x3Resolution() {
    return IsScreenRatio(1.3333334f);
}
bool Is3x2Resolution() {
    return IsScreenRatio(1.5f);
}
bool Is16x10Resolution() {
    return IsScreenRatio(1.6f);
}
bool Is5x3Resolution() {
    return IsScreenRatio(1.6666666f);
}
bool Is16x9Resolution() {
    return IsScreenRatio(1.78f);
}

int GetGMTTime() {
    const std::time_t now = World::Now();
    // Part hours are dropped: 5:30 ahead gives 5.
    return static_cast<int>(std::localtime(&now)->tm_gmtoff / 3600);
}

std::string GetGMTTimeWithStringFormat() {
    return std::to_string(std::abs(GetGMTTime() + 12));
}

std::string GetTimeZoneAnalytic() {
    const int seconds = TimeService::GetCurrentTimeStamp() % TimeService::DAY_SECONDS;
    // 09:20 is 18.67 half hours, rounded to 19 and printed as 09_30; from 23:45 on it is 48,
    // printed as 24_00.
    const int halfHours = static_cast<int>(std::nearbyint(seconds / 1800.0));  // halves go to the even one
    char text[24];
    std::snprintf(text, sizeof text, "%02d_%02d", halfHours / 2, halfHours % 2 * 30);
    return text;
}

int GetAndroidSdkVersion() {
    return Device::Get().AndroidSdkVersion();
}

void SaveToDebugFile(std::string_view text) {
    std::ofstream file;
    // Set before opening, so that a failed open throws as well.
    file.exceptions(std::ios::failbit | std::ios::badbit);
    file.open("Debug_FILE_MESSAGE.txt", std::ios::app);
    file << text << "\n\n" << std::flush;
}

void CheckConnection(const Referable& observer, std::function<void(bool)> callback) {
    online::Link* const link = online::Link::Current;
    // Here the callback runs within this call, so callers must be ready for an answer before
    // CheckConnection returns.
    if (link == nullptr) return callback(false);
    link->Get("/health", [life = Life(observer), callback](const online::HttpAnswer& answer) {
        if (!life.IsOver()) callback(answer.Ok());
    });
}

bool CheckInternetConnection() {
    return NativeService::NetworkConnectivity();
}

}  // namespace VellUtil

STICKER_SET DorrUtility::RandomStickerSet() {
    // The upper bound is exclusive, so 1 is added to include StickerQueen.
    return static_cast<STICKER_SET>(
        Random::Shared().Int(static_cast<int>(STICKER_SET::Text), static_cast<int>(STICKER_SET::StickerQueen) + 1));
}
