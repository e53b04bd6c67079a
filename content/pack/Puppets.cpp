/*
 * Combines a rig's JSON with a look into skeleton records, and writes these with their drawings as
 * one package. PuppetBuilder makes one skeleton: joints first, then the plates that hang on them,
 * then the check of the look's choices, then the motions, which get the names and indices gathered
 * before. Drawings are kept in the package's m_cuts, so that puppets built one after the other
 * share them. Once the puppets are added, write() packs the drawings on a single page. Faults are
 * put to the rig or to the look, depending on which of them holds the wrong word.
 */
#include "pack/Puppets.h"

#include "pack/Atlas.h"
#include "pack/Motion.h"
#include "pack/Texts.h"
#include "platform/display/ImageFile.h"
#include "platform/value/Digest.h"

namespace fs = std::filesystem;

// Builds one skeleton.
class PuppetBuilder {
public:
    // Keeps references to its arguments, so a builder must not outlive the call that it is made
    // in.
    PuppetBuilder(PuppetPackage& package, const Source& rig, const PuppetLook& look, const Source& lookSource)
        : m_package(package)
        , m_rig(rig)
        , m_rigJson(rig.json())
        , m_look(look)
        , m_lookSource(lookSource)
    {
    }

    // The order matters: readPlates() looks up joints and may add some, checkChoices() reads the
    // marks that plates leave and completes the list of plates, and readActs() passes the finished
    // members on to readMotion().
    Value build()
    {
        readJoints();
        readPlates();
        checkChoices();
        return Value::record(
            { { "id", m_look.id }, { "joints", m_joints }, { "plates", m_plates }, { "acts", readActs() } });
    }

private:
    struct Joint {
        double wide = 1, tall = 1; // Of its pictures, and of the distances of what hangs on it.
    };

    int jointIndex(std::string_view id) const
    {
        const auto found = m_members.joints.find(id);
        return found == m_members.joints.end() ? -1 : found->second;
    }

    // "chest": ["hips", 0, -12, turn]; a lantern's joint is "plumb" and hangs down whatever the hand does.
    void readJoints()
    {
        // Done before the joints are added, since addJoint() looks into m_plumb for the turn.
        for (const Value& name : m_rigJson["plumb"].items())
            if (m_rigJson["joints"].has(name))
                m_plumb.insert(name.toText());
            else
                m_rig.fail(name.textView(), "there is no joint of this name");
        // A parent is looked up among the joints added so far, so it has to be written above its
        // children. Whoever walks the finished list can rely on that too.
        for (const auto& [key, place] : m_rigJson["joints"].entries())
            addJoint(key.toText(), place.at(0).toText(), place.at(1).toNumber(0), place.at(2).toNumber(0),
                place.at(3).toNumber(0));
        // This comes before plates on no joint get theirs, so a look can't shape those.
        for (const auto& [key, shape] : m_look.shape.entries())
            if (jointIndex(key.textView()) < 0)
                m_lookSource.fail(key.textView(), "the rig has no joint of this name");
    }

    // Adds one entry each to m_joints, m_shapes, m_turns and the parents, which share their
    // indices, and returns the new index. An empty "on" makes a root.
    int addJoint(const String& id, const String& on, double x, double y, double turn)
    {
        const int parent = on.empty() ? -1 : jointIndex(on);
        if (!on.empty() && parent < 0)
            m_rig.fail(on, "no joint of this name stands above \"" + id + "\"");
        const Value shape = m_look.shape[id];
        // The stretch of the direct parent alone. A joint has its own values, 1 if none are given,
        // and doesn't pass its parent's on to its children.
        const Joint base = parent < 0 ? Joint() : m_shapes[parent];
        // The look's size goes on roots, because their children get it through the transform above
        // them.
        const double size = parent < 0 ? m_look.size : 1;
        turn += shape["turn"].toNumber(0);
        // Takes back what the joints above add: below a parent turned by 0.3 in all, a plumb joint
        // of turn 0 rests at -0.3, and its sum in m_turns is 0 again.
        if (m_plumb.contains(id))
            turn -= parent < 0 ? 0 : m_turns[parent];
        // The look's shift is added before the parent's stretch: x 10 with a shift of 2 under a
        // parent 1.5 wide rests at 18.
        m_joints.push(Value::record({ { "id", id }, { "on", parent },
            { "rest",
                transform({ .x = (x + shape["x"].toNumber(0)) * base.wide,
                    .y = (y + shape["y"].toNumber(0)) * base.tall,
                    .turn = turn,
                    .wide = size,
                    .tall = size }) } }));
        m_shapes.push_back({ shape["wide"].toNumber(1), shape["tall"].toNumber(1) });
        m_turns.push_back(turn + (parent < 0 ? 0 : m_turns[parent]));
        m_members.parents.push_back(parent);
        if (m_plumb.contains(id))
            m_members.plumb.insert(static_cast<int>(m_shapes.size()) - 1);
        return m_members.joints[id] = static_cast<int>(m_shapes.size()) - 1;
    }

