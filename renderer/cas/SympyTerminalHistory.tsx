/*
 * Shows a popup list of earlier command lines and reports which one was picked. After show() the
 * list takes the focus and selects its last line; from then on keys and clicks move selectedIndex
 * or end in hide(), which passes the chosen line, or nothing, to onHide. Lines run meanwhile come
 * in through addCode(), which changes the state and the stored history together.
 */
import { Component, createRef, type KeyboardEvent } from "react";
import { scheduler } from "../model/environment/scheduler.ts";
import { sympyCommandHistory } from "./sympyCommandHistory.ts";

interface SympyTerminalHistoryProps {
  /** The popup has closed, with the chosen line or with none. */
  readonly onHide: (code?: string) => void;
}

interface SympyTerminalHistoryState {
  readonly isShown: boolean;
  /**
   * Each line is also its React key, so the list relies on having no line twice.
   */
  readonly lines: readonly string[];
  /** -1 before anything is selected. */
  readonly selectedIndex: number;
}

export class SympyTerminalHistory extends Component<
  SympyTerminalHistoryProps,
  SympyTerminalHistoryState
> {
  override state: SympyTerminalHistoryState = {
    isShown: false,
    lines: sympyCommandHistory.read(),
    selectedIndex: -1,
  };
  private readonly list = createRef<HTMLDivElement>();

  show(): void {
    this.setState({ isShown: true });
    // While hidden, render() gives null and the ref is empty, so focus and scrolling have to wait
    // until the list is there. If it is gone again by then, nothing happens.
    scheduler.next(() => {
      const list = this.list.current;
      if (!list) return;
      list.focus({ preventScroll: true });
      list.scrollTop = list.scrollHeight;
      // With three lines this selects index 2, with none it stays at -1.
      this.setState(({ lines }) => ({ selectedIndex: lines.length - 1 }));
    });
  }

  hide(code?: string): void {
    this.setState({ isShown: false });
    this.props.onHide(code);
  }

  addCode(code: string): void {
    const lines = sympyCommandHistory.add(this.state.lines, code);
    // The same array back from add() means that nothing changed, which spares the render and the
    // write.
    if (lines === this.state.lines) return;
    this.setState({ lines });
    sympyCommandHistory.write(lines);
  }

  override componentDidUpdate(_previous: object, previous: SympyTerminalHistoryState): void {
    const { selectedIndex } = this.state;
    if (selectedIndex === previous.selectedIndex) return;
    this.list.current?.children[selectedIndex]?.scrollIntoView({ block: "nearest" });
  }

  private readonly handleKey = (event: KeyboardEvent): void => {
    const { lines, selectedIndex } = this.state;
    switch (event.key) {
      case "ArrowUp":
        this.setState({ selectedIndex: Math.max(0, selectedIndex - 1) });
        break;
      case "ArrowDown":
        // Down on the last line leaves the popup. An empty list closes too, as -1 >= -1.
        if (selectedIndex >= lines.length - 1) this.hide();
        else this.setState({ selectedIndex: selectedIndex + 1 });
        break;
      case "Escape":
        this.hide();
        break;
      case "Enter":
        // With nothing selected this is undefined, so Enter then acts like Escape.
        this.hide(lines[selectedIndex]);
        break;
      default:
        return;
    }
    // Only the keys handled above are kept from the browser and from outer handlers; others have
    // returned already.
    event.preventDefault();
    event.stopPropagation();
  };

  override render() {
    const { isShown, lines, selectedIndex } = this.state;
    if (!isShown) return null;
    return (
      <div
        ref={this.list}
        role="listbox"
        aria-label="Commands run before"
        aria-activedescendant={`sympy-history-${selectedIndex}`}
        tabIndex={0}
        className="sympy-history"
        onKeyDown={this.handleKey}
      >
        {lines.map((line, index) => (
          // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/useFocusableInteractive: the list has the keys and the focus
          <div
            key={line}
            id={`sympy-history-${index}`}
            role="option"
            aria-selected={index === selectedIndex}
            onClick={() => this.hide(line)}
          >
            {line}
          </div>
        ))}
      </div>
    );
  }
}
