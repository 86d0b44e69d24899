import { type MouseEvent, PureComponent, type ReactNode } from "react";
import type { LineModel } from "../../model/records/types.ts";
import { PauseTask } from "../../ui/dom/PauseTask.ts";
import "../elements.ts";

interface WaitingLinesProps {
  /** What the lines before and those that are missing may take, as `guessRows` has it. */
  readonly rowsBefore: number;
  readonly rows: number;
  readonly drawNext: () => void;
}

/**
 * The end of a long document while its lines are on their way: an empty box, about as high as they will
 * be. It asks for the next ones whenever the page has nothing else to do and nobody types. A tab that
 * isn't displayed waits until it is.
 */
export class WaitingLines extends PureComponent<WaitingLinesProps> {
  private box: HTMLElement | null = null;
  /** Who writes needs no further lines. */
  private readonly drawing = new PauseTask(() => {
    if (this.box?.checkVisibility()) this.props.drawNext();
  });
  /** Tells also when the tab shows again. */
  private readonly sizes = new ResizeObserver(() => this.drawing.request());

  private readonly setBox = (box: HTMLElement | null): void => {
    this.box = box;
  };

  override componentDidMount(): void {
    this.guessHeight();
    if (this.box) this.sizes.observe(this.box);
    this.drawing.request();
  }

  override componentDidUpdate(): void {
    this.guessHeight();
    this.drawing.request();
  }

  override componentWillUnmount(): void {
    this.sizes.disconnect();
    this.drawing.cancel();
  }

  private guessHeight(): void {
    const { box } = this;
    const { rows, rowsBefore } = this.props;
    if (box?.offsetTop) box.style.height = `${(box.offsetTop / rowsBefore) * rows}px`;
  }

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

/** The nearest line is far from where somebody has pressed. */
function ignorePress(event: MouseEvent): void {
  event.preventDefault();
  event.stopPropagation();
}
