/*
 * Shows the notes of a document in a rail beside the text, and lets one of them be open for
 * writing. Changes and scrolling request an animation frame, in which `measure` reads positions
 * and heights, has the cards packed and stores the places in the state if they differ. Drawing can
 * uncover previews or a card that have no height yet, and `componentDidUpdate` then asks for
 * another frame. The open card's text lives in the state as a draft until `keepDraft` writes it
 * into the document.
 */
import { Component, type KeyboardEvent, type ReactNode } from "react";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { keyName } from "../../model/environment/keyName.ts";
import type { DocumentNote, EditorModel } from "../../model/records/types.ts";
import { waitingChanges } from "../../ui/dialogs/waitingChanges.ts";
import { beforeSaveKey } from "../../ui/dom/beforeSaveKey.ts";
import { domQuery } from "../../ui/dom/domQuery.ts";
import { documentNotes } from "./documentNotes.ts";
import { NoteCard, type NoteDraft } from "./NoteCard.tsx";
import { NotePreviews } from "./NotePreviews.tsx";
import { NotesObserver } from "./NotesObserver.ts";
import { measureNotes, measureVisibleRange, type VisibleRange } from "./noteGeometry.ts";
import "./notes.css";
import { hasContent, type NoteContent, noteCommands } from "./noteCommands.ts";
import { NoteHighlights } from "./noteMarks.tsx";
import { type NotePlace, type NoteRect, type NotesLayout, packNotes } from "./notesLayout.ts";

interface NotesRailProps {
  readonly model: EditorModel;
  readonly target: MathEditor;
  readonly readOnly: boolean;
  /** Percent. */
  readonly zoom: number;
}

/**
 * The draft fields count only while `opened` is set; closing a card leaves their old values
 * behind.
 */
interface NotesRailState extends NoteDraft {
  /** The open note, as it was when the card last agreed with it. */
  readonly opened?: DocumentNote | undefined;
  /** Nothing until its card has been measured. */
  readonly activeHeight?: number | undefined;
  readonly error?: string | undefined;
  readonly layout?: NotesLayout | undefined;
  readonly rects: readonly NoteRect[];
  /**
   * Ids of the notes whose content wasn't found at the last measurement.
   */
  readonly detached: readonly string[];
  readonly viewport?: VisibleRange | undefined;
}

const emptyNote = { text: "", backgroundColor: "#fff3b0", textColor: "#292524" };
/**
 * This and the next are partial states. `setState` merges them, so closing a card keeps the
 * places, and clearing the places keeps the draft.
 */
const closed = { opened: undefined, activeHeight: undefined, error: undefined };
const noPlaces = { layout: undefined, rects: [], detached: [], viewport: undefined };
/** Cards are drawn this far outside the window, so that they are there when they scroll in. */
const margin = 100;
/** The bar at the window's lower edge lies over the page, and would hide the card's buttons. */
const roomForInfoBar = 48;

/**
 * The notes of one editor, beside their content. A change of the text draws nothing here: the places
 * are measured some time after it, and drawn when they have changed.
 */
export class NotesRail extends Component<NotesRailProps, NotesRailState> {
  override state: NotesRailState = { ...closed, ...noPlaces, ...toDraft(emptyNote) };
  private observer: NotesObserver | undefined;
  private stopKeepingOnSave: (() => void) | undefined;
  private root: HTMLElement | null = null;
  private layer: HTMLElement | null = null;
  private card: HTMLElement | null = null;
  private textField: HTMLTextAreaElement | null = null;
  /**
   * The requested frame, or undefined when none is waiting.
   */
  private frame: number | undefined;
  /**
   * Whether that frame has to update just the visible range.
   */
  private isOnlyScrolled = false;
  /**
   * Set when a card is opened and used up once the card has a height, since it can't be scrolled
   * to before.
   */
  private needsReveal = false;
  /** Where the page was scrolled to before a card needed room. */
  private leftOfText: number | undefined;
  /** After a card was closed the rail still reaches to the end of what was seen then. */
  private minimumBottom = 0;
  /**
   * The text is stored with the height that it gave. A preview goes on showing this text until the
   * note's newer one has been measured.
   */
  private readonly previewHeights = new Map<string, { text: string; height: number }>();
  private notes: readonly DocumentNote[] = [];
  /**
   * The annotations that `notes` was made from. While they are the same object, the list is
   * reused.
   */
  private notesOf: EditorModel["annotations"];

