# Reads logs of test programs. With -v only=failures it shows what failed, in full; with -v only=sum it sums up, and
# fails when anything did, or when no test ran.

function Show(text) {
    if (only == "failures")
        printf "%s", text
}

function Begin() { block = ""; failedHere = 0; finished = 0 }

FNR == 1 { Begin() }

# Everything between two tests belongs to the one that follows, or to the end of the program.
/\[ RUN      \]/ { block = "" }
{ block = block $0 "\n" }

/\[       OK \] .* \([0-9]+ ms\)/ { ++passed; block = "" }
/\[  SKIPPED \] .* \([0-9]+ ms\)/ { ++skipped; Show(block); block = "" }
/\[  FAILED  \] .* \([0-9]+ ms\)/ { ++failed; ++failedHere; Show(block "\n"); block = "" }
/\[VALID_(ERROR|WARNING)/ { ++failed; Show(FILENAME ": the headset was spoken to wrongly: " $0 "\n") }
/\[==========\] .* ran\. / { finished = 1 }

# Crashes, time-outs, leaks, and programs that left before their last test.
/^exit code [0-9]+$/ {
    code = $3
    if (!finished || (code != 0 && failedHere == 0) || code > 1) {
        ++failed
        name = FILENAME
        sub(/\.log$/, "", name)
        sub(/.*\//, "", name)
        Show(block name " " (code == 124 || code == 137 ? "took too long." : "did not end well.") "\n\n")
    }
}

END {
    if (only == "failures")
        exit
    printf "%d passed, %d failed%s\n", passed, failed, skipped ? ", " skipped " skipped" : ""
    exit failed || !passed
}
