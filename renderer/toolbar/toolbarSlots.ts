import type { ReactElement } from "react";
import type { ToolbarRenderRequest, ToolbarSlot } from "../editor-view/types.ts";

type Slots = Readonly<Partial<Record<ToolbarSlot, ReactElement>>>;

export interface ShownSlot {
  readonly key: ToolbarSlot;
  readonly component: ReactElement;
}

/**
 * What the parts of the editor have put into its toolbar. Line and selection settings stay. A table
 * and a diagram only ask to be shown, never to be taken away, so each goes with the first request
 * that tells of another place: the table with line settings that come without it, the diagram with
 * any other slot.
 */
export class ToolbarSlots {
  private slots: Slots = {};
  private isTableNew = false;

  /** True when the toolbar has to show something else now. */
  request(request: ToolbarRenderRequest): boolean {
    const previous = this.slots;
    const { [request.key]: known, ...others } = previous;
    if (request.type === "remove") {
      if (known) this.slots = others;
      return known !== undefined;
    }
    const { key, component } = request;
    const { DiagramSettings: _diagram, TableSettings: table, ...lasting } = previous;
    // The table settings come right before the line settings of the same caret.
    const keepsTable = key === "SelectionSettings" || (key === "LineSettings" && this.isTableNew);
    this.isTableNew = key === "TableSettings";
    const next: Slots = {
      ...lasting,
      ...(keepsTable && table && { TableSettings: table }),
      [key]: component,
    };
    const isSame =
      Object.keys(next).length === Object.keys(previous).length &&
      Object.entries(next).every(([name, element]) => previous[name as ToolbarSlot] === element);
    if (!isSame) this.slots = next;
    return !isSame;
  }

  /** From left to right. */
  getShown(mathOptionOnly: boolean): readonly ShownSlot[] {
    return this.getKeys(mathOptionOnly).flatMap((key) => {
      const component = this.slots[key];
      return component ? [{ key, component }] : [];
    });
  }

  private getKeys(mathOptionOnly: boolean): readonly ToolbarSlot[] {
    if (this.slots.TableSettings) return ["LineSettings", "TableSettings", "SelectionSettings"];
    if (this.slots.DiagramSettings) return ["DiagramSettings"];
    return mathOptionOnly ? ["SelectionSettings"] : ["LineSettings", "SelectionSettings"];
  }
}
