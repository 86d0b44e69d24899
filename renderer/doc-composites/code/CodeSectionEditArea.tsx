/*
 * Shows stored lines of code in colours, using a highlighter that is loaded on demand. A change of
 * language goes through changeLanguage, which puts highlighter and language into state together;
 * each render then finds the grammar, colours the lines and draws them in groups. The last colours
 * and groups are kept on the instance and passed to the next run. If colouring is only partly
 * done, a timer redraws after a pause. Errors in loading or colouring are logged, and the code is
 * still shown.
 */
import { memo, type ReactNode } from "react";
import { codeLanguages, defaultLanguage } from "../../conversion/codeLanguages.ts";
import { LineElement } from "../../editor-view/elements.ts";
import { paintNearWindow } from "../../editor-view/lazy/paintNearWindow.ts";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { regroup, type StableGroup } from "../../editor-view/lines/stableGroups.ts";
import type { EditAreaProps } from "../../editor-view/types.ts";
import { logService } from "../../model/environment/logService.ts";
import type {
  CodeGrammar,
  CodeSectionConnector,
  CustomLanguage,
  CustomLanguageProvider,
} from "../../model/records/codeLanguageRecords.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { type CodeColours, codeColours } from "./codeColours.ts";
import { type CodeHighlighter, codeHighlighterLoader } from "./codeHighlighterLoader.ts";
import type { CodeLine } from "./codeTokensToLines.ts";
import { customLanguageGrammar } from "./customLanguageGrammar.ts";

interface CodeSectionEditAreaProps extends EditAreaProps {
  /**
   * What the block asks for. The language in state is the one being drawn, and lags behind until
   * loading is done.
   */
  readonly language: string | CustomLanguage | undefined;
  readonly lineNumber: boolean | undefined;
  readonly customLanguageProvider: CustomLanguageProvider | undefined;
  /** Gives the language in the place of all others. */
  readonly codeSectionConnector: CodeSectionConnector | undefined;
  readonly onLoading: () => void;
  readonly onFinished: (isError: boolean) => void;
}

interface CodeSectionEditAreaState {
  /** Both there once the highlighter is. */
  readonly highlighter?: CodeHighlighter | undefined;
  readonly language?: string | CustomLanguage | undefined;
}

const redrawProps = [
  "data",
  "className",
  "fontSizeRatio",
  "language",
  "lineNumber",
  "readOnly",
] as const;

/** For lines without a known language, or before the highlighter is there. */
const noGrammar = {};
/**
 * Gives the whole code back as one plain piece, so lines without a highlighter take the same path
 * as coloured ones.
 */
const noTokens: CodeHighlighter["tokenize"] = (code) => [code];

/** Of lines. */
const groupSize = 50;

/** In milliseconds. What typing has left of the colours is done then. */
const typingPause = 500;

/** Lines of code in colours. They are the stored lines, only cut into other blocks, so that the
 * caret and the keys find their way as in any text. */
export class CodeSectionEditArea extends EditArea<
  CodeSectionEditAreaProps,
  CodeSectionEditAreaState