  // Life

  override componentDidMount() {
    // The editor knows its own element only after this.
    const root = this.layer?.parentElement;
    if (!root) return;
    this.root = root;
    this.observer = new NotesObserver(root, {
      onMoved: this.schedule,
      onScrolled: this.scheduleScrolled,
    });
    root.addEventListener("keydown", this.addByKey, { capture: true });
    // A draft has to be in the document before the save key takes effect.
    this.stopKeepingOnSave = beforeSaveKey(this.keepDraft);
    this.watch();
  }

  /**
   * Typing in the document makes a new model with the same annotations, and must not draw the
   * rail. The observer notices such changes and has the places measured instead.
   */
  override shouldComponentUpdate(next: NotesRailProps, nextState: NotesRailState): boolean {
    const { model, readOnly, zoom } = this.props;
    return (
      nextState !== this.state ||
      next.model.annotations !== model.annotations ||
      next.model.id !== model.id ||
      next.readOnly !== readOnly ||
      next.zoom !== zoom
    );
  }

  override componentDidUpdate(previous: NotesRailProps, previousState: NotesRailState) {
    const { model, zoom } = this.props;
    if (model.id !== previous.model.id) {
      // Heights, places and the open card belong to the former document and mustn't be carried
      // over.
      this.previewHeights.clear();
      this.minimumBottom = 0;
      this.setState({ ...closed, ...noPlaces });
    } else if (model.annotations !== previous.model.annotations) {
      this.followOpenedNote();
    }
    const isOther =
      model.id !== previous.model.id || model.annotations !== previous.model.annotations;
    // A zoom change alters the room that the observer keeps beside the page, and the heights too.
    if (isOther || zoom !== previous.zoom) this.watch();
    const { opened, activeHeight, error } = this.state;
    // `opened` is also replaced when a draft is written or a newer version arrives, not just when
    // a card opens. Removing before adding keeps the registration single.
    if (opened !== previousState.opened) {
      // What was written in the card is in the document now, or given up.
      waitingChanges.remove(this.writing);
      if (opened) waitingChanges.add(this.writing);
    }
    const isCardChanged = opened !== previousState.opened || error !== previousState.error;
    // A card just opened has no height, an error message changes the height, and an unseen preview
    // waits to be measured.
    if (isCardChanged || this.hasUnseenPreview()) this.schedule();
    const isShownNow = activeHeight !== undefined && previousState.activeHeight === undefined;
    // The card is hidden until it has been measured, and a hidden field can't take the focus. So
    // writing starts with the update in which the height first appears.
    if (isShownNow) this.writeOn();
    if (activeHeight !== undefined && this.needsReveal) this.reveal();
  }

  override componentWillUnmount() {
    if (this.frame !== undefined) cancelAnimationFrame(this.frame);
    this.observer?.dispose();
    this.root?.removeEventListener("keydown", this.addByKey, { capture: true });
    this.stopKeepingOnSave?.();
    waitingChanges.remove(this.writing);
  }

  private writeOn(): void {
    const { textField } = this;
    // Scrolling is left to `reveal`, which also makes room for the buttons.
    textField?.focus({ preventScroll: true });
    textField?.setSelectionRange(textField.value.length, textField.value.length);
  }

  private watch(): void {
    const hasNotes = this.getNotes().length > 0;
    this.observer?.update(hasNotes, this.props.zoom);
    if (hasNotes) this.schedule();
  }

