// The linear-space form of Myers' difference algorithm. Where several shortest edits exist, its
// choices decide which item counts as the new one: an old element is taken before a new one.

/** Where both sequences are equal; the ends are excluded. */
interface CommonRun {
  readonly oldFrom: number;
  readonly newFrom: number;
  readonly length: number;
}

type IndexEqual = (oldIndex: number, newIndex: number) => boolean;

/** For each element of the new sequence the old index that it had, or -1. */
export function lcsDiff(oldLength: number, newLength: number, equal: IndexEqual): number[] {
  const matches = new Array<number>(newLength).fill(-1);
  const report = ({ oldFrom, newFrom, length }: CommonRun) => {
    for (let index = 0; index < length; index += 1) matches[newFrom + index] = oldFrom + index;
  };
  // Mostly one place differs in a long list; what is equal before and behind it is passed once.
  const shorter = Math.min(oldLength, newLength);
  let start = 0;
  while (start < shorter && equal(start, start)) start += 1;
  let end = 0;
  while (end < shorter - start && equal(oldLength - end - 1, newLength - end - 1)) end += 1;
  report({ oldFrom: 0, newFrom: 0, length: start });
  scan(start, oldLength - end, start, newLength - end, equal, report);
  report({ oldFrom: oldLength - end, newFrom: newLength - end, length: end });
  return matches;
}

function scan(
  oldFrom: number,
  oldTo: number,
  newFrom: number,
  newTo: number,
  equal: IndexEqual,
  report: (run: CommonRun) => void,
): void {
  if (oldFrom === oldTo || newFrom === newTo) return;
  const { distance, ...snake } = findMiddleSnake(oldFrom, oldTo, newFrom, newTo, equal);
  if (distance > 1) {
    scan(oldFrom, snake.oldFrom, newFrom, snake.newFrom, equal, report);
    report(snake);
    const oldEnd = snake.oldFrom + snake.length;
    scan(oldEnd, oldTo, snake.newFrom + snake.length, newTo, equal, report);
    return;
  }
  // One step or none lies before the snake, and all before that is equal.
  const before = Math.min(snake.oldFrom - oldFrom, snake.newFrom - newFrom);
  report({ oldFrom, newFrom, length: before });
  report(snake);
}

/** The equal stretch on which the shortest ways from both ends meet, and their length together. */
function findMiddleSnake(
  oldFrom: number,
  oldTo: number,
  newFrom: number,
  newTo: number,
  equal: IndexEqual,
): CommonRun & { readonly distance: number } {
  const oldLength = oldTo - oldFrom;
  const newLength = newTo - newFrom;
  const delta = oldLength - newLength;
  const isOdd = delta % 2 !== 0;
  // How far into the old range the ways from its start and from its end have come, by diagonal;
  // `middle` is the one they begin on.
  const middle = Math.ceil((oldLength + newLength) / 2) + 1;
  const forward = new Int32Array(2 * middle + 1);
  const backward = new Int32Array(2 * middle + 1);
  for (let round = 0; ; round += 1) {
    for (let diagonal = -round; diagonal <= round; diagonal += 2) {
      const below = forward[middle + diagonal - 1] as number;
      const above = forward[middle + diagonal + 1] as number;
      const start =
        diagonal === -round || (diagonal !== round && below < above) ? above : below + 1;
      let end = start;
      while (
        end < oldLength &&
        end - diagonal < newLength &&
        equal(oldFrom + end, newFrom + end - diagonal)
      ) {
        end += 1;
      }
      forward[middle + diagonal] = end;
      const other = diagonal - delta;
      if (
        isOdd &&
        Math.abs(other) < round &&
        end >= oldLength - (backward[middle + other] as number)
      ) {
        return {
          oldFrom: oldFrom + start,
          newFrom: newFrom + start - diagonal,
          length: end - start,
          distance: 2 * round - 1,
        };
      }
    }
    for (let diagonal = -round; diagonal <= round; diagonal += 2) {
      const below = backward[middle + diagonal - 1] as number;
      const above = backward[middle + diagonal + 1] as number;
      const start =
        diagonal === round || (diagonal !== -round && below > above) ? below : above + 1;
      let end = start;
      while (
        end < oldLength &&
        end + diagonal < newLength &&
        equal(oldTo - end - 1, newTo - end - diagonal - 1)
      ) {
        end += 1;
      }
      backward[middle + diagonal] = end;
      const other = diagonal + delta;
      if (
        !isOdd &&
        Math.abs(other) <= round &&
        (forward[middle + other] as number) >= oldLength - end
      ) {
        return {
          oldFrom: oldTo - end,
          newFrom: newTo - end - diagonal,
          length: end - start,
          distance: 2 * round,
        };
      }
    }
  }
}