> {
  // At once where it can be: what is drawn for paper is copied as it first stands.
  override state: CodeSectionEditAreaState = codeHighlighterLoader.loaded
    ? {
        highlighter: codeHighlighterLoader.loaded,
        language: this.props.language ?? defaultLanguage,
      }
    : {};
  /**
   * A token for the newest call of changeLanguage. An older call sees that it differs from its own
   * and leaves the state alone.
   */
  private lastRequest: object | undefined;
  /**
   * The result of the last colouring, handed to the next one as its starting point.
   */
  private colours: CodeColours | undefined;
  /**
   * The grouping of the last render, from which regroup starts. The groups' keys decide which of
   * them React keeps.
   */
  private groups: readonly StableGroup[] = [];
  private pause: ReturnType<typeof setTimeout> | undefined;

  override componentDidMount(): void {
    const { codeSectionConnector } = this.props;
    // Lets the connector ask for a redraw when its language data changes; props and state don't
    // change then.
    if (codeSectionConnector) codeSectionConnector.onLangeDataChange = this.redraw;
    this.changeLanguage(300);
  }

  override shouldComponentUpdate(
    next: CodeSectionEditAreaProps,
    nextState: CodeSectionEditAreaState,
  ): boolean {
    // Callbacks and the other props are left out, so a parent that passes new functions at each
    // render causes no colouring. React goes round this test for forceUpdate, which is why redraw
    // uses it.
    return nextState !== this.state || redrawProps.some((name) => next[name] !== this.props[name]);
  }

  override componentDidUpdate(previous: CodeSectionEditAreaProps): void {
    const { language } = this.props;
    // Nothing to load if the wanted language is the one already drawn.
    if (language !== previous.language && language !== this.state.language) {
      this.changeLanguage(200);
    }
    // Each update starts the wait anew, so with steady typing the redraw comes 500 ms after the
    // last update. It ends once a colouring is no longer partial.
    clearTimeout(this.pause);
    if (this.colours?.isPartial) this.pause = setTimeout(this.redraw, typingPause);
  }

  override componentWillUnmount(): void {
    // Makes a load still under way fail its check, so that it sets no state and calls no
    // onFinished after the unmount.
    this.lastRequest = undefined;
    clearTimeout(this.pause);
    const { codeSectionConnector: connector } = this.props;
    // Another edit area may have put its own function there meanwhile; that one has to stay.
    if (connector?.onLangeDataChange === this.redraw) connector.onLangeDataChange = undefined;
  }

  /** One of the user's own may have been edited. */
  refreshLanguageIfChanged(): void {
    // Only languages of the user's own are objects; the built-in ones are strings and can't be
    // edited.
    if (typeof this.state.language === "object") this.redraw();
  }

  private readonly redraw = (): void => this.forceUpdate();

  /** @param delay in milliseconds, in which the page draws what is more urgent */
  private async changeLanguage(delay: number): Promise<void> {
    const { language = defaultLanguage, onFinished, onLoading } = this.props;
    // A new object is equal to no other. If the language changes twice quickly, the first call
    // wakes up, finds the second's token in lastRequest and returns.
    const request = {};
    this.lastRequest = request;
    onLoading();
    try {
      // Waits for whichever takes longer: a highlighter that is there at once still waits out the
      // delay, and one that takes 900 ms adds no delay to it.
      const [highlighter] = await Promise.all([
        codeHighlighterLoader.load(),
        new Promise((resolve) => setTimeout(resolve, delay)),
      ]);
      if (this.lastRequest !== request) return;
      // Set in one step, so no render sees the new language without a highlighter.
      this.setState({ highlighter, language });
      onFinished(false);
    } catch (error) {
      logService.error(error);
      // A failure is always logged, but reported only for the newest request; an overtaken one
      // must not show an error over its successor.
      if (this.lastRequest === request) onFinished(true);
    }
  }

  private fetchLangData({ allLanguages }: CodeHighlighter): CodeGrammar | undefined {
    const { codeSectionConnector, customLanguageProvider } = this.props;
    // Taken from state, not props: until a new language is ready, the lines keep the colours of
    // the old one.
    const { language = defaultLanguage } = this.state;
    if (codeSectionConnector) return codeSectionConnector.requestLanguageData();
    if (typeof language === "string") {
      // An own-property test, so a name like "constructor" finds no inherited member. Unknown
      // names give undefined, and the lines stay plain.
      return Object.hasOwn(allLanguages, language) ? allLanguages[language] : undefined;
    }
    // The user's latest definition goes before the copy in the block, which serves if the provider
    // no longer has it.
    const newest = codeLanguages.findCustomLanguage(language.id, customLanguageProvider);
    return customLanguageGrammar.convert(newest ?? language);
  }

  private getLines(): readonly CodeLine[] {
    const { highlighter } = this.state;
    // The defaults step in for undefined, so one function covers no highlighter, no grammar and
    // the retry after an error.
    const colour = (grammar = noGrammar, tokenize = noTokens) => {
      const { lines } = this.props.data;
      // If this throws, nothing is assigned and the earlier result remains for the retry in the
      // catch.
      this.colours = codeColours.colour(lines, grammar, tokenize, this.colours);
      return this.colours.lines;
    };
    try {
      return colour(highlighter && this.fetchLangData(highlighter), highlighter?.tokenize);
    } catch (error) {
      logService.error(error);
      // Runs again without grammar or tokenizer, so a faulty grammar costs the colours and not the
      // text.
      return colour();
    }
  }

  protected override getBaseClassname(): string {
    return "code-section-edit-area";
  }

  protected override renderLines(): ReactNode {
    const lines = this.getLines();
    const numberClass = this.props.lineNumber ? getNumberClass(lines.length) : undefined;
    const ids = lines.map(({ id }) => id);
    this.groups = regroup(ids, this.groups, groupSize);
    let end = 0;
    // The groups cover the lines in order. With groups of 50 and 30, the first takes slice(0, 50)
    // and starts at number 1, the second slice(50, 80) and starts at 51.
    return this.groups.map(({ items, key }) => {
      const first = end;
      end += items.length;
      return (
        <CodeLineGroup
          key={key}
          lines={lines.slice(first, end)}
          firstNumber={numberClass ? first + 1 : undefined}
          numberClass={numberClass}
        />
      );
    });
  }
}

