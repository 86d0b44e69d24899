import { blockContents } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { escapeLatexSigns } from "./latexSigns.ts";
import type { Block, BlockStyle, LineModel, TheoremDefinition, TheoremInfo } from "./types.ts";

type Info = TheoremInfo | null | undefined;

/** What pasted theorems bring along: the document's new definitions, and their keys in it. */
interface TheoremMergeResult {
  /** Only when the document's definitions change. */
  readonly info?: TheoremInfo | undefined;
  /** The pasted key, then the key in the document, where they differ. */
  readonly renamedKeys: ReadonlyMap<string, string>;
}

/** What a document without definitions of its own offers. */
const defaultTheorems: readonly TheoremDefinition[] = [
  { key: "theorem", name: "Theorem", env: "theorem" },
  { key: "lemma", name: "Lemma", env: "lemma" },
  { key: "proposition", name: "Proposition", env: "proposition" },
  { key: "corollary", name: "Corollary", env: "corollary" },
  { key: "conjecture", name: "Conjecture", env: "conjecture" },
  { key: "definition", name: "Definition", env: "definition", italicContent: "false" },
  { key: "example", name: "Example", env: "example", italicContent: "false" },
  { key: "remark", name: "Remark", env: "remark", italicContent: "false" },
];

const defaultTheoremStyle: BlockStyle = { isBold: true };
const defaultCountPaddings = { left: 0.3, right: 0.5 };

/** The kinds of theorem of a document: their definitions, defaults and LaTeX declarations. */
export const theoremRules = {
  getDefaultTheoremStyle: () => defaultTheoremStyle,
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the placeholder as documents store it
  getDefaultCountingTemplate: () => "${count}",
  getDefaultCountPaddings: () => defaultCountPaddings,

  getTheorems,
  getTheorem: (key: string | undefined, info: Info): TheoremDefinition | undefined =>
    getTheorems(info).find((theorem) => theorem.key === key),
  getTheoremOrDefault: (key: string | undefined, info: Info): TheoremDefinition =>
    theoremRules.getTheorem(key, info) ??
    info?.theorems?.[0] ??
    (defaultTheorems[0] as TheoremDefinition),
  getTheoremsByKeys: (keys: readonly string[], info: Info): readonly TheoremDefinition[] =>
    getTheorems(info).filter(({ key }) => keys.includes(key)),
  theoremShouldItalic: (info: Info, theorem: TheoremDefinition): boolean =>
    theorem.italicContent
      ? theorem.italicContent === "true"
      : (info?.theoremContentStyle?.isItalic ?? true),

  merge,
  modifyLinesWithMergeMod,
  findMaster,
  toLatex,
};

function getTheorems(info: Info): readonly TheoremDefinition[] {
  return info?.theorems ?? defaultTheorems;
}

/**
 * Brings pasted kinds into a document. Kinds of one name are the same kind; the document's
 * definition holds then. A new kind gets a key and an environment that the document lacks.
 */
function merge(current: Info, pasted: Info): TheoremMergeResult {
  const theorems = [...getTheorems(current)];
  const count = theorems.length;
  const renamedKeys = new Map<string, string>();
  for (const theorem of pasted?.theorems ?? []) {
    const same = theorems.find(({ name }) => name === theorem.name);
    const key = same?.key ?? findFree(theorem.key, new Set(theorems.map((known) => known.key)));
    if (key !== theorem.key) renamedKeys.set(theorem.key, key);
    if (same) continue;
    const env = findFree(theorem.env, new Set(theorems.map((known) => known.env)));
    theorems.push({ ...theorem, key, env });
  }
  if (theorems.length === count) return { renamedKeys };
  const merged = theorems.map((theorem, index) =>
    index < count ? theorem : renameRelations(theorem, theorems, renamedKeys),
  );
  return { info: { ...current, theorems: merged }, renamedKeys };
}

function findFree(wanted: string, taken: ReadonlySet<string>): string {
  let free = wanted;
  for (let number = 2; taken.has(free); number += 1) free = wanted + number;
  return free;
}

/** A kind that was counted with one that did not come along counts for itself. */
function renameRelations(
  theorem: TheoremDefinition,
  theorems: readonly TheoremDefinition[],
  renamedKeys: ReadonlyMap<string, string>,
): TheoremDefinition {
  const related = theorem.shareWith || theorem.nestedWith;
  if (!related) return theorem;
  const key = renamedKeys.get(related) ?? related;
  if (!theorems.some((known) => known.key === key)) {
    const { shareWith: _share, nestedWith: _nested, numeringType: _type, ...alone } = theorem;
    return alone;
  }
  return { ...theorem, ...(theorem.shareWith ? { shareWith: key } : { nestedWith: key }) };
}

/** The pasted lines with the keys that their theorems have in the document. */
function modifyLinesWithMergeMod(
  lines: readonly LineModel[],
  { renamedKeys }: TheoremMergeResult,
): readonly LineModel[] {
  if (renamedKeys.size === 0) return lines;
  const renameInBlock = (block: Block): Block => {
    const theoremKey =
      blockKinds.isTheorem(block) && block.theoremKey && renamedKeys.get(block.theoremKey);
    return theoremKey ? { ...block, theoremKey } : block;
  };
  return blockContents.mapBlocks({ lines }, renameInBlock).lines;
}

/** Declares the environments of the used kinds, those that others are counted with first. */
function toLatex(keys: readonly string[], info: Info): string {
  const declared = new Set<string>();
  const lines: string[] = [];
  let style = "plain";

  const declare = (theorem: TheoremDefinition, path: readonly string[]): void => {
    if (declared.has(theorem.key)) return;
    const master = findMaster(theorem, info, path);
    if (master) declare(master, [...path, theorem.key]);
    const neededStyle = theoremRules.theoremShouldItalic(info, theorem) ? "plain" : "definition";
    if (neededStyle !== style) lines.push(`\\theoremstyle{${neededStyle}}`);
    style = neededStyle;
    declared.add(theorem.key);
    lines.push(declaration(theorem, master));
  };
  for (const theorem of theoremRules.getTheoremsByKeys(keys, info)) declare(theorem, []);
  return lines.join("\n");
}

/** The kind whose counter this one shares or is counted within; none where they form a circle. */
function findMaster(
  theorem: TheoremDefinition,
  info: Info,
  path: readonly string[],
): TheoremDefinition | undefined {
  if (theorem.ignoreNumbering) return undefined;
  const { numeringType, shareWith, nestedWith } = theorem;
  let key = numeringType === "share" ? shareWith : undefined;
  if (numeringType === "with") key = nestedWith;
  const master = theoremRules.getTheorem(key, info);
  if (!master || master.ignoreNumbering || [...path, theorem.key].includes(master.key)) {
    return undefined;
  }
  // LaTeX counts only with a kind that has a counter of its own.
  const isSharing = master.numeringType === "share";
  return (isSharing && findMaster(master, info, [...path, theorem.key])) || master;
}

function declaration(theorem: TheoremDefinition, master: TheoremDefinition | undefined): string {
  const name = escapeLatexSigns(theorem.name);
  if (theorem.ignoreNumbering) return `\\newtheorem*{${theorem.env}}{${name}}`;
  if (theorem.numeringType === "section") {
    return `\\newtheorem{${theorem.env}}{${name}}[${theorem.section ?? "section"}]`;
  }
  if (!master) return `\\newtheorem{${theorem.env}}{${name}}`;
  return theorem.numeringType === "share"
    ? `\\newtheorem{${theorem.env}}[${master.env}]{${name}}`
    : `\\newtheorem{${theorem.env}}{${name}}[${master.env}]`;
}
