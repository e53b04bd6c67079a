/*
 * Shows a mail on a scrolling page, with a fixed button below it. init reads the mail from
 * ModelMail and builds the title, then showText or showAward fills the page downwards, handing the
 * height reached from part to part, so the order of calls is the order on the page. ModelMail must
 * hold current_gift and isAward before the panel opens, and index before the claim.
 */
#include "game/view/panel/mail/PanelMailInfo.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemCell.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"
#include "game/view/panel/mail/ModelMail.h"
#include "platform/ui/ScrollContainer.h"

namespace {

// CommandMail opens and closes the panel by this name, so the two must match.
const bool isRegistered = registerPanel<PanelMailInfo>("PanelMailInfo");

constexpr int kCloseText = 20081, kClaimText = 20047, kFadedText = 20151, kGiftsText = 20121;
constexpr std::string_view kCurrencies[] { "gold", "coin", "energy", "exp", "mark", "soul", "hell_token",
    "horcrux_money" };

constexpr Point kSize { 540, 680 };
constexpr Rect kFrameGrid { 40, 40, 390, 45 };
constexpr Rect kInner { 22, 22, 496, 556 }, kView { 30, 32, 480, 536 };
constexpr Rect kButton { 180, 590, 180, 62 };

// On the page
constexpr Rect kTitle { 5, 0, 470, 54 };
constexpr double kTitleInset = 55;
constexpr double kBodyX = 22, kBodyLower = 16, kBodyWidth = 450, kLeading = 6;
constexpr int kFontSize = 25, kLineLength = 17;
constexpr double kLineHeight = 42, kGap = 10;
// Only x and width are used; the place and height of the box come from its contents.
constexpr Rect kBox { 8, 0, 464, 0 };
constexpr double kCurrencyX = 36, kSeparatorHeight = 12;
constexpr int kColumns = 4, kNameSize = 15;
constexpr Point kTile { 112, 126 };
constexpr double kTilesX = 16, kNameHeight = 26;

constexpr ColorSet kBodyColors { Config::COLOR_BLACK, Config::COLOR_ORANGE, Config::COLOR_ORANGE,
    Config::COLOR_ORANGE };

}

void PanelMailInfo::init()
{
    initPop(
        { .w = kSize.x, .h = kSize.y, .isClose = false, .source = Config::UI_BG_GUIDE, .rect = kFrameGrid });
    Place::plate(*this, "ui_bg_0016", kInner);
    const auto view = make<ScrollContainer>(kView.width, kView.height);
    view->setHorizontalPolicy(ScrollPolicy::Off);
    view->setSnapsToUnits(true);
    view->setPosition(kView.x, kView.y);
    addChild(view);
    m_page = Place::group(*view);

    const ModelMail& mails = model<ModelMail>();
    const Value mail = mails.current_gift["data"];
    const double top = addTitle(ModelMail::titleOf(mail)) + kBodyLower;
    if (mails.isAward)
        showAward(mail, top);
    else
        showText(mail, top);
}

void PanelMailInfo::showText(const Value& mail, double top)
{
    const String body = mail["info_data"] ? mail["info_data"].toText() : msg(kFadedText);
    const double end = addBody(Tools::formatLineMax(body, kLineLength), /*isMarkup*/ false, top);
    // The sender stands at the foot of the view, at 536 - 42 = 494, unless the body reaches
    // further: one that ends at 600 puts it at 600.
    addSender(mail, std::max(end, kView.height - kLineHeight));
    Place::button(*this, msg(kCloseText), C_Button::NORMAL1, kButton, [] { closePanel("PanelMailInfo"); })
        ->name
        = "close";
}

