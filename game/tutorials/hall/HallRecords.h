#pragma once

/// What is kept of a visit to the training hall, whatever it was played with.
namespace HallRecords {

/// They have won the first battle or any mission, and need no lesson before another.
bool IsExperienced();
/// The hall is done: the first mission opens, and so does the range. Once more changes nothing.
void Finish();

}  // namespace HallRecords
