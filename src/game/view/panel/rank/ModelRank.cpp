/*
 * Works out what a place in the spending ranking brings, whether a spending tier is open to claim,
 * and how the player's own place is drawn. The rules come from ModelActivity's settings on each
 * call, the claims from the user's attributes, and the rest from the fields that clear() resets.
 * checkTag joins all three, so it can change as soon as currentScore does.
 */
#include "game/view/panel/rank/ModelRank.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Config.h"
#include "game/view/control/Place.h"
#include "game/view/panel/activity/ModelActivity.h"

namespace {

constexpr int kMostPlaces = 10'000;
constexpr int kNumberSize = 35;
constexpr double kDigitWidth = 23, kNumberMargin = 6, kNumberHeight = 44;

Value settings() { return ModelActivity::settingsOf(ModelRank::RANK_CONSUME_COST); }
String periodKey() { return ModelActivity::dateKey(ModelRank::RANK_CONSUME_COST); }

// None when it is of another period.
Value currentRecord()
{
    const Value record = userModel().attrs[ModelRank::RANK_CONSUME_COST];
    // A record without a period key counts as current. Without settings there is none at all, and
    // checkTag is then false.
    return settings() && (!record["t"] || record["t"].toText() == periodKey()) ? record : Value();
}

void addNumber(PlacedLine& line, int number)
{
    const String digits = std::to_string(number);
    const double width = static_cast<double>(digits.size()) * kDigitWidth + kNumberMargin;
    Place::label(*line.node(), digits, { line.width(), -kNumberHeight / 2, width, kNumberHeight },
        { .size = kNumberSize, .align = "center" })
        ->setFontName(Config::FONT_BITMAP);
    // The label sits on the node directly, so the line has to be moved past it by hand: two digits
    // take 2 * 23 + 6 = 52.
    line.gap(width);
}

}

void ModelRank::clear()
{
    currentSelect = kRewardsTab;
    currentRankData = {};
    currentRank = kNoPlace;
    currentScore = 0;
}

Value ModelRank::getRankGift(int place) const
{
    const Value table = settings()["rank_reward"];
    // An exact key wins over a range.
    if (table.has(place))
        return table[place]["reward"];
    Value found;
    double lowestStart = std::numeric_limits<double>::infinity();
    for (const String& key : table.keys()) {
        const size_t dash = key.find('-');
        if (dash == String::npos)
            continue;
        const double start = textToNumber(key.substr(0, dash)), end = textToNumber(key.substr(dash + 1));
        // Of overlapping ranges the one that starts lowest wins, whatever the order of keys: for
        // place 5, 4-10 beats 5-20.
        if (start <= place && place <= end && start < lowestStart) {
            lowestStart = start;
            found = table[key]["reward"];
        }
    }
    return found;
}

Value ModelRank::placeRewards() const
{
    const Value rows = Value::list();
    for (int place = 1; place <= std::min(settings()["rank_len"].toInt(), kMostPlaces); ++place) {
        const Value reward = getRankGift(place);
        if (!reward)
            break;
        rows.push(Value::record({ { "reward", reward }, { "index", place } }));
    }
    return rows;
}

std::optional<std::vector<int>> ModelRank::getConsumeCostArr() const
{
    // Gives no value, rather than an empty list, when there are no tiers or no period.
    if (!settings()["amass_cost"] || periodKey().empty())
        return {};
    return ModelActivity::thresholdsOf(getConsumeCostGift());
}

Value ModelRank::getConsumeCostGift() const { return settings()["amass_cost"][periodKey()]; }

bool ModelRank::checkIsGet(int threshold) const { return currentRecord()["r"].holds(threshold); }

bool ModelRank::checkTag() const
{
    const Value record = currentRecord();
    if (!record || model<ModelActivity>().checkIsColse(RANK_CONSUME_COST))
        return false;
    // The record and currentScore can differ, so the larger counts: 300 against 550 reaches a tier
    // of 500.
    const double spent = std::max<double>(record["n"].toNumber(0), currentScore);
    return std::ranges::any_of(ModelActivity::thresholdsOf(getConsumeCostGift()),
        [&](int threshold) { return spent >= threshold && !checkIsGet(threshold); });
}

Ref<Container> ModelRank::getMyRank() const
{
    const auto badge = make<Container>();
    if (!settings())
        return badge;
    const int places = settings()["rank_len"].toInt();
    // The score has to exceed rank_cost, not just match it, and kNoPlace fails the second test.
    const bool isRanked = currentScore > std::max(settings()["rank_cost"].toInt(), 0) && currentRank > 0;
    if (isRanked && currentRank <= places)
        return placeTitle(currentRank);
    PlacedLine line(*badge, {});
    if (isRanked) {
        // A place past the end shows the limit instead: 73 of 50 is drawn with the number 50.
        addNumber(line, places);
        line.icon(Config::UI_BG_COST_RANK4).icon(Config::UI_BG_COST_RANK2);
    } else {
        line.icon(Config::UI_BG_COST_RANK1);
    }
    return badge;
}

Ref<Container> ModelRank::placeTitle(int place)
{
    const auto title = make<Container>();
    PlacedLine line(*title, {});
    line.icon(Config::UI_BG_COST_RANK3);
    addNumber(line, place);
    line.icon(Config::UI_BG_COST_RANK4);
    return title;
}