    // "hair": {"on": "head", "picture": "hair/*", "at": [0, 0], "scale": 1, "mix": "add"}; a plate on no
    // joint gets one of its own name.
    void readPlates()
    {
        // Plates keep the order of the rig, which is also the order in which shoot() paints them,
        // later ones on top.
        for (const auto& [key, plate] : m_rigJson["plates"].entries()) {
            const String id = key.toText();
            const auto picture = choose(plate["picture"].toText());
            // A figure without this part simply lacks the plate. Its id still gets into allPlates
            // later on.
            if (!picture)
                continue;
            const bool isAlone = plate["on"].isNone();
            const Value at = plate["at"];
            const int joint = isAlone ? addJoint(id, {}, at.at(0).toNumber(0), at.at(1).toNumber(0), 0)
                                      : jointIndex(plate["on"].textView());
            // fail() must not return here, because addPlate() uses the joint as an index.
            if (joint < 0)
                m_rig.fail(plate["on"].textView(), "no joint of this name for \"" + id + "\"");
            // A lone plate's place went into its joint already; given here again it would count
            // twice.
            addPlate(id, plate, *picture, joint, isAlone ? Value() : at);
        }
    }

    // The drawing's path without its extension; none when the figure has no such part.
    std::optional<String> choose(const String& pattern)
    {
        const size_t star = pattern.find('*');
        if (star == String::npos)
            return pattern;
        const String part = pattern.substr(0, pattern.find('/'));
        // The look's choice goes before the rig's. Empty text and "none" both mean that the part
        // is left out.
        const String choice = (m_look.parts.has(part) ? m_look.parts : m_rigJson["parts"])[part].toText();
        if (choice.empty() || choice == "none")
            return std::nullopt;
        // emplace() leaves an entry that is there alone, so a mark set by an earlier plate isn't
        // lost.
        m_choices.emplace(part, std::pair(choice, false));
        return pattern.substr(0, star) + choice + pattern.substr(star + 1);
    }

    void addPlate(const String& id, const Value& plate, const String& picture, int joint, const Value& at)
    {
        const std::vector<String> faces = facesOf(picture);
        // A choice need not have a drawing for each plate of its part, so with "*" the plate is
        // dropped and checkChoices() complains if no plate found one. A fixed name has to exist.
        if (faces.empty()) {
            if (plate["picture"].textView().find('*') == std::string_view::npos)
                m_rig.fail(picture, "there is no such drawing");
            return;
        }
        if (const auto choice = m_choices.find(picture.substr(0, picture.find('/')));
            choice != m_choices.end())
            choice->second.second = true;

        // Makes the name of a cut depend on the colours, so that two puppets can have the same
        // drawing in different colours within one package.
        const String tag
            = m_look.colours.empty() ? "" : "~" + sha256(writeColours(m_look.colours)).substr(0, 8);
        const Joint& shape = m_shapes[joint];
        const double scale = plate["scale"].toNumber(1);
        Value faceRecords = Value::list();
        std::vector<String> names;
        for (const String& face : faces) {
            const String file = picture + (face.empty() ? "" : "." + face) + ".svg";
            const String cut = file.substr(0, file.size() - 4) + tag;
            // A new key gives an empty picture; one that isn't empty was drawn for an earlier
            // plate or puppet and is used again.
            auto& drawn = m_package.m_cuts[cut];
            if (drawn.isEmpty())
                drawn = m_package.m_workshop.draw(m_look.pictures / file, m_look.colours, m_look.density);
            const double x = drawn.corner.x * scale * shape.wide, y = drawn.corner.y * scale * shape.tall;
            // Places the trimmed picture and turns its pixels into units. At x 10 with a corner at
            // -4, a scale of 1 and a joint 1.5 wide, it lies at 15 - 6 = 9; at density 2 its
            // pixels are scaled by 0.75.
            faceRecords.push(Value::record({ { "cut", cut },
                { "put",
                    transform({ .x = at.at(0).toNumber(0) * shape.wide + x,
                        .y = at.at(1).toNumber(0) * shape.tall + y,
                        .wide = scale * shape.wide / drawn.density,
                        .tall = scale * shape.tall / drawn.density }) } }));
            // Pushed together with faceRecords, so a name's index is the number of its face.
            names.push_back(face);
        }
        Value record = Value::record({ { "id", id }, { "on", joint }, { "faces", faceRecords } });
        // A face below 0 shows nothing until a motion chooses another.
        if (plate["hidden"].toBool())
            record.set("face", -1);
        if (!plate["mix"].isNone())
            record.set("mix", plate["mix"]);
        m_plates.push(record);
        m_members.plates[id] = std::move(names);
        m_members.hidden[id] = plate["hidden"].toBool();
    }

    static String writeColours(const Colours& colours)
    {
        String text;
        for (const auto& [token, colour] : colours)
            text += token + colour + ";";
        return text;
    }

