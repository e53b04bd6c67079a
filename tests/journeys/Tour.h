#pragma once

#include "tests/journeys/Journey.h"

// The grown player's way to every screen and pop-up, and home from each. The table stands in TourStops.cpp;
// each stop can be visited again and again.
class Tour : public Journey {
public:
    // Something that the player does. Trying it answers false while it cannot be done yet.
    class Step {
    public:
        Step(const char* control); // A tap on the node of that name,
        Step(int text); // or on the one that shows that text.
        Step(String what, std::function<bool(Tour&)> attempt);
        Step(void (*deed)(Tour&)); // Can always be done.

        bool attempt(Tour& tour) const { return m_attempt(tour); }
        const String& what() const { return m_what; }

    private:
        String m_what;
        std::function<bool(Tour&)> m_attempt;
    };
    using Steps = std::vector<Step>;

    struct Stop {
        const char* name;
        const char* panel; // Its class.
        const char* from; // The stop before; null is the city.
        Steps way; // From there. The last step opens it.
        std::optional<Step> out = {}; // Where that is not its close button, or a tap beside it.
    };
    static const std::vector<Stop>& stops();
    static const Stop& stop(std::string_view name);
    // Registered panels that are no stop, each with its reason.
    static const std::map<String, const char*>& passedOver();

    // To the city, as the grown player who has something to do at each stop.
    void startTour(const std::function<void(Player& player)>& change = {});
    static void prepare(Player& player); // What makes that player of a grown one.

    // Each has failed the test when it answers false.
    [[nodiscard]] bool visit(const Stop& stop); // From the city, until it stands.
    [[nodiscard]] bool approach(const Stop& stop); // All but the last step, for who wants to time that one.
    [[nodiscard]] bool take(const Step& step); // As soon as it can be done; does not wait for what follows.
    [[nodiscard]] bool take(const Steps& steps); // Each is followed by a rest.
    [[nodiscard]] bool goHome(); // From wherever to the city, by the screens' own ways out.

    void rest(); // Until no answer is waited for, and buttons take taps again.
    bool isHome() const; // In the city, with nothing above it that takes a touch.
    [[nodiscard]] bool answerMessage(); // By the last button of the message box; false without one.

    // For the steps.
    using Journey::app;
    using Journey::fightToEnd;
    using Journey::isAtLogin;
    using Journey::isOpen;
    using Journey::kNow;
    using Journey::Outcome;
    using Journey::server;
    using Journey::text;
    using Journey::write;

protected:
    using Journey::Journey;

private:
    void leaveTopmost();
};

// Steps that tables share.
namespace steps {
extern const Tour::Step unfoldMenu;
extern const Tour::Step logOut;
extern const Tour::Step tapMiddle;
extern const Tour::Step fillSeats; // On the formation screen.
extern const Tour::Step agreeIfAsked;
extern const Tour::Step untilFighting;
extern const Tour::Step win, lose; // The battle under way, until its result is sent.
Tour::Step pause(double seconds);
Tour::Step until(const char* panel); // Is open.
Tour::Step show(const char* panel); // By its class, without a touch.
Tour::Step raise(std::string_view event, const char* json = "null");
Tour::Step walkTo(int building);
Tour::Step tapBuilding(int building); // Where nobody stands before it.
Tour::Step tapItem(const char* id); // In the bag.
Tour::Step tapTab(const char* panel, int index);
Tour::Step tapActivity(const char* kind);
Tour::Step type(const char* typed, int field = 0); // In place of what the field holds.
}
