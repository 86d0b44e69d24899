// The highlighter with its grammars, a file of its own that the page loads with the first code.
import { prism } from "./codeHighlighterCore.ts";
// A grammar stands behind those that it builds on.
import "prismjs/components/prism-markup";
import "prismjs/components/prism-css";
import "prismjs/components/prism-clike";
import "prismjs/components/prism-javascript";
import "prismjs/components/prism-typescript";
import "prismjs/components/prism-c";
import "prismjs/components/prism-cpp";
import "prismjs/components/prism-csharp";
import "prismjs/components/prism-java";
import "prismjs/components/prism-go";
import "prismjs/components/prism-rust";
import "prismjs/components/prism-r";
import "prismjs/components/prism-python";
import "prismjs/components/prism-bash";
import "prismjs/components/prism-json";
import "prismjs/components/prism-latex";
import "prismjs/components/prism-matlab";
import "prismjs/components/prism-markdown";

export const allLanguages = prism.languages;
export const tokenizeFunc = prism.tokenize;
