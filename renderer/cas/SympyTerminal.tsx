/*
 * Takes Python lines, has the runner execute them and shows commands, answers and failures in a
 * log. A submitted line goes into the history and then to the runner, which tells at once what to
 * log or clear and later gives the answer; an answer with a dump is also offered to the document
 * through onAddBlocks. The panel can add the programs of its own operations with logProgram.
 * Hiding is done by style alone, so the component stays mounted with its log, its history and its
 * half-typed line.
 */
import { Component, createRef, type FormEvent, type KeyboardEvent } from "react";
import type { CasEngineClient } from "./casEngine.ts";
import { SympyTerminalHistory } from "./SympyTerminalHistory.tsx";
import { SympyTerminalRunner } from "./sympyTerminalRunner.ts";
import "./SympyTerminal.css";
import type { CasBlocks } from "./types.ts";

interface SympyTerminalProps {
  readonly casEngine: Pick<CasEngineClient, "runRawCode">;
  readonly visible: boolean;
  readonly height: number;
  /** False when the document has no place for them. */
  readonly onAddBlocks: (blocks: CasBlocks) => boolean;
}

interface LogLine {
  readonly id: number;
  /**
   * Also the end of the CSS class: "answer" is drawn with sympy-answer, so a new kind needs a
   * style of that name.
   */
  readonly kind: "command" | "answer" | "program" | "failure";
  readonly text: string;
}

interface SympyTerminalState {
  readonly log: readonly LogLine[];
  readonly typed: string;
}

const MAX_LOG_LINES = 300;

/** Python lines beside the panel's operations, in the same engine. It keeps its log while hidden. */
export class SympyTerminal extends Component<SympyTerminalProps, SympyTerminalState> {
  override state: SympyTerminalState = { log: [], typed: "" };
  /**
   * Takes the engine from the first props; a different casEngine passed later isn't picked up.
   */
  private readonly runner = new SympyTerminalRunner(this.props.casEngine);
  private readonly history = createRef<SympyTerminalHistory>();
  private readonly input = createRef<HTMLInputElement>();
  private readonly logElement = createRef<HTMLDivElement>();
  /**
   * Goes on counting when the log is cleared, so the ids, which serve as React keys, don't repeat.
   */
  private lastId = 0;

  /** What an operation of the panel has run. */
  logProgram(text: string): void {
    this.addToLog("program", text);
  }

  /** The oldest lines give way. */
  private addToLog(kind: LogLine["kind"], text: string): void {
    // A text becomes one entry per line, and line breaks at its end add none: "a\nb\n" gives two
    // entries. The limit of the log therefore counts lines, not answers.
    const lines = text
      .trimEnd()
      .split("\n")
      .map((line) => ({ id: ++this.lastId, kind, text: line }));
    // Several texts may be added before the next drawing, so each update must build on the one
    // before it and not on this.state. With 299 lines and 3 new ones, the oldest two are dropped.
    this.setState(({ log }) => ({ log: [...log, ...lines].slice(-MAX_LOG_LINES) }));
  }

  override componentDidUpdate(
    previous: SympyTerminalProps,
    { log }: Readonly<SympyTerminalState>,
  ): void {
    const element = this.logElement.current;
    // Showing the terminal counts as a change too: while it isn't displayed the element has no
    // height to scroll, so lines logged in the meantime need it then.
    const isChanged = log !== this.state.log || previous.visible !== this.props.visible;
    if (element && isChanged) element.scrollTop = element.scrollHeight;
    // Only the step from hidden to visible takes the focus; new lines in the log don't pull it
    // away from the document.
    if (this.props.visible && !previous.visible) this.input.current?.focus();
  }

  private readonly handleSubmit = async (event: FormEvent): Promise<void> => {
    event.preventDefault();
    const { typed } = this.state;
    // A blank line is neither run nor remembered.
    if (!typed.trim()) return;
    // Emptied before the answer arrives, so the next line can be typed during a long computation.
    this.setState({ typed: "" });
    this.history.current?.addCode(typed.trim());
    // The runner gets the line as typed, with leading spaces, while the history keeps it trimmed.
    const { clearLog, commandLogs, runResult } = this.runner.run(typed);
    // Must come before the command lines are added, or clearing would remove them as well.
    if (clearLog) this.setState({ log: [] });
    for (const line of commandLogs) this.addToLog("command", line);
    const answer = await runResult;
    // Some lines have no answer, and then the command alone stays in the log.
    if (!answer) return;
    if (answer.text) this.addToLog("answer", answer.text);
    // Text and dump are independent: an answer may be logged, put into the document, or both.
    // Without a dump onAddBlocks isn't called, so the hint appears only when the document refused
    // the blocks.
    if (answer.dump && !this.props.onAddBlocks(answer.dump)) {
      this.addToLog("failure", "Put the caret into a formula: the result goes below it.");
    }
  };

  private readonly handleKey = (event: KeyboardEvent): void => {
    if (event.key !== "ArrowUp") return;
    // Otherwise the browser would also move the caret to the start of the input.
    event.preventDefault();
    this.history.current?.show();
  };

  private readonly handleHistoryHide = (code?: string): void => {
    // Closing the history without a choice passes no code, and the line typed so far is kept. The
    // focus returns to the input in both cases.
    if (code !== undefined) this.setState({ typed: code });
    this.input.current?.focus();
  };

  override render() {
    const { height, visible } = this.props;
    const { log, typed } = this.state;
    return (
      <section
        aria-label="SymPy terminal"
        className="sympy-terminal"
        style={{ height, display: visible ? undefined : "none" }}
      >
        <div ref={this.logElement} className="sympy-log" role="log">
          {log.length === 0 && (
            <div className="sympy-hint">
              Python with SymPy. #add(…) puts a result into the document, #clear empties this log, ↑
              shows earlier lines.
            </div>
          )}
          {log.map(({ id, kind, text }) => (
            <div key={id} className={`sympy-${kind}`}>
              {text}
            </div>
          ))}
        </div>
        <form className="sympy-input" onSubmit={this.handleSubmit}>
          <span aria-hidden>&gt;&gt;&gt;</span>
          <input
            ref={this.input}
            aria-label="Python command"
            autoComplete="off"
            autoCapitalize="off"
            spellCheck={false}
            value={typed}
            onChange={(event) => this.setState({ typed: event.target.value })}
            onKeyDown={this.handleKey}
          />
        </form>
        <SympyTerminalHistory ref={this.history} onHide={this.handleHistoryHide} />
      </section>
    );
  }
}
