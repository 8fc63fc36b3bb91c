// Small helpers: texts of amounts and colours, design pixels, points and lines, the shape of the screen, the clock,
// lists.
#pragma once

#include <algorithm>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Random.h"
#include "engine/core/Ref.h"
#include "foundation/Enums.h"

namespace VellUtil {

constexpr Vec3 VECTOR_3_ZERO{0, 0, 0}, VECTOR_3_ONE{1, 1, 1};
constexpr Color COLOR_ZERO_ALPHA{1, 1, 1, 0}, COLOR_BLACK_ALPHA{0, 0, 0, 0};

std::string CreateStrings(std::initializer_list<std::string_view> strs);  // one after the other

// 12345 -> "12,345", or shortened "12.3K" from ten thousand on. Never rounded up: nobody is told of money they don't
// have.
std::string ConvertMoney(int money, char key = ',', bool shortcut = false);

// Rich text. "#t" stands for the text in these.
constexpr std::string_view GreenColorString = "<color=#00ff00>#t</color>";
constexpr std::string_view YellowColorString = "<color=yellow>#t</color>";
constexpr std::string_view WhiteColorString = "<color=white>#t</color>";
constexpr std::string_view RedColorString = "<color=red>#t</color>";
std::string ColorToHex(Color color);  // "FF0010"
std::string CreateRichTextColorString(std::string_view text, Color color);
std::string CreateRichTextColorString(std::string_view text, std::string_view hexColor);
// Colours the value with which every `replaceStr` is replaced.
std::string CreateRichTextColorString(std::string_view text, std::string_view replaceStr,
                                      std::string_view replaceStrValue, Color color);
std::string Replace(std::string text, std::string_view old, std::string_view fresh);

constexpr float ConvertPixelToUnit(float pixelUnit) {
    return pixelUnit / 100;
}
constexpr float ConvertPercentToUnit(float percent) {
    return percent / 100;
}
constexpr float ConvertValueOnTimeToValueOnFrames(float value, int FPS) {
    return value / static_cast<float>(FPS) * 100 / 100;
}
int convertTimeToFrames(float timeValue, int FPS);
constexpr float RoundFloatTo2Digit(float value) {
    return static_cast<float>(static_cast<int>(value * 100)) / 100;
}

std::vector<Vec3> GetArrangePositionCircle(int size, float radius);
// Any part of the line inside or on the border.
bool CheckLineIntersectRectangle(float x0, float y0, float x1, float y1, float xmin, float ymin, float xmax,
                                 float ymax);
// The handle of a curve between the points; the strength bends it.
Vec3 GetThirdPointOfTriangle(Vec3 firstPoint, Vec3 secondPoint, float strength);
float GetRotationAnim(Vec3 position, Vec3 desPosition);  // degrees, anticlockwise from the right
// Never for a vector along an axis.
bool VectorsSameDirection(Vec3 u, Vec3 v);

// Corners of what the main camera shows, in the world.
Vec3 GetTopRightScreenPosition();
Vec3 GetBottomLeftScreenPosition();

bool Is4x3Resolution();
bool Is3x2Resolution();
bool Is16x10Resolution();
bool Is5x3Resolution();
bool Is16x9Resolution();

int GetGMTTime();                          // whole hours that the local clock is ahead of UTC
std::string GetGMTTimeWithStringFormat();  // the same plus 12
std::string GetTimeZoneAnalytic();         // the local time to the nearest half hour: "09_30"

int GetAndroidSdkVersion();  // 0 on every other system

void SaveToDebugFile(std::string_view text);  // appends to a file in the working folder; throws when it cannot

bool CheckInternetConnection();  // as the device knows it: nothing is sent
// Asks the server for a sign of life; an observer that is gone by then hears nothing.
void CheckConnection(const Referable& observer, std::function<void(bool)> callback);

// The first element that passes the test: its position, or -1; itself, or null.
template <class List, class Test>
int FindIndex(const List& array, Test comparer) {
    const auto found = std::find_if(array.begin(), array.end(), comparer);
    return found == array.end() ? -1 : static_cast<int>(std::distance(array.begin(), found));
}
template <class List, class Test>
auto Find(List& array, Test comparer) {
    const auto found = std::find_if(array.begin(), array.end(), comparer);
    return found == array.end() ? nullptr : &*found;
}

}  // namespace VellUtil

struct DorrUtility {
    // Any member with the same chance. Only for what is seen: a match draws from its own source.
    template <class Enum>
    static Enum RandomEnumValue() {
        const auto members = EnumNames<Enum>::All();
        return static_cast<Enum>(
            members[static_cast<size_t>(Random::Shared().Int(0, static_cast<int>(members.size())))].value);
    }
    // One that somebody can own: the page of recent stickers is none.
    static STICKER_SET RandomStickerSet();
};