    // "" for hair/short.svg, then "wet" for hair/short.wet.svg.
    std::vector<String> facesOf(const String& picture)
    {
        const fs::path path(picture);
        // Not stem(), because the picture comes without its extension and a dot in it belongs to
        // the name.
        const String stem = path.filename().string();
        std::vector<String> faces;
        for (const fs::path& file : m_package.m_workshop.list(m_look.pictures / path.parent_path())) {
            const String name = file.stem().string();
            if (file.extension() != ".svg" || !name.starts_with(stem))
                continue;
            // The plain drawing becomes face 0 wherever it stands in the listing. Others need a
            // dot after the stem, so "shorter.svg" is no face of "short".
            if (name == stem)
                faces.insert(faces.begin(), "");
            else if (name[stem.size()] == '.')
                faces.push_back(name.substr(stem.size() + 1));
        }
        return faces;
    }

    // Needs the marks that addPlate() sets, so it can't run before readPlates() is done.
    void checkChoices()
    {
        for (const auto& [part, choice] : m_choices)
            if (!choice.second)
                m_lookSource.fail(
                    choice.first, "no drawing of \"" + part + "\" is called \"" + choice.first + "\"");
        // Parts that no plate asked for. Those set to nothing or "none" are excused, as choose()
        // doesn't record them.
        for (const auto& [key, choice] : m_look.parts.entries())
            if (!choice.textView().empty() && choice.textView() != "none"
                && !m_choices.contains(key.toText()))
                m_lookSource.fail(key.textView(), "the rig has no part of this name");
        // Includes plates that this figure lacks, unlike m_members.plates.
        for (const auto& [id, plate] : m_rigJson["plates"].entries())
            m_members.allPlates.insert(id.toText());
    }

    Value readActs()
    {
        const Value acts = Value::list();
        // A copy, so that the look's acts don't get into the rig's own values.
        const Value chosen = m_rigJson["acts"].copyValues();
        for (const auto& [name, motion] : m_look.acts.entries())
            chosen.set(name, motion);
        for (const auto& [name, motion] : chosen.entries()) {
            // An act is a motion written out in place or the name of a motion's file. Empty text
            // does neither, which lets a look switch off an act of the rig.
            if (motion.isRecord()) {
                acts.push(readMotion(m_rig, motion, name.toText(), m_members));
            } else if (!motion.textView().empty()) {
                const fs::path file = m_look.motions / (motion.toText() + ".json");
                // The look is blamed if it names the act, otherwise the rig.
                if (!m_package.m_workshop.has(file))
                    (m_look.acts.has(name) ? m_lookSource : m_rig)
                        .fail(motion.textView(), "there is no such motion");
                const Source source = m_package.m_workshop.read(file);
                acts.push(readMotion(source, source.json(), name.toText(), m_members));
            }
        }
        return acts;
    }

    PuppetPackage& m_package;
    const Source& m_rig;
    const Value m_rigJson;
    const PuppetLook& m_look;
    const Source& m_lookSource;

    PuppetMembers m_members;
    std::vector<Joint> m_shapes; // Of all joints.
    std::vector<double> m_turns; // Theirs at rest, those above them included.
    std::set<String> m_plumb;
    Value m_joints = Value::list(), m_plates = Value::list();
    std::map<String, std::pair<String, bool>> m_choices; // Part to choice, and whether a drawing was found.
};

void PuppetPackage::add(const Source& rig, const PuppetLook& look, const Source& lookSource)
{
    m_puppets.push(PuppetBuilder(*this, rig, look, lookSource).build());
}

void PuppetPackage::write(const String& name)
{
    // Points into m_cuts, which must not change until the files are written. The atlas gives its
    // places in the order of this list.
    std::vector<std::pair<String, const Picture*>> pictures;
    for (const auto& [cut, picture] : m_cuts)
        pictures.emplace_back(cut, &picture);
    const Atlas atlas = packAtlas(pictures);
    if (atlas.pages.size() > 1)
        throw SourceFault("the pictures of package " + name + " don't fit on one page of 2048 x 2048 pixels");
    // A package without drawings still gets a texture, a small blank one.
    const Ref<Bitmap> page = atlas.pages.empty() ? make<Bitmap>(4, 4) : atlas.pages[0];

    const Value cuts = Value::record();
    // Each cut is x and y on the page, then width and height, in pixels.
    for (size_t i = 0; i < pictures.size(); ++i)
        cuts.set(pictures[i].first,
            Value::list({ atlas.places[i].x, atlas.places[i].y, pictures[i].second->width,
                pictures[i].second->height }));
    const fs::path folder = fs::path("assets/bone") / name;
    m_workshop.write(
        folder / "skeleton.amf3", packValue(Value::record({ { "form", 1 }, { "puppets", m_puppets } })));
    m_workshop.write(folder / "texture.png", encodePng(*page));
    m_workshop.write(folder / "texture.amf3",
        packValue(Value::record(
            { { "form", 1 }, { "w", page->width() }, { "h", page->height() }, { "cuts", cuts } })));
}
