import { Component, PureComponent, type ReactNode } from "react";
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { logService } from "../model/environment/logService.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import type {
  CursorRoute,
  EditorModel,
  LineModel,
  SpellCheckLanguage,
} from "../model/records/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { LineSpelling } from "./LineSpelling.ts";
import "./SpellCheckOverlay.css";
import { getSpellCheckErrorWord, type SpellCheckErrorWord } from "./spellCheckErrorWord.ts";
import { spellCheckWorkers } from "./spellCheckWorkers.ts";
import type { SpellCheckLineResult } from "./types.ts";
import { buildUnderlinePaths } from "./underlinePaths.ts";
import { visibleLinesTracker } from "./visibleLinesTracker.ts";

interface SpellCheckOverlayProps {
  readonly editor: MathEditor;
  readonly model: EditorModel;
  readonly language: SpellCheckLanguage;
  /** One on a line. */
  readonly ignoreWords: string;
}

interface SpellCheckOverlayState {
  readonly marks: readonly LineMarks[];
}

/** The underlines of a line, from its own corner on: a line that only moves isn't measured again. */
interface LineMarks {
  readonly id: string;
  readonly paths: readonly string[];
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

interface DrawnLine {
  readonly result: SpellCheckLineResult;
  readonly marks: LineMarks;
}

const checkDelay = 400;
const scrollDelay = 60;

/**
 * Underlines misspelt words. Only lines near the window are checked and drawn, and only those that
 * have changed go to the checker, once the user pauses. While they write, the marks move with the
 * text in the same frame.
 */
export class SpellCheckOverlay extends Component<SpellCheckOverlayProps, SpellCheckOverlayState> {
  override state: SpellCheckOverlayState = { marks: [] };
  private spelling = new LineSpelling();
  /** The id of the requests; answers to an older one tell of another language or other words. */
  private session = createSession();
  private isChecking = false;
  private nearLines: readonly HTMLElement[] = [];
  private readonly drawn = new WeakMap<HTMLElement, DrawnLine>();
  private frame = 0;
  private stopListening = () => {};
  private readonly pause = scheduler.createLaterRunObject("latest", checkDelay);
  private readonly scrolling = scheduler.createLaterRunObject("first-request", scrollDelay);
  /** Lines that were measured, fonts that came in, a tab that shows again. */
  private readonly sizeObserver = new ResizeObserver(() => this.refreshSpellCheckPosition());

  override componentDidMount(): void {
    const { editor } = this.props;
    const root = editor.getMathTypeHtmlElement();
    if (root) this.sizeObserver.observe(root);
    this.stopListening = spellCheckWorkers.onLoading((language, event) => {
      editor.props.onSpellCheckLoadingEvent?.(language, event);
      // After a failure and another try, nobody has asked again.
      if (event.type === "spell-check-loaded-result" && event.status === "ok") this.refresh();
    });
    // Whatever scrolls around the page; the event doesn't bubble.
    document.addEventListener("scroll", this.onScroll, { capture: true, passive: true });
    this.pause.later(this.refresh);
  }

  override shouldComponentUpdate(
    next: SpellCheckOverlayProps,
    nextState: SpellCheckOverlayState,
  ): boolean {
    return (
      nextState !== this.state ||
      next.model !== this.props.model ||
      next.language !== this.props.language ||
      next.ignoreWords !== this.props.ignoreWords
    );
  }

  override componentDidUpdate(previous: SpellCheckOverlayProps): void {
    const { ignoreWords, language, model } = this.props;
    if (language !== previous.language || ignoreWords !== previous.ignoreWords) {
      this.refreshSpellCheckAll();
    } else if (model !== previous.model) {
      this.refreshSpellCheckPosition();
    }
  }

  override componentWillUnmount(): void {
    this.session = "";
    this.stopListening();
    this.sizeObserver.disconnect();
    document.removeEventListener("scroll", this.onScroll, { capture: true });
    this.pause.cancel();
    this.scrolling.cancel();
    cancelAnimationFrame(this.frame);
  }

  /** Lines have moved or changed. */
  refreshSpellCheckPosition(): void {
    if (this.props.language === "none") return;
    // Before the browser paints what has changed, and once for all changes until then.
    cancelAnimationFrame(this.frame);
    this.frame = requestAnimationFrame(() => this.draw());
    this.pause.later(this.refresh);
  }

  /** Nothing known holds any longer. The old marks stay until the new ones are there. */
  refreshSpellCheckAll(): void {
    this.spelling = new LineSpelling();
    this.session = createSession();
    this.isChecking = false;
    scheduler.next(this.refresh);
  }

  getSpellCheckErrorWord(route: CursorRoute): SpellCheckErrorWord | undefined {
    const line = this.props.editor.getModel().lines[route.lineIndex];
    const result = line && this.spelling.get(line);
    return result && getSpellCheckErrorWord(route, line, result);
  }

  private readonly onScroll = (): void => {
    if (this.props.language !== "none") this.scrolling.later(this.refresh);
  };

