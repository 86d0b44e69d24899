import type { CasBlocks, CasRequest } from "../../renderer/cas/types.ts";
import { toEditorLetters } from "./editorLetters.ts";

/** Whatever a card takes as its variable is one: φ is an angle then, and no golden ratio. So is what
 * the formula defines: e is a charge in "e = 1.6 ⋅ 10⁻¹⁹". */
export function findVariableLetters(request: CasRequest): ReadonlySet<string> {
  const text = request.expr.map((block) => block.text).join("");
  const given = "variable" in request ? request.variable : [];
  return new Set([
    ...(text.match(definedConstant) ?? []),
    ...lettersOf(request.type === "substitute" ? request.from : given),
  ]);
}

const definedConstant = /(?<=(?:^|[,;])\s*)[ei](?=\s*=)/g;

/** Of a field that holds nothing but letters. */
function lettersOf(blocks: CasBlocks = []): readonly string[] {
  // e₁ leaves e what it is.
  const texts = blocks.flatMap(({ type, text }, index) =>
    type === "composite" || blocks[index + 1]?.text === "\\index" ? [] : [text],
  );
  const isOnlyLetters = /^[\s,{}\p{L}]*$/u.test(texts.join(""));
  return (isOnlyLetters && toEditorLetters(texts.join("")).match(/\p{L}/gu)) || [];
}
