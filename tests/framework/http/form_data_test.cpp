#include "framework/http/form_data.h"

#include <gmock/gmock.h>

namespace {

using namespace framework;

struct NoteForm : FormOf<NoteForm> {
  FormDataFile image;
  int unrelated = 1;
  FormDataRow title;
};
BOOST_DESCRIBE_STRUCT(NoteForm, (), (image, unrelated, title))

struct EmptyForm : FormOf<EmptyForm> {};
BOOST_DESCRIBE_STRUCT(EmptyForm, (), ())

TEST(FormData, WritesItsPartsInOrder) {
  NoteForm form;
  EXPECT_THAT(form.boundary, testing::MatchesRegex("[0-9A-Za-z]{40}"));
  EXPECT_NE(form.boundary, NoteForm().boundary);
  form.boundary = "B";
  form.image = {{"image", std::string("\0\r\n", 3)}, "a.jpg", "image/jpeg"};
  form.title = {"title", "朝"};
  EXPECT_EQ(form.ToByte(),
            "\r\n--B\r\n"
            "Content-Disposition: form-data; name=\"image\"; filename=\"a.jpg\"\r\n"
            "Content-Type: image/jpeg\r\n\r\n" +
                std::string("\0\r\n", 3) +
                "\r\n--B\r\n"
                "Content-Disposition: form-data; name=\"title\"\r\n\r\n朝"
                "\r\n--B--\r\n");
  EXPECT_THAT(form.ToDictionary(),
              testing::ElementsAre(testing::Pair("image", form.image.data), testing::Pair("title", "朝")));
  EXPECT_EQ(EmptyForm().ToByte(), std::nullopt);
}

TEST(FormData, FileNamesCannotEndTheirHeader) {
  NoteForm form;
  EXPECT_THROW(form.ToByte(), std::invalid_argument);
  form.image = {{"image", "x"}, "a\"\r\nX: b.jpg", ""};
  EXPECT_THAT(*form.ToByte(), testing::HasSubstr("filename=\"a%22%0D%0AX: b.jpg\"\r\n"
                                                 "Content-Type: application/octet-stream\r\n"));
  form.image.fileName = "";
  EXPECT_THAT(*form.ToByte(), testing::HasSubstr("filename=\"file.dat\""));
}

}  // namespace
