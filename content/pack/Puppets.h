#pragma once

#include "pack/Workshop.h"

// How one figure or effect differs from the rig that it is built on.
struct PuppetLook {
    String id; // Of the skeleton.
    std::filesystem::path pictures; // Folder of the drawings that plates name.
    std::filesystem::path motions; // Folder of the motions that acts name.
    Colours colours;
    Value parts = Value::record(); // Part to choice: what "*" in a plate's picture stands for.
    Value acts = Value::record(); // On top of the rig's.
    Value shape = Value::record(); // Joint to {x, y, turn, wide, tall}.
    double size = 1;
    double density = 2;
};

// Collects skeletons and writes them as one package, assets/bone/<name>/.
class PuppetPackage {
public:
    explicit PuppetPackage(Workshop& workshop)
        : m_workshop(workshop)
    {
    }

    // The rig holds "joints", "plates" and "acts"; the look's own source is blamed for what it says.
    void add(const Source& rig, const PuppetLook& look, const Source& lookSource);
    void write(const String& name);

    const Value& puppets() const { return m_puppets; }
    const std::map<String, Picture>& cuts() const { return m_cuts; }

private:
    friend class PuppetBuilder;

    Workshop& m_workshop;
    Value m_puppets = Value::list();
    std::map<String, Picture> m_cuts;
};
