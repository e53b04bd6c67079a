/*
 * Takes the text of a box through parsing, checks, override and preview, and keeps a history of
 * accepted texts for each box. Typing, loading, undo and redo all end in show, which alone decides
 * whether a text is accepted. An accepted text goes to saveUndo, which stores the boxes under the
 * current mode's key. A rejected one leaves its message in the error label, and moveInHistory
 * reads that label to tell whether the box holds an error.
 */
#include "game/view/layer/effect/EffectTest.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/manager/GuideManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_NativeText.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/Json.h"

namespace {

constexpr const char* kUnreadable = "基本格式错误";
constexpr const char* kUnknownBlend = "混合模式错误";
constexpr const char* kUnusable = "格式错误";
constexpr bool kPerPlayer = false, kDeviceWide = true;
constexpr int kLongestHistory = 100;

// A mask counts as a tutorial step only without an id; with one, the record is treated like other
// records.
bool isTutorialStep(const Value& value) { return value["story"] || (value["mask"] && !value["id"]); }

bool hasKnownBlend(const Value& value)
{
    // Only the part before the first '|' must name a blend mode; without a '|' that is the whole
    // text. A record without "m" passes.
    const String blend = value["m"].toText();
    return value["m"].isNone() || isBlendMode(blend.substr(0, blend.find('|')));
}

String withKey(const String& key, const String& json)
{
    // Key a and {"x":1} give "a":{"x":1}, with a closing comma, which formateStr takes off again
    // when the box is read.
    return key.empty() ? json : '"' + key + "\":" + json + ',';
}

Value tableOf(int mode)
{
    const ModelGame& game = gameModel();
    switch (mode) {
    case TestOverrides::Effects:
        return game.cfg_Effect;
    case TestOverrides::Skills:
        return game.cfg_Skill;
    case TestOverrides::Fights:
        return game.cfg_Combat;
    case TestOverrides::FightConfig:
        // Wrapped as a table with a single row, so that loadConfig can pick and look up its key as
        // in the other modes.
        return Value::record({ { "fight_config", systemConstant("fight_config") } });
    case TestOverrides::Maps:
        return game.cfg_Map;
    default:
        return game.returnMsg;
    }
}

// Its stage, or its map.
std::optional<String> keyOfRunningBattle(int mode)
{
    const CommandFight* const fight = CommandFight::instance;
    if (!fight || !fight->fightData())
        return {};
    return mode == TestOverrides::Maps ? PanelFight::formatMap(fight->getMap()).id : fight->fightData()->id;
}

}

int EffectTest::getIndex(const C_NativeText* box) const
{
    // The null test matters because the inputs are null after clear, and a null box would then
    // match slot 0.
    for (int i = 0; i < TestOverrides::kSlots; ++i)
        if (box && m_boxes[i].input == box)
            return i;
    return -1;
}

// Showing

bool EffectTest::show(int i, const String& text)
{
    // Slots that the mode does not show are refused before anything is touched, so a text written
    // to a hidden box has no effect on overrides or history.
    const int mode = settings().mode;
    if (i < 0 || i >= getShowLen(mode))
        return false;
    Box& box = m_boxes[i];
    box.error->setText("");
    box.input->setColor(plainColor());

    // An empty box counts as an empty record and is accepted, which also removes its old preview.
    const auto [json, key] = formateStr(text.empty() ? "{}" : text);
    const std::optional<Value> parsed = readJson(json);
    if (!parsed)
        return reject(i, kUnreadable);
    // In the effects mode a plain quoted text is taken as the name of an effect and replaced by
    // that effect's attributes.
    const Value value = mode == kEffects && parsed->isText()
        ? EffectManager::instance().getAttrs(parsed->toText())
        : *parsed;
    // Comes before the preview, so that the game already finds the new row while showing it. A
    // text without a key empties the slot's override; one that could not be parsed has returned
    // above and leaves it as it was.
    TestOverrides::set(mode, i, key.empty() ? Value() : Value::record({ { key, value } }));
    if (!key.empty())
        box.input->setColor(getColor());
    // Numbers, booleans and null are sound JSON too, but nothing here can show them.
    if (!value.isText() && !value.isRecord() && !value.isList())
        return reject(i, kUnreadable);
    if (!hasKnownBlend(value))
        return reject(i, kUnknownBlend);

    // The text becomes the accepted one only after the preview has worked. If showing throws, the
    // old preview is gone, but accepted text and history are unchanged.
    try {
        removePreview(i);
        preview(i, value.copyValues()); // Showing adds to a record, and the game must get it as it was typed.
        box.accepted = text;
        saveUndo(i);
    } catch (const std::exception&) {
        return reject(i, kUnusable);
    }
    return true;
}

bool EffectTest::reject(int i, const char* error)
{
    // The message must not be empty, since moveInHistory takes an empty label to mean that there
    // is no error.
    m_boxes[i].error->setText(error);
    return false;
}

