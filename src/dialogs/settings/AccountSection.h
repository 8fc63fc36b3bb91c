// The part of the settings that tells who is signed in, and leads to the ways of signing in.
#pragma once

#include <string>

#include "engine/core/Object.h"

class Label;

class AccountSection : public Component {
public:
    void Describe(Fields& f) override;
    void Created() override;

    void RefreshSecureDialogPnl(const std::string& FirebaseUserID);

private:
    void ShowAccountName();
    void OnFacebookLoginTouch();

    Ref<Object> SignedInCG, NotSignedInCG;
    Ref<Label> accountName_, CSCodeTxt, DeviceIdText;
};
