/**
 * Types Prism's core for the highlighting code: text and a grammar go in, and a token stream for
 * toLines comes out.
 */
declare module "prismjs/components/prism-core" {
  import type { CodeGrammar } from "../../model/records/codeLanguageRecords.ts";
  import type { CodeTokenStream } from "./codeTokensToLines.ts";

  const prism: {
    manual: boolean;
    readonly languages: Readonly<Record<string, CodeGrammar>>;
    tokenize(text: string, grammar: CodeGrammar): CodeTokenStream;
  };
  export default prism;
}

declare module "prismjs/components/*";
