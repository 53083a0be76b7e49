// For a store that has to know which of very many tables have changed, without reading them all.
#pragma once

class Table;

// Hears of every write to any table of its thread, and of each table's end, for as long as it lives.
class TableWatch {
  public:
    TableWatch() : next_(first_) { first_ = this; }
    TableWatch(const TableWatch&) = delete;
    TableWatch& operator=(const TableWatch&) = delete;
    virtual ~TableWatch() {
        TableWatch** one = &first_;
        while (*one != this) one = &(*one)->next_;
        *one = next_;
    }

  protected:
    virtual void onWrite(const Table& table) = 0; // just before it
    virtual void onEnd(const Table& table) = 0;

  private:
    friend class Table;
    static void tell(void (TableWatch::*news)(const Table&), const Table& table) {
        for (TableWatch* one = first_; one; one = one->next_) (one->*news)(table);
    }

    static inline constinit thread_local TableWatch* first_ = nullptr;
    TableWatch* next_;
};
