import { blockContents } from "../records/blockContents.ts";
import type { Block, CompositeBlock, EditorModel, TagInfo } from "../records/types.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import {
  type DocumentNumbers,
  type FindNumber,
  findNumberIn,
  getFoldedParts,
  numberDocument,
} from "./documentNumbers.ts";
import { findNumberedParts, findTags } from "./numberedParts.ts";
import { references } from "./references.ts";

const prefixes = { equations: "eq", theorems: "thm", captions: "cap", sections: "sec" } as const;
type LabelledKind = keyof typeof prefixes;
type Labels = ReadonlyMap<string | undefined, string>;

interface WrittenEquation {
  readonly tagInfo: TagInfo;
  readonly text: string;
}

/** What those who write documents as text have to know of their numbers, and of who refers to them. */
class WrittenNumbers {
  private readonly documents: readonly EditorModel[];
  private readonly numbered: readonly DocumentNumbers[];
  private links: Links | undefined;
  private readonly labels: Partial<Record<LabelledKind, Labels>> = {};
  readonly find: FindNumber;

  constructor(documents: readonly EditorModel[]) {
    this.documents = documents;
    this.numbered = documents.map((document) => numberDocument(document));
    this.find = findNumberIn(this.numbered);
  }

  /** All that have a number, in their order. */
  listEquations = (): readonly WrittenEquation[] =>
    this.numbered.flatMap(({ equations }) =>
      Array.from(equations).flatMap(([tagInfo, text]) =>
        typeof tagInfo === "string" ? [] : { tagInfo, text },
      ),
    );

  /** Whether one row of cells has several tags, of which this is one. */
  sharesRow = (tagId: string | undefined): boolean => this.getLinks().sharing.has(tagId);
  /** Whether somebody refers to the part, or has named it to do so. */
  needsLabel(id: string | undefined): boolean {
    const { names, targets } = this.getLinks();
    return id !== undefined && (targets.has(id) || names.has(id));
  }

  /** By which others find a part in LaTeX; nothing for one that isn't written. */
  getLabel(kind: LabelledKind, id: string | undefined): string | undefined {
    this.labels[kind] ??= this.createLabels(kind);
    return this.labels[kind].get(id);
  }

  private createLabels(kind: LabelledKind): Labels {
    const { folded, names, taken } = this.getLinks();
    const prefix = getFreePrefix(prefixes[kind], taken);
    const keys = this.numbered.flatMap((numbers) => [...numbers[kind].keys()]);
    const ids = new Set(keys.filter((key) => typeof key === "string"));
    const labels = Array.from(
      ids,
      (id, index) => [id, names.get(id) ?? `${prefix}:${index + 1}`] as const,
    );
    return new Map(labels.filter(([id]) => !folded.has(id)));
  }

  private getLinks(): Links {
    this.links ??= collectLinks(this.documents, this.numbered);
    return this.links;
  }
}

const known = new WeakMap<readonly EditorModel[], WrittenNumbers>();
const noDocuments: readonly EditorModel[] = [];

/** Kept by the list, since every part of a text asks. */
export function getWrittenNumbers(documents: readonly EditorModel[] = noDocuments): WrittenNumbers {
  const numbers = known.get(documents) ?? new WrittenNumbers(documents);
  known.set(documents, numbers);
  return numbers;
}

type Ids = ReadonlySet<string | undefined>;

interface Links {
  /** What references are to. */
  readonly targets: Ids;
  readonly sharing: Ids;
  /** Out of sight in a group. */
  readonly folded: Ids;
  /** The labels that parts were given, by their ids. */
  readonly names: Labels;
  /** These, and those in LaTeX that the document keeps. */
  readonly taken: ReadonlySet<string>;
}

function collectLinks(
  documents: readonly EditorModel[],
  numbered: readonly DocumentNumbers[],
): Links {
  const [targets, sharing] = [new Set<string | undefined>(), new Set<string | undefined>()];
  const texts: string[] = [];
  const labelled = numbered.flatMap(findLabelled);
  for (const document of documents) {
    blockContents.visitBlocks(document, (block) => {
      texts.push(block.text, (block as { readonly rawLatex?: string }).rawLatex ?? "");
      targets.add(references.getTarget(block));
      labelled.push([block.id, (block as Partial<CompositeBlock>).label]);
      for (const tagId of findSharedRows(block)) sharing.add(tagId);
    });
  }
  const folded = new Set(documents.flatMap((document) => [...getFoldedParts(document)]));
  const kept = texts.join("").matchAll(/\\label\{([^{}]*)\}/g);
  const taken = new Set(Array.from(kept, ([, label = ""]) => label));
  const names = new Map<string | undefined, string>();
  for (const [id, label] of labelled) {
    // Of several with one name LaTeX knows only one.
    if (!label || !plainLabel.test(label) || taken.has(label)) continue;
    names.set(id, label);
    taken.add(label);
  }
  return { targets, sharing, folded, names, taken };
}

/** Needs no escape, and separates no names in a list of references. */
const plainLabel = /^[\p{L}\p{N}:;._/+*!?@'() -]+$/u;

type Labelled = readonly [id: string | undefined, label: string | undefined];

/** Equations and headings, which are no blocks. */
const findLabelled = ({ equations, sections }: DocumentNumbers): readonly Labelled[] => [
  ...Array.from(
    equations.keys(),
    (tag): Labelled => (typeof tag === "string" ? [tag, undefined] : [tag.tagId, tag.label]),
  ),
  ...Array.from(sections, ([id, { line }]): Labelled => [id, line.label]),
];

/** The document may have the labels of an earlier export. */
function getFreePrefix(kind: string, taken: ReadonlySet<string>): string {
  const counted = new Set(Array.from(taken, (label) => /^(.*):\d+$/.exec(label)?.[1]));
  let prefix = kind;
  for (let copy = 2; counted.has(prefix); copy += 1) prefix = `${kind}${copy}`;
  return prefix;
}

function findSharedRows(block: Block): readonly (string | undefined)[] {
  const { column = 0, elements, row = 0 } = block as Partial<CompositeBlock>;
  if (!elements || column < 2) return [];
  return Array.from({ length: row }, (_row, r) => {
    const cells = Array.from({ length: column }, (_column, c) => {
      const key = tabularKeys.getKeyFromRowCol(r, c);
      return elements[key];
    });
    const tags = [
      ...findTags(cells),
      ...cells.flatMap((cell) => cell?.lines.flatMap(findNumberedParts) ?? []),
    ].filter(({ kind }) => kind === "equation");
    return tags.length > 1 ? tags.map(({ id }) => id) : [];
  }).flat();
}
