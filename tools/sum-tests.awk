# Reads the logs of test programs, shows what failed in full, and sums up. Fails when anything did, or when no
# test ran.

function Begin() { block = ""; failedHere = 0; finished = 0 }

FNR == 1 { Begin() }

# Everything between two tests belongs to the one that follows, or to the end of the program.
/\[ RUN      \]/ { block = "" }
{ block = block $0 "\n" }

/\[       OK \] .* \([0-9]+ ms\)/ { ++passed; block = "" }
/\[  SKIPPED \] .* \([0-9]+ ms\)/ { ++skipped; printf "%s", block; block = "" }
/\[  FAILED  \] .* \([0-9]+ ms\)/ { ++failed; ++failedHere; printf "%s\n", block; block = "" }
/\[VALID_(ERROR|WARNING)/ { ++failed; print FILENAME ": the headset was spoken to wrongly: " $0 }
/\[==========\] .* ran\. / { finished = 1 }

# Crashes, time-outs, leaks, and programs that left before their last test.
/^exit code [0-9]+$/ {
    code = $3
    if (!finished || (code != 0 && failedHere == 0) || code > 1) {
        ++failed
        name = FILENAME
        sub(/\.log$/, "", name)
        sub(/.*\//, "", name)
        printf "%s%s %s\n\n", block, name, code == 124 || code == 137 ? "took too long." : "did not end well."
    }
}

END {
    printf "%d passed, %d failed%s\n", passed, failed, skipped ? ", " skipped " skipped" : ""
    exit failed || !passed
}
