import type { ReactElement, ReactNode } from "react";
import { flushSync } from "react-dom";
import { type ChangedLines, findChangedLines } from "../../model/records/changedParts.ts";
import type { CursorRoute, EditorModel, LineModel } from "../../model/records/types.ts";
import { listBullets } from "../../model/styles/listBullets.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { paintNearWindow } from "../lazy/paintNearWindow.ts";
import { guessRows, WaitingLines } from "../lazy/WaitingLines.tsx";
import type { EditAreaProps } from "../types.ts";
import { EditArea, type LinePlace } from "./EditArea.tsx";
import { isSameLineInfo } from "./EditLineBase.tsx";
import { regroup, type StableGroup } from "./stableGroups.ts";

interface DrawnLine {
  readonly isFirst: boolean;
  readonly place: LinePlace;
  readonly selected: CursorRoute | undefined;
  readonly extendedSelected: CursorRoute | undefined;
  readonly element: ReactNode;
}

interface IncrementalEditAreaProps extends EditAreaProps {
  /** The page was there before, and the window may stand anywhere in it. */
  readonly isRebuilt?: boolean | undefined;
}

interface LineRange {
  readonly start: number;
  /** Behind the last of them. */
  readonly end: number;
}

const everyLine: LineRange = { start: 0, end: Number.POSITIVE_INFINITY };

interface IncrementalEditAreaState {
  /** How many lines at the end aren't drawn yet. */
  readonly waiting: number;
}

type ParentElement = ReactElement<{ readonly children: readonly ReactNode[] }>;

/** Of lines: the size at which layout is cheapest. Groups stand in sections of as many, so that a line
 * more moves few elements. A section may grow: a split would build hundreds of lines anew. */
const groupSize = 20;

/** More than a window shows; drawn in less time than a key may wait. */
const linesAtOnce = 48;

/** The last few lines come with those before them: in part of a group nothing would ask for them. */
const withoutRest = (waiting: number): number => (waiting < linesAtOnce ? 0 : waiting);

/**
 * The area of a whole document, which can hold thousands of lines while nearly every change touches
 * one. A line whose record, place and selection are the same keeps its element, and so do the groups
 * and sections of such lines: the view framework passes over them. The groups are layout islands as
 * well, so that one line's change is laid out by itself.
 *
 * A document shows its first lines at once, and the others follow from the top: the text that somebody
 * reads never moves. Those around the caret and the ends of a selection are always there.
 */
export class IncrementalEditArea extends EditArea<
  IncrementalEditAreaProps,
  IncrementalEditAreaState