function getNumberClass(lineCount: number): string {
  // The class depends on the line count, so all lines share one: 9 lines give "prefix-l10", 10
  // give "prefix-l100", 100 give "prefix-larg". Typing a tenth line therefore redraws every group
  // that shows numbers.
  if (lineCount < 10) return "prefix-l10";
  return lineCount < 100 ? "prefix-l100" : "prefix-larg";
}

interface CodeLineGroupProps {
  /**
   * A new array at each render, so the memo below compares its lines one by one. Only lines that
   * keep their identity through a colouring spare their group a redraw.
   */
  readonly lines: readonly CodeLine[];
  /** Both are there if the lines have numbers. */
  readonly firstNumber: number | undefined;
  readonly numberClass: string | undefined;
}

/** Laid out, drawn and painted by itself, as the groups of a document's lines are. */
const CodeLineGroup = memo(
  ({ firstNumber, lines, numberClass }: CodeLineGroupProps): ReactNode => (
    <line-group ref={paintNearWindow}>
      {lines.map((line, index) => (
        <CodeLineView
          key={line.id}
          line={line}
          number={firstNumber && firstNumber + index}
          numberClass={numberClass}
        />
      ))}
    </line-group>
  ),
  (a, b) =>
    a.firstNumber === b.firstNumber &&
    a.numberClass === b.numberClass &&
    a.lines.length === b.lines.length &&
    a.lines.every((line, index) => line === b.lines[index]),
);

interface CodeLineViewProps {
  readonly line: CodeLine;
  /**
   * Counts from 1, so the truth test in the group never takes a real number for a missing one.
   */
  readonly number: number | undefined;
  readonly numberClass: string | undefined;
}

const CodeLineView = memo(function CodeLineView(props: CodeLineViewProps): ReactNode {
  const { line, number, numberClass } = props;
  return (
    <LineElement className="text-mode code-section-line">
      {numberClass ? (
        <prefix className={`code-line-number ${numberClass}`}>{number}</prefix>
      ) : (
        <prefix />
      )}
      <blocks className="code-line-blocks-container">
        <baselineblock />
        {line.blocks.length === 0 && <emptyblock aria-label="empty line"> </emptyblock>}
        {line.blocks.map(({ id, text, tokenClasses }) => (
          <block key={id} className={classNames(...tokenClasses, "token")}>
            {text}
          </block>
        ))}
      </blocks>
    </LineElement>
  );
});
