import type { CasBlocks, CasRequest } from "../../renderer/cas/types.ts";
import { blockContents } from "../../renderer/model/records/blockContents.ts";
import { blockUtils } from "../../renderer/model/records/blockUtils.ts";
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";
import type { Block } from "../../renderer/model/records/types.ts";

/** In "P(X ≤ 2) = 0.3 + 0.2 =" the last side asks to be computed, and the first only says of what. SymPy
 * can't read such a side, so a sign that nobody types stands for it meanwhile. `restore` puts the side
 * into the result as it was written. */
export function nameSides(request: CasRequest, read: (request: CasRequest) => unknown) {
  const written = new Map<string, CasBlocks>();
  const restore = (result: CasBlocks): CasBlocks =>
    result.flatMap((block) =>
      block.type
        ? [block]
        : block.text
            .split(/([\ue000-\uf8ff])/)
            .filter(Boolean)
            .flatMap((text) => written.get(text) ?? [{ ...block, text }]),
    );
  const sides = splitSides(request.expr);
  const last = sides.findLastIndex((side) => side.some(({ text }) => text.trim()));
  const canRead = (expr: CasBlocks) => {
    try {
      read({ type: "simplify", expr });
      return true;
    } catch {
      return false;
    }
  };
  const expr = sides.flatMap((side, index): CasBlocks => {
    const equals = index > 0 ? [modelFactory.createTextBlock("=")] : [];
    const isName = hasName(side) || (hasCall(side) && !canRead(side));
    if (index >= last || !isName) return [...equals, ...side];
    const sign = String.fromCharCode(0xe000 + index);
    written.set(sign, side);
    return [...equals, modelFactory.createTextBlock(sign)];
  });
  const isKept = written.size > 0 && isDoneToSides(request, [...written.values()]);
  return { request: isKept ? { ...request, expr } : request, restore };
}

/** Whether the operation leaves what a side means as it is. */
function isDoneToSides(request: CasRequest, sides: readonly CasBlocks[]): boolean {
  if (request.type !== "substitute") {
    return !("variable" in request) && !/^(solve|ask|matrix.*)$/.test(request.type);
  }
  const letters = readLetters(request.from);
  return !sides.some((side) => readLetters(side).includes(letters));
}

const readLetters = (blocks: CasBlocks): string =>
  blockContents.readLetters(modelFactory.createEditorWithSingleLineBlocks(blocks)).trim();

/** At the equals signs outside brackets, without the blanks beside them. Several equations have none that
 * is the last for all. */
function splitSides(blocks: CasBlocks): readonly CasBlocks[] {
  const sides: Block[][] = [[]];
  let depth = 0;
  for (const block of blocks) {
    if (blockUtils.isOpenBlock(block)) depth++;
    if (blockUtils.isCloseBlock(block)) depth--;
    if (block.type || depth > 0) {
      sides.at(-1)?.push(block);
      continue;
    }
    if (/[,;∧∨⇒⇔](?!\ufe00)/u.test(block.text)) return [];
    for (const [index, text] of block.text.split(/\s*=\s*/).entries()) {
      if (index > 0) sides.push([]);
      if (text) sides.at(-1)?.push({ ...block, text });
    }
  }
  return sides;
}

/** "Preis" would come back as a product of its letters, in another order, and A ∩ B has no numbers, unlike
 * {1, 2} ∩ {2}. */
const hasName = (side: CasBlocks): boolean =>
  (side.length === 1 && /^\p{Lu}\p{Ll}{2,}$/u.test(readLetters(side))) ||
  (hasBlock(side, ({ text, type }) => !type && /[∩∪∖]/u.test(text)) &&
    !hasBlock(side, ({ text }) => text.includes("{")));

/** A name before a bracket. */
const hasCall = (side: CasBlocks): boolean =>
  hasBlock(side, ({ text }, next) => blockUtils.isOpenBlock(next) && /\p{L}\s*$/u.test(text));

/** Also in a fraction or a sum. */
const hasBlock = (
  blocks: CasBlocks,
  isWanted: (block: Block, next: Block | undefined) => boolean,
): boolean =>
  blocks.some(
    (block, index) =>
      isWanted(block, blocks[index + 1]) ||
      blockContents
        .list(block)
        .some(({ editor }) => editor.lines.some((line) => hasBlock(line.blocks, isWanted))),
  );
