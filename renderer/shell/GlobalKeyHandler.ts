import { Component } from "react";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { type KeyInfo, keydownStack } from "../ui/dom/keydownStack.ts";
import { pageKeys } from "../ui/menus/commandKeys.ts";
import type { DocTabs } from "../workspace/types.ts";

interface GlobalKeyHandlerProps {
  readonly getDocTabs: () => DocTabs;
  readonly onSelectTab: (id: string) => void;
  readonly onCloseTab: (id: string) => void;
  readonly onSave: () => void;
  readonly onPrint: () => void;
  readonly onShowFindAndReplace: (showReplace: boolean) => void;
  /** Whether it was open. */
  readonly onCloseFindAndReplace: () => boolean;
  readonly onFullScreenToggle: () => void;
}

// Key codes name keys, whatever the keyboard's language puts on them.
const keys = {
  tab: 9,
  escape: 27,
  one: 49,
  two: 50,
  three: 51,
  four: 52,
  five: 53,
  e: 69,
  f: 70,
  h: 72,
  print: pageKeys.print.keyCode,
  save: pageKeys.save.keyCode,
  w: 87,
  f10: 121,
};
const handledKeys = new Set(Object.values(keys));

const controls = ":is(button, input, [role=button], [role=checkbox]):not([tabindex='-1'])";

/**
 * From the text to the first control of each room around it: the header (1), the block at the caret
 * (2), the bar beside the page (3), an open panel (4), the bar below (5). A room says its place itself,
 * by `data-key-station`. Tab leads on from each.
 */
function goAround(): void {
  const placeOf = (room?: HTMLElement | null) => Number(room?.dataset.keyStation ?? 0);
  // The text of a note has the room of its page around it.
  const focused = document.activeElement?.matches(controls) ? document.activeElement : null;
  const here = placeOf(focused?.closest<HTMLElement>("[data-key-station]"));
  const stops = [...document.querySelectorAll<HTMLElement>("[data-key-station]")]
    .sort((a, b) => placeOf(a) - placeOf(b))
    .flatMap((room) => {
      const control = [...room.querySelectorAll<HTMLElement>(controls)].find((each) =>
        each.checkVisibility({ visibilityProperty: true }),
      );
      return control ? [{ control, place: placeOf(room) }] : [];
    });
  (stops.find(({ place }) => place > here) ?? stops[0])?.control.focus();
}

/** The keys of the whole page, wherever the focus is. Draws nothing. */
export class GlobalKeyHandler extends Component<GlobalKeyHandlerProps> {
  override componentDidMount() {
    keydownStack.stack(this.handleKey);
  }

  override componentWillUnmount() {
    keydownStack.remove(this.handleKey);
  }

  private readonly handleKey = (info: KeyInfo) => {
    const { event } = info;
    const { keyCode, ctrlKey, altKey, shiftKey, metaKey } = event;
    const isTyping = !ctrlKey && !metaKey && !altKey;
    const isAlone = keyCode === keys.escape || keyCode === keys.f10;
    // Looking for a dialog goes through the whole page: too much for the keys of the text.
    if (!handledKeys.has(keyCode) || (isTyping && !isAlone)) return;
    const isMac = appEnvironment.isMac();
    const isCommand = isMac ? metaKey : ctrlKey;
    const consume = (action: () => void) => {
      event.preventDefault();
      event.stopPropagation();
      action();
    };

    if (isCommand && keyCode === keys.save) {
      consume(this.props.onSave);
      return;
    }
    // A dialog belongs to the document below it, which has to stay there.
    if (document.querySelector("[aria-modal=true]")) return;
    const { tabs, selectedId } = this.props.getDocTabs();
    const selectTab = ctrlKey && this.findTabAction(event);
    if (selectTab) {
      consume(selectTab);
    } else if (isCommand && keyCode === keys.w && !shiftKey && tabs.length > 1) {
      consume(() => this.props.onCloseTab(selectedId));
    } else if (isCommand && keyCode === keys.print) {
      consume(this.props.onPrint);
    } else if (isCommand && keyCode === keys.f) {
      event.preventDefault();
      this.props.onShowFindAndReplace(isMac && altKey);
    } else if (keyCode === keys.escape) {
      // The same press closes nothing else.
      if (this.props.onCloseFindAndReplace()) event.preventDefault();
    } else if (!isMac && ctrlKey && keyCode === keys.h) {
      this.props.onShowFindAndReplace(true);
    } else if (keyCode === keys.f10 && !shiftKey) {
      consume(goAround);
    } else if (altKey && shiftKey && !ctrlKey && !metaKey && keyCode === keys.e) {
      consume(this.props.onFullScreenToggle);
    }
  };

  /** The digits are taken also where there is no such tab, or they would type into the document. */
  private findTabAction({ keyCode, shiftKey, altKey }: KeyboardEvent): (() => void) | undefined {
    const { tabs, selectedId } = this.props.getDocTabs();
    if (tabs.length < 2) return undefined;
    const select = (index: number) => {
      const tab = tabs.at(index);
      if (tab) this.props.onSelectTab(tab.id);
    };
    const selected = tabs.findIndex(({ id }) => id === selectedId);
    if (keyCode === keys.tab) {
      if (selected < 0) return () => {};
      return () => select(shiftKey ? selected - 1 : (selected + 1) % tabs.length);
    }
    const isDigit = keyCode >= keys.one && keyCode <= keys.five && !shiftKey && !altKey;
    return isDigit ? () => select(keyCode - keys.one) : undefined;
  }

  override render() {
    return null;
  }
}
