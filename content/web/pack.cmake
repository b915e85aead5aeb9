# cmake -DPAGE=privacy.pl -DTO=FOLDER -P pack.cmake: writes the help page that opens there and in that language.
cmake_minimum_required(VERSION 3.25)
file(READ ${CMAKE_CURRENT_LIST_DIR}/help.html html)
string(REGEX MATCH "^(.+)\\.(.+)$" page ${PAGE})
string(REPLACE "<html lang=\"en\">" "<html lang=\"${CMAKE_MATCH_2}\" data-section=\"${CMAKE_MATCH_1}\">" html "${html}")

string(REGEX MATCHALL "\\.\\./art/[A-Za-z0-9_/]+\\.svg" pictures "${html}")
list(REMOVE_DUPLICATES pictures)
foreach(picture ${pictures})
  file(READ ${CMAKE_CURRENT_LIST_DIR}/${picture} drawing)
  set(codes 25 23 22 27 28 29 20 0A)  # as an address writes the signs below
  foreach(sign "%" "#" "\"" "'" "(" ")" " " "\n")
    list(POP_FRONT codes code)
    string(REPLACE "${sign}" "%${code}" drawing "${drawing}")
  endforeach()
  string(REPLACE "${picture}" "data:image/svg+xml,${drawing}" html "${html}")
endforeach()
file(WRITE ${TO}/${PAGE}.html "${html}")
