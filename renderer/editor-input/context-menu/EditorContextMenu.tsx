/*
 * Draws the menu at the given place, keeps it inside the window and turns presses on its entries
 * into calls of the functions in its props. Every render captures what is selected and remembers
 * it; a copy or cut captures again and goes on only if both agree. Entries act through copy, run
 * or requestDiagram, which also see to the closing and do nothing while the menu is inert. After
 * mounting, and whenever another info object arrives, the menu measures itself, moves if it sticks
 * out and takes the focus, so that the arrow keys reach it.
 */
import {
  Component,
  type CSSProperties,
  createRef,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
} from "react";
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { ContextMenuShowInfo } from "../../editor-view/editor/editorProps.ts";
import type { DiagramMenuGroup, SelectedDiagram } from "../../editor-view/editor/MathEditor.tsx";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { domQuery } from "../../ui/dom/domQuery.ts";
import { onPressOutside } from "../../ui/dom/onPressOutside.ts";
import { popupPlacement } from "../../ui/dom/popupPlacement.ts";
import { showOnTop } from "../../ui/dom/showOnTop.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { ContextSubMenuItem } from "../../ui/menus/ContextSubMenuItem.tsx";
import { toolbarTooltips } from "../../ui/menus/toolbarTooltips.ts";
import "./EditorContextMenu.css";
import "../elements.ts";
import { type ContextMenuContext, contextMenuContextCapture } from "./contextMenuContextCapture.ts";
import {
  type ContextItemKey,
  contextItems,
  listContextItems,
  listDiagramSubMenus,
} from "./contextMenuItems.tsx";
import { SpellCheckMenuItem } from "./SpellCheckMenuItem.tsx";

/**
 * Taken from the item itself, so the three spelling functions pass through this menu with the
 * types the item declares.
 */
type SpellCheckProps = SpellCheckMenuItem["props"];

export interface EditorContextMenuProps extends SpellCheckProps {
  /**
   * Compared by identity: another object counts as another opening, after which the menu is
   * measured and focused anew.
   */
  info: ContextMenuShowInfo;
  /** Given true, the action was refused because the caret stands elsewhere by now. */
  onClose: (isContextChanged?: boolean) => void;
  supportSpellCheck: boolean;
  readOnly: boolean;
  /**
   * A function and not a value, since a copy has to ask again at the moment of the press and
   * compare the answer with what was drawn.
   */
  requestContainerModel: () => ContainerModel;
  requestSelectedDiagramInstance: () => SelectedDiagram | undefined;

  // The texts of the clipboard entries
  requestCopy: () => string | undefined;
  /**
   * With no text, or an empty one, nothing is written and the menu just closes.
   */
  requestCopyTextOnly: () => string | undefined;
  /** The LaTeX entries are there when the editor can convert. */
  requestCopyPlainTextLatex?: (() => string | undefined) | undefined;
  requestCopyLatex?: ((ignoreSpace: boolean) => string | undefined) | undefined;
  /**
   * Tells whether the text was written, which decides whether a cut may remove the selection.
   */
  writeClipboard: (text: string) => boolean;
  requestCut: () => void;
  requestPaste?: (() => void) | undefined;

  requestDelete: () => void;
  requestAddNote?: (() => void) | undefined;
  runContextItem: (key: ContextItemKey) => void;
}

interface EditorContextMenuState {
  /** How far the menu drawn at the place had to go up and to the left to stay in the window. */
  readonly up: number;
  readonly left: number;
  /**
   * The position that the two shifts were measured for. They count as zero as soon as the menu
   * stands at another one.
   */
  readonly movedAt?: ContextMenuShowInfo["pos"];
}

/**
 * Pixels for the first drawing, when there is nothing to measure yet; keepInWindow corrects what
 * they get wrong.
 */
const entryHeight = 28;
const menuWidth = 200;
const bottomMargin = 20;
/** The window's header lies over whatever is above. */
const topMargin = 40;
/**
 * The gap to the lower and right edges of the window that is left after measuring.
 */
