/*
 * A text field that reads its text as markup; a negative width is estimated from the shown
 * characters, so 10 of them at size 25 get 300.
 */
#include "game/view/control/C_HtmlText.h"

#include "game/utils/Tools.h"
#include "platform/text/Markup.h"

C_HtmlText::C_HtmlText(const String& text, double w, double h, int size, uint32_t color,
    std::string_view hAlign, std::string_view vAlign, bool isLinkText)
    : C_TextField(text, w < 0 ? shownCharacters(text) * size + 50 : w,
        h < 0 ? (size + 8) * (Tools::searchString(text, { "\n" }) + 1) : h, size, color, hAlign, vAlign,
        isLinkText)
{
    textField()->setMarkup(true);
}