  private readonly refresh = (): void => {
    if (!this.session) return;
    if (this.props.language === "none") {
      this.setState({ marks: [] });
      return;
    }
    const area = this.props.editor.getEditorHtmlElement();
    this.nearLines = area ? visibleLinesTracker.requestVisibleLines(area) : [];
    this.check();
  };

  private check(): void {
    if (this.isChecking) return;
    const { session, spelling } = this;
    const lines = this.nearLines
      .map(getLineData)
      .filter((line): line is LineModel => !!line && !spelling.isChecked(line));
    if (lines.length === 0) {
      this.draw(true);
      return;
    }
    this.isChecking = true;
    this.requestCheck(lines)
      .then((results) => {
        if (session !== this.session) return;
        for (const [index, line] of lines.entries()) spelling.set(line, results.get(index));
        this.isChecking = false;
        // Some may have come into view or changed meanwhile.
        this.check();
      })
      .catch((error) => {
        if (session === this.session) this.isChecking = false;
        logService.warn(error);
      });
  }

  private async requestCheck(lines: readonly LineModel[]) {
    const { ignoreWords, language } = this.props;
    const { data } = await spellCheckWorkers.request(
      {
        action: "check-multiple-lines",
        request: { lines: lines.map((line, index) => ({ line, index })) },
        ignoreWords: ignoreWords.split("\n").map((word) => word.trim()),
      },
      language,
      this.session,
    );
    const results = data?.type === "lines-result" ? data.lines : [];
    return new Map(results.map((result) => [result.lineIndex, result]));
  }

  /** Without `measuresAll`, what a letter can't have changed is taken to look the same. */
  private draw(measuresAll = false): void {
    const marks = this.buildMarks(measuresAll);
    const { marks: shown } = this.state;
    if (marks.length === shown.length && marks.every((mark, index) => mark === shown[index])) {
      return;
    }
    batchedUpdates.in(() => this.setState({ marks }));
  }

  private buildMarks(measuresAll: boolean): LineMarks[] {
    const { editor } = this.props;
    const root = editor.getMathTypeHtmlElement();
    const marked = this.nearLines.flatMap((element) => {
      const line = element.isConnected && getLineData(element);
      const result = line && this.spelling.get(line);
      return result ? [{ element, id: line.id, result }] : [];
    });
    if (!root || marked.length === 0) return [];
    const origin = zoomRectGeometry.getBCRect(root, editor.getDocZoomContainer());
    // Lines stand below each other: where the last one hasn't moved, none has. A new section number
    // in front of a line is seen by the measuring after the pause.
    const last = marked.at(-1)?.element;
    const shown = last && this.drawn.get(last)?.marks;
    const haveMoved = measuresAll || !shown || !isSamePlace(shown, measurePlace(last, origin));
    return marked.map(({ element, id, result }) => {
      const known = this.drawn.get(element);
      const isKnown = known?.result === result && !measuresAll;
      if (isKnown && !haveMoved) return known.marks;
      const place = measurePlace(element, origin);
      const { width, height } = known?.marks ?? {};
      const paths =
        isKnown && width === place.width && height === place.height
          ? known.marks.paths
          : buildUnderlinePaths(element, result, zoomRectGeometry.getBCRect(element, origin.zc));
      const isSame =
        known && isSamePlace(known.marks, place) && known.marks.paths.join() === paths.join();
      const marks = isSame ? known.marks : { id, paths, ...place };
      this.drawn.set(element, { result, marks });
      return marks;
    });
  }

  override render(): ReactNode {
    return <Underlines marks={this.state.marks} />;
  }
}

class Underlines extends PureComponent<SpellCheckOverlayState> {
  override render(): ReactNode {
    return (
      <svg className="spell-check-overlay" aria-hidden="true">
        {this.props.marks.map((marks) => (
          <LineUnderlines key={marks.id} marks={marks} />
        ))}
      </svg>
    );
  }
}

class LineUnderlines extends PureComponent<{ readonly marks: LineMarks }> {
  override render(): ReactNode {
    const { left, paths, top } = this.props.marks;
    return (
      <g transform={`translate(${left} ${top})`}>
        {paths.map((path, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a mark has no identity but its place.
          <path key={index} d={path} />
        ))}
      </g>
    );
  }
}

type Place = Omit<LineMarks, "id" | "paths">;

function measurePlace(line: HTMLElement, origin: ZoomRect): Place {
  const rect = zoomRectGeometry.getBCRectToRect(line, origin);
  return {
    left: Math.round(rect.left),
    top: Math.round(rect.top),
    width: Math.round(zoomRectGeometry.widthOf(rect)),
    height: Math.round(zoomRectGeometry.heightOf(rect)),
  };
}

const isSamePlace = (a: Place, b: Place): boolean =>
  a.left === b.left && a.top === b.top && a.width === b.width && a.height === b.height;

const createSession = (): string => `ss-${Math.random()}`;

/** The record that the line shows. */
const getLineData = (line: HTMLElement): LineModel | undefined =>
  (editAreaDom.viewOf(line) as { getLineData?(): LineModel } | undefined)?.getLineData?.();
