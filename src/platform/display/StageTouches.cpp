/*
 * Gathers touches and mouse moves between passes and tells them to the nodes in groups.
 * pushTouch() fills m_queue and deliverTouches() drains it: update() turns inputs into changes of
 * the open touches, and deliver() raises the events for them. Handlers run in the middle of this
 * and may stop or interrupt the stage, so loops work on copies and check the flags again.
 */
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/display/Stage.h"

namespace {

// How far below the stage touches end that were open when the tree stopped.
constexpr double kBreakOffDistance = 1000;

}

void Stage::pushTouch(int id, TouchPhase phase, Point global)
{
    if (!m_isRunning || phase == TouchPhase::Stationary)
        return;
    // A fast mouse moves many times between two passes; the last place tells it all.
    const bool isMove = phase == TouchPhase::Moved || phase == TouchPhase::Hover;
    // Merging looks at the last entry alone, so the order among fingers stays: three moves of one
    // finger in a row become one entry at the third place.
    if (isMove && !m_queue.empty() && m_queue.back().id == id && m_queue.back().phase == phase)
        m_queue.back().global = global;
    else
        m_queue.push_back({ id, phase, global });
}

Touch* Stage::openTouch(int id) const
{
    for (const Ref<Touch>& touch : m_touches)
        if (touch->id == id)
            return touch.get();
    return nullptr;
}

void Stage::deliverTouches()
{
    // The flag is cleared before the loop, which would otherwise stop on it at once.
    if (std::exchange(m_isInterrupted, false) || m_awaitsFirstPass)
        breakOffTouches();
    // What handlers push goes into the fresh queue and waits for the next call.
    const auto queue = std::exchange(m_queue, {});
    for (size_t next = 0; next < queue.size() && m_isRunning && !m_isInterrupted;) {
        // Fingers that changed together are told together, each with one change.
        std::vector<TouchChange> changes;
        // Began 1, Began 2, Moved 1 make two groups: both presses, then the move. With no changes
        // yet update() takes any input, so each round gets on.
        while (next < queue.size() && update(queue[next], changes))
            ++next;
        deliver(changes);
    }
}

// False when the input has to wait until the changes so far are delivered.
bool Stage::update(const QueuedTouch& input, std::vector<TouchChange>& changes)
{
    // A change points to the shared Touch: a second input of that finger would overwrite the first
    // before it is told.
    for (const TouchChange& change : changes)
        if (change.touch->id == input.id)
            return false;

    Ref<Touch> touch = openTouch(input.id);
    const bool isDown = touch && touch->phase != TouchPhase::Hover;
    if (input.phase == TouchPhase::Began && isDown) { // Its end was lost.
        // The made-up end is told at once, so earlier changes have to go out first.
        if (!changes.empty())
            return false;
        touch->previousGlobal = touch->global;
        touch->phase = TouchPhase::Ended;
        deliver({ { touch, {} } });
        touch = nullptr;
    }
    const bool isAimed = input.phase == TouchPhase::Began || (input.phase == TouchPhase::Hover && !isDown);
    if (!isAimed && !isDown)
        return true; // A move or an end of what never began here.

    if (!touch) {
        touch = make<Touch>();
        touch->id = input.id;
        // Set ahead of the copy below, so that a new touch does not seem to jump from 0, 0.
        touch->global = input.global;
        m_touches.push_back(touch);
    }
    touch->previousGlobal = touch->global;
    touch->global = input.global;
    touch->phase = isDown && input.phase == TouchPhase::Hover ? TouchPhase::Moved : input.phase;
    touch->timeMs = Clock::sinceStart();
    std::vector<Ref<Node>> left;
    if (isAimed) {
        const Ref<Node> target = hit(input.global);
        if (touch->target != target) {
            left = std::exchange(touch->m_chain, {});
            touch->target = target;
        }
        touch->m_chain.clear();
        for (Node* node = target.get(); node; node = node->parent())
            touch->m_chain.emplace_back(node);
    }
    changes.push_back({ std::move(touch), std::move(left) });
    return true;
}

void Stage::deliver(const std::vector<TouchChange>& changes)
{
    const auto touches = m_touches;
    // Shared by all changes: a node under two fingers is called once.
    std::vector<const Node*> visited;
    const auto tell = [&](Touch& touch, const std::vector<Ref<Node>>& chain) {
        TouchEvent event(touches);
        event.target = touch.target;
        for (const Ref<Node>& node : chain) {
            if (event.isStopped())
                return;
            if (node->m_stage != this
                || std::find(visited.begin(), visited.end(), node.get()) != visited.end())
                continue;
            visited.push_back(node.get());
            guarded("touch", [&] { node->callListeners(event); });
        }
    };
    for (const auto& [touch, left] : changes) {
        // A copy, as a handler that breaks off touches clears the chain while it is walked.
        tell(*touch, std::vector(touch->m_chain));
        tell(*touch, left);
    }
    // Until they change again, fingers count as resting. What has ended lets go of the nodes, as a node may
    // hold it.
    for (const auto& [touch, left] : changes) {
        if (touch->phase == TouchPhase::Ended) {
            std::erase(m_touches, touch);
            touch->target = nullptr;
            touch->m_chain.clear();
        } else if (touch->phase != TouchPhase::Hover) {
            touch->phase = TouchPhase::Stationary;
        }
    }
}

void Stage::breakOffTouches()
{
    std::erase_if(m_touches, [](const Ref<Touch>& touch) { return touch->phase == TouchPhase::Hover; });
    // With a height of 960 touches move to 1960 and then end there, so the end itself shows no
    // movement.
    moveAll(TouchPhase::Moved, m_stageHeight + kBreakOffDistance);
    moveAll(TouchPhase::Ended, m_stageHeight + kBreakOffDistance);
}

void Stage::interruptTouches()
{
    // deliverTouches() finishes the present group, then leaves its loop on this flag.
    m_isInterrupted = true;
    m_queue.clear();
}

void Stage::moveAll(TouchPhase phase, double y)
{
    std::vector<TouchChange> changes;
    for (const Ref<Touch>& touch : m_touches) {
        touch->isBrokenOff = true;
        touch->previousGlobal = touch->global;
        touch->global.y = y;
        touch->phase = phase;
        touch->timeMs = Clock::sinceStart();
        changes.push_back({ touch, {} });
    }
    if (!changes.empty())
        deliver(changes);
}