  private getNotes(): readonly DocumentNote[] {
    const { annotations } = this.props.model;
    // A document without annotations equals the initial undefined and keeps the empty list.
    if (annotations !== this.notesOf) {
      this.notesOf = annotations;
      this.notes = documentNotes.getLiveNotes(annotations);
    }
    return this.notes;
  }

  // Undo, another person or a command has changed notes: the open card shows the newest, unless the
  // user is just writing in it.
  private followOpenedNote(): void {
    const { opened } = this.state;
    // Three cases follow. A note that is gone closes the card. If the draft differs from the note
    // as it was opened, the draft stays and just the note it is compared with is replaced. An
    // untouched draft takes over the new text and colours.
    const note = opened && this.getNotes().find(({ id }) => id === opened.id);
    if (!opened || note === opened) return;
    if (!note) this.setState(closed);
    else if (!hasContent(opened, this.getContent())) this.setState({ opened: note });
    else this.setState(openState(note));
  }

  // Places

  private readonly schedule = (): void => {
    // Set even when a frame is already waiting: one requested for a scroll then becomes a full
    // measurement.
    this.isOnlyScrolled = false;
    this.frame ??= requestAnimationFrame(this.measure);
  };

  private readonly scheduleScrolled = (): void => {
    // A waiting frame reads the visible range in either case, and a full one must not be reduced
    // to that.
    if (this.frame !== undefined) return;
    this.isOnlyScrolled = true;
    this.frame = requestAnimationFrame(this.measure);
  };

  private readonly measure = (): void => {
    this.frame = undefined;
    const { target } = this.props;
    // An element that isn't displayed has no boxes, and measuring it would replace good places
    // with zeros.
    if (!this.root?.getClientRects().length) return;
    if (this.isOnlyScrolled) {
      // Scrolling moves no card within the document, so the heights needn't be read again.
      this.setPlaces({ viewport: inSteps(measureVisibleRange(target)) });
      return;
    }
    const notes = this.getNotes();
    if (notes.length === 0) {
      this.setPlaces(noPlaces);
      return;
    }
    const geometry = measureNotes(
      target,
      notes.map(({ id }) => id),
    );
    // Without a geometry the last places stay.
    if (!geometry) return;
    const { anchors, detached, documentWidth, rects } = geometry;
    // Has to come before the packing, which reads these heights through `getHeight`.
    this.measurePreviews(notes);
    const openId = this.state.opened?.id;
    const zc = target.getDocZoomContainer();
    const activeHeight = this.card ? zoomRectGeometry.getBCHeight(this.card, zc) : undefined;
    const layout = packNotes({
      documentWidth,
      anchors,
      // An open note has a card also where its content isn't found.
      detached: openId ? [...detached, openId] : detached,
      // An open note takes up its card's height, and until the card exists that of its preview. A
      // note measured in neither form gives undefined.
      getHeight: (id) =>
        (id === openId ? activeHeight : undefined) ?? this.previewHeights.get(id)?.height,
      minimumBottom: this.minimumBottom,
    });
    this.setPlaces({
      layout,
      rects,
      detached,
      activeHeight,
      viewport: inSteps(geometry.viewport),
    });
  };

  private measurePreviews(notes: readonly DocumentNote[]): void {
    const zc = this.props.target.getDocZoomContainer();
    // A preview carries this attribute on the element that shows the note's current text, so an
    // outdated preview isn't measured.
    for (const element of this.layer?.querySelectorAll("[data-note-preview-measure]") ?? []) {
      const id = element.getAttribute("data-note-preview-measure");
      const note = notes.find((one) => one.id === id);
      const height = zoomRectGeometry.getBCHeight(element, zc);
      if (note) this.previewHeights.set(note.id, { text: note.text, height });
    }
  }

