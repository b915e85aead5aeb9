/*
 * Turns a name into a key that sorts by plain comparison: each letter in lower case and without
 * its marks. In Polish, a letter from the table gets a second character that puts it behind its
 * base letter.
 */
#include "ui/localization/name_order.h"
#include <hb.h>
#include <boost/locale/encoding_utf.hpp>
#include <clocale>
#include <cwctype>
#include "ui/localization/localization_service.h"

namespace {
// One more than the highest Unicode code point.
constexpr char32_t behindAllLetters = 0x110000;

// In Polish these are letters of their own, each behind the one that it is made of.
constexpr std::u32string_view polishLetters = U"ąćęłńóśźż", madeOf = U"acelnoszz";

char32_t InLowerCase(char32_t letter) {
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return char32_t(unicode ? towlower_l(wint_t(letter), unicode) : towlower(wint_t(letter)));
}

// Each round takes off one mark, so letters with several need the loop. The letter ł has no
// decomposition, hence the table.
char32_t WithoutMarks(char32_t letter) {
    hb_codepoint_t base, mark;
    while (hb_unicode_decompose(hb_unicode_funcs_get_default(), letter, &base, &mark)) letter = base;
    return letter;
}
}  // namespace

std::u32string NameOrderKey(const std::string& name) {
    const bool isPolish = LocalizationService::Instance()->Language() == LanguageInfo::Polish;
    std::u32string key;
    for (char32_t letter : boost::locale::conv::utf_to_utf<char32_t>(name)) {
        letter = InLowerCase(letter);
        const size_t polish = polishLetters.find(letter);
        if (polish == polishLetters.npos) {
            key += WithoutMarks(letter);
            continue;
        }
        key += madeOf[polish];
        // "ł" becomes "l" and 0x110003, so "ła" sorts behind "lz".
        if (isPolish) key += behindAllLetters + char32_t(polish);
    }
    return key;
}
