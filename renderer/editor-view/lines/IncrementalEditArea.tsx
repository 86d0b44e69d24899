import { Fragment, type ReactElement, type ReactNode } from "react";
import type { CursorRoute, EditorModel, LineModel } from "../../model/records/types.ts";
import { paintNearWindow } from "../lazy/paintNearWindow.ts";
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

type ParentElement = ReactElement<{ readonly children: readonly ReactNode[] }>;

/** Of lines: the size at which layout is cheapest. Groups stand in sections of as many, which have no
 * element of their own and may grow: a split would build hundreds of lines anew. */
const groupSize = 20;

/**
 * The area of a whole document, which can hold thousands of lines while nearly every change touches
 * one. A line whose record, place and selection are the same keeps its element, and so do the groups
 * and sections of such lines: the view framework passes over them. The groups are layout islands as
 * well, so that one line's change is laid out by itself.
 */
export class IncrementalEditArea extends EditArea {
  private drawnProps: EditAreaProps | null = null;
  private drawnContext: unknown;
  private drawnLines = new WeakMap<LineModel, DrawnLine>();
  private drawnParents = new Map<string | null, ParentElement>();
  private places: readonly LinePlace[] = [];
  private groups: readonly StableGroup[] = [];
  private sections: readonly StableGroup[] = [];

  protected override renderLines(): ReactNode {
    const { context, drawnContext, drawnProps, props } = this;
    const { data } = props;
    this.drawnProps = props;
    this.drawnContext = context;
    const isSameElsewhere =
      drawnProps && drawnContext === context && isSameAround(props, drawnProps);
    if (!isSameElsewhere) this.drawnLines = new WeakMap();
    if (drawnProps && hasSamePlaces(data, drawnProps.data)) {
      return this.drawSections(isSameElsewhere ? drawnProps : undefined);
    }
    this.places = this.resolvePlaces();
    const lineIds = data.lines.map(({ id }) => id);
    this.groups = regroup(lineIds, this.groups, groupSize);
    const groupKeys = this.groups.map(({ key }) => key);
    this.sections = regroup(groupKeys, this.sections, groupSize, Number.POSITIVE_INFINITY);
    return this.drawSections(undefined);
  }

  /** @param previous what was drawn, if all lines stand where they did */
  private drawSections(previous: EditAreaProps | undefined): ReactNode {
    const known = this.drawnParents;
    this.drawnParents = new Map();
    const keep = (element: ParentElement): ParentElement => {
      const before = known.get(element.key);
      const kept = before && hasSameChildren(before, element) ? before : element;
      this.drawnParents.set(element.key, kept);
      return kept;
    };
    let end = 0;
    const groups = this.groups.map(({ items, key }) => {
      const first = end;
      end += items.length;
      const before = known.get(key);
      if (before && previous && !isAnyTouched(first, end, this.props, previous)) {
        return keep(before);
      }
      return keep(
        <line-group key={key} ref={paintNearWindow}>
          {items.map((_, index) => this.drawLine(first + index))}
        </line-group>,
      );
    });
    let next = 0;
    return this.sections.map(({ items, key }) =>
      keep(<Fragment key={key}>{items.map(() => groups[next++])}</Fragment>),
    );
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

/** Whether a line from `first` to before `end` has changed or has an end of a selection. */
function isAnyTouched(
  first: number,
  end: number,
  next: EditAreaProps,
  current: EditAreaProps,
): boolean {
  const ends = [next.selected, next.extendedSelected, current.selected, current.extendedSelected];
  if (ends.some((route) => route && route.lineIndex >= first && route.lineIndex < end)) return true;
  for (let index = first; index < end; index++) {
    if (next.data.lines[index] !== current.data.lines[index]) return true;
  }
  return false;
}

/** Numbers and spacing come from the styles of the lines, not from what stands in them. */
function hasSamePlaces(next: EditorModel, current: EditorModel): boolean {
  return (
    next === current ||
    (next.pageSettings === current.pageSettings &&
      next.lines.length === current.lines.length &&
      current.lines.every((line, index) => {
        const other = next.lines[index];
        return line === other || (line.id === other?.id && line.style === other.style);
      }))
  );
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