  /** Draws only what has moved, or previews that wait to be shown. */
  private setPlaces(places: Partial<NotesRailState>): void {
    // The places are built anew at each measurement, so comparing objects would find a change
    // every time and draw without end.
    const changed = Object.entries(places).some(
      ([name, value]) =>
        JSON.stringify(this.state[name as keyof NotesRailState]) !== JSON.stringify(value),
    );
    // The heights lie outside the state. A new text of the same height changes no place, yet needs
    // a drawing to become visible.
    if (changed || this.hasUnseenPreview()) this.setState(places as NotesRailState);
  }

  /** One that was drawn only to be measured. */
  private hasUnseenPreview(): boolean {
    return Boolean(this.layer?.querySelector(".note-preview-unseen"));
  }

  private reveal(): void {
    this.needsReveal = false;
    const scroller = this.props.target.getScrollSelector();
    // The scroller may be given as a selector string, and then nothing is scrolled.
    if (!this.card || typeof scroller === "string") return;
    const card = this.card.getBoundingClientRect();
    const view = scroller.getBoundingClientRect();
    // The page may still be on its way to the caret.
    domQuery.stopAnimation(scroller);
    scroller.scrollTop += distanceInto(
      card.top - 12,
      card.bottom + roomForInfoBar,
      view.top,
      view.bottom,
    );
    // Kept from the first card on. Going from one card to the next without closing must not
    // replace it with a position that `reveal` has already shifted.
    this.leftOfText ??= scroller.scrollLeft;
    scroller.scrollLeft += distanceInto(card.left - 12, card.right + 12, view.left, view.right);
  }

  /** The card goes, and the text that had to make room for it comes back. */
  private leaveCard(): void {
    const scroller = this.props.target.getScrollSelector();
    if (this.leftOfText !== undefined && typeof scroller !== "string") {
      scroller.scrollLeft = this.leftOfText;
    }
    this.leftOfText = undefined;
    this.needsReveal = false;
    this.setState(closed);
  }

  // Commands

  private canEdit(): boolean {
    const { readOnly, target } = this.props;
    return !readOnly && target.canAddDocumentNote();
  }

  create(): void {
    if (!this.canEdit()) return;
    // Opening the new note replaces the draft in the state, so the previous one is written first.
    this.keepDraft();
    const { target } = this.props;
    const note = noteCommands.add(target, emptyNote);
    if (note) this.open(note);
    else target.showMessage("Select text, a drawing, or drawing objects first.", "warning", true);
  }

  private readonly show = (note: DocumentNote): void => {
    this.keepDraft();
    if (note.id !== this.state.opened?.id) this.open(note);
  };

  private open(note: DocumentNote): void {
    this.needsReveal = true;
    // Without a height the new card is drawn hidden, measured, and then shown in its final place.
    this.setState({ ...openState(note), activeHeight: undefined });
  }

  private readonly save = (): void => {
    if (!this.canEdit()) return;
    // `close` does the writing. A blank draft is refused here, because `keepDraft` would pass over
    // it and the card would close as if it had been saved.
    if (this.state.draft.trim()) this.close();
    else this.setState({ error: "Enter a note before saving." });
  };

  private readonly close = (): void => {
    // Also reached in a read-only document, where nothing is written and the card just closes.
    this.keepDraft();
    this.minimumBottom = Math.max(this.minimumBottom, this.state.viewport?.bottom ?? 0);
    this.leaveCard();
  };

  private getContent(): NoteContent {
    const { draft: text, backgroundColor, textColor } = this.state;
    return { text, backgroundColor, textColor };
  }

  /** What was written is never lost, however the user leaves the card. */
  private readonly keepDraft = (): void => {
    const { opened, draft } = this.state;
    // A blank draft doesn't overwrite the stored text; leaving the card then keeps the note as it
    // was.
    if (!opened || !draft.trim() || !this.canEdit()) return;
    const written = noteCommands.write(this.props.target, opened.id, this.getContent());
    // From here on the draft is compared with what was written, and `hasChanges` has nothing to
    // report until the user goes on.
    if (written) this.setState({ opened: written });
  };