const windowMargin = 4;
/** The entries that every menu has. */
const fixedEntries = 8;

/** The menu of a right click or a touch hold, with the entries for the place of the caret. */
export class EditorContextMenu extends Component<EditorContextMenuProps, EditorContextMenuState> {
  override state: EditorContextMenuState = { up: 0, left: 0 };
  private readonly menu = createRef<HTMLElement>();
  /**
   * Written while rendering and kept out of the state, because a change of it must not draw the
   * menu again.
   */
  private lastContext: ContextMenuContext | undefined;
  /**
   * Does nothing until mounting puts the real one here, so unmounting can call it without a check.
   */
  private stopListening = () => {};

  override componentDidMount(): void {
    showOnTop(this.menu.current);
    this.stopListening = onPressOutside(this.menu.current, () => this.props.onClose());
    // The listener never prevents the scrolling, and being passive it lets the browser scroll
    // without waiting for it.
    document.addEventListener("wheel", this.closeOnScroll, { passive: true });
    this.keepInWindow();
    this.takeFocus();
  }

  override componentDidUpdate({ info }: EditorContextMenuProps): void {
    // The parameter holds the earlier props. Moving the menu sets the state and so leads here
    // again; the same info ends it there, without another measuring or a second grab for the
    // focus.
    if (info === this.props.info) return;
    this.keepInWindow();
    this.takeFocus();
  }

  override componentWillUnmount(): void {
    this.stopListening();
    // Works because closeOnScroll is one function per instance; a new arrow function here would
    // leave the old listener on the document.
    document.removeEventListener("wheel", this.closeOnScroll);
  }

  /** The page would move away beneath it. */
  private closeOnScroll = ({ target }: WheelEvent): void => {
    // Turning the wheel over the menu itself leaves it open.
    if (!this.menu.current?.contains(target as Node)) this.props.onClose();
  };

  /**
   * Only false itself makes the entries dead. A menu opened by a right click has no touchRelease,
   * and undefined leaves them working.
   */
  private isInert = (): boolean => this.props.info.touchRelease === false;

  /** Now for quick fingers, and once more after the caret's own change has asked for the focus. */
  private takeFocus(): void {
    if (this.isInert()) return;
    // Leaves the focus alone when it is already inside, so the later call doesn't take it from an
    // entry that was reached with the arrow keys meanwhile. By then the menu may also be gone,
    // hence the optional access.
    const focus = () => {
      const menu = this.menu.current;
      if (!menu?.contains(document.activeElement)) menu?.focus({ preventScroll: true });
    };
    focus();
    scheduler.waitALitteWhile(focus);
  }

  // Where it stands

  /** Submenus, long entries and larger letters may need more room than was thought. */
  private keepInWindow(): void {
    const { pos } = this.props.info;
    // At a new position the menu has been drawn without a shift, so this is the place that
    // calculateLeftTop guessed.
    const { bottom, right, top } = (this.menu.current as HTMLElement).getBoundingClientRect();
    const rightEdge = popupPlacement.findRightEdge(pos.zc.mtElement);
    // In a window 800 high, a menu from 500 to 850 goes up by 850 - 796 = 54. One from 60 to 900
    // would need 104 but gets only 60 - 40 = 20, since its top must not pass the top margin.
    const up = Math.max(0, Math.min(bottom - (window.innerHeight - windowMargin), top - topMargin));
    const left = Math.max(0, right - (rightEdge - windowMargin));
    // A menu that fits is not drawn again; an older shift may stay in the state, as it belongs to
    // another position.
    if (up + left > 0) this.setState({ up, left, movedAt: pos });
  }

