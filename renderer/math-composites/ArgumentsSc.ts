/*
 * Translates between a composite block with named elements and a LaTeX command with arguments in
 * braces. One list of keys ties positions to names in both directions: reading pairs each key with
 * the argument at its index, and writing walks the same list. Changing the order of the keys
 * therefore changes what is read and what is written.
 */
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CompositeBlock, LineModel, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, LatexWriter } from "../symbols/types.ts";

/** The base of commands that LaTeX writes with their elements as arguments: `\frac{1}{2}`. */
export abstract class ArgumentsSc extends CustomSymbolComponent {
  /** The elements in the order of the arguments. */
  protected readonly argumentKeys: readonly string[];

  constructor(argumentKeys: readonly string[]) {
    super();
    this.argumentKeys = argumentKeys;
  }

  abstract override getModelMeta(): ModelMeta;

  toModel(
    command: string,
    _option?: readonly LineModel[] | null,
    ...args: (readonly LineModel[])[]
  ): Block | readonly Block[] {
    const elements = this.argumentKeys.map((key, index) => [
      key,
      modelFactory.createEditorWith(args[index]),
    ]);
    return { ...modelFactory.createComposite(command), elements: Object.fromEntries(elements) };
  }

  toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    return block.text + this.writeArguments(block, options, converter);
  }

  protected writeArguments(
    { elements }: CompositeBlock,
    options: ConvertOptions,
    converter: LatexWriter,
  ): string {
    // A missing element still writes its braces, so that later arguments keep their places: with
    // only the second of two elements present, holding x, the result is `{}{x}`.
    return this.argumentKeys
      .map((key) => `{${elements[key] ? converter.toLatexFromEditor(elements[key], options) : ""}}`)
      .join("");
  }
}
