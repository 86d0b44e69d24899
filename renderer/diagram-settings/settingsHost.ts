import type {
  FramedEntities,
  TransformedEntities,
} from "../diagram/entities/selectionTransforms.ts";
import type { FreeDrawingInfo } from "../diagram/paths/freeDrawing.ts";
import type { ChangeMode, DiagramBlock, LabelRefMap, PropertyGroup } from "../diagram/types.ts";
import type { DiagramMenuGroup } from "../editor-view/editor/MathEditor.tsx";

/** The view of the diagram whose settings these are. */
export interface DiagramSettingsHost {
  /** Gets the diagram as it is then, which may be newer than what the settings show. */
  edit(
    change: (diagram: DiagramBlock, labels: LabelRefMap) => DiagramBlock,
    mode?: ChangeMode & { readonly selectedIds?: readonly string[] | undefined },
  ): void;
  /** Turns or skews what is selected as one piece. */
  transform(change: (selection: FramedEntities) => TransformedEntities, mode?: ChangeMode): void;
  /** Carries out an entry of the context menu, such as ("combine", "unite"). */
  handleMenuRequest(group: DiagramMenuGroup, value: string): void;
  addCaption(): void;
  /** The drawn diagram, for a picture of it. */
  getElement(): HTMLElement | undefined;
  /** Shows the diagram as TikZ in the export dialog, or copies it. */
  exportTikz(toClipboard: boolean): void;
  openXyMatrixDialog(shapeId: string): void;
  /** Nothing ends drawing by hand. */
  setPen(info: FreeDrawingInfo | undefined): void;
}

/** Gives everything that is selected the same values; without a group, of the entity itself. */
export type ChangeProperties = (
  group: PropertyGroup | undefined,
  values: { readonly [key: string]: unknown },
  mode?: ChangeMode,
) => void;
