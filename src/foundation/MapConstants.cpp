/*
 * Holds three constant tables that translate language codes: two letters to three, three letters
 * back to two, and a platform's language name to a two-letter code. The second is computed from
 * the first at start-up, so a code is added or corrected in the first alone. The third is written
 * by hand and follows the game's own codes where these differ from the standard. All are sorted
 * maps that can be searched with a string_view without building a string. A constant map has no
 * operator[], so readers use find or at and must handle a code that is not listed.
 */
#include "foundation/MapConstants.h"

// ISO 639-1 and 639-2/T, and "fl" for Filipino, which has no short code.
const MapConstants::Codes MapConstants::LANG_ISO2_TO_ISO3 = {
    {"aa", "aar"}, {"ab", "abk"}, {"ae", "ave"}, {"af", "afr"}, {"ak", "aka"}, {"am", "amh"}, {"an", "arg"},
    {"ar", "ara"}, {"as", "asm"}, {"av", "ava"}, {"ay", "aym"}, {"az", "aze"}, {"ba", "bak"}, {"be", "bel"},
    {"bg", "bul"}, {"bh", "bih"}, {"bi", "bis"}, {"bm", "bam"}, {"bn", "ben"}, {"bo", "bod"}, {"br", "bre"},
    {"bs", "bos"}, {"ca", "cat"}, {"ce", "che"}, {"ch", "cha"}, {"co", "cos"}, {"cr", "cre"}, {"cs", "ces"},
    {"cu", "chu"}, {"cv", "chv"}, {"cy", "cym"}, {"da", "dan"}, {"de", "deu"}, {"dv", "div"}, {"dz", "dzo"},
    {"ee", "ewe"}, {"el", "ell"}, {"en", "eng"}, {"eo", "epo"}, {"es", "spa"}, {"et", "est"}, {"eu", "eus"},
    {"fa", "fas"}, {"ff", "ful"}, {"fi", "fin"}, {"fj", "fij"}, {"fl", "fil"}, {"fo", "fao"}, {"fr", "fra"},
    {"fy", "fry"}, {"ga", "gle"}, {"gd", "gla"}, {"gl", "glg"}, {"gn", "grn"}, {"gu", "guj"}, {"gv", "glv"},
    {"ha", "hau"}, {"he", "heb"}, {"hi", "hin"}, {"ho", "hmo"}, {"hr", "hrv"}, {"ht", "hat"}, {"hu", "hun"},
    {"hy", "hye"}, {"hz", "her"}, {"ia", "ina"}, {"id", "ind"}, {"ie", "ile"}, {"ig", "ibo"}, {"ii", "iii"},
    {"ik", "ipk"}, {"io", "ido"}, {"is", "isl"}, {"it", "ita"}, {"iu", "iku"}, {"ja", "jpn"}, {"jv", "jav"},
    {"ka", "kat"}, {"kg", "kon"}, {"ki", "kik"}, {"kj", "kua"}, {"kk", "kaz"}, {"kl", "kal"}, {"km", "khm"},
    {"kn", "kan"}, {"ko", "kor"}, {"kr", "kau"}, {"ks", "kas"}, {"ku", "kur"}, {"kv", "kom"}, {"kw", "cor"},
    {"ky", "kir"}, {"la", "lat"}, {"lb", "ltz"}, {"lg", "lug"}, {"li", "lim"}, {"ln", "lin"}, {"lo", "lao"},
    {"lt", "lit"}, {"lu", "lub"}, {"lv", "lav"}, {"mg", "mlg"}, {"mh", "mah"}, {"mi", "mri"}, {"mk", "mkd"},
    {"ml", "mal"}, {"mn", "mon"}, {"mr", "mar"}, {"ms", "msa"}, {"mt", "mlt"}, {"my", "mya"}, {"na", "nau"},
    {"nb", "nob"}, {"nd", "nde"}, {"ne", "nep"}, {"ng", "ndo"}, {"nl", "nld"}, {"nn", "nno"}, {"no", "nor"},
    {"nr", "nbl"}, {"nv", "nav"}, {"ny", "nya"}, {"oc", "oci"}, {"oj", "oji"}, {"om", "orm"}, {"or", "ori"},
    {"os", "oss"}, {"pa", "pan"}, {"pi", "pli"}, {"pl", "pol"}, {"ps", "pus"}, {"pt", "por"}, {"qu", "que"},
    {"rm", "roh"}, {"rn", "run"}, {"ro", "ron"}, {"ru", "rus"}, {"rw", "kin"}, {"sa", "san"}, {"sc", "srd"},
    {"sd", "snd"}, {"se", "sme"}, {"sg", "sag"}, {"si", "sin"}, {"sk", "slk"}, {"sl", "slv"}, {"sm", "smo"},
    {"sn", "sna"}, {"so", "som"}, {"sq", "sqi"}, {"sr", "srp"}, {"ss", "ssw"}, {"st", "sot"}, {"su", "sun"},
    {"sv", "swe"}, {"sw", "swa"}, {"ta", "tam"}, {"te", "tel"}, {"tg", "tgk"}, {"th", "tha"}, {"ti", "tir"},
    {"tk", "tuk"}, {"tl", "tgl"}, {"tn", "tsn"}, {"to", "ton"}, {"tr", "tur"}, {"ts", "tso"}, {"tt", "tat"},
    {"tw", "twi"}, {"ty", "tah"}, {"ug", "uig"}, {"uk", "ukr"}, {"ur", "urd"}, {"uz", "uzb"}, {"ve", "ven"},
    {"vi", "vie"}, {"vo", "vol"}, {"wa", "wln"}, {"wo", "wol"}, {"xh", "xho"}, {"yi", "yid"}, {"yo", "yor"},
    {"za", "zha"}, {"zh", "zho"}, {"zu", "zul"},
};

