#include <algorithm>
#include <cctype>
#include <charconv>
#include <fstream>
#include <iterator>
#include <string>
#include <unordered_map>
#include <vector>

#include "fr/udf/graph.h"

// GML files are nested lists of keys, each followed by its value: a word, a text in quotes, or a
// list in brackets. Much in a graph says nothing about nodes and edges, such as where to draw
// them, and is passed over.

namespace GTL {
inline namespace fr {

namespace {

/// Thrown at the line that makes no sense.
struct GmlError {
  int line;
};

struct Token {
  enum Kind { word, text, open, close, end } kind;
  std::string value;
  int line;
};

std::vector<Token> TokensOf(const std::string& file) {
  std::vector<Token> tokens;
  int line = 1;
  std::size_t place = 0;
  const auto takeUntil = [&](const char* marks) {
    const std::size_t start = place;
    place = std::min(file.find_first_of(marks, start), file.size());
    return file.substr(start, place - start);
  };
  while (place < file.size()) {
    const char c = file[place];
    const int start = line;
    if (c == '#') {  // a comment, up to the end of its line
      takeUntil("\n");
    } else if (c == '"') {
      ++place;
      const std::string text = takeUntil("\"");
      if (place++ == file.size()) throw GmlError{start};
      line += static_cast<int>(std::count(text.begin(), text.end(), '\n'));
      tokens.push_back({Token::text, text, start});
    } else if (c == '[' || c == ']') {
      ++place;
      tokens.push_back({c == '[' ? Token::open : Token::close, {}, start});
    } else if (std::isspace(static_cast<unsigned char>(c))) {
      ++place;
      line += c == '\n';
    } else {
      tokens.push_back({Token::word, takeUntil(" \t\r\n\f\v[]\"#"), start});
    }
  }
  tokens.push_back({Token::end, {}, line});
  return tokens;
}

/// A node's number in the file, or the two that an edge joins.
struct Element {
  std::vector<long> numbers;
  int line;
};

class GmlReader {
 public:
  explicit GmlReader(const std::string& file) : m_tokens(TokensOf(file)) {}

  void Read() {
    int graphs = 0;
    const int last = ForEachKey(Token::end, [&](const std::string& key) {
      if (key != "graph") return SkipValue();
      ++graphs;
      ReadGraph();
    });
    if (graphs != 1) throw GmlError{last};
  }

  bool isDirected = false;
  std::vector<Element> nodes, edges;

 private:
  const Token& Take(Token::Kind kind) {
    const Token& token = m_tokens[m_next];
    if (token.kind != kind) throw GmlError{token.line};
    if (kind != Token::end) ++m_next;
    return token;
  }

  /// `read` takes the value. Returns the line of the list's end.
  template <class Read>
  int ForEachKey(Token::Kind end, const Read& read) {
    while (m_tokens[m_next].kind == Token::word) read(Take(Token::word).value);
    return Take(end).line;
  }

  void SkipValue() {
    int depth = 0;
    do {
      const Token& token = m_tokens[m_next++];
      depth += (token.kind == Token::open) - (token.kind == Token::close);
      if (token.kind == Token::end || depth < 0) throw GmlError{token.line};
    } while (depth > 0);
  }

  long TakeNumber() {
    const Token& token = Take(Token::word);
    const char* const end = token.value.data() + token.value.size();
    long number = 0;
    const auto [last, error] = std::from_chars(token.value.data(), end, number);
    if (error != std::errc() || last != end) throw GmlError{token.line};
    return number;
  }

  void ReadGraph() {
    Take(Token::open);
    ForEachKey(Token::close, [&](const std::string& key) {
      if (key == "directed") {
        isDirected = TakeNumber() != 0;
      } else if (key == "node") {
        nodes.push_back(ReadElement({"id"}));
      } else if (key == "edge") {
        edges.push_back(ReadElement({"source", "target"}));
      } else {
        SkipValue();
      }
    });
  }

  /// The numbers under these keys, each of which must be there once.
  Element ReadElement(const std::vector<std::string>& keys) {
    Element element{std::vector<long>(keys.size()), Take(Token::open).line};
    std::vector<int> found(keys.size());
    const int last = ForEachKey(Token::close, [&](const std::string& key) {
      const auto i = static_cast<std::size_t>(std::find(keys.begin(), keys.end(), key) - keys.begin());
      if (i == keys.size()) return SkipValue();
      element.numbers[i] = TakeNumber();
      ++found[i];
    });
    if (std::count(found.begin(), found.end(), 1) != static_cast<long>(keys.size())) throw GmlError{last};
    return element;
  }

  std::vector<Token> m_tokens;
  std::size_t m_next = 0;
};

/// Every node has a number of its own, and edges join nodes that there are.
void Check(const GmlReader& file) {
  std::unordered_map<long, int> times;
  for (const Element& n : file.nodes)
    if (times[n.numbers[0]]++) throw GmlError{n.line};
  for (const Element& e : file.edges)
    if (!times.count(e.numbers[0]) || !times.count(e.numbers[1])) throw GmlError{e.line};
}

}  // namespace

int graph::load(const char* path, int* badLine) {
  if (badLine) *badLine = 0;
  std::ifstream stream(path ? path : "");
  if (!stream) return 0;
  const std::string text{std::istreambuf_iterator<char>(stream), std::istreambuf_iterator<char>()};
  try {
    GmlReader file(text);
    file.Read();
    Check(file);
    m_directed = file.isDirected;
    std::unordered_map<long, node> nodes;
    for (const Element& n : file.nodes) nodes[n.numbers[0]] = new_node();
    for (const Element& e : file.edges) new_edge(nodes[e.numbers[0]], nodes[e.numbers[1]]);
    return 1;
  } catch (const GmlError& error) {
    if (badLine) *badLine = error.line;
    return 0;
  }
}

}  // namespace fr
}  // namespace GTL
