// The platform's own questions and notices: in front of everything, whatever scene there is.
#pragma once

#include <functional>
#include <string_view>

namespace NativeDialog {
// The back key answers no.
void Confirm(std::string_view title, std::string_view message, std::string_view yes, std::string_view no,
             std::function<void(bool)> answer);
void Alert(std::string_view title, std::string_view message, std::string_view button,
           std::function<void()> closed = {});
bool IsOpen();
void Withdraw();  // answers no to all that are open

// A line that goes by itself.
constexpr float TOAST_SECONDS = 2;
void Toast(std::string_view message);
}  // namespace NativeDialog

namespace FBUtils {
void CopyToClipboard(std::string_view text);  // and says so
}