// Must stay below the table it reads: within one source file such objects are built from top to
// bottom, and above it the loop would run over a map that does not exist yet. For the same reason,
// start-up code in other source files cannot count on these tables being filled.
const MapConstants::Codes MapConstants::LANG_ISO3_TO_ISO2 = [] {
    Codes codes;
    // Turns each pair round: "de" to "deu" becomes "deu" to "de". Should two short codes ever
    // share a long one, the alphabetically later one would stay, since the map is walked in key
    // order and the assignment overwrites.
    for (const auto& [two, three] : LANG_ISO2_TO_ISO3) codes[three] = two;
    return codes;
}();

// Names must match exactly, letter case and brackets included. Several names may lead to one code,
// as both written forms of Chinese lead to "cn", so this table cannot be turned round like the
// first. Its codes are not all keys of the first table either: "jp" and "cn" are absent there, and
// "kr", Korean here, stands there for the language with the long code "kau".
const MapConstants::Codes MapConstants::LANG_SYSTEM_TO_ISO2 = {
    {"Afrikaans", "en"}, {"Arabic", "ar"}, {"Basque", "eu"}, {"Belarusian", "be"}, {"Bulgarian", "bg"},
    {"Catalan", "ca"}, {"Chinese", "zh"}, {"Chinese (simplified)", "cn"}, {"Chinese (traditional)", "cn"},
    {"Czech", "cs"}, {"Danish", "da"}, {"Dutch", "nl"}, {"English", "en"}, {"Estonian", "et"}, {"Faroese", "fo"},
    {"Finnish", "fi"}, {"French", "fr"}, {"German", "de"}, {"Greek", "el"}, {"Hebrew", "he"}, {"Hungarian", "hu"},
    {"Icelandic", "is"}, {"Indonesian", "id"}, {"Italian", "it"}, {"Japanese", "jp"}, {"Korean", "kr"},
    {"Latvian", "lv"}, {"Lithuanian", "lt"}, {"Norwegian", "no"}, {"Polish", "pl"}, {"Portuguese", "pt"},
    {"Romanian", "ro"}, {"Russian", "ru"}, {"Serbo-Croatian", "hr"}, {"Slovak", "sk"}, {"Slovenian", "sl"},
    {"Spanish", "es"}, {"Swedish", "sv"}, {"Thai", "th"}, {"Turkish", "tr"}, {"Ukrainian", "uk"},
    {"Vietnamese", "vi"},
};
