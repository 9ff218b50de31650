#include <gtest/gtest.h>

#include <Message.hxx>
#include <Message_Messenger.hxx>

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  Message::DefaultMessenger()->ChangePrinters().Clear();
  return RUN_ALL_TESTS();
}
