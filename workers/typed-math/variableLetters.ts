import type { CasBlocks, CasRequest } from "../../renderer/cas/types.ts";
import { toEditorLetters } from "./editorLetters.ts";

/** Whatever a card takes as its variable is one: φ is an angle then, and no golden ratio. */
export function findVariableLetters(request: CasRequest): ReadonlySet<string> {
  if (request.type === "substitute") return lettersOf(request.from);
  return lettersOf("variable" in request ? request.variable : []);
}

/** Of a field that holds nothing but letters. */
function lettersOf(blocks: CasBlocks = []): ReadonlySet<string> {
  const texts = blocks.flatMap(({ type, text }) => (type === "composite" ? [] : [text]));
  const isOnlyLetters = /^[\s,{}\p{L}]*$/u.test(texts.join(""));
  return new Set(isOnlyLetters ? toEditorLetters(texts.join("")).match(/\p{L}/gu) : []);
}