> {
  override state: IncrementalEditAreaState = {
    waiting: this.props.isRebuilt ? 0 : Number.POSITIVE_INFINITY,
  };
  private drawnProps: EditAreaProps | null = null;
  private drawnContext: unknown;
  private drawnLines = new WeakMap<LineModel, DrawnLine>();
  private drawnParents = new Map<string | null, ParentElement>();
  private places: readonly LinePlace[] = [];
  private groups: readonly StableGroup[] = [];
  private sections: readonly StableGroup[] = [];

  static getDerivedStateFromProps(
    { data, extendedSelected, selected }: IncrementalEditAreaProps,
    { waiting }: IncrementalEditAreaState,
  ): IncrementalEditAreaState | null {
    if (waiting === 0) return null;
    const lastUsed = Math.max(selected?.lineIndex ?? 0, extendedSelected?.lineIndex ?? 0);
    const most = withoutRest(data.lines.length - lastUsed - linesAtOnce);
    return waiting > most ? { waiting: most } : null;
  }

  override shouldComponentUpdate(
    next: IncrementalEditAreaProps,
    nextState: IncrementalEditAreaState,
  ): boolean {
    return nextState !== this.state || super.shouldComponentUpdate(next, nextState);
  }

  override componentDidUpdate(
    _previous: IncrementalEditAreaProps,
    { waiting }: IncrementalEditAreaState,
  ): void {
    if (waiting !== this.state.waiting) this.getMtFuncs().notifyLinesDrawn();
  }

  protected override getBaseClassname(): string | undefined {
    return this.state.waiting > 0 ? "growing" : undefined;
  }

  private readonly drawNext = (): void =>
    batchedUpdates.in(() =>
      this.setState(({ waiting }) => ({ waiting: withoutRest(waiting - linesAtOnce) })),
    );

  /** All lines are there when it returns. */
  drawAll(): void {
    if (this.state.waiting > 0) flushSync(() => this.setState({ waiting: 0 }));
  }

  protected override renderLines(): ReactNode {
    const { context, drawnContext, drawnProps, props } = this;
    this.drawnProps = props;
    this.drawnContext = context;
    const isSameElsewhere =
      drawnProps && drawnContext === context && isSameAround(props, drawnProps);
    if (!isSameElsewhere) this.drawnLines = new WeakMap();
    const change = findChangedLines(props.data.lines, drawnProps?.data.lines ?? []);
    const touched = this.followLines(drawnProps?.data, change);
    if (!isSameElsewhere) return this.drawSections([everyLine]);
    const { end, formerEnd } = change;
    const formerlySelected = findSelected(drawnProps).map((index) =>
      index < formerEnd ? index : index + end - formerEnd,
    );
    const selected = [...findSelected(props), ...formerlySelected].map((index) => ({
      start: index,
      end: index + 1,
    }));
    return this.drawSections([touched, ...selected]);
  }

  /** Brings places and groups in line with the record, from the first line that changed to the last;
   * returns which lines may look different. */
  private followLines(former: EditorModel | undefined, change: ChangedLines): LineRange {
    const { lines, pageSettings } = this.props.data;
    const { end, formerEnd, start } = change;
    const removed = former?.lines.slice(start, formerEnd) ?? [];
    const added = lines.slice(start, end);
    const isSameStyle = pageSettings === former?.pageSettings;
    if (isSameStyle && hasSamePlaces(removed, added)) return { start, end };

    const formerIds = removed.map(({ id }) => id);
    this.movableBlocks?.keepLines(added, formerIds);
    this.regroupLines(change);
    // A heading counts all those before it.
    const isCounted = [...removed, ...added].some(({ style }) => style?.listType === "section");
    if (!isSameStyle || isCounted || added.length === lines.length) {
      this.places = this.resolvePlaces();
      return everyLine;
    }
    const list = findListAround(lines, { start, end });
    // Space depends on the lines on either side, whose numbers stay.
    const around = {
      start: Math.max(0, list.start - 1),
      end: Math.min(lines.length, list.end + 1),
    };
    const places = this.resolvePlaces(around.start, around.end);
    for (const index of [list.start - 1, list.end]) {
      const place = places[index - around.start];
      const known = this.places[index < start ? index : index + formerEnd - end];
      if (place && known) places[index - around.start] = { ...place, lineInfo: known.lineInfo };
    }
    const rest = this.places.slice(around.end + formerEnd - end);
    this.places = this.places.slice(0, around.start).concat(places, rest);
    return around;
  }

  private regroupLines({ end, formerEnd, start }: ChangedLines): void {
    const { groups } = this;
    // The last one that begins before the changed lines takes what is new.
    let [first, firstLine] = [0, 0];
    for (; first < groups.length - 1; first++) {
      const size = groups[first]?.items.length ?? 0;
      if (firstLine + size >= start) break;
      firstLine += size;
    }
    let [last, lastLine] = [first, firstLine];
    do lastLine += groups[last++]?.items.length ?? 0;
    while (last < groups.length && lastLine < formerEnd);
    const lines = this.props.data.lines.slice(firstLine, lastLine + end - formerEnd);
    const ids = lines.map(({ id }) => id);
    const regrouped = regroup(ids, groups.slice(first, last), groupSize);
    this.groups = groups.slice(0, first).concat(regrouped, groups.slice(last));
    const keys = this.groups.map(({ key }) => key);
    this.sections = regroup(keys, this.sections, groupSize, Number.POSITIVE_INFINITY);
  }

  private drawSections(touched: readonly LineRange[]): ReactNode {
    const known = this.drawnParents;
    this.drawnParents = new Map();
    const keep = (element: ParentElement): ParentElement => {
      const before = known.get(element.key);
      const isSame = before === element || (before && hasSameChildren(before, element));
      const kept = isSame ? before : element;
      this.drawnParents.set(element.key, kept);
      return kept;
    };
    const { lines } = this.props.data;
    const firstWaiting = lines.length - this.state.waiting;
    let end = 0;
    let drawnEnd = lines.length;
    const ends: number[] = [];
    const groups = this.groups.map(({ items, key }) => {
      const first = end;
      end += items.length;
      ends.push(end);
      if (first >= firstWaiting) {
        drawnEnd = Math.min(drawnEnd, first);
        return null;
      }
      const before = known.get(key);
      if (before && !touched.some((range) => range.start < end && range.end > first)) {
        return keep(before);
      }
      return keep(
        <LineGroup key={key}>{items.map((_, index) => this.drawLine(first + index))}</LineGroup>,
      );
    });
    let next = 0;
    const sections = this.sections.map(({ items, key }) => {
      const first = ends[next - 1] ?? 0;
      const inner = items.map(() => groups[next++]);
      if (!inner[0]) return null;
      const lineCount = Math.min(ends[next - 1] ?? 0, drawnEnd) - first;
      return keep(
        <LineGroup key={key} data-lines={lineCount}>
          {inner}
        </LineGroup>,
      );
    });
    if (drawnEnd === lines.length) return sections;
    return [
      ...sections,
      <WaitingLines
        key="waiting"
        rowsBefore={guessRows(lines.slice(0, drawnEnd))}
        rows={guessRows(lines.slice(drawnEnd))}
        drawNext={this.drawNext}
      />,
    ];
  }

  private drawLine(index: number): ReactNode {
    const { data, extendedSelected, selected } = this.props;
    const line = data.lines[index] as LineModel;
    const next = {
      isFirst: index === 0,
      place: this.places[index] as LinePlace,
      selected: selected?.lineIndex === index ? selected : undefined,
      extendedSelected: extendedSelected?.lineIndex === index ? extendedSelected : undefined,
    };
    const drawn = this.drawnLines.get(line);
    if (drawn && isDrawnAlike(drawn, next)) return drawn.element;
    const element = this.renderLine(index, next.place);
    this.drawnLines.set(line, { ...next, element });
    return element;
  }
}

