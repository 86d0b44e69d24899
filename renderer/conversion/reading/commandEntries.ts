import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, BlockStyle } from "../../model/records/types.ts";
import type { LatexSource } from "./LatexSource.ts";
import type { MathReader } from "./MathReader.ts";
import type { TextReader } from "./TextReader.ts";

/** How a command is read. A form that is missing is the registry's, or the command is kept. */
export interface Command {
  /** Of its argument, which is text in a formula, too. */
  readonly style?: BlockStyle;
  /** What a text has in its place. */
  readonly sign?: string;
  /** What a formula has in its place. */
  readonly formulaSign?: string;
  /** What holds behind it in a text, for the rest of its group. */
  readonly declares?: BlockStyle | ((source: LatexSource) => BlockStyle);
  readonly text?: TextReading;
  readonly math?: MathReading;
}

export type TextReading = (reader: TextReader, style: BlockStyle, command: string) => void;
export type MathReading = (reader: MathReader, command: string) => readonly Block[];

/** Several with one meaning, by their names without the backslash. */
export const each = <T>(names: string, meaning: T): Readonly<Record<string, T>> =>
  Object.fromEntries(names.split(/\s+/).map((name) => [`\\${name}`, meaning]));

export const createText = (text: string): readonly Block[] => [modelFactory.createTextBlock(text)];
export const typewriter: BlockStyle = { fontName: "pcr" };
