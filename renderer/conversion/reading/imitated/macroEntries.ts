// How the tables of commands that classes define are written.
import type { Macro, NamedMacro } from "../latexMacros.ts";

/** Its parameters and its meaning; without parameters, the meaning alone. */
export type Entry = string | readonly [string, Macro["meaning"]];
export type Entries = Readonly<Record<string, Entry>>;

export const paragraph = (text: string): string => `\\par ${text}\\par `;
export const titled = (title: string): string => paragraph(`{\\bfseries ${title}}`);

/** An environment under several names that begins and ends as these say. */
export const environments = (names: string, begin: Entry, end = "\\par "): Entries =>
  Object.fromEntries(
    names.split(" ").flatMap((name) => [
      [`begin{${name}}`, begin],
      [`end{${name}}`, end],
    ]),
  );
export const commands = (names: string, entry: Entry): Entries =>
  Object.fromEntries(names.split(" ").map((name) => [name, entry]));

export const toMacros = (entries: Entries): readonly NamedMacro[] =>
  Object.entries(entries).map(([name, entry]) => {
    const [parameters, meaning] = typeof entry === "string" ? ["", entry] : entry;
    return [name, { meaning, parameters }];
  });
