#pragma once

#include "platform/value/TextUnits.h"

#include <utility>
#include <vector>

// Which characters may be typed. "a-b" is a range, others stand for themselves, "-" too at either end. "[",
// "]" and
// "|" only separate: they are allowed only when a range covers them. An empty pattern allows everything.
class AllowedCharacters {
public:
    explicit AllowedCharacters(std::string_view pattern = {});
    bool allows(char32_t character) const;

private:
    bool m_allowsAll;
    std::vector<std::pair<char32_t, char32_t>> m_ranges;
};

// A text with a caret and a selection, as the player changes it. Positions count UTF-16 units.
class TextEdit {
public:
    String text() const;
    void setText(std::string_view text); // Limits don't hold; the caret goes to the end.
    int length() const { return static_cast<int>(m_text.size()); }

    void setMaxLength(int length) { m_maxLength = length; } // 0: no limit.
    void setAllowed(std::string_view pattern) { m_allowed = AllowedCharacters(pattern); }
    void setTakesLines(bool takesLines) { m_takesLines = takesLines; }

    int caret() const { return m_caret; }
    int anchor() const { return m_anchor; } // The selection's other end.
    int selectionBegin() const { return std::min(m_caret, m_anchor); }
    int selectionEnd() const { return std::max(m_caret, m_anchor); }
    bool hasSelection() const { return m_caret != m_anchor; }
    String selectedText() const;
    void select(int from, int to); // The caret stands at `to`.
    void selectWordAt(int position);

    enum class Step { Character, Word };
    int before(int position, Step step) const;
    int behind(int position, Step step) const;

    // Each answers whether the text has changed.
    bool insert(std::string_view text); // In place of the selection; what the limits refuse is left out.
    bool erase(); // The selection.
    bool eraseTo(int position); // The selection if there is one, else from the caret to there.

private:
    int held(int position) const; // Within the text and never inside a character.

    std::u16string m_text;
    int m_caret = 0, m_anchor = 0;
    int m_maxLength = 0;
    bool m_takesLines = false;
    AllowedCharacters m_allowed;
};
