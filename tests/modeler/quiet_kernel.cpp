#include "modeler/records/quiet_kernel.h"

#include <gtest/gtest.h>

#include <Message.hxx>
#include <Message_Messenger.hxx>
#include <Message_PrinterOStream.hxx>
#include <iostream>
#include <sstream>
#include <thread>

TEST(QuietKernel, KeepsWhatOpenCascadeSaysFromTheHost) {
  std::ostringstream output;
  std::streambuf* const screen = std::cout.rdbuf(output.rdbuf());
  const Handle(Message_Messenger)& messenger = Message::DefaultMessenger();
  const Handle(Message_PrinterOStream) printer = new Message_PrinterOStream;
  printer->SetToColorize(false);
  messenger->AddPrinter(printer);
  {
    const QuietKernel quiet, inner;
    std::cout << "kernel" << std::endl;
    messenger->Send("kernel");
    std::thread([] { std::cout << "host "; }).join();
  }
  messenger->Send("heard");
  std::cout.rdbuf(screen);
  messenger->RemovePrinter(printer);
  EXPECT_EQ(output.str(), "host heard\n");
}
