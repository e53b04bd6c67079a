#pragma once

#include "platform/value/ValueBodies.h"

// Tables repeat the same keys row after row. While a record follows an earlier one that began with the same
// key, its keys need neither hashing nor a search for doubles. One of these serves one reading.
class RecordShapes {
public:
    Value& recent(const Value& firstKey)
    {
        return m_recent[ValueAccess::textHash(firstKey) % m_recent.size()];
    }

private:
    std::array<Value, 64> m_recent; // Records by their first key.
};

class RecordBuilder {
public:
    // The shape, if given, is a record with the keys that are expected.
    explicit RecordBuilder(RecordShapes& shapes, const Value& shape = {})
        : m_shapes(shapes)
        , m_record(Value::record())
        , m_fields(m_record.recordBody()->fields)
    {
        follow(shape);
    }

    // Null when nothing is expected.
    const Value* expectedKey() const
    {
        return m_fields.size() < m_expected ? &m_shape.recordBody()->fields[m_fields.size()].key : nullptr;
    }

    void add(const Value& key, Value value)
    {
        const Value* expected = expectedKey();
        if (expected && ValueAccess::identity(*expected) == ValueAccess::identity(key)) {
            if (m_fields.size() == m_fields.capacity())
                reserve();
            m_fields.push_back({ key, ValueAccess::textHash(key), std::move(value) });
            return;
        }
        m_expected = 0;
        ValueAccess::setField(*m_record.recordBody(), key, std::move(value));
        if (m_fields.size() == 1)
            follow(m_shapes.recent(key));
    }

    Value finish()
    {
        if (!m_fields.empty() && m_fields.size() != m_expected)
            m_shapes.recent(m_fields.front().key) = m_record;
        return std::move(m_record);
    }

private:
    void follow(const Value& shape)
    {
        if (!shape.isRecord())
            return;
        const auto& fields = shape.recordBody()->fields;
        if (!m_fields.empty()
            && ValueAccess::identity(fields.front().key) != ValueAccess::identity(m_fields.front().key))
            return;
        m_shape = shape;
        m_expected = fields.size();
        reserve();
    }

    // By steps, as a short record may begin like a long one.
    void reserve() { m_fields.reserve(std::min(m_expected, 4 * m_fields.size() + 16)); }

    RecordShapes& m_shapes;
    Value m_record;
    std::vector<RecordField>& m_fields;
    Value m_shape;
    size_t m_expected = 0; // Fields of the shape; 0 once the record has left it.
};
