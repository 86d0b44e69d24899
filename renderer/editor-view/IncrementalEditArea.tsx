import type { ReactElement, ReactNode } from "react";
import { EditArea, type LinePlace } from "./EditArea.tsx";
import { paintNearWindow } from "./paintNearWindow.ts";
import type { EditAreaProps } from "./types.ts";

type UpdateInfo = "all" | "lines";

interface DrawnLine {
  readonly place: LinePlace;
  readonly element: ReactNode;
  group: DrawnGroup;
}

interface DrawnGroup {
  readonly key: string;
  first: number;
  count: number;
  element: ReactElement | null;
}

/** A group is split when it has grown to twice the size at which layout is cheapest. */
const groupSize = 20;

/**
 * The area of a whole document, which can hold thousands of lines while nearly every change touches
 * one. It keeps the elements that it drew: after a typed letter or a moved caret only the lines
 * concerned get new ones, and the view framework passes over all others in groups. The groups are
 * layout islands as well, so that one line's change is laid out by itself.
 */
export class IncrementalEditArea extends EditArea {
  private drawnProps: EditAreaProps | null = null;
  private drawnContext: unknown;
  private drawn: DrawnLine[] = [];
  private groups: DrawnGroup[] = [];
  private nextGroupKey = 0;

  protected override renderLines(): ReactNode {
    const { drawnContext, drawnProps, props } = this;
    const isLocal =
      drawnProps && drawnContext === this.context && getUpdateInfo(props, drawnProps) === "lines";
    if (isLocal) this.redrawTouchedLines(drawnProps);
    else this.redrawAll();
    this.drawnProps = props;
    this.drawnContext = this.context;
    return this.groups.map((group) => group.element);
  }

  private redrawTouchedLines(drawnProps: EditAreaProps): void {
    const touched = new Set(
      [drawnProps, this.props].flatMap(({ extendedSelected, selected }) => [
        selected?.lineIndex,
        extendedSelected?.lineIndex,
      ]),
    );
    for (const index of touched) {
      const line = index === undefined ? undefined : this.drawn[index];
      if (!line || index === undefined) continue;
      this.drawn[index] = { ...line, element: this.renderLine(index, line.place) };
      line.group.element = null;
    }
    this.drawGroups();
  }

  private redrawAll(): void {
    const previousGroups = new Map<string, string>();
    for (const [index, line] of (this.drawnProps?.data.lines ?? []).entries()) {
      const group = this.drawn[index]?.group;
      if (group) previousGroups.set(line.id, group.key);
    }
    const places = this.resolvePlaces();
    const used = new Set<string>();
    this.drawn = [];
    this.groups = [];
    for (const [index, line] of this.props.data.lines.entries()) {
      const group = this.pickGroup(previousGroups.get(line.id), used, index);
      group.count += 1;
      const place = places[index] as LinePlace;
      this.drawn.push({ place, group, element: this.renderLine(index, place) });
    }
    this.drawGroups();
  }

  /** A line stays in its group, or its view would be built anew; new lines join the one before. */
  private pickGroup(previousKey: string | undefined, used: Set<string>, index: number): DrawnGroup {
    const current = this.groups.at(-1);
    const opensItsGroup = previousKey !== undefined && !used.has(previousKey);
    const room = this.drawnProps ? 2 * groupSize : groupSize;
    if (current && !opensItsGroup && current.count < room) return current;
    const key = opensItsGroup ? previousKey : `group-${this.nextGroupKey++}`;
    const group: DrawnGroup = { key, first: index, count: 0, element: null };
    used.add(key);
    this.groups.push(group);
    return group;
  }

  private drawGroups(): void {
    for (const group of this.groups) {
      if (group.element) continue;
      const lines = this.drawn.slice(group.first, group.first + group.count);
      group.element = (
        <line-group key={group.key} ref={paintNearWindow}>
          {lines.map((line) => line.element)}
        </line-group>
      );
    }
  }
}

/** Whether only the lines at the ends of the old and the new selection can look different. */
function getUpdateInfo(next: EditAreaProps, current: EditAreaProps): UpdateInfo {
  const isSameElsewhere =
    next.fontSizeRatio === current.fontSizeRatio &&
    next.pageSection === current.pageSection &&
    next.firstLinePrefix === current.firstLinePrefix &&
    next.dgTextInfo === current.dgTextInfo &&
    next.allowTag === current.allowTag;
  if (!isSameElsewhere) return "all";
  if (next.data === current.data) return "lines";
  const index = next.selected?.lineIndex;
  if (!next.isOneLineChanged || index === undefined || index !== current.selected?.lineIndex)
    return "all";
  const before = current.data.lines[index];
  const after = next.data.lines[index];
  const isThatLine =
    next.data.lines.length === current.data.lines.length &&
    before !== after &&
    before?.id === after?.id &&
    before?.style === after?.style;
  return isThatLine ? "lines" : "all";
}
