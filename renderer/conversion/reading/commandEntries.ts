import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, BlockStyle } from "../../model/records/types.ts";
import type { MathReader } from "./MathReader.ts";
import type { TextReader } from "./TextReader.ts";

/** How a command is read, behind its name. A form that is missing is the registry's, or the command is
 * kept. */
export interface Command {
  /** Gives the style of what follows in the same group where that changes. */
  readonly text?: (...given: Parameters<TextReading>) => BlockStyle | undefined;
  readonly math?: MathReading;
}

export type TextReading = (reader: TextReader, style: BlockStyle, command: string) => void;
export type MathReading = (reader: MathReader, command: string) => readonly Block[];

/** What follows has the style that it would have. */
export const reads = (inText: TextReading, math?: MathReading): Command => ({
  text: (...given) => {
    inText(...given);
    return undefined;
  },
  ...(math && { math }),
});

/** Its argument has a style, and is text in a formula, too. */
export const styled = (own: BlockStyle): Command =>
  reads(
    (reader, style) => reader.readGroup({ ...style, ...own }),
    (reader) => reader.toTextBlocks(reader.text.readArgument(own)),
  );

/** What follows has a style. In formulas, that holds when their line is whole. */
export const declares = (own: BlockStyle): Command => ({
  text: (_, style) => ({ ...style, ...own }),
});

/** A text has a sign in its place. */
export const textSign = (sign: string): Command =>
  reads(({ output }, style) => output.addExactText(sign, style));
export const mathSign = (sign: string): Command => ({ math: () => createText(sign) });

/** Several with one meaning, by their names without the backslash. */
export const each = <T>(names: string, meaning: T): Readonly<Record<string, T>> =>
  Object.fromEntries(names.split(/\s+/).map((name) => [`\\${name}`, meaning]));

export const createText = (text: string): readonly Block[] => [modelFactory.createTextBlock(text)];
export const typewriter: BlockStyle = { fontName: "pcr" };
