/*
 * Refuses a name that contains, at any position, a word from the game's filter list.
 */
#include "standin/Names.h"

#include <fstream>

namespace {

std::vector<String> readWords()
{
    std::ifstream file(LANTERNWARD_CONTENT "/config/filterword.txt");
    std::vector<String> words;
    for (String word; std::getline(file, word);)
        if (!word.empty())
            words.push_back(word);
    return words;
}

}

void checkName(const String& name)
{
    static const std::vector<String> words = readWords();
    if (std::ranges::any_of(words, [&](const String& word) { return name.find(word) != name.npos; }))
        throw Refusal { kOwnText, "这个名字不合适，换一个吧。" };
}