void EffectTest::preview(int i, const Value& value)
{
    if (value.isText())
        return;
    // Checked before the mode, so a tutorial step can be tried out in any of them. The guide is
    // cleared first, or steps would pile up with each change of the text.
    if (isTutorialStep(value)) {
        GuideManager::instance().clear();
        GuideManager::instance().addMaskAndStory(value);
    } else if (settings().mode == kFightConfig) {
        ModelFight::updateAttrs();
    } else if (settings().mode == kEffects) {
        // Without a "pl" of its own the effect gets the console as its parent.
        if (!value.has("pl"))
            value.set("par", this);
        m_boxes[i].preview = EffectManager::instance().addEffectOne(value);
    }
}

void EffectTest::removePreview(int i)
{
    // The reference is weak, so an effect that has already ended gives null here and is skipped.
    if (const Ref<Node> shown = std::exchange(m_boxes[i].preview, nullptr).lock())
        shown->removeFromParent(Disposal::Dispose);
}

void EffectTest::write(int i, const String& text)
{
    m_boxes[i].input->setText(text);
    show(i, text);
}

void EffectTest::showAll()
{
    // Goes backwards so that box 0 is shown last: of several tutorial steps, each clearing the
    // guide, its step remains.
    for (int i = TestOverrides::kSlots - 1; i >= 0; --i)
        show(i, m_boxes[i].input->text());
}

// History

void EffectTest::readStore()
{
    // Two entries for each mode: the effects, for example, use "testEff" for the texts and
    // "testEffundo" for the histories.
    const Value texts = LocalStore::getObject(storageKey(), kPerPlayer, kDeviceWide);
    const Value histories = LocalStore::getObject(storageKey() + "undo", kPerPlayer, kDeviceWide);
    for (int i = 0; i < TestOverrides::kSlots; ++i) {
        m_boxes[i].accepted = texts[i].toText();
        m_boxes[i].history.clear();
        for (const Value& entry : histories[i].items())
            m_boxes[i].history.push_back(entry.toText());
    }
}

void EffectTest::writeStore() const
{
    const Value texts = Value::list(), histories = Value::list();
    for (const Box& box : m_boxes) {
        texts.push(box.accepted);
        histories.push(Value::list(std::vector<Value>(box.history.begin(), box.history.end())));
    }
    LocalStore::setObject(storageKey(), texts, kPerPlayer, kDeviceWide);
    LocalStore::setObject(storageKey() + "undo", histories, kPerPlayer, kDeviceWide);
}

void EffectTest::saveUndo(int i)
{
    Box& box = m_boxes.at(i);
    std::vector<String>& history = box.history;
    const String text = box.input->text();
    // Nothing to record if the text is the entry at the current position, as after a step through
    // the history.
    if (box.position < std::ssize(history) && history[box.position] == text)
        return;
    // Drops the entries newer than the position, then puts the text in front: with c, b, a and the
    // position on b, a new d gives d, b, a. The min keeps the erasure inside a history shorter
    // than the position.
    history.erase(history.begin(), history.begin() + std::min<ptrdiff_t>(box.position, std::ssize(history)));
    history.insert(history.begin(), text);
    box.position = 0;
    if (history.size() > kLongestHistory)
        history.resize(kLongestHistory);
    writeStore();
}

// A text with an error is not in the history: the first step only brings back the last accepted one.
void EffectTest::moveInHistory(int i, int step)
{
    Box& box = m_boxes.at(i);
    const bool hasError = !box.error->text().empty();
    // A step of 1 goes to an older entry, -1 to a newer one. With b, a and position 0, the first
    // step back brings a; a second would need position 2 and only plays the sound.
    const int position = hasError ? box.position : box.position + step;
    const bool isThere = position >= 0 && position < std::ssize(box.history);
    if (!isThere && !hasError)
        return SoundManager::instance().playSound("btn2");
    // Set before writing, so that saveUndo finds the same text at this position and does not cut
    // off the newer entries.
    box.position = position;
    write(i, isThere ? String(box.history[position]) : String());
}

// Filling the boxes

String EffectTest::toText(const Value& value)
{
    return writeJson(value, settings().indentation ? JsonLayout::Indented : JsonLayout::Compact);
}

void EffectTest::rewrite(int i)
{
    const auto [json, key] = formateStr(m_boxes[i].input->text());
    // A text that cannot be parsed stays as it was typed.
    if (const auto value = readJson(json))
        write(i, withKey(key, toText(*value)));
}

void EffectTest::loadConfig(Source source)
{
    const int mode = settings().mode;
    const Value table = tableOf(mode);
    const auto anyKey = [&table] { return Tools::getRandomElement(table).toText(); };
    const std::optional<String> common
        = source == Source::RunningBattle ? keyOfRunningBattle(mode) : anyKey();
    if (!common)
        return toast("没有当前关卡");
    for (int i = 0; i < TestOverrides::kSlots; ++i) {
        // Box 0 gets the common key, while the others draw rows of their own. If the mode shows a
        // single box, all slots take the common key.
        const String key = i > 0 && getShowLen(mode) > 1 ? anyKey() : *common;
        const String json = toText(table[key]);
        // A row of plain text is written in its unicode(...) form, which formateStr unwraps again.
        write(i, withKey(key, table[key].isText() ? "unicode(" + json + ",'utf-8')" : json));
    }
}

void EffectTest::loadRandom(int kind)
{
    for (int i = 0; i < TestOverrides::kSlots; ++i)
        write(i, toText(getRndAttrs(kind, i)));
}