  /**
   * A single object for the life of the rail, so that `remove` gets the one that `add` was given.
   * Its functions read the state when they are called.
   */
  private readonly writing = {
    getTitle: () => "Note",
    hasChanges: () => {
      const { opened, draft } = this.state;
      return Boolean(opened && draft.trim() && !hasContent(opened, this.getContent()));
    },
    confirm: this.keepDraft,
    // Puts the draft into the document passed in and returns the result, without an edit in the
    // editor. A document that lacks the note comes back unchanged.
    addTo: (document: EditorModel): EditorModel => {
      const note = document.annotations?.[this.state.opened?.id ?? ""];
      return note ? documentNotes.withNote(document, { ...note, ...this.getContent() }) : document;
    },
  };

  private readonly change = (change: Partial<NoteDraft>): void => {
    // Any change takes back an error, such as the one about a blank note.
    this.setState({ ...(change as NoteDraft), error: undefined });
    waitingChanges.noteWriting();
  };

  private readonly remove = (): void => {
    const { opened } = this.state;
    if (!opened || !this.canEdit()) return;
    noteCommands.remove(this.props.target, opened.id);
    // Not through `close`, which would first write the draft into the note that was just removed.
    this.leaveCard();
  };

  private readonly reattach = (): void => {
    const { opened } = this.state;
    if (!opened || !this.canEdit()) return;
    // The draft isn't touched, and the card stays open to show whether it worked.
    const isAttached = noteCommands.reattach(this.props.target, opened.id);
    const error = isAttached ? undefined : "Select the new text or drawing target first.";
    this.setState({ error });
  };

  // Keys

  private readonly addByKey = (event: globalThis.KeyboardEvent): void => {
    // Ctrl+Alt+M, or Cmd+Alt+M.
    if (keyName(event) !== "m" || !event.altKey || !(event.ctrlKey || event.metaKey)) return;
    const { target } = this.props;
    // The listener runs in the capture phase, before `handleLayerKey` can stop the event, so keys
    // from a card have to be sorted out here.
    const isInCard = event.target instanceof Node && this.layer?.contains(event.target);
    if (isInCard || !target.ownsEventTarget(event.target)) return;
    event.preventDefault();
    event.stopPropagation();
    this.create();
  };

  /** Keys in a card are none of the editor's. */
  private readonly handleLayerKey = (event: KeyboardEvent): void => {
    event.stopPropagation();
    if (event.key === "Escape") this.close();
  };

  private readonly handleCardBlur = (event: React.FocusEvent): void => {
    // Going from the text to a button of the same card writes nothing. If the focus leaves the
    // window there is no related target, which counts as outside, and the draft is written.
    if (!event.currentTarget.contains(event.relatedTarget)) this.keepDraft();
  };

  // Drawing

  private readonly setLayer = (layer: HTMLElement | null): void => {
    this.layer = layer;
  };

  /**
   * A fixed function, as are the other refs: React calls a new one at each drawing, first with
   * null and then with the element, and the observer would start over each time.
   */
  private readonly setCard = (card: HTMLElement | null): void => {
    this.card = card;
    this.observer?.watchCard(card);
  };

  private readonly setTextField = (field: HTMLTextAreaElement | null): void => {
    this.textField = field;
  };

  override render(): ReactNode {
    const notes = this.getNotes();
    const { layout, rects } = this.state;
    // The layer is drawn even without notes, because `componentDidMount` finds the editor's
    // element through it.
    return (
      <div
        ref={this.setLayer}
        className="document-notes math-type-no-print"
        data-document-notes="true"
        onKeyDown={this.handleLayerKey}
        onMouseDown={stop}
        onTouchStart={stop}
      >
        <NoteHighlights rects={rects} />
        {layout && notes.length > 0 && this.renderNotes(layout, notes)}
      </div>
    );
  }

