#pragma once

#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <functional>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace framework {

struct FormDataRow {
  std::string fieldName;
  std::string data;
};

struct FormDataFile : FormDataRow {
  std::string fileName;
  std::string mimeType;
};

// A multipart form. A concrete one derives from FormOf<itself>, declares its parts as public members and
// describes them:
//   struct PictureForm : FormOf<PictureForm> { FormDataFile image; };
//   BOOST_DESCRIBE_STRUCT(PictureForm, (), (image))
class FormData {
 public:
  FormData();
  virtual ~FormData() = default;

  // The body for the header "Content-Type: multipart/form-data; boundary=" + boundary; none without a part.
  // Throws std::invalid_argument for a file without data.
  std::optional<std::string> ToByte() const;
  // The data of the parts by the names of their members, in their order.
  std::vector<std::pair<std::string, std::string>> ToDictionary() const;

  std::string boundary;

 protected:
  using Visitor = std::function<void(const char* member, const FormDataRow& row, const FormDataFile* file)>;
  virtual void ForEachPart(const Visitor& visit) const = 0;
};

template <class Form>
class FormOf : public FormData {
  void ForEachPart(const Visitor& visit) const override {
    const Form& form = static_cast<const Form&>(*this);
    boost::mp11::mp_for_each<boost::describe::describe_members<Form, boost::describe::mod_public>>(
        [&](auto member) {
          const auto& part = form.*member.pointer;
          using Part = std::remove_cvref_t<decltype(part)>;
          if constexpr (std::is_same_v<Part, FormDataFile>) {
            visit(member.name, part, &part);
          } else if constexpr (std::is_same_v<Part, FormDataRow>) {
            visit(member.name, part, nullptr);
          }
        });
  }
};

}  // namespace framework
