import { scheduler } from "../../model/environment/scheduler.ts";

interface NotesObserverActions {
  /** Content or cards may stand elsewhere now. */
  readonly onMoved: () => void;
  readonly onScrolled: () => void;
}

const roomClass = "document-notes-space";
const roomWidth = "--document-note-rail-width";
/** In document pixels: the rail with the space around it. */
const railRoom = 288;
/** The cards follow once the typing pauses; the marks in the text need no help. */
const editDelay = 250;

/**
 * Watches what moves the notes of an editor, and keeps room for them beside it. A document without
 * notes isn't watched at all.
 */
export class NotesObserver {
  private readonly root: HTMLElement;
  private readonly actions: NotesObserverActions;
  private readonly afterEdits = scheduler.createLaterRunObject("latest", editDelay);
  private readonly edits: MutationObserver;
  private readonly sizes: ResizeObserver;
  private readonly cardSize: ResizeObserver;
  private isWatching = false;

  constructor(root: HTMLElement, actions: NotesObserverActions) {
    this.root = root;
    this.actions = actions;
    this.edits = new MutationObserver(() => this.afterEdits.later(actions.onMoved));
    this.sizes = new ResizeObserver(actions.onMoved);
    this.cardSize = new ResizeObserver(actions.onMoved);
  }

  update(hasNotes: boolean, zoomPercentage: number): void {
    this.updateRoom(hasNotes, zoomPercentage);
    if (hasNotes === this.isWatching) return;
    this.isWatching = hasNotes;
    if (!hasNotes) {
      this.stop();
      return;
    }
    const content = this.root.querySelector(":scope > math-edit-container");
    if (content) {
      this.edits.observe(content, {
        subtree: true,
        childList: true,
        characterData: true,
        attributeFilter: ["style", "data-annotation-ids"],
      });
    }
    this.sizes.observe(this.root);
    window.addEventListener("scroll", this.actions.onScrolled, { capture: true, passive: true });
    window.addEventListener("resize", this.actions.onMoved);
    document.fonts.addEventListener("loadingdone", this.actions.onMoved);
  }

  watchCard(card: HTMLElement | null): void {
    this.cardSize.disconnect();
    if (card) this.cardSize.observe(card);
  }

  dispose(): void {
    this.stop();
    this.cardSize.disconnect();
    this.updateRoom(false, 100);
  }

  private stop(): void {
    this.afterEdits.cancel();
    this.edits.disconnect();
    this.sizes.disconnect();
    window.removeEventListener("scroll", this.actions.onScrolled, { capture: true });
    window.removeEventListener("resize", this.actions.onMoved);
    document.fonts.removeEventListener("loadingdone", this.actions.onMoved);
  }

  /** Only beside the page of a document: the area around it has a column for the rail. */
  private updateRoom(hasNotes: boolean, zoomPercentage: number): void {
    const area = this.root.parentElement?.parentElement;
    if (area?.localName !== "content-area") return;
    const { left } = this.root.getBoundingClientRect();
    const isChanged = area.classList.contains(roomClass) !== hasNotes;
    area.classList.toggle(roomClass, hasNotes);
    if (hasNotes) area.style.setProperty(roomWidth, `${(railRoom * zoomPercentage) / 100}px`);
    else area.style.removeProperty(roomWidth);
    // The text that the user reads stays where it is, as far as the page can be scrolled.
    const scroller = isChanged && area.parentElement;
    if (scroller) scroller.scrollLeft += this.root.getBoundingClientRect().left - left;
  }
}
