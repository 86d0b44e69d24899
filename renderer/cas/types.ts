// What crosses the border between the page and the computer algebra worker. The messages carry no
// id: the worker takes one at a time, so answers come in the order of the questions.
import type { Block } from "../model/records/types.ts";

/** The blocks of one line of mathematics. */
export type CasBlocks = readonly Block[];

/** Operations that take nothing but the expression. */
export type PlainCasOperation =
  | "simplify"
  | "expand"
  | "factor"
  | "cancel"
  | "apart"
  | "together"
  | "trigsimp"
  | "powsimp"
  | "radsimp"
  | "ratsimp"
  | "combsimp"
  | "signsimp"
  | "powdenest"
  | "logcombine"
  | "expand_trig"
  | "expand_log"
  | "expand_power_base"
  | "ask"
  | "matrix-determinant"
  | "matrix-inverse"
  | "matrix-transpose"
  | "matrix-rref"
  | "matrix-eigenvalues"
  | "matrix-eigenvectors";

export type CasRequest = CasRequestBase &
  (
    | { readonly type: PlainCasOperation }
    | { readonly type: "substitute"; readonly from: CasBlocks; readonly to: CasBlocks }
    | { readonly type: "solve"; readonly variable?: CasBlocks | undefined }
    | { readonly type: "collect" | "differentiate" | "integrate"; readonly variable: CasBlocks }
    | { readonly type: "refine"; readonly assumption: CasBlocks }
    | { readonly type: "limit"; readonly variable: CasBlocks; readonly to: CasBlocks }
    | {
        readonly type: "sum" | "product";
        readonly variable: CasBlocks;
        readonly from: CasBlocks;
        readonly to: CasBlocks;
      }
  );

export type CasOperationType = CasRequest["type"];

interface CasRequestBase {
  /** Never empty. */
  readonly expr: CasBlocks;
  /** One entry a line. A line "x = variable" declares a name to be a plain variable. */
  readonly assumptions?: readonly CasBlocks[] | undefined;
  /** Names that stand for variables where they would otherwise be constants, such as "e". */
  readonly symbolOverrides?: ReadonlySet<string> | undefined;
}

/** What the page gives in place of a request when a required field is empty. */
export interface CasInfoError {
  readonly type: "info-error";
  readonly msg: string;
}

/** The editor's vocabulary, which the worker needs before its first run. */
export interface CasContext {
  /** Function names that a text may spell, without backslash. */
  readonly constantTextFuncs: readonly string[];
  /** "alpha" to "α", for every letter that has a command. */
  readonly symbolLatexNames: Readonly<Record<string, string>>;
}

/** The text of a raw run, and the blocks when a dump was asked for and could be read. */
export type CasRawResult = readonly [text: string, blocks: CasBlocks | undefined];

export type CasWorkerRequest =
  | { readonly type: "set-ctx-request"; readonly ctx: CasContext }
  | { readonly type: "run-request"; readonly action: CasRequest }
  | { readonly type: "run-raw-request"; readonly code: string; readonly dump: boolean };

export type CasWorkerAnswer =
  | { readonly type: "init-progress-response"; readonly loaded: number; readonly total: number }
  | { readonly type: "init-done-response" }
  /** The worker could not start, or Python has died in it. It answers nothing any more. */
  | { readonly type: "init-error-response"; readonly message: string }
  | { readonly type: "init-ctx-done-response" }
  | { readonly type: "run-log-response"; readonly log: string }
  | { readonly type: "run-response"; readonly blocks: CasBlocks }
  | { readonly type: "run-response-error"; readonly message: string }
  | { readonly type: "run-raw-command-response"; readonly message: CasRawResult };