  /**
   * Guesses the place from the number of entries, then takes off the shift that was measured, if
   * it was measured for this very position.
   */
  private calculateLeftTop(entryCount: number): CSSProperties {
    const { pos } = this.props.info;
    const { absLeft, absTop, zc } = pos;
    const { left: back, up } = pos === this.state.movedAt ? this.state : { left: 0, up: 0 };
    // With 15 entries in a window 800 high this is 800 - 420 - 20 = 360: a click at 600 opens the
    // menu at 360, one at 200 opens it right there.
    const highest = window.innerHeight - entryHeight * entryCount - bottomMargin;
    const rightEdge = popupPlacement.findRightEdge(zc.mtElement);
    return {
      left: Math.max(0, Math.min(absLeft, rightEdge - menuWidth)) - back,
      top: Math.max(topMargin, Math.min(absTop, highest)) - up,
    };
  }

  // What its entries do

  private capture(): ContextMenuContext {
    // Rendering and copying both come through here with the same options, so two captures differ
    // only when the editor or the props do.
    const { readOnly, requestContainerModel, supportSpellCheck } = this.props;
    const diagram = this.props.requestSelectedDiagramInstance();
    const options = { diagram, readOnly, supportSpellCheck };
    return contextMenuContextCapture.capture(requestContainerModel(), options);
  }

  /** The browser writes to the clipboard only inside a click or a key press. */
  private copy(requestText: () => string | undefined, isCut = false): void {
    if (this.isInert()) return;
    const { onClose, requestCut, writeClipboard } = this.props;
    // The text is read from the present selection. Without this check an entry could copy or cut
    // something other than what the menu was drawn for.
    if (!contextMenuContextCapture.isTheSameCtx(this.lastContext, this.capture())) {
      onClose(true);
      return;
    }
    // Queued before the text is asked for, so the menu also closes when there is nothing to write.
    scheduler.waitABit(() => onClose());
    // Nothing is awaited between the press and the writing, which keeps both in the same event.
    const text = requestText();
    // What could not be copied is not cut either.
    if (text && writeClipboard(text) && isCut) requestCut();
  }

  /** Closes first: the action may open a dialog, which takes the focus. */
  private run(action: () => void): void {
    if (this.isInert()) return;
    this.props.onClose();
    action();
  }

  /**
   * Unlike run, this asks the diagram first and closes afterwards. Without a diagram, or with one
   * that takes no requests, the menu only closes.
   */
  private requestDiagram(group: DiagramMenuGroup, value: string): void {
    if (this.isInert()) return;
    this.props.requestSelectedDiagramInstance()?.handleMenuRequest?.(group, value);
    scheduler.next(() => this.props.onClose());
  }

  private handleKey = (event: KeyboardEvent): void => {
    // Takes just the direct children of the list that can have the focus, without the disabled
    // ones, so the arrows pass over those.
    const menu = this.menu.current as HTMLElement;
    const entries = domQuery
      .queryAll(menu, "ct-menus > [tabindex]")
      .filter((entry) => !entry.classList.contains("disabled"));
    // This is -1 while the menu itself has the focus, as it does right after opening. ArrowDown
    // then goes to entry 0 and ArrowUp to the last one.
    const index = entries.indexOf(document.activeElement as HTMLElement);
    switch (event.key) {
      case "ArrowDown":
        // Wraps around: from the last of 5 entries, (4 + 1) % 5 is 0. With no entries the index is
        // NaN, which finds nothing.
        entries[(index + 1) % entries.length]?.focus();
        break;
      case "ArrowUp":
        entries.at(index <= 0 ? -1 : index - 1)?.focus();
        break;
      case "Home":
        entries[0]?.focus();
        break;
      case "End":
        entries.at(-1)?.focus();
        break;
      case "Escape":
      case "Tab":
        this.props.onClose();
        break;
      default:
        // Other keys keep their usual effect; only those handled above are stopped from going
        // further.
        return;
    }
    event.preventDefault();
    event.stopPropagation();
  };

  // Drawing

