/*
 * Lets the player trade the selected artifact for another at a price in coin. ask checks the
 * request and puts a question, recast sends it, and recastDone answers the reply with a timed show
 * that ends in a wipe between two card rows, m_front and m_back. The selected god_id in
 * ModelGodMain links the steps: pageChanged and recastDone write it, and a new row opens at it.
 * isBusy holds from the order to wipeEnded, or to unlock if the request fails.
 */
#include "game/view/panel/godweapon/godPanelClass/PanelGodCast.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/godToolsClass/GodImageContainer.h"
#include "game/view/panel/godweapon/godToolsClass/PanelGodFunc.h"

using namespace GodParts;

namespace {

constexpr double kPriceGap = 30;
constexpr double kArrowRoom = 25;
constexpr Rect kInfo { 20, 418, 260, 150 };
constexpr int kLineMax = 25;
constexpr uint32_t kWarning = 0xEC3737;
constexpr Point kEdge { 455, 570 };
constexpr double kStirSeconds = 0.1, kFlashSeconds = 1.5, kWipeAfterSeconds = 2.8, kWipeSeconds = 1;
constexpr int kInfoText = 22013, kHeroesHaveAll = 22029, kQuestion = 35151, kPriceText = 35160;

// A top of 0 shows the whole card and a top of the card's height none of it. The extra width keeps
// arrows that stand out at the sides from being cut.
Ref<ClipRect> clipOf(const GodImageContainer& cards, double top)
{
    return make<ClipRect>(-kArrowRoom, top, cards.width() + 2 * kArrowRoom, cards.height());
}

}

PanelGodCast::PanelGodCast(PanelGodFunc& hall)
    : GodTab(hall)
{
}

PanelGodCast::~PanelGodCast() = default;

void PanelGodCast::init()
{
    m_listeners.add(MainEvent::GOD_RECAST_UPDATE, { this, &PanelGodCast::pageChanged });
    m_listeners.add(MainEvent::GOD_RECAST_UPDATE_AFTER_SERVER, { this, &PanelGodCast::recastDone });

    m_back = Place::group(*this, kCard);
    m_front = Place::group(*this, kCard);
    m_price = Place::group(*this, { kSideButton.x - kPriceGap, kSideButton.y + kSideButton.height / 2 });
    button(*this, kRecastText, "god_recast", kSideButton, { this, &PanelGodCast::ask });
    const Value colors = Value::list({ kWhite, kGold, kWarning, kWarning });
    Place::label(*this, Tools::formatColor(msg(kInfoText), colors, kText.size, kLineMax), kInfo, kText);
    showCards();
    m_hall.resetAvtPos(kMascot.x, kMascot.y);
}

void PanelGodCast::showCards()
{
    m_back->removeChildren(Disposal::Dispose);
    m_front->removeChildren(Disposal::Dispose);
    m_cards = addCards(*m_front, MainEvent::GOD_RECAST_UPDATE);
    m_front->setClip(clipOf(*m_cards, 0));
    showPrice();
}

void PanelGodCast::showPrice()
{
    const Value record = m_cards->getSelectIndexData();
    showCost(*m_price, msg(kPriceText, { record["config"]["name"] }), "coin",
        model<ModelGodMain>().recastPrice(record));
}

void PanelGodCast::pageChanged(const Value&)
{
    model<ModelGodMain>().godId_Select_Func = m_cards->getSelectIndexData()["god_id"].toText();
    showPrice();
}

void PanelGodCast::ask()
{
    if (isBusy || m_cards->getScrolling())
        return;
    ModelGodMain& artifacts = model<ModelGodMain>();
    const int price = artifacts.recastPrice(m_cards->getSelectIndexData());
    if (!userModel().checkCurrency(price, "coin")) {
        if (stage())
            m_hall.playMc("a10");
    } else if (!artifacts.checkCanGoCast()) {
        refuse(msg(kNoOtherText));
    } else if (artifacts.checkOwnAvtHaveAllGods()) {
        refuse(msg(kHeroesHaveAll));
    } else {
        showQuestion(msg(kQuestion, { price }), { this, &PanelGodCast::recast });
    }
}

void PanelGodCast::recast()
{
    // The answer can come after the tab has left the stage; then nothing is sent.
    if (!stage())
        return;
    // With the arrows hidden, the card stays the one that was ordered for until the reply or
    // unlock.
    m_cards->showBtn(false);
    isBusy = true;
    announce(MainEvent::GOD_CAST, Value::record({ { "gid", m_cards->getSelectIndexData()["god_id"] } }));
}

void PanelGodCast::unlock()
{
    GodTab::unlock();
    m_cards->showBtn(true);
}

void PanelGodCast::recastDone(const Value& data)
{
    isBusy = true; // Also when an earlier visit of the tab has asked: the card shown is gone.
    m_cards->showBtn(false);
    // Must be set before wipe, whose new row opens at the selected artifact.
    model<ModelGodMain>().godId_Select_Func = data["new_g"].toText();
    m_hall.playMc("a00");
    effect(*this, Config::SOUND_GODRECALLED);
    announce(MainEvent::ROLE_UPDATEDETAIL);
    after(kStirSeconds, [this] { m_hall.playMc1(); });
    after(kFlashSeconds, [this] { m_hall.playMc2(); });
    // The wipe starts at 2.8 s and takes 1 s, so the tab is free again about 3.8 s after the
    // reply.
    after(kWipeAfterSeconds, [this, playMc = data["playMc"]] { wipe(playMc); });
}

void PanelGodCast::wipe(const Value& playMc)
{
    const double height = m_cards->height();
    const auto incoming = addCards(*m_back, MainEvent::GOD_RECAST_UPDATE);
    incoming->showBtn(false);
    m_back->setClip(clipOf(*incoming, height));
    m_edge = Place::group(*this, kEdge);
    effect(*m_edge, Config::EFFECT_GODCAST);

    // The two clips meet at one rising line. For a card 400 high at progress 0.25, the front clip
    // starts at -100 and shows the old card down to 300, while the back clip starts at 300 and
    // shows the new one below.
    const auto follow = [this, height](double progress) {
        m_front->clip()->y = -height * progress;
        m_back->clip()->y = height * (1 - progress);
    };
    Tween::to(*m_edge, kWipeSeconds, { { "y", kEdge.y - height } },
        { .onUpdate = { this, follow }, .onComplete = { this, &PanelGodCast::wipeEnded } });
    announce(MainEvent::GOD_UPDATE_STONE, Value::record({ { "playMc", playMc } }));
}

void PanelGodCast::wipeEnded()
{
    m_edge->removeFromParent(Disposal::Dispose);
    // Both rows are dropped and the new artifact gets a fresh one in m_front, with its clip back
    // at 0.
    showCards();
    isBusy = false;
}
