/*
 * Supplies the panel's first layout, limits its sizes and rebuilds a layout from a stored
 * snapshot. Its functions keep no state: each returns a new value, and the caller's layout is left
 * unchanged.
 */
import { clamp } from "../model/geometry/clamp.ts";
import type { EditorModel } from "../model/records/types.ts";
import type { CasPanelLayout, StoredCasDialogSnapshot } from "./casDialogSnapshotStore.ts";
import { casFieldModels } from "./casFieldModels.ts";

const minDockSize = 280;
const maxDockSize = 900;
const minTerminalHeight = 120;
const headerBarsHeight = 72;

export const casPanelLayout = {
  createDefault: (): CasPanelLayout => ({
    pos: { x: 100, y: 100 },
    size: { x: 940, y: 620 },
    dockMode: "right",
    dockSize: 420,
    terminalVisible: false,
    assumingVisible: false,
    terminalHeight: 200,
    fieldModels: casFieldModels.createDefaults(),
  }),

  clampDockSize: (size: number): number => Math.min(maxDockSize, Math.max(minDockSize, size)),
  // Only the lower end is limited here; the dock size has an upper limit too.
  clampTerminalHeight: (height: number): number => Math.max(minTerminalHeight, height),

  /** Where the floating panel is drawn. The window may have become smaller since it was put there, and
   * at the top the header bars would cover what moves and docks it. */
  keepInWindow(
    { pos, size }: Pick<CasPanelLayout, "pos" | "size">,
    { innerWidth, innerHeight }: Pick<Window, "innerWidth" | "innerHeight"> = window,
  ): Pick<CasPanelLayout, "pos" | "size"> {
    const room = { x: innerWidth, y: innerHeight - headerBarsHeight };
    // Shrinking comes before placing, so the upper bounds below can't fall under the lower ones.
    // In a window of 800 by 600, a panel of 940 by 620 at (100, 100) becomes 800 by 528 at (0,
    // 72).
    const shown = { x: Math.min(size.x, room.x), y: Math.min(size.y, room.y) };
    return {
      pos: {
        x: clamp(pos.x, 0, room.x - shown.x),
        y: clamp(pos.y, headerBarsHeight, headerBarsHeight + room.y - shown.y),
      },
      size: shown,
    };
  },

  /** What a snapshot lacks stays as it is. */
  restore(layout: CasPanelLayout, snapshot: StoredCasDialogSnapshot): CasPanelLayout {
    // `||` lets a stored size of 0 fall back to the layout, while `??` keeps a stored `false`.
    // Field models are merged key by key: defaults first, then old texts, then whole models, and
    // the last one wins.
    return {
      pos: snapshot.pos ?? layout.pos,
      size: snapshot.size ?? layout.size,
      dockMode: snapshot.dockMode === "floating" ? "floating" : "right",
      dockSize: snapshot.dockSize || layout.dockSize,
      terminalVisible: snapshot.terminalVisible ?? layout.terminalVisible,
      assumingVisible: snapshot.assumingVisible ?? layout.assumingVisible,
      terminalHeight: snapshot.terminalHeight || layout.terminalHeight,
      fieldModels: {
        ...casFieldModels.createDefaults(),
        ...casFieldModels.fromTexts(snapshot.fields ?? {}),
        ...Object.fromEntries(Object.entries(snapshot.fieldModels ?? {}).filter(isWhole)),
      },
    };
  },
};

const isWhole = ([, model]: readonly [string, EditorModel | undefined]): boolean =>
  Array.isArray(model?.lines);
