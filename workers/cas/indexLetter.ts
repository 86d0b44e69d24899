import type { CasBlocks, CasRequest } from "../../renderer/cas/types.ts";
import { blockContents } from "../../renderer/model/records/blockContents.ts";
import type { Block, CompositeBlock } from "../../renderer/model/records/types.ts";
import { toEditorLetters } from "../typed-math/editorLetters.ts";

const bigOperatorTexts: readonly string[] = [
  ...["\\sum", "\\prod", "\\coprod", "\\bigcup", "\\bigcap", "\\bigvee", "\\bigwedge"],
];

/** The letter i is the imaginary unit unless a sum or the like counts with it, and whatever a card
 * takes as its variable is one: φ is an angle then, and no golden ratio. */
export function resolveSymbolOverrides(request: CasRequest): ReadonlySet<string> {
  const { expr, assumptions = [] } = request;
  const variable = "variable" in request ? (request.variable ?? []) : [];
  const replaced = request.type === "substitute" ? request.from : [];
  const symbolOverrides = new Set([
    ...(request.symbolOverrides ?? []),
    ...lettersOf(variable),
    ...lettersOf(replaced),
  ]);
  const fields = [
    expr,
    variable,
    ...("from" in request ? [request.from] : []),
    ...("to" in request ? [request.to] : []),
    ...("assumption" in request ? [request.assumption] : []),
    ...assumptions,
  ];
  return fields.flat().some(blockUsesIAsIndex)
    ? new Set([...symbolOverrides, "i"])
    : symbolOverrides;
}

/** Of a field that holds nothing but letters. */
export function lettersOf(blocks: CasBlocks = []): ReadonlySet<string> {
  const texts = blocks.flatMap(({ type, text }) => (type === "composite" ? [] : [text]));
  const isOnlyLetters = /^[\s,{}\p{L}]*$/u.test(texts.join(""));
  return new Set(isOnlyLetters ? toEditorLetters(texts.join("")).match(/\p{L}/gu) : []);
}

function blockUsesIAsIndex(block: Block): boolean {
  if (!block.type) return /\b(KroneckerDelta|LeviCivita)\s*\([^)]*\bi\b/.test(block.text);
  return (
    block.type === "composite" &&
    (isBigOperatorWithIBound(block) || innerBlocks(block).some(blockUsesIAsIndex))
  );
}

function isBigOperatorWithIBound({ text, elements }: CompositeBlock): boolean {
  const bounds = elements.to?.lines.flatMap(({ blocks }) => blocks) ?? [];
  return bigOperatorTexts.includes(text) && bounds.some((block) => /\bi\s*=/.test(block.text));
}

const innerBlocks = (block: Block): readonly Block[] =>
  blockContents
    .listWritten(block)
    .flatMap(({ editor }) => editor.lines.flatMap(({ blocks }) => blocks));