  override render(): ReactNode {
    const { props } = this;
    const context = this.capture();
    // Must be the very context that the entries below are drawn from, since copy takes it for what
    // the user saw.
    this.lastContext = context;
    const contextKeys = listContextItems(context, props.requestContainerModel(), {
      canConvertLatex: Boolean(props.requestCopyLatex),
      canStoreImages: appEnvironment.isDesktopEnv(),
    });
    const cm = props.requestContainerModel();
    const hasNoteTarget =
      cm.isInSelection() || cm.isBlockSelected() || props.requestSelectedDiagramInstance();
    // A note needs something to stand on: a selection, a selected block or a diagram.
    const showsNote = props.requestAddNote && !props.readOnly && hasNoteTarget;
    // Separators count as full entries here, submenus of diagrams not at all. Six keys and a note
    // make 6 + 8 + 1 = 15.
    const entryCount = contextKeys.length + fixedEntries + (showsNote ? 1 : 0);
    return (
      <context-menu-container
        ref={this.menu}
        className="editor-context-menu"
        role="menu"
        aria-label="Editor"
        tabIndex={-1}
        style={this.calculateLeftTop(entryCount)}
        onKeyDown={this.handleKey}
        onContextMenu={ignore}
      >
        <ct-menus>
          {this.renderClipboardEntries(context)}
          <MenuEntry
            icon={<Icon name="delete" />}
            label="Delete"
            disabled={props.readOnly || context.isNothingSelected}
            onPress={() => this.run(props.requestDelete)}
          />
          {showsNote && (
            <MenuEntry
              icon={<Icon name="note" size={15} />}
              label="Note"
              onPress={() => this.run(() => props.requestAddNote?.())}
            />
          )}
          {context.spellcheck && (
            <SpellCheckMenuItem
              requestSpellCheckSuggestions={props.requestSpellCheckSuggestions}
              ignoreWord={(word, inAll) => this.run(() => props.ignoreWord(word, inAll))}
              replaceWordWith={(change) => this.run(() => props.replaceWordWith(change))}
            />
          )}
          {contextKeys.map((key, index) => this.renderContextItem(key, index, props.readOnly))}
          {this.renderDiagramSubMenus(context)}
        </ct-menus>
      </context-menu-container>
    );
  }

  /**
   * The entries that write use onClick, so that they run inside the click, while Paste runs as
   * soon as the button goes down. Of the two additional LaTeX entries at most one is drawn,
   * depending on whether mathematics is selected.
   */
  private renderClipboardEntries(context: ContextMenuContext): ReactNode {
    const { readOnly, requestCopy, requestCopyLatex, requestCopyPlainTextLatex } = this.props;
    const { isNothingSelected } = context;
    // A block selected as a whole can be copied and cut, but not as plain text or LaTeX.
    const disabled = context.selectedControlled || isNothingSelected;
    return (
      <>
        <MenuEntry
          className="clipboard copy"
          icon={<Icon name="copy" />}
          label="Copy"
          hint={toolbarTooltips.getToolTipByKey("copy")}
          disabled={isNothingSelected}
          onClick={() => this.copy(requestCopy)}
        />
        <MenuEntry
          className="clipboard copy-text-only"
          label="Copy Plain Text"
          disabled={disabled}
          onClick={() => this.copy(this.props.requestCopyTextOnly)}
        />
        {requestCopyLatex && (
          <MenuEntry
            className="clipboard copy-latex"
            label="Copy Latex"
            disabled={disabled}
            onClick={() => this.copy(() => requestCopyLatex(false))}
          />
        )}
        {requestCopyLatex && context.isMathModeSelected && (
          <MenuEntry
            className="clipboard copy-latex-ignore-space"
            label="Copy Latex (Ignore Spaces)"
            disabled={disabled}
            onClick={() => this.copy(() => requestCopyLatex(true))}
          />
        )}
        {requestCopyPlainTextLatex && !context.isMathModeSelected && (
          <MenuEntry
            className="clipboard copy-plain-text-latex"
            label="Copy Plain Text+Latex"
            disabled={disabled}
            onClick={() => this.copy(requestCopyPlainTextLatex)}
          />
        )}
        <MenuEntry
          className="clipboard cut"
          icon={<Icon name="cut" />}
          label="Cut"
          hint={toolbarTooltips.getToolTipByKey("cut")}
          disabled={readOnly || isNothingSelected}
          onClick={() => this.copy(requestCopy, true)}
        />
        <MenuEntry
          label="Paste"
          hint={toolbarTooltips.getToolTipByKey("paste")}
          disabled={readOnly}
          onPress={() => this.run(() => this.props.requestPaste?.())}
        />
      </>
    );
  }

