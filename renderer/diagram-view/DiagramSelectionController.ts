/*
 * Turns presses on a diagram's entities into selections and reports them through
 * onSelectedChanged. Nothing is stored here apart from the view: each method reads the selection
 * from the view's current props, so a change takes effect once the owner has passed it back down.
 * A press is first mapped to a selectable id, which then replaces, extends or shrinks the list of
 * selected ids.
 */
import { findSelectableId } from "../diagram/diagramSelection.ts";
import {
  type RemoteDiagramSelection,
  SelectionCarrier,
} from "../diagram/entities/SelectionCarrier.ts";
import type { DiagramBlock, SubSelection } from "../diagram/types.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import type { ControlSelectedInfo, CursorRoute } from "../model/records/types.ts";

/** The view of the diagram. The selection itself is part of the document's. */
interface SelectionHost {
  readonly props: {
    readonly data: DiagramBlock;
    readonly selected?: CursorRoute | undefined;
    readonly onSelectedChanged: (route: Partial<CursorRoute>) => void;
  };
  readonly state: { readonly data?: DiagramBlock | undefined };
}

const pointSelections: readonly (string | undefined)[] = [
  "line-point",
  "plot",
  "complex-shape-control",
];

/** Changes what is selected in a diagram. */
export class DiagramSelectionController {
  private readonly view: SelectionHost;

  constructor(view: SelectionHost) {
    this.view = view;
  }

  /** As it is shown: during a drag not yet the document's. */
  getCacheableData = (): DiagramBlock => this.view.state.data ?? this.view.props.data;

  createCarrier = (
    remoteSelections: readonly RemoteDiagramSelection[],
    diagram: DiagramBlock,
  ): SelectionCarrier => new SelectionCarrier(diagram, this.view.props.selected, remoteSelections);

  selectDiagram(): void {
    const { selected } = this.view.props;
    // Already selected as a whole, with no entity and no key, so there is nothing to report.
    if (selected?.controlled && !selected.controlSelectedInfo && selected.key === undefined) return;
    this.view.props.onSelectedChanged({ controlled: true });
  }

  /** What a press on an entity selects. */
  select(pressedId: string, { shiftKey = false }: { readonly shiftKey?: boolean } = {}): void {
    const id = findSelectableId(this.getCacheableData(), pressedId);
    const info = this.getInfo();
    const ids = info?.selectedIds ?? [];
    if (!info) {
      this.selectGroup([id]);
      return;
    }
    if (ids.includes(id)) {
      const { type } = (info.subSelection ?? {}) as Partial<SubSelection>;
      // Pressing the entity again leaves its point or plot and selects the entity itself, since
      // selectGroup sends no sub-selection.
      if (pointSelections.includes(type)) this.selectGroup([id]);
      else if (shiftKey) this.selectGroup(ids.filter((other) => other !== id));
      return;
    }
    // The marks of crossings are never selected together with other things.
    const { isDiagramIntersectionId } = idGenerator;
    const isSameKind = ids.every(isDiagramIntersectionId) === isDiagramIntersectionId(id);
    // With a and b selected, Shift on c gives a, b, c. An empty list needs its own test: every is
    // true for it, which would let only marks of crossings in.
    const goesOn = shiftKey && (isSameKind || ids.length === 0);
    this.selectGroup(goesOn ? [...ids, id] : [id]);
  }

  selectGroup(selectedIds: readonly string[]): void {
    this.view.props.onSelectedChanged({ controlled: true, controlSelectedInfo: { selectedIds } });
  }

  setSubSelection(subSelection: SubSelection | undefined): void {
    // The selected ids stay; undefined clears just the sub-selection.
    const controlSelectedInfo = { ...this.getInfo(), subSelection };
    this.view.props.onSelectedChanged({ controlled: true, controlSelectedInfo });
  }

  private getInfo(): ControlSelectedInfo | undefined {
    const { selected } = this.view.props;
    return selected?.controlled ? selected.controlSelectedInfo : undefined;
  }
}
