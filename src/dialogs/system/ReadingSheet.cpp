/*
 * Builds a sheet of numbered headings and paragraphs from the localized texts. Open creates it
 * from its template and adds two rows for each part; Cancel plays a sound and closes it.
 */
#include "dialogs/system/ReadingSheet.h"

#include "app/audio/AudioController.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"

REGISTER_COMPONENT(ReadingSheet);

void ReadingSheet::Describe(Fields& f) {
    Sheet::Describe(f);
    f("title", title_, Needed);
    f("rows", rows_, Needed);
    f("heading", heading_, Needed);
    f("text", text_, Needed);
}

void ReadingSheet::Open(std::string_view titleKey, const std::string& texts) {
    // Nothing opens while another popup is in sight, so the call may have no effect.
    if (Popup::IsAnyInSight()) return;
    const LocalizeService& words = *LocalizeService::Instance;
    ReadingSheet& sheet = *Instantiate(Template::Find("ReadingSheet"))->Get<ReadingSheet>();
    sheet.title_->SetText(words.GetText(titleKey));
    // Parts count from 1 and end at the first gap: with "terms_1", "terms_2" and "terms_4", the
    // fourth is never shown. Only the paragraph's key is tested, not its title's.
    for (int part = 1; words.HasText(texts + std::to_string(part)); ++part) {
        const std::string key = texts + std::to_string(part);
        sheet.AddRow(sheet.heading_, key + "_title");
        sheet.AddRow(sheet.text_, key);
    }
}

void ReadingSheet::AddRow(const Template* kind, const std::string& textKey) {
    const LocalizeService& texts = *LocalizeService::Instance;
    Label& row = *Instantiate(kind, rows_)->Get<Label>();
    TextStyle style = row.Style();
    // Persian is read from the right; other languages keep the template's alignment.
    if (texts.GetCurrentGameLanguage() == "fa") style.alignX = AlignX::Right;
    row.SetStyle(style);
    row.SetText(texts.GetText(textKey));
}

void ReadingSheet::Cancel() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    Close();
}
