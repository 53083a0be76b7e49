// The one loose value of the program: what messages, records and saved tables are made of.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

class Table;

// Nothing, a boolean, a number, a text (bytes, UTF-8 by use) or a table. Tables are shared by reference:
// copies of the value see each other's changes. Reading never fails: what is missing or of another kind is
// nothing, or the default.
class Value {
  public:
    struct Field;

    Value() = default;
    Value(std::nullptr_t) {}
    template <class B, std::enable_if_t<std::is_same_v<B, bool>, int> = 0> Value(B b) : data_(b) {}
    template <class N, std::enable_if_t<std::is_arithmetic_v<N> && !std::is_same_v<N, bool>, char> = 0>
    Value(N n) : data_(static_cast<double>(n)) {}
    Value(const char* text) : data_(std::in_place_type<std::string>, text) {}
    Value(std::string_view text) : data_(std::in_place_type<std::string>, text) {}
    Value(std::string text) : data_(std::move(text)) {}
    Value(std::shared_ptr<Table> table) {
        if (table) data_ = std::move(table);
    }

    // A table: Value::of({{"cmd", "play.hit"}, {"force", 3}}); with no fields an empty one.
    static Value of(std::initializer_list<Field> fields = {});
    // Value::list({1, 2, 3}): the keys 1, 2, 3.
    static Value list(std::initializer_list<Value> values = {});

    bool isNothing() const { return std::holds_alternative<std::monostate>(data_); }
    bool isBoolean() const { return std::holds_alternative<bool>(data_); }
    bool isNumber() const { return std::holds_alternative<double>(data_); }
    bool isText() const { return std::holds_alternative<std::string>(data_); }
    bool isTable() const { return std::holds_alternative<std::shared_ptr<Table>>(data_); }

    // False for nothing and for false, true for all else, 0 and the empty text included.
    bool truth() const;
    double number(double otherwise = 0) const {
        const double* n = std::get_if<double>(&data_);
        return n ? *n : otherwise;
    }
    // The number cut to a whole one and held within the range of int; `otherwise` when it is none or not a
    // number.
    int whole(int otherwise = 0) const;
    // Empty when it is no text.
    const std::string& text() const {
        const std::string* t = std::get_if<std::string>(&data_);
        return t ? *t : noText;
    }
    std::string text(std::string_view otherwise) const;
    // None when it is no table.
    Table* table() const {
        const auto* t = std::get_if<std::shared_ptr<Table>>(&data_);
        return t ? t->get() : nullptr;
    }
    const std::shared_ptr<Table>& shared() const;

    // An entry of the table; nothing when there is none or this is no table.
    const Value& operator[](std::string_view key) const;
    const Value& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    const Value& operator[](int key) const;
    // Puts an entry into the table, which all copies of this value share; nothing takes it out. Only for a
    // table.
    void set(Value key, Value value) const;
    // Appends to the list of the table.
    void add(Value value) const;
    // The length of the table's list; 0 when this is no table.
    int size() const;

    // Equal by kind and content; tables only when they are the same one. `same` compares their content too,
    // and would never end on tables that lead to themselves.
    bool operator==(const Value& other) const { return data_ == other.data_; }
    bool same(const Value& other) const;
    // The value with copies of all tables in it; two places that shared a table share its copy.
    Value clone() const;
    // Adds every table that this value leads to, save what lies behind those that are there already.
    void reach(std::set<const Table*>& tables) const;
    // Empties them all. Tables that lead to themselves are freed only so.
    void dissolve() const;

  private:
    friend class Table;
    static const std::string noText;

    std::variant<std::monostate, bool, double, std::string, std::shared_ptr<Table>> data_;
};

struct Value::Field {
    Value key, value;
};

// A map from values to values that keeps the order in which its entries were made. The entries at 1, 2, 3 ...
// up to the first missing key are its list. Nothing is neither a key nor a value; 1 and "1" are two keys.
class Table : public std::enable_shared_from_this<Table> {
  public:
    Table() = default;
    ~Table();

    const Value& get(const Value& key) const;
    const Value& get(std::string_view key) const;
    const Value& get(int key) const;
    void set(Value key, Value value);
    // The same for a text as the key, for readers in a hurry.
    void put(std::string_view key, Value&& value);
    // Appends to the list.
    void add(Value value);

    const std::vector<Value>& list() const { return list_; }
    // All entries outside the list.
    const std::vector<Value::Field>& fields() const { return fields_; }
    bool empty() const { return list_.empty() && fields_.empty(); }
    void clear();

  private:
    template <class Key> size_t find(const Key& key) const;
    bool replace(size_t at, Value& value);
    Value::Field& append();
    void enter();
    void erase(size_t at);
    void index(size_t at) const;
    void cutList(size_t length);
    void growList();

    std::vector<Value> list_;
    std::vector<Value::Field> fields_;
    // Finds the fields of a large table by their keys' hashes: places from 1, in a ring whose size is a power
    // of 2.
    mutable std::vector<uint32_t> index_;
};
