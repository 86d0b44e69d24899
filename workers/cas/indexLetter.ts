/*
 * Gathers the letters of a request that override their usual meaning. Those the request brings and
 * those found in it are merged, then its blocks are searched, nested ones included, for an i that
 * counts. The first hit ends the search and adds "i".
 */
import type { CasRequest } from "../../renderer/cas/types.ts";
import { bigOperatorSigns } from "../../renderer/model/records/bigOperatorSigns.ts";
import { blockContents } from "../../renderer/model/records/blockContents.ts";
import type { Block, CompositeBlock } from "../../renderer/model/records/types.ts";
import { findVariableLetters } from "../typed-math/variableLetters.ts";

/** The letter i is the imaginary unit unless a sum or the like counts with it, or the request has it
 * as a variable. */
export function resolveSymbolOverrides(request: CasRequest): ReadonlySet<string> {
  const { expr, assumptions = [] } = request;
  const symbolOverrides = new Set([
    ...(request.symbolOverrides ?? []),
    ...findVariableLetters(request),
  ]);
  // The variable is spread into single blocks while the others stay lists, which flat() evens out
  // below.
  const fields = [
    expr,
    ...("variable" in request ? (request.variable ?? []) : []),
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
  // Only a whole word counts: "KroneckerDelta(i, j)" does, "KroneckerDelta(pi, j)" doesn't.
  if (!block.type) return /\b(KroneckerDelta|LeviCivita)\s*\([^)]*\bi\b/.test(block.text);
  return (
    block.type === "composite" &&
    (isBigOperatorWithIBound(block) || innerBlocks(block).some(blockUsesIAsIndex))
  );
}

function isBigOperatorWithIBound({ text, elements }: CompositeBlock): boolean {
  // The counting letter stands in `to`, as in "i=1"; without bounds the list is empty and nothing
  // matches.
  const bounds = elements.to?.lines.flatMap(({ blocks }) => blocks) ?? [];
  return (
    Object.hasOwn(bigOperatorSigns, text) && bounds.some((block) => /\bi\s*=/.test(block.text))
  );
}

const innerBlocks = (block: Block): readonly Block[] =>
  blockContents
    .listWritten(block)
    .flatMap(({ editor }) => editor.lines.flatMap(({ blocks }) => blocks));
