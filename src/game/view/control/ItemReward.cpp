/*
 * Builds the icon and label of one cell from its data and measures them. init() creates both
 * nodes, layout() sets the label against the icon and stores the size before scaling, and clear()
 * drops them. layout() reads both nodes unchecked, so init() must have run since the last clear().
 */
#include "game/view/control/ItemReward.h"

#include "game/data/EquipData.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Rewards.h"

namespace {

constexpr int kLastSmallIcon = 5; // Of the indexes: currencies and heroes keep their size beside a count.
constexpr double kItemScale = 0.4;
constexpr uint32_t kTextColor = 0x982E0A;
constexpr int kTextSize = 18;
constexpr double kNameMargins = 20, kNameHeight = 50, kCountGap = 10;

}

void ItemReward::init()
{
    const auto item = data().as<EquipData>();
    const Value& entry = data();
    const String id = item ? item->id : entry["id"].toText();
    const int count = item ? item->count : entry["count"].toInt();
    m_isNameBelow = item || entry["style"].toInt() == kNameBelow;

    m_icon = Tools::getIcon(*this, id, count, !m_isNameBelow, true, !item);
    const bool isUnknown = !m_icon;
    if (isUnknown)
        m_icon = Rewards::cell(*this, id, count);
    // Beside a count, index 5 keeps its size and 6 shrinks to 0.4, as does a record without an
    // index or an icon that came from Rewards::cell().
    if (!m_isNameBelow && (isUnknown || entry["index"].isNone() || entry["index"].toInt() > kLastSmallIcon))
        m_icon->setScale(kItemScale);
    // Set last, so that a scale in the data replaces the 0.4.
    if (entry["scale"])
        m_icon->setScale(entry["scale"].toNumber(1));

    const uint32_t color = entry["color"] ? static_cast<uint32_t>(entry["color"].toInt()) : kTextColor;
    m_label = m_isNameBelow
        ? make<C_TextField>(
            Tools::getName(id), m_icon->width() + kNameMargins, kNameHeight, kTextSize, color, "center")
        : Tools::getTextField(" x " + std::to_string(count), -1, -1, kTextSize, false, color);
    addChild(m_label);
}

void ItemReward::layout()
{
    const double w = m_icon->width(), h = m_icon->height();
    if (m_isNameBelow) {
        // The label is 20 wider than the icon was in init(), so for an icon of 80 it starts at -10
        // and overhangs both sides equally. The stored width stays 80.
        m_label->setPosition((w - m_label->width()) / 2, h);
        m_width = w;
        m_height = h + m_label->height();
    } else {
        m_label->setPosition(w + kCountGap, (h - m_label->height()) / 2);
        const Rect text = m_label->textBounds(); // Empty off the stage.
        m_width = m_label->x() + (text.isEmpty() ? m_label->width() : text.right());
        m_height = h;
    }
}

void ItemReward::clear()
{
    ItemBase::clear();
    m_icon = nullptr;
    m_label = nullptr;
    m_width = m_height = 0;
}