interface LineGroupProps {
  readonly "data-lines"?: number;
  readonly children: readonly ReactNode[];
}

const LineGroup = (props: LineGroupProps): ReactNode => (
  <line-group ref={paintNearWindow} {...props} />
);

/** What reaches every line. */
function isSameAround(a: EditAreaProps, b: EditAreaProps): boolean {
  return (
    a.fontSizeRatio === b.fontSizeRatio &&
    a.pageSection === b.pageSection &&
    a.firstLinePrefix === b.firstLinePrefix &&
    a.dgTextInfo === b.dgTextInfo &&
    a.allowTag === b.allowTag
  );
}

/** Numbers and spacing come from the styles of the lines, not from what stands in them. */
const hasSamePlaces = (removed: readonly LineModel[], added: readonly LineModel[]): boolean =>
  removed.length === added.length &&
  removed.every(({ id, style }, index) => id === added[index]?.id && style === added[index].style);

const findSelected = ({ extendedSelected, selected }: EditAreaProps): number[] =>
  [selected, extendedSelected].flatMap((route) => (route ? [route.lineIndex] : []));

/** Adds the items on either side: what changes among them can change the numbers of all. */
function findListAround(lines: readonly LineModel[], { end, start }: LineRange): LineRange {
  const isItem = (line: LineModel | undefined) =>
    listBullets.isBulletListType(line?.style?.listType);
  let [first, last] = [start, end];
  while (isItem(lines[first - 1])) first--;
  while (isItem(lines[last])) last++;
  return { start: first, end: last };
}

function isDrawnAlike(a: Omit<DrawnLine, "element">, b: Omit<DrawnLine, "element">): boolean {
  return (
    a.isFirst === b.isFirst &&
    a.selected === b.selected &&
    a.extendedSelected === b.extendedSelected &&
    (a.place === b.place ||
      (a.place.spaceResolved === b.place.spaceResolved &&
        isSameLineInfo(a.place.lineInfo, b.place.lineInfo)))
  );
}

function hasSameChildren(a: ParentElement, b: ParentElement): boolean {
  const [children, others] = [a.props.children, b.props.children];
  return (
    children.length === others.length && children.every((child, index) => child === others[index])
  );
}
