import type { DragEvent } from "react";
import { scheduler } from "../../../model/environment/scheduler.ts";
import type { TreeNodeRef } from "../../../model/records/storeTypes.ts";
import type { DirectoryRef } from "../../../workspace/treeNodeOps.ts";

/** A drag from the tree, as the rows show it. */
export interface DragDisplay {
  /** The directory that would take the drop, null for the top level; nothing where none would. */
  readonly target?: string | null;
}

interface TreeDragOwner {
  onDisplay(display: DragDisplay | undefined): void;
  /** The pointer rests over a directory. */
  onRest(directoryId: string): void;
  onDrop(directoryId: string | null): void;
}

const restMs = 700;

/**
 * Dragging the selection onto a directory. Each place of the tree stands for one directory, so a
 * directory that refuses a drop never leaves it to the one around it.
 */
export class TreeDrag {
  private readonly owner: TreeDragOwner;
  /** Where the dragged nodes may not go; set while a drag runs. */
  private blackListNodes: readonly DirectoryRef[] | undefined;
  private over: string | null | undefined;
  private readonly rest = scheduler.createLaterRunObject("latest", restMs);

  constructor(owner: TreeDragOwner) {
    this.owner = owner;
  }

  start(event: DragEvent, nodes: readonly TreeNodeRef[], blackListNodes: readonly DirectoryRef[]) {
    this.blackListNodes = blackListNodes;
    event.dataTransfer.effectAllowed = "move";
    // A type of its own: a text field would insert a text.
    event.dataTransfer.setData("application/x-tolvane-nodes", "");
    if (nodes.length > 1) showCount(event, nodes.length);
    // The browser takes its picture of the row after this event, and it shouldn't be faded.
    scheduler.next(() => {
      if (!this.blackListNodes) return;
      this.owner.onDisplay({});
      // The row can scroll out of the list and out of the page, and then nobody reports the end.
      window.addEventListener("pointermove", this.end, { once: true });
    });
  }

  readonly end = () => {
    window.removeEventListener("pointermove", this.end);
    if (!this.blackListNodes) return;
    this.blackListNodes = undefined;
    this.over = undefined;
    this.rest.cancel();
    this.owner.onDisplay(undefined);
  };

  /** Also answers for what comes from elsewhere: a dropped file would take the page's place. */
  handleOver(event: DragEvent, directoryId: string | null) {
    event.preventDefault();
    event.stopPropagation();
    const isAccepted = this.accepts(directoryId);
    event.dataTransfer.dropEffect = isAccepted ? "move" : "none";
    if (directoryId === this.over || !this.blackListNodes) return;
    this.over = directoryId;
    this.owner.onDisplay(isAccepted ? { target: directoryId } : {});
    if (directoryId === null) this.rest.cancel();
    else this.rest.later(() => this.owner.onRest(directoryId));
  }

  handleLeave(event: DragEvent) {
    const isInside = event.currentTarget.contains(event.relatedTarget as Node | null);
    if (isInside || !this.blackListNodes) return;
    this.over = undefined;
    this.rest.cancel();
    this.owner.onDisplay({});
  }

  handleDrop(event: DragEvent, directoryId: string | null) {
    event.preventDefault();
    event.stopPropagation();
    const isAccepted = this.accepts(directoryId);
    this.end();
    if (isAccepted) this.owner.onDrop(directoryId);
  }

  private accepts(directoryId: string | null): boolean {
    return !!this.blackListNodes && !this.blackListNodes.some(({ id }) => id === directoryId);
  }
}

/** In place of the one row that the browser would show under the pointer. */
function showCount(event: DragEvent, count: number) {
  const label = document.createElement("div");
  label.className = "tree-drag-count";
  label.textContent = `${count} items`;
  document.body.append(label);
  event.dataTransfer.setDragImage(label, -12, 10);
  scheduler.next(() => label.remove());
}