  private renderContextItem(
    key: ContextItemKey | "seperator",
    index: number,
    readOnly: boolean,
  ): ReactNode {
    // There may be several separators, so the index makes their keys differ.
    if (key === "seperator") return <ct-separator key={`separator-${index}`} role="separator" />;
    const { label, icon } = contextItems[key] as { label: string; icon?: ReactNode };
    // Grouping belongs to the diagram, which gets the key as the value of its "group" request; the
    // other keys go to the owner of the menu.
    const onPress =
      key === "group" || key === "ungroup"
        ? () => this.requestDiagram("group", key)
        : () => this.run(() => this.props.runContextItem(key));
    // The set is declared further down, which is fine because it is read only when the menu is
    // drawn, after the module has run.
    const disabled = readOnly && !harmless.has(key);
    return <MenuEntry key={key} icon={icon} label={label} disabled={disabled} onPress={onPress} />;
  }

  private renderDiagramSubMenus(context: ContextMenuContext): ReactNode {
    if (this.props.readOnly) return null;
    const diagram = this.props.requestSelectedDiagramInstance();
    // Without a diagram, or when it lacks this method, no point counts as set.
    const isPointSet = Boolean(diagram?.rotateAroundPointReady?.());
    return listDiagramSubMenus(context, isPointSet).map(({ entries, group, icon, text, width }) => (
      <ContextSubMenuItem
        key={text}
        icon={icon}
        text={text}
        items={entries}
        containerWidth={width}
        onItemSelect={(value) => this.requestDiagram(group, value)}
      />
    ));
  }
}

/** A right click on the menu opens no other. */
function ignore(event: MouseEvent): void {
  // This holds back the browser's own menu; the next line keeps the event from handlers further
  // out, such as the one that opens this menu.
  event.preventDefault();
  event.stopPropagation();
}

/** Entries that change nothing in the document. */
const harmless = new Set<ContextItemKey>(["to-latex", "copy-image", "download-image"]);

interface MenuEntryProps {
  label: string;
  className?: string;
  icon?: ReactNode;
  /** The keyboard shortcut. */
  hint?: string;
  disabled?: boolean;
  /**
   * Runs when the main button goes down, before there is a click.
   */
  onPress?: () => void;
  /**
   * Runs with the finished click, for what the browser allows only there.
   */
  onClick?: () => void;
}

function MenuEntry({ label, className, icon, hint, disabled, onPress, onClick }: MenuEntryProps) {
  // A disabled entry is still drawn but gets neither action, so mouse and keys are both without
  // effect.
  const press = disabled ? undefined : onPress;
  const click = disabled ? undefined : onClick;
  return (
    <ct-item
      className={classNames(className, disabled && "disabled")}
      role="menuitem"
      aria-disabled={disabled ? "true" : undefined}
      tabIndex={-1}
      onMouseDown={(event) => {
        // The entry may be gone when the press reaches the editor, which can't keep the focus then.
        event.preventDefault();
        // The right and middle buttons do nothing.
        if (event.button === 0) press?.();
      }}
      onClick={click}
      onKeyDown={(event) => {
        if (event.key !== "Enter" && event.key !== " ") return;
        // Keeps the space key from scrolling the page.
        event.preventDefault();
        event.stopPropagation();
        // Keys make no difference between the two kinds: whichever action the entry has runs
        // within the key press.
        (press ?? click)?.();
      }}
    >
      <ct-icon>{icon}</ct-icon>
      <ct-name>
        {label} {hint && <ct-hint>({hint})</ct-hint>}
      </ct-name>
    </ct-item>
  );
}
