import { blockContents } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { escapeLatexSigns } from "./latexSigns.ts";
import type {
  Block,
  BlockStyle,
  EditorModel,
  LineModel,
  TheoremDefinition,
  TheoremInfo,
} from "./types.ts";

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
  /** In a list of kinds. Only one of two with the same name has numbers. */
  getTitle: (theorem: TheoremDefinition, theorems: readonly TheoremDefinition[]): string => {
    const { ignoreNumbering, name } = theorem;
    const hasTwin = theorems.some((other) => other !== theorem && other.name === name);
    return ignoreNumbering && hasTwin ? `${name} (no number)` : name;
  },
  getTheoremsByKeys: (keys: readonly string[], info: Info): readonly TheoremDefinition[] =>
    getTheorems(info).filter(({ key }) => keys.includes(key)),
  theoremShouldItalic: (info: Info, theorem: TheoremDefinition): boolean =>
    theorem.italicContent
      ? theorem.italicContent === "true"
      : (info?.theoremContentStyle?.isItalic ?? true),

  /** How many theorems of each kind a document has, also where it is folded. */
  countUsages,
  findUsed,
  findKind,
  setKind,
  findCounted,
  merge,
  modifyLinesWithMergeMod,
  findMaster,
  /** Its name in LaTeX. */
  getEnvironment,
  toLatex,
};

function getTheorems(info: Info): readonly TheoremDefinition[] {
  return info?.theorems ?? defaultTheorems;
}

function countUsages(document: EditorModel): ReadonlyMap<string, number> {
  const usages = new Map<string, number>();
  blockContents.visitBlocks(document, (block) => {
    if (!blockKinds.isTheorem(block)) return;
    const { key } = theoremRules.getTheoremOrDefault(block.theoremKey, document.theoremInfo);
    usages.set(key, (usages.get(key) ?? 0) + 1);
  });
  return usages;
}

/** Whether a document has theorems of a kind. It is read once, when the first question comes. */
function findUsed(document: EditorModel): (key: string) => boolean {
  let usages: ReadonlyMap<string, number> | undefined;
  return (key) => {
    usages ??= countUsages(document);
    return usages.has(key);
  };
}

/** The key of a theorem's kind; nothing when the document has no such theorem. */
function findKind(document: EditorModel, theoremId: string | undefined): string | undefined {
  let found: string | undefined;
  blockContents.visitBlocks(document, (block) => {
    if (!blockKinds.isTheorem(block) || block.id !== theoremId) return;
    found = theoremRules.getTheoremOrDefault(block.theoremKey, document.theoremInfo).key;
  });
  return found;
}

/** The theorem stays the one that references know. */
function setKind(
  document: EditorModel,
  theoremId: string | undefined,
  theoremKey: string | undefined,
): EditorModel {
  if (theoremKey === findKind(document, theoremId)) return document;
  return blockContents.mapBlocks(document, (block) =>
    blockKinds.isTheorem(block) && block.id === theoremId ? { ...block, theoremKey } : block,
  );
}

/** The kinds of theorems, and those that they are counted with. */
function findCounted(info: Info, isUsed: (key: string) => boolean): readonly TheoremDefinition[] {
  const theorems = getTheorems(info);
  const counted = new Set<TheoremDefinition | undefined>();
  for (const theorem of theorems) {
    let next = isUsed(theorem.key) ? theorem : undefined;
    while (next && !counted.has(next)) {
      counted.add(next);
      next = findRelated(next, info);
    }
  }
  return theorems.filter((theorem) => counted.has(theorem));
}

/**
 * Brings kinds of another document into this one. Kinds of one name are the same kind, unless one of two
 * that come has numbers and the other none. So is one of the usual kinds under two names, such as "Satz"
 * and "Theorem". The document's kinds stay as they are, but for those that are what every new document
 * has and count nothing yet: they become what comes. A new kind gets a key and an environment that the
 * document lacks.
 */
function merge(current: Info, pasted: Info, isUsed: (key: string) => boolean): TheoremMergeResult {
  const renamedKeys = new Map<string, string>();
  const added = pasted?.theorems ?? [];
  if (added.length === 0) return { renamedKeys };
  const known = getTheorems(current);
  const counted = findCounted(current, isUsed);
  const untouched = known.filter((theorem) => isUsual(theorem) && !counted.includes(theorem));
  const theorems = [...known];
  for (const theorem of added) {
    const same = findNamed(theorem, theorems, added) ?? findRenamed(theorem, theorems, added);
    const key = same?.key ?? findFree(theorem.key, new Set(theorems.map((other) => other.key)));
    if (key !== theorem.key) renamedKeys.set(theorem.key, key);
    if (!same) {
      const env = findFree(theorem.env, new Set(theorems.map((other) => other.env)));
      theorems.push({ ...theorem, key, env });
    } else if (untouched.includes(same)) {
      theorems[theorems.indexOf(same)] = { ...same, ...theorem, key, env: same.env };
    }
  }
  const merged = theorems.map((theorem) =>
    known.includes(theorem) ? theorem : renameRelations(theorem, theorems, renamedKeys),
  );
  const isChanged = JSON.stringify(merged) !== JSON.stringify(known);
  return { info: isChanged ? { ...current, theorems: merged } : undefined, renamedKeys };
}

