import { type MouseEvent, PureComponent, type ReactNode } from "react";
import type { LineModel } from "../../model/records/types.ts";
import "../elements.ts";

interface WaitingLinesProps {
  /** What the lines before and those that are missing may take, as `guessRows` has it. */
  readonly rowsBefore: number;
  readonly rows: number;
  readonly drawNext: () => void;
}

/** Longer than from one letter to the next. */
const typingPause = 300;

/**
 * The end of a long document while its lines are on their way: an empty box, about as high as they will
 * be. It asks for the next ones whenever the page has nothing else to do and nobody types. A tab that
 * isn't displayed waits until it is.
 */
export class WaitingLines extends PureComponent<WaitingLinesProps> {
  private box: HTMLElement | null = null;
  private asked: AbortController | undefined;
  /** Tells also when the tab shows again. */
  private readonly sizes = new ResizeObserver(() => this.ask());

  private readonly setBox = (box: HTMLElement | null): void => {
    this.box = box;
  };

  override componentDidMount(): void {
    this.guessHeight();
    if (this.box) this.sizes.observe(this.box);
    addEventListener("keydown", this.letType, { capture: true });
    this.ask();
  }

  override componentDidUpdate(): void {
    this.guessHeight();
    this.ask();
  }

  override componentWillUnmount(): void {
    this.sizes.disconnect();
    removeEventListener("keydown", this.letType, { capture: true });
    this.asked?.abort();
  }

  private guessHeight(): void {
    const { box } = this;
    const { rows, rowsBefore } = this.props;
    if (box?.offsetTop) box.style.height = `${(box.offsetTop / rowsBefore) * rows}px`;
  }

  /** Not when the browser calls itself idle: on a busy machine that may be never. */
  private ask(delay = 0): void {
    this.asked?.abort();
    this.asked = new AbortController();
    const { signal } = this.asked;
    scheduler.postTask(this.drawNext, { priority: "background", signal, delay }).catch(ignoreAbort);
  }

  /** Who writes needs no further lines, and a letter shouldn't wait for them. */
  private readonly letType = (): void => this.ask(typingPause);

  private readonly drawNext = (): void => {
    if (this.box?.getClientRects().length) this.props.drawNext();
  };

  override render(): ReactNode {
    return <waiting-lines ref={this.setBox} onMouseDown={ignorePress} />;
  }
}

/** Of lines, by the letters of their text: it only says how far the scroll bar reaches. */
export function guessRows(lines: readonly LineModel[]): number {
  return lines.reduce((rows, { blocks }) => {
    const letters = blocks.reduce((sum, { text }) => sum + text.length, 0);
    return rows + Math.max(1, Math.ceil(letters / lettersInRow));
  }, 0);
}

const lettersInRow = 90;

function ignoreAbort(error: unknown): void {
  if (!(error instanceof DOMException && error.name === "AbortError")) throw error;
}

/** The nearest line is far from where somebody has pressed. */
function ignorePress(event: MouseEvent): void {
  event.preventDefault();
  event.stopPropagation();
}
