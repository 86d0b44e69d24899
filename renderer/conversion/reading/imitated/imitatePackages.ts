// What a text would print with the classes and packages of others, whose words people go on writing with.
// Nothing else in the program knows any of them, and nothing is added here: what isn't known stays LaTeX.
import type { NamedMacro } from "../latexMacros.ts";
import { findAbbreviations } from "./abbreviationMacros.ts";
import { findClassMacros, withoutOverlays } from "./classMacros.ts";
import { findCounters } from "./counterMacros.ts";
import { decide } from "./latexChoices.ts";
import { findLetter } from "./letterMacros.ts";

export interface Imitation {
  /** As long as the given one, without the steps in which a talk shows it. */
  readonly text: string;
  /** Commands that something stands for though the text doesn't say so. */
  readonly findMacros: (expand: (text: string) => string) => readonly NamedMacro[];
  /** Answers what a definition asks about its arguments. */
  readonly decide: (meaning: string) => string;
}

/**
 * @param given without comments
 * @param numbers takes in what references to numbers of the text's own say
 */
export function imitatePackages(given: string, numbers: Map<string, string>): Imitation {
  const text = withoutOverlays(given);
  return {
    text,
    findMacros: (expand) => [
      ...findClassMacros(text),
      ...findAbbreviations(text),
      ...findLetter(text),
      ...findCounters(text, numbers, expand),
    ],
    decide,
  };
}
