/*
 * Fetches the highlighter by a dynamic import when it is first asked for, and keeps it in
 * `loaded`, where code that cannot wait may look for it.
 */
import type { CodeGrammar } from "../../model/records/codeLanguageRecords.ts";
import type { CodeTokenStream } from "./codeTokensToLines.ts";

export interface CodeHighlighter {
  readonly allLanguages: Readonly<Record<string, CodeGrammar>>;
  tokenize(code: string, grammar: CodeGrammar): CodeTokenStream;
}

let loading: Promise<CodeHighlighter> | undefined;

/** Loads the highlighter once for the page. After a failure the next call tries again. */
export const codeHighlighterLoader = {
  loaded: undefined as CodeHighlighter | undefined,

  load(): Promise<CodeHighlighter> {
    const { loaded } = codeHighlighterLoader;
    if (loaded) return Promise.resolve(loaded);
    // Calls made meanwhile share this promise. It is cleared after success too, as `loaded`
    // answers from then on.
    loading ??= fetchHighlighter().finally(() => {
      loading = undefined;
    });
    return loading;
  },
};

async function fetchHighlighter(): Promise<CodeHighlighter> {
  const { allLanguages, tokenizeFunc } = await import("./codeHighlighter.ts");
  codeHighlighterLoader.loaded = { allLanguages, tokenize: tokenizeFunc };
  return codeHighlighterLoader.loaded;
}
