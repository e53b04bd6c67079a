/*
 * Draws the player's card in two steps. init() builds what stays, the frame and the buttons, and
 * two empty groups for the head and the text; updateInfoData() empties and refills those groups as
 * often as needed. The buttons do nothing themselves: each sends its name to CommandSetting, which
 * in turn calls updateInfoData() when the data changes.
 */
#include "game/view/panel/setting/PanelSetting.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_IconButton.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemHead.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/setting/CommandSetting.h"

namespace {

const bool isRegistered = registerPanel<PanelSetting>("PanelSetting");

constexpr int kLevelText = 20289, kExpText = 20290, kHeroCapText = 20291, kIdText = 20292, kZoneText = 20331;
constexpr int kRenameText = 20286, kVipText = 20779, kHeadText = 20287, kBorderText = 20288;
constexpr int kSettingsText = 20293, kExitText = 20059;

constexpr Point kSize { 520, 392 }, kHead { 34, 30 }, kName { 172, 46 };
// The labels end at 172 + 146 = 318, where the values begin. Five rows of 31 from 74 end at 229,
// just above the rule at 234.
constexpr Rect kFirstRow { 172, 74, 146, 31 }, kRule { 24, 234, 472, 10 };
constexpr double kValueWidth = 190;
constexpr Rect kVip { 26, 164, 128, 54 };
// Three buttons of 150 with gaps of 9 run from 26 to 494; the two below, of 229 with a gap of 10,
// end at the same edge.
constexpr Rect kRename { 26, 250, 150, 56 }, kChangeHead { 185, 250, 150, 56 },
    kChangeBorder { 344, 250, 150, 56 };
constexpr Rect kSettings { 26, 314, 229, 58 }, kExit { 265, 314, 229, 58 };
constexpr int kRowSize = 21;

}

void PanelSetting::init()
{
    initPop({ .w = kSize.x, .h = kSize.y, .bgType = 2 });
    // Both groups must exist before "init" is dispatched below, since updateInfoData() empties
    // them first.
    m_head = Place::group(*this, kHead);
    m_rows = Place::group(*this);
    Place::stretched(*this, Config::UI_BG_LINE, kRule);
    if (_gameModel->getIsVip())
        addButton(Tools::getButton(msg(kVipText), C_Button::NORMAL4), "showvipinfo", kVip);
    addButton(Tools::getButton(msg(kRenameText), C_Button::NORMAL2), "changeUsrBtn", kRename);
    addButton(Tools::getButton(msg(kHeadText), C_Button::NORMAL2), "changeHeadBtn", kChangeHead);
    addButton(Tools::getButton(msg(kBorderText), C_Button::NORMAL2), "changeBorderBtn", kChangeBorder);
    addButton(make<C_IconButton>("ui_bg_setting_0001", msg(kSettingsText), C_Button::NORMAL2), "settingBtn",
        kSettings);
    addButton(Tools::getButton(msg(kExitText), C_Button::NORMAL1), "exitBtn", kExit);
    resetClose();
    // Comes last because CommandSetting answers "init" by calling updateInfoData() on this card,
    // which gives it its first content.
    CommandManager::instance().regsiter<CommandSetting>(*this)->viewDispatch("init", {});
}

// The name is kept as a bare pointer for the button's lifetime, so pass a literal or other text
// that lives as long. The command is looked up at the click, which is why init() may add buttons
// before it registers one.
void PanelSetting::addButton(const Ref<C_Button>& button, const char* action, const Rect& box)
{
    addChild(button);
    button->name = action;
    button->setWidth(box.width);
    button->setHeight(box.height);
    button->setPosition(box.x, box.y);
    button->on("triggered", { this, [this, action](Event&) { command()->viewDispatch(action, {}); } });
}

void PanelSetting::updateHead()
{
    // Disposes of the old head first, or each update would put another on top.
    m_head->removeChildren(Disposal::Dispose);
    placeCell<ItemHead>(*m_head,
        Value::record({ { "res", userModel().getLeaderRes() }, { "border", userModel().getBorder() } }));
}

// Fills the whole card from the model, so it can be called again at any time after init(). A sixth
// row of text would run across the rule.
void PanelSetting::updateInfoData()
{
    updateHead();
    m_rows->removeChildren(Disposal::Dispose);
    const ModelUser& user = userModel();
    PlacedLine name(*m_rows, kName);
    name.text(user.name, { .size = 26, .color = Config::COLOR_GOLD, .isBold = true }).gap(10);
    // The badge needs both the VIP feature and a level above 0. It goes at the end of the name,
    // raised by half its height to sit in the middle of the line.
    if (const auto badge
        = _gameModel->getIsVip() && user.vip_Lv > 0 ? Tools::getVipIcon(user.vip_Lv) : nullptr) {
        badge->setPosition(name.width(), -badge->height() / 2);
        name.node()->addChild(badge);
    }

    // There may be no leader; the hero cap then stays empty.
    const auto leader = user.getLeader();
    const std::pair<int, String> rows[] {
        { kLevelText, std::to_string(user.lv) },
        { kExpText, std::to_string(user.exp) + "/" + std::to_string(user.getExpMax()) },
        { kHeroCapText, leader ? std::to_string(leader->getLvMax()) : String() },
        { kIdText, user.uid },
        { kZoneText, _gameModel->getZoneNameByNumber(user.zone, /*isAddSign*/ false) },
    };
    // The box moves down one height per row, to 74, 105, 136, 167 and 198.
    Rect box = kFirstRow;
    for (const auto& [label, value] : rows) {
        Place::label(*m_rows, msg(label), box, { .size = kRowSize, .color = Config::COLOR_E4C97C });
        Place::label(*m_rows, value, { box.right(), box.y, kValueWidth, box.height }, { .size = kRowSize });
        box.y += box.height;
    }
}