void PanelMailInfo::showAward(const Value& mail, double y)
{
    // Without a body the sender is left out too, and the separator follows the title.
    if (const Value body = mail["info_data"]) {
        y = addBody(
            Tools::formatColor(body.toText(), kBodyColors, kFontSize, kLineLength), /*isMarkup*/ true, y);
        y = addSender(mail, y);
    }
    Place::stretched(*m_page, Config::UI_BG_LINE, { kBox.x, y, kBox.width, kSeparatorHeight });
    const double top = y + kSeparatorHeight + kGap;
    // The plate is made before its contents so that they lie over it, and gets its real height
    // only at the end.
    const auto box = Place::plate(*m_page, "ui_bg_0018", { kBox.x, top, kBox.width, kLineHeight });
    Place::label(*m_page, msg(kGiftsText), { kBox.x, top + kGap, kBox.width, kLineHeight },
        { .color = Config::COLOR_5D2800, .align = "center", .isBold = true });

    const Value gifts = mail["gift_dict"];
    std::vector<String> items = ModelMail::itemsOf(gifts);
    // Currencies have rows of their own from addCurrencies and would otherwise appear again as
    // tiles.
    std::erase_if(items, [](const String& id) { return std::ranges::count(kCurrencies, id) > 0; });
    y = addCurrencies(gifts, top + kGap + kLineHeight);
    y = addTiles(ModelMail::unitsOf(gifts), gifts, y);
    y = addTiles(items, gifts, y);
    // A separator at 70 puts top at 92 and the first currency at 144; two of them end at 228, so
    // without tiles the plate is 228 + 10 - 92 = 146 high.
    box->setHeight(y + kGap - top);

    // The panel stays open after the tap; CommandMail::claimed closes it when the reply comes.
    Place::button(*this, msg(kClaimText), C_Button::NORMAL3, kButton, [] {
        announce(MainEvent::MAIL_MSG_GIFT, Value::record({ { "gk", model<ModelMail>().index } }));
    });
}

double PanelMailInfo::addTitle(const String& title)
{
    const Rect line { kTitle.x + kTitleInset, kTitle.y, kTitle.width - 2 * kTitleInset, kTitle.height };
    const auto label = Place::label(*m_page, title, line, { .align = "center", .isBold = true });
    // The text sets the height, but not below 54: one of 40 gives 40 + 2 * 10 = 60, one of 30
    // stays at 54.
    const double height = std::max(kTitle.height, std::ceil(label->textBounds().height) + 2 * kGap);
    label->setHeight(height);
    // The background needs the measured height, so it is made after the label and then moved
    // behind it.
    m_page->setChildIndex(
        *Place::stretched(*m_page, Config::UI_BG_MAILTITLE, { kTitle.x, kTitle.y, kTitle.width, height }), 0);
    return height;
}

double PanelMailInfo::addBody(const String& text, bool isMarkup, double y)
{
    const auto label = Place::label(*m_page, text, { kBodyX, y, kBodyWidth, kLineHeight },
        { .size = kFontSize, .color = Config::COLOR_BLACK, .vAlign = "top", .isMarkup = isMarkup });
    // Has to come before measuring, since the leading changes the height of the text.
    label->setFontLeading(kLeading);
    return y + std::ceil(label->textBounds().height);
}

double PanelMailInfo::addSender(const Value& mail, double y)
{
    const auto label = Place::label(*m_page, ModelMail::senderOf(mail),
        { kBodyX, y, kBodyWidth, kLineHeight }, { .color = Config::COLOR_5D2800, .align = "right" });
    const double height = std::max(kLineHeight, std::ceil(label->textBounds().height));
    label->setHeight(height);
    return y + height;
}

double PanelMailInfo::addCurrencies(const Value& gifts, double y)
{
    for (const std::string_view id : kCurrencies) {
        // An amount of 0 still gets a row, since only the key is tested.
        if (!gifts.has(id))
            continue;
        Place::picture(
            *m_page, Tools::getCostTypeRes(String(id)), { kCurrencyX + kGap, y + kLineHeight / 2 });
        Place::label(*m_page, "x " + numberToText(gifts[id].toInt()),
            { 2 * kCurrencyX, y, kBox.width / 2, kLineHeight }, { .color = Config::COLOR_BLACK });
        y += kLineHeight;
    }
    return y;
}

double PanelMailInfo::addTiles(const std::vector<String>& ids, const Value& gifts, double y)
{
    int count = 0;
    for (const String& id : ids) {
        const auto tile = Rewards::cell(*m_page, id, gifts[id].toInt());
        // Integer division gives the row: with count 5, the sixth tile stands in column 1 and row
        // 1, both from 0, at x 16 + 112 = 128.
        const Point corner { kTilesX + count % kColumns * kTile.x,
            y + kGap / 2 + count / kColumns * kTile.y };
        tile->setPosition(corner.x + (kTile.x - ItemCell::kSize) / 2, corner.y);
        Place::label(*m_page, Tools::getName(id),
            { corner.x, corner.y + ItemCell::kSize, kTile.x, kNameHeight },
            { .size = kNameSize, .color = Config::COLOR_BLACK, .align = "center" });
        ++count;
    }
    // Rounds up to whole rows: 5 tiles give 8 / 4 = 2, and none gives 3 / 4 = 0, so an empty list
    // leaves y as it was.
    return y + (count + kColumns - 1) / kColumns * kTile.y;
}
