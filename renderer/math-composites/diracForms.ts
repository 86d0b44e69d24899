/*
 * Describes Dirac notations as sequences of pieces, so that one table serves every form. A block's
 * `dtype` leads through `getDiracNotation` to its pieces, and `isDiracElement` then tells editable
 * pieces from drawn signs.
 */
import type { BlockWithForms } from "../model/records/elementsAside.ts";

type DiracForm = "bra" | "ket" | "bra-ket" | "expval";

/** "value" always has content; "sub1" and "sub2" come with the longer forms. */
export interface DiracBlock extends BlockWithForms {
  readonly dtype?: DiracForm | undefined;
}

type DiracPiece = "open-angle" | "close-angle" | "bar" | "value" | "sub1" | "sub2";

interface DiracNotation {
  readonly form: DiracForm;
  readonly names: readonly string[];
  /** In the order in which they are read. */
  readonly pieces: readonly DiracPiece[];
}

export const diracNotations: readonly DiracNotation[] = [
  {
    form: "bra",
    names: ["\\dirac-bracket", "\\bra"],
    pieces: ["open-angle", "value", "bar"],
  },
  { form: "ket", names: ["\\ket"], pieces: ["bar", "value", "close-angle"] },
  {
    form: "bra-ket",
    names: ["\\bra\\ket"],
    pieces: ["open-angle", "value", "bar", "sub1", "close-angle"],
  },
  {
    form: "expval",
    names: ["\\expval", "\\mel"],
    pieces: ["open-angle", "value", "bar", "sub1", "bar", "sub2", "close-angle"],
  },
];

/**
 * A block without `dtype`, or with an unknown one, gets the first entry, "bra". The order of
 * `diracNotations` therefore matters: another entry in front would change how such blocks are
 * read.
 */
export function getDiracNotation(form: DiracForm | undefined): DiracNotation {
  return (
    diracNotations.find((notation) => notation.form === form) ??
    (diracNotations[0] as DiracNotation)
  );
}

export function isDiracElement(piece: DiracPiece): piece is "value" | "sub1" | "sub2" {
  return piece === "value" || piece === "sub1" || piece === "sub2";
}
