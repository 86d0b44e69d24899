/**
 * Types the parts of Prism's core that split code into tokens, and lets its component files be
 * imported.
 */
declare module "prismjs/components/prism-core" {
  import type { CodeTokenStream } from "./codeTokensToLines.ts";
  import type { CodeGrammar } from "./types.ts";

  const prism: {
    manual: boolean;
    readonly languages: Readonly<Record<string, CodeGrammar>>;
    tokenize(text: string, grammar: CodeGrammar): CodeTokenStream;
  };
  export default prism;
}

declare module "prismjs/components/*";
