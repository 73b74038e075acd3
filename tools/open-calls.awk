# Reads the sources of the game and fails when a remote call that is open to anyone is missing in the last column of
# the table in game/README.md, or when that names one that isn't open any more.

BEGIN {
    FS = "|"
    while ((getline < "game/README.md") > 0) {
        if (/^#/)
            isThere = /^## Who may do what to whom/
        if (!isThere || !/^\|.*`/)
            continue
        # `Door::Open`, `Close`: what has no class of its own is of the one before.
        count = split($(NF - 1), names, "`")
        for (i = 2; i <= count; i += 2) {
            name = names[i] ~ /::/ ? names[i] : class "::" names[i]
            isListed[name] = 1
            class = name
            sub(/::.*/, "", class)
        }
    }
}

/\.Remote\(/ { call = "" }
/\.Remote\(/, /;/ { call = call $0 }

/;/ && call != "" {
    if (call ~ /Anyone/) {
        split(call, parts, "\"")
        file = FILENAME
        gsub(/.*\/|\..*/, "", file)
        entry = file "::" parts[2]
        if (entry in isListed) {
            isOpen[entry] = 1
        } else {
            print FILENAME " opens the call " parts[2] " to anyone. Ask there who has sent it, and add `" entry \
                  "` to the table \"Who may do what to whom\" in game/README.md."
            failed = 1
        }
    }
    call = ""
}

END {
    for (entry in isListed)
        if (!(entry in isOpen)) {
            print "game/README.md says that `" entry "` is open to anyone, and it isn't. Take it out there."
            failed = 1
        }
    exit failed
}
