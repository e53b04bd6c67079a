#pragma once

#include "platform/display/Texture.h"
#include "platform/skeleton/SkeletonData.h"

// What all skeletons of one kind share: the package's description with its pictures found. Never changes.
class SkeletonModel final : public Object {
public:
    struct Face {
        Ref<Texture> texture; // Null where there is none, or another skeleton.
        Ref<SkeletonModel> inner;
        Matrix put;
    };

    SkeletonModel(Ref<SkeletonData> data, int puppet, std::vector<Face> faces)
        : m_data(std::move(data))
        , m_puppet(m_data->puppets()[puppet])
        , m_faces(std::move(faces))
    {
    }
    SkeletonModel(Ref<SkeletonData> data, int puppet, std::vector<Face> faces, std::vector<Puppet::Act> acts)
        : SkeletonModel(std::move(data), puppet, std::move(faces))
    {
        m_borrowedActs = std::move(acts);
        m_acts = &m_borrowedActs;
    }
    static const Ref<SkeletonModel>& empty(); // Without joints, pictures and actions.

    const Puppet& puppet() const { return m_puppet; }
    const std::vector<Face>& faces() const { return m_faces; } // Of all plates, as in the puppet.
    const std::vector<Puppet::Act>& acts() const { return *m_acts; }
    const Puppet::Act* act(std::string_view name) const; // Null for an unknown one.

private:
    Ref<SkeletonData> m_data;
    const Puppet& m_puppet;
    std::vector<Face> m_faces;
    std::vector<Puppet::Act> m_borrowedActs;
    const std::vector<Puppet::Act>* m_acts = &m_puppet.acts;
};
