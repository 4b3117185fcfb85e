#include <fmt/format.h>
#include <google/protobuf/text_format.h>

#include "devtools/viewers/viewer.h"
#include "devtools/viewers/viewers.h"
#include "masterdata/forms/message.h"
#include "network/services/downloads.h"
#include "state/game/game.h"
#include "ui/text/localize_manager.h"

namespace devtools {

using google::protobuf::Message;

namespace {

// Shows the master tables as the server sends them: first their names, then the rows of one table.
class TableViewer : public TextViewer {
 public:
  using TextViewer::TextViewer;

 protected:
  std::vector<std::string> Names() override {
    std::vector<std::string> names;
    if (table_ != nullptr) {
      names.emplace_back("Other tables");
      for (int i = 0; i < table_->size(); ++i) names.push_back(InOneLine(table_->record(i)));
      return names;
    }
    masterdata::ForEachTable<masterdata::LiveRows>(
        [&]<class Row>(std::type_identity<Row>) { names.push_back(masterdata::TableName<Row>()); });
    return names;
  }
  int Ways() const override { return table_ != nullptr ? 1 : 0; }
  void Show(int index) override {
    if (table_ == nullptr) return OpenTable(m_Selector->names()[index]);
    if (index > 0) return m_Words->SetText(Columns(table_->record(index - 1)));
    table_ = nullptr;
    m_Words->SetText("");
    List();
  }

 private:
  void OpenTable(const std::string& table) {
    source_.Fetch(table + ".pbf",
                  framework::WhileAlive(*this,
                                        [this, table](const std::string& bytes) {
                                          table_ = std::make_unique<masterdata::TableMessage>(table);
                                          table_->Parse(bytes);
                                          m_Words->SetText(fmt::format("{}: {} rows", table, table_->size()));
                                          List();
                                        }),
                  nullptr);
  }

  static google::protobuf::TextFormat::Printer Printer() {
    google::protobuf::TextFormat::Printer printer;
    printer.SetUseUtf8StringEscaping(true);
    return printer;
  }
  static std::string InOneLine(const Message& record) {
    auto printer = Printer();
    printer.SetSingleLineMode(true);
    std::string line;
    printer.PrintToString(record, &line);
    return line;
  }
  // Lists all columns of a row, with the text that each text number stands for.
  static std::string Columns(const Message& record) {
    const auto printer = Printer();
    std::string all;
    for (int i = 0; i < record.GetDescriptor()->field_count(); ++i) {
      const auto* column = record.GetDescriptor()->field(i);
      std::string value;
      printer.PrintFieldValueToString(record, column, -1, &value);
      all += fmt::format("{}: {}", column->name(), value);
      if (column->name().ends_with("TextId") && value != "0")
        all += "  " + ui::LocalizeManager::instance()->GetServerText(std::stoi(value));
      all += "\n";
    }
    return all;
  }

  network::services::MasterDataSource source_;
  std::unique_ptr<masterdata::TableMessage> table_;  // null: the list shows the tables' names
};

}  // namespace

void AddTableViewer(state::Game& game, const field::Map& map) {
  AddViewer<TableViewer>(game, map, "TableViewer", false, FillWithWords);
}

}  // namespace devtools
