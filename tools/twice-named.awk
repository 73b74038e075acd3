# Reads sources and fails when two of them define a type of the same name for all to see. No compiler or linker
# has to notice that: the program would use parts of one for the other.

FNR == 1 { depth = 0 }

/^namespace .*\{$/ { ++depth }
/^\}  \/\/ namespace/ { --depth }

depth == 0 && /^(class|struct|enum class|enum) [A-Za-z_0-9]+( final)?( :.*| \{.*)$/ {
    name = $2 == "class" ? $3 : $2
    if (name in place) {
        printf "%s is defined in %s and in %s. Rename one of them.\n", name, place[name], FILENAME
        failed = 1
    }
    place[name] = FILENAME
}

END { exit failed }