/** Whether nobody has set anything for the kind. */
const isUsual = (theorem: TheoremDefinition): boolean =>
  defaultTheorems.some((usual) => JSON.stringify(usual) === JSON.stringify(theorem));

/** Beside "Remark 1" there may be remarks without a number. */
function findNamed(
  theorem: TheoremDefinition,
  theorems: readonly TheoremDefinition[],
  pasted: readonly TheoremDefinition[],
): TheoremDefinition | undefined {
  const named = theorems.filter(({ name }) => name === theorem.name);
  const isCounted = ({ ignoreNumbering }: TheoremDefinition) => !ignoreNumbering;
  const isLike = (other: TheoremDefinition) => isCounted(other) === isCounted(theorem);
  const hasTwin = pasted.some((other) => other.name === theorem.name && !isLike(other));
  return named.find(isLike) ?? (hasTwin ? undefined : named[0]);
}

/** One of the usual kinds, whatever the document calls it, unless another pasted kind bears that name. */
function findRenamed(
  { env, key }: TheoremDefinition,
  theorems: readonly TheoremDefinition[],
  pasted: readonly TheoremDefinition[],
): TheoremDefinition | undefined {
  const isSame = (theorem: TheoremDefinition) => theorem.key === key && theorem.env === env;
  const own = defaultTheorems.some(isSame) ? theorems.find(isSame) : undefined;
  return pasted.some(({ name }) => name === own?.name) ? undefined : own;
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

  const declare = (theorem: TheoremDefinition): void => {
    if (declared.has(theorem.key)) return;
    const master = findMaster(theorem, info);
    if (master) declare(master);
    const neededStyle = theoremRules.theoremShouldItalic(info, theorem) ? "plain" : "definition";
    if (neededStyle !== style) lines.push(`\\theoremstyle{${neededStyle}}`);
    style = neededStyle;
    declared.add(theorem.key);
    lines.push(declaration(theorem, master));
  };
  // LaTeX has proofs
  const kinds = theoremRules.getTheoremsByKeys(keys, info).filter(({ env }) => env !== "proof");
  for (const theorem of kinds) declare(theorem);
  return lines.join("\n");
}

/** The kind whose counter this one shares or is counted within. Where several kinds ask for each
 * other, the first of them has a counter of its own. */
function findMaster(theorem: TheoremDefinition, info: Info): TheoremDefinition | undefined {
  const related = findRelated(theorem, info);
  if (!related || isFirstOfCircle(theorem, info)) return undefined;
  // LaTeX counts only with a kind that has a counter of its own.
  return (related.numeringType === "share" && findMaster(related, info)) || related;
}

function findRelated(theorem: TheoremDefinition, info: Info): TheoremDefinition | undefined {
  const { ignoreNumbering, key, nestedWith, numeringType, shareWith } = theorem;
  const wanted = { share: shareWith, with: nestedWith }[numeringType as "share" | "with"];
  const related = ignoreNumbering ? undefined : theoremRules.getTheorem(wanted, info);
  return related?.ignoreNumbering || related?.key === key ? undefined : related;
}

function isFirstOfCircle(theorem: TheoremDefinition, info: Info): boolean {
  const circle = [theorem];
  for (;;) {
    const next = findRelated(circle.at(-1) as TheoremDefinition, info);
    if (!next) return false;
    if (next.key === theorem.key) break;
    if (circle.includes(next)) return false;
    circle.push(next);
  }
  return getTheorems(info).find((known) => circle.includes(known)) === theorem;
}

function declaration(theorem: TheoremDefinition, master: TheoremDefinition | undefined): string {
  const name = escapeLatexSigns(theorem.name);
  const env = getEnvironment(theorem);
  if (theorem.ignoreNumbering) return `\\newtheorem*{${env}}{${name}}`;
  if (theorem.numeringType === "section") {
    return `\\newtheorem{${env}}{${name}}[${theorem.section ?? "section"}]`;
  }
  if (!master) return `\\newtheorem{${env}}{${name}}`;
  return theorem.numeringType === "share"
    ? `\\newtheorem{${env}}[${getEnvironment(master)}]{${name}}`
    : `\\newtheorem{${env}}{${name}}[${getEnvironment(master)}]`;
}

/** Names of commands that LaTeX has already, among those that people give to statements. */
const takenNames = new Set(
  (
    "abstract center date description derivative equation evaluated figure gradient identity item " +
    "line list matrix note order part probability quote rule section table text title variation"
  ).split(" "),
);

function getEnvironment({ env }: TheoremDefinition): string {
  const name = env.replace(/[^\p{L}\p{N}-]/gu, "") || "statement";
  const star = env.endsWith("*") ? "*" : "";
  return (takenNames.has(name) ? `${name}text` : name) + star;
}
