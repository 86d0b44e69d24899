import type { CasRequest } from "../../renderer/cas/types.ts";
import type { Block, CompositeBlock } from "../../renderer/model/types.ts";

const bigOperatorTexts: readonly string[] = [
  ...["\\sum", "\\prod", "\\coprod", "\\bigcup", "\\bigcap", "\\bigvee", "\\bigwedge"],
];

/** The letter i is the imaginary unit unless a sum or the like counts with it. */
export function resolveSymbolOverrides(request: CasRequest): ReadonlySet<string> {
  const { expr, assumptions = [], symbolOverrides = new Set() } = request;
  const fields = [
    expr,
    ...("variable" in request && request.variable ? [request.variable] : []),
    ...("from" in request ? [request.from] : []),
    ...("to" in request ? [request.to] : []),
    ...("assumption" in request ? [request.assumption] : []),
    ...assumptions,
  ];
  return fields.flat().some(blockUsesIAsIndex)
    ? new Set([...symbolOverrides, "i"])
    : symbolOverrides;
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

function innerBlocks({ elements }: CompositeBlock): readonly Block[] {
  return Object.values(elements).flatMap(
    (editor) => editor?.lines.flatMap(({ blocks }) => blocks) ?? [],
  );
}
