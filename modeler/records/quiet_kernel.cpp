#include "modeler/records/quiet_kernel.h"

#include <Message.hxx>
#include <Message_Messenger.hxx>
#include <iostream>
#include <streambuf>
#include <thread>

namespace {

/// Takes the place of a stream's buffer. What other threads of the host write goes on to it.
class Filter : public std::streambuf {
 public:
  void PutBefore(std::ostream& stream) {
    m_owner = std::this_thread::get_id();
    m_state = stream.rdstate();
    m_host = stream.rdbuf();  // known before other threads write through here
    stream.rdbuf(this);
  }
  void TakeOff(std::ostream& stream) const {
    stream.rdbuf(m_host);  // which forgets what had failed
    if (!(m_state & stream.exceptions())) stream.clear(m_state);
  }

 protected:
  int_type overflow(int_type c) override {
    if (IsOwn() || traits_type::eq_int_type(c, traits_type::eof())) return traits_type::not_eof(c);
    return m_host->sputc(traits_type::to_char_type(c));
  }
  std::streamsize xsputn(const char* text, std::streamsize count) override {
    return IsOwn() ? count : m_host->sputn(text, count);
  }
  int sync() override { return IsOwn() ? 0 : m_host->pubsync(); }

 private:
  bool IsOwn() const { return std::this_thread::get_id() == m_owner; }

  std::streambuf* m_host = nullptr;
  std::thread::id m_owner;
  std::ios_base::iostate m_state = std::ios_base::goodbit;
};

/// What the outermost of nested calls has put aside.
struct Aside {
  int depth = 0;
  Message_SequenceOfPrinters printers;
  Filter output, errors;
};
Aside& PutAside() {
  static Aside aside;
  return aside;
}

}  // namespace

QuietKernel::QuietKernel() {
  Aside& aside = PutAside();
  if (aside.depth++) return;
  aside.printers.Append(Message::DefaultMessenger()->ChangePrinters());
  aside.output.PutBefore(std::cout);
  aside.errors.PutBefore(std::cerr);
}

QuietKernel::~QuietKernel() {
  Aside& aside = PutAside();
  if (--aside.depth) return;
  aside.output.TakeOff(std::cout);
  aside.errors.TakeOff(std::cerr);
  Message::DefaultMessenger()->ChangePrinters().Prepend(aside.printers);
}
