import { Component, type ReactNode } from "react";
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { MathEditor } from "../editor-view/MathEditor.tsx";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { logService } from "../model/logService.ts";
import { scheduler } from "../model/scheduler.ts";
import type { CursorRoute, EditorModel, LineModel, SpellCheckLanguage } from "../model/types.ts";
import { batchedUpdates } from "../ui/batchedUpdates.ts";
import { LineSpelling } from "./LineSpelling.ts";
import "./SpellCheckOverlay.css";
import { getSpellCheckErrorWord, type SpellCheckErrorWord } from "./spellCheckErrorWord.ts";
import { spellCheckWorkers } from "./spellCheckWorkers.ts";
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
  readonly paths: readonly string[];
}

const checkDelay = 400;
const scrollDelay = 60;

/**
 * Underlines misspelt words. Only lines near the window are checked and drawn, and only those that
 * have changed go to the checker, once the user pauses. While they write, the marks move with the
 * text in the same frame.
 */
export class SpellCheckOverlay extends Component<SpellCheckOverlayProps, SpellCheckOverlayState> {
  override state: SpellCheckOverlayState = { paths: [] };
  private spelling = new LineSpelling();
  /** The id of the requests; answers to an older one tell of another language or other words. */
  private session = createSession();
  private isChecking = false;
  private nearLines: readonly HTMLElement[] = [];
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
    this.stopListening = spellCheckWorkers.onLoading((language, event) =>
      editor.props.onSpellCheckLoadingEvent?.(language, event),
    );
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
    // Before the browser paints what has changed, and once for all changes until then.
    cancelAnimationFrame(this.frame);
    this.frame = requestAnimationFrame(this.draw);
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

  private readonly onScroll = (): void => this.scrolling.later(this.refresh);

  private readonly refresh = (): void => {
    if (!this.session) return;
    const area = this.props.editor.getEditorHtmlElement();
    this.nearLines = area ? visibleLinesTracker.requestVisibleLines(area) : [];
    if (this.props.language === "none") this.draw();
    else this.check();
  };

  private check(): void {
    if (this.isChecking) return;
    const { session, spelling } = this;
    const lines = this.nearLines
      .map(getLineData)
      .filter((line): line is LineModel => !!line && !spelling.isChecked(line));
    if (lines.length === 0) {
      this.draw();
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

  private readonly draw = (): void => {
    const paths = this.props.language === "none" ? [] : this.buildPaths();
    const { paths: drawn } = this.state;
    if (paths.length === drawn.length && paths.every((path, index) => path === drawn[index])) {
      return;
    }
    batchedUpdates.in(() => this.setState({ paths }));
  };

  private buildPaths(): string[] {
    const { editor } = this.props;
    const root = editor.getMathTypeHtmlElement();
    const marked = this.nearLines.flatMap((element) => {
      const line = element.isConnected && getLineData(element);
      const result = line && this.spelling.get(line);
      return result ? [{ element, result }] : [];
    });
    if (!root || marked.length === 0) return [];
    const origin = zoomRectGeometry.getBCRect(root, editor.getDocZoomContainer());
    return marked.flatMap(({ element, result }) => buildUnderlinePaths(element, result, origin));
  }

  override render(): ReactNode {
    return (
      <svg className="spell-check-overlay" aria-hidden="true">
        {this.state.paths.map((path) => (
          <path key={path} d={path} />
        ))}
      </svg>
    );
  }
}

const createSession = (): string => `ss-${Math.random()}`;

/** The record that the line shows. */
const getLineData = (line: HTMLElement): LineModel | undefined =>
  (editAreaDom.viewOf(line) as { getLineData?(): LineModel } | undefined)?.getLineData?.();
