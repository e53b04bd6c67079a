#pragma once

#include "game/manager/ModelManager.h"
#include "platform/value/Callback.h"
#include "platform/value/Value.h"

class ModelGame;
class ModelUser;

// The short way to say what every screen says.

// Null while the model is not registered: before the game's root stands, and after it.
template <class Model> Model* findModel() { return ModelManager::instance().getModel<Model>(); }
template <class Model> Model& model()
{
    Model* const found = findModel<Model>();
    assert(found && "does it stand in kModels, in GameModels.cpp?");
    return *found;
}
ModelGame& gameModel();
ModelUser& userModel();
Value systemConstant(std::string_view key); // Of the table "system_simple".

// The text of a message id, with "@0", "@1" and so on filled in.
String msg(const Value& id, std::initializer_list<Value> arguments = {});

// Raises an event on the bus.
void announce(std::string_view event, const Value& data = {});
// Lights the red dot of a function's id or a tag such as ModelTask::TAG_TASK, or puts it out.
void announceTag(const Value& id, bool isShown);

void showPanel(std::string_view className, const Value& args = {});
void closePanel(std::string_view className);

void toast(const String& text);
void toast(int message);

// For records that hold a function. Give the callback an owner: { this, [this] { ... } }.
Value asFunction(Callback<void()> callback);
// A button for ViewManager::showAlert. Without a text the first one confirms and the second one cancels.
Value alertButton(Callback<void()> onPress = {}, const String& text = {});

// A message box with one button.
void showNotice(const String& text, Callback<void()> onConfirm = {});

// A message box with two; the second one only closes it.
void showQuestion(const String& text, Callback<void()> onYes);