  private renderNotes({ rail, cards }: NotesLayout, notes: readonly DocumentNote[]): ReactNode {
    const { opened, activeHeight } = this.state;
    // The layout dates from the last measurement and may still have places for notes deleted
    // since.
    const liveIds = new Set(notes.map(({ id }) => id));
    return (
      <section aria-label="Document notes">
        <NotePreviews
          notes={notes}
          rail={rail}
          places={cards.filter((place) => liveIds.has(place.id) && this.isInView(place))}
          openId={activeHeight === undefined ? undefined : opened?.id}
          getMeasuredText={(id) => this.previewHeights.get(id)?.text}
          onOpen={this.show}
        />
        {opened && liveIds.has(opened.id) && this.renderCard(opened, rail, cards)}
      </section>
    );
  }

  private renderCard(
    { id }: DocumentNote,
    rail: NotesLayout["rail"],
    cards: readonly NotePlace[],
  ): ReactNode {
    const { target, readOnly } = this.props;
    const { activeHeight, draft, backgroundColor, textColor, error, detached } = this.state;
    const place = cards.find((one) => one.id === id);
    // A card without a place or height is laid out but hidden, so that `measure` can read its
    // size.
    const isMeasured = activeHeight !== undefined && place !== undefined;
    // Scrolled out of view, the card is hidden and not removed, which would unmount the text field
    // and leave `measure` without an element.
    const isShown = isMeasured && this.isInView(place);
    return (
      <div
        ref={this.setCard}
        className="note-open"
        data-note-position-id={isMeasured ? id : undefined}
        data-note-side="right"
        aria-hidden={isShown ? undefined : true}
        style={{
          left: rail.left,
          top: place?.top ?? rail.top,
          width: rail.width,
          visibility: isShown ? undefined : "hidden",
        }}
        onBlur={this.handleCardBlur}
      >
        <NoteCard
          key={id}
          id={id}
          draft={draft}
          backgroundColor={backgroundColor}
          textColor={textColor}
          readOnly={readOnly}
          detached={detached.includes(id)}
          error={error}
          inputRef={this.setTextField}
          requestPickerSettings={
            target.getFixedContextHandler().getMtFuncs().requestColorPickerSettings
          }
          onChange={this.change}
          onSave={this.save}
          onReattach={this.reattach}
          onDelete={this.remove}
          onClose={this.close}
        />
      </div>
    );
  }

  private isInView({ top, height }: NotePlace): boolean {
    const { viewport } = this.state;
    // Before the first measurement everything counts as visible. Touching an edge is enough.
    return !viewport || (top + height >= viewport.top && top <= viewport.bottom);
  }
}

const toDraft = ({ text: draft, backgroundColor, textColor }: NoteContent) => ({
  draft,
  backgroundColor,
  textColor,
});

/**
 * Leaves `activeHeight` alone: a newer version of the open note is shown without hiding the card.
 * `open` clears the height itself.
 */
const openState = (note: DocumentNote) => ({ ...toDraft(note), opened: note, error: undefined });

/** With the margin, and in steps: most movements of a scroll then draw nothing. */
function inSteps({ top, bottom }: VisibleRange): VisibleRange {
  // With a margin of 100, a window from 230 to 830 gives 100 to 1000, and so does one from 250 to
  // 850. A scroll between them therefore changes no state.
  return {
    top: (Math.floor(top / margin) - 1) * margin,
    bottom: (Math.ceil(bottom / margin) + 1) * margin,
  };
}

/** How far to scroll to see all of it, or its start where it is longer than the view. */
function distanceInto(start: number, end: number, viewStart: number, viewEnd: number): number {
  if (start < viewStart) return start - viewStart;
  // In a view from 0 to 600, a card from 488 to 748 needs min(148, 488) = 148. One from 100 to 900
  // doesn't fit, and min(300, 100) = 100 brings its start to the upper edge. A card that is fully
  // visible gives a negative number, hence the 0.
  return Math.max(0, Math.min(end - viewEnd, start - viewStart));
}

/**
 * Presses on the rail must not reach the handlers around it, which would take them for presses in
 * the document.
 */
const stop = (event: { stopPropagation(): void }) => event.stopPropagation();
