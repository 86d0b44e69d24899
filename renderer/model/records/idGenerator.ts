// The kind of a diagram entity is told by the prefix of its id alone, so the prefixes below are
// part of the saved format.

type Prefix = "de" | "dc" | "da" | "dl" | "ds" | "di" | "dp" | "dg" | "temp" | "guide";

/** Makes and tests every id of a document. */
export const idGenerator = {
  /** For editors, lines and blocks. */
  nextId: () => `n${randomFraction()}`,

  nextDiagramEditorId: () => nextWithPrefix("de"),
  nextDiagramControlledEditorId: (ownerId: string) => `dexy_${ownerId}_${randomDigits()}`,
  nextDiagramConnectionId: () => nextWithPrefix("dc"),
  nextDiagramArrowId: () => nextWithPrefix("da"),
  nextDiagramLinkedEntityId: () => nextWithPrefix("dl"),
  nextDiagramShapeId: () => nextWithPrefix("ds"),
  nextDiagramIntersectionId: () => nextWithPrefix("di"),
  nextDiagramCompositeShapeId: () => nextWithPrefix("dp"),
  nextDiagramGroupEntityId: () => nextWithPrefix("dg"),
  nextTemporaryEntity: () => nextWithPrefix("temp"),
  nextDiagramGuideId: (index?: number) =>
    index === undefined ? nextWithPrefix("guide") : `guide000000${index}`,

  /** For an arrow inside a commutative diagram. */
  nextXyMatrixArrowId: () => `xya${randomDigits()}`,

  /** For an equation tag. */
  nextTagId: () => `tid${randomFraction()}`,

  /** For a work in a bibliography. */
  nextWorkId: () => `csl-${randomFraction()}`,

  /** A fresh id of the same kind. */
  nextIdByPreviousId(id: string): string {
    const prefix = diagramPrefixes.find((candidate) => strStartsWith(id, candidate));
    if (!prefix) throw new Error("not support now");
    return nextWithPrefix(prefix);
  },

  isDiagramEditorId: (id: string) => strStartsWith(id, "de"),
  /** Not the labels that a diagram shape owns. */
  isStrictDiagramEditorId: (id: string) => /^de[0-9]/.test(id),
  isDiagramControlledEditorId: (id: string) => strStartsWith(id, "dexy_"),
  getDiagramControlledEditorOwnerId: (id: string): string | undefined =>
    strStartsWith(id, "dexy_") ? id.split("_")[1] : undefined,
  isDiagramConnectionId: (id: string) => strStartsWith(id, "dc"),
  isDiagramIntersectionId: (id: string) => strStartsWith(id, "di"),
  isDiagramCompositeShapeId: (id: string) => strStartsWith(id, "dp"),
  isDiagramGroupId: (id: string) => strStartsWith(id, "dg"),
  isDiagramShapeOrArrowOrCompositeId: (id: string) => /^d[sap]/.test(id),
};

const diagramPrefixes: readonly Prefix[] = [
  "de",
  "dc",
  "da",
  "dl",
  "ds",
  "di",
  "dp",
  "dg",
  "temp",
  "guide",
];

function strStartsWith(text: string, prefix: string): boolean {
  return text.startsWith(prefix);
}

function nextWithPrefix(prefix: Prefix): string {
  return prefix + randomDigits();
}

function randomDigits(): string {
  return randomFraction().slice(2);
}

// A number below 0.000001 prints as "5e-7", whose digits would be no id.
function randomFraction(): string {
  for (;;) {
    const text = String(Math.random());
    if (text.startsWith("0.") && !text.includes("e")) return text;
  }
}
