#pragma once

#include "platform/value/Value.h"

// What the shared kinds point at. Only the value type and the codecs look in here.

struct TextBody {
    uint32_t count;
    uint32_t size; // Bytes.
    uint32_t hash;
    char* data() { return reinterpret_cast<char*>(this + 1); }
    std::string_view view() const { return { reinterpret_cast<const char*>(this + 1), size }; }

    static TextBody* make(std::string_view text, uint32_t hash);
};

struct ListBody {
    uint32_t count = 1;
    std::vector<Value> items;
    ContainerWalk<Value>* walks = nullptr;
};

struct RecordBody {
    uint32_t count = 1;
    std::vector<RecordField> fields; // In order of insertion.
    // Field index + 1 by hash, open addressing. Made by the first search in a record that isn't small.
    mutable std::vector<uint32_t> buckets;
    ContainerWalk<RecordField>* walks = nullptr;

    const RecordField* find(std::string_view key, uint32_t hash) const;
    void append(Value key, uint32_t hash, Value value); // The key must be new.
    void indexFields() const;
};

uint32_t hashText(std::string_view text);

// For codecs: builds containers without looking each key up twice.
class ValueAccess {
public:
    static uint32_t textHash(const Value& text) { return text.m_data.text->hash; }
    static Value text(TextBody* adopted)
    {
        Value value;
        value.m_kind = Value::Kind::Text;
        value.m_data.text = adopted;
        return value;
    }
    // Tells shared bodies apart, and how many values hold one. Only for text, bytes, list, record and handle.
    static const void* identity(const Value& value) { return value.m_data.count; }
    static uint32_t holders(const Value& value) { return *value.m_data.count; }
    // The key is a text value; an earlier field of the same key is overwritten in its place.
    static void setField(RecordBody& record, const Value& key, Value value);
};
