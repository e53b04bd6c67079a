#pragma once

#include "standin/Player.h"

// The player's mails, for all features that write some.
struct Letter {
    String title = {}, sender = {}, text = {};
    Value gifts = Value::record(); // Counts by id.
    double ageHours = 0;
};

void sendMail(Player& player, const Letter& letter);
int newMails(const Player& player); // Unread or unclaimed.
