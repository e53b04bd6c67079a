#include "game/view/panel/roleinfo/PanelRoleLvUp.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

const bool isRegistered
    = registerPanel<PanelRoleLvUp>("PanelRoleLvUp", { .regainsMask = true, .closesByMask = true });

constexpr int kLevelText = 20289, kEnergyCapText = 20789, kEnergyText = 20788, kHeroCapText = 20291;
constexpr int kSkillPointsText = 20928, kOpenedText = 30269;

// Places in the constants "energy_config" and "avatar_exp_config", and in a row of "unlock"
constexpr int kBaseCap = 0, kCapPerLevel = 1, kGrantPerLevel = 5, kLowestHeroCap = 3;
constexpr int kGateLevel = 0, kIsAnnounced = 1, kGateName = 2;

constexpr int kAllRows = 5;
constexpr double kHeight = 340, kHiddenRowHeight = 30;
constexpr Rect kFirstPlate { 160, 66, 270, 30 };
constexpr double kRowGap = 10, kValueWidth = 60, kArrowScale = 0.8;
constexpr double kOpenedHeight = 50, kOpenedMargin = 75, kOpenedLineHeight = 30;
constexpr int kRowSize = 22, kOpenedWrap = 16;

double energyGranted(const ModelUser& user)
{
    const double levels = static_cast<double>(user.lv) - user.lvOld;
    for (const auto& [range, amount] : systemConstant("energy_add").entries()) {
        const std::string_view ends = range.textView();
        const size_t dash = ends.find('-');
        if (dash != ends.npos && textToNumber(ends.substr(0, dash)) <= user.lvOld
            && user.lvOld <= textToNumber(ends.substr(dash + 1)))
            return levels * amount.toNumber(0);
    }
    return levels * systemConstant("energy_config")[kGrantPerLevel].toNumber(0);
}

}

std::vector<PanelRoleLvUp::Change> PanelRoleLvUp::changes()
{
    const ModelUser& user = userModel();
    std::vector<Change> rows;
    const auto add = [&rows](int label, double before, double now) {
        if (before != now)
            rows.push_back({ label, before, now });
    };
    const Value energy = systemConstant("energy_config");
    add(kLevelText, user.lvOld, user.lv);
    add(kEnergyCapText, energy[kBaseCap].toNumber(0) + user.lvOld * energy[kCapPerLevel].toNumber(0),
        user.getEnergyMax());
    add(kEnergyText, user.getEnergy() - energyGranted(user), user.getEnergy());
    if (const auto leader = user.getLeader())
        add(kHeroCapText, std::max(user.lvOld, systemConstant("avatar_exp_config")[kLowestHeroCap].toInt()),
            leader->getLvMax());
    const double pointsBefore = user.skillPoints, points = user.attrs["skill_point_add"]["n"].toInt();
    if (gameModel().getSkillPointRecover() || pointsBefore < points)
        rows.push_back({ kSkillPointsText, pointsBefore, points });
    return rows;
}

String PanelRoleLvUp::openedFeatures()
{
    String names;
    for (const auto& [id, gate] : systemConstant("unlock").entries()) {
        const int level = gate[kGateLevel].toInt();
        if (level > userModel().lvOld && level <= userModel().lv && gate[kIsAnnounced] == 1)
            names += (names.empty() ? "" : "、") + msg(gate[kGateName]);
    }
    return names;
}

void PanelRoleLvUp::init()
{
    SoundManager::instance().playSound("avatarlvup");
    const std::vector<Change> rows = changes();
    const String names = openedFeatures();
    const String opened = names.empty()
        ? String()
        : Tools::formatColor(msg(kOpenedText, { names }),
            ColorSet { Config::COLOR_WHITE, Config::COLOR_YELLOW }, 25, kOpenedWrap);
    const double openedHeight
        = names.empty() ? 0 : kOpenedHeight + kOpenedLineHeight * Tools::searchString(opened, { "\n" });
    initNotice(Config::UI_BM_LEVELUP,
        kHeight - kHiddenRowHeight * (kAllRows - static_cast<int>(rows.size())) + openedHeight);

    double top = kFirstPlate.y;
    for (const Change& row : rows) {
        addRow(row, top);
        top += kFirstPlate.height + kRowGap;
    }
    if (!names.empty())
        Place::label(*this, opened, { 0, height() - kOpenedMargin - openedHeight, kWidth, openedHeight },
            { .align = "center", .isMarkup = true });
    _gameModel->checkSceneGuide(/*isCheck*/ true);
}

void PanelRoleLvUp::addRow(const Change& change, double top)
{
    const Rect plate { kFirstPlate.x, top, kFirstPlate.width, kFirstPlate.height };
    Place::stretched(*this, Config::UI_BG_LEVELUP_LINE, plate);
    Place::label(*this, msg(change.label), { 0, top, plate.x, plate.height },
        { .size = kRowSize, .color = Config::COLOR_LVUP[0], .align = "right" });
    const auto arrow = Place::picture(
        *this, Config::UI_BG_UP0, { plate.x + plate.width / 2, top + plate.height / 2 }, kArrowScale);
    Place::label(*this, numberToText(change.before), { plate.x, top, kValueWidth, plate.height },
        { .size = kRowSize, .align = "center" });
    Place::label(*this, numberToText(change.now),
        { arrow->x() + arrow->width() / 2, top, kValueWidth, plate.height },
        { .size = kRowSize, .color = Config::COLOR_A4EC28, .align = "center", .isBold = true });
}

void PanelRoleLvUp::REMOVED_FROM_STAGE(Event& event)
{
    LevelNotice::REMOVED_FROM_STAGE(event);
    announce(MainEvent::UPDATE_LVUP_CLOSE);
}
