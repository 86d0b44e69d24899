/*
 * Defines two image commands with one class: one for a picture on a line of its own, one for a
 * picture within the text. The command given to the constructor decides whether the block needs
 * its own line and how large a new image starts; the view is the same for both.
 */
import { modelFactory } from "../model/modelFactory.ts";
import type { CompositeBlock } from "../model/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, ModelMeta, SymbolDefinition, SymbolInfo } from "../symbols/types.ts";
import { Icon } from "../ui/icons.tsx";
import { ImageContainer } from "./ImageContainer.tsx";
import type { ImageBlock } from "./imageRecords.ts";

/** A picture. The host keeps it, the document has its link. */
class ImageSc extends CustomSymbolComponent {
  /** What was loaded stays when the block moves to another line. */
  readonly isHeavy = true;
  private readonly command: "\\image-container" | "\\inline-image";

  constructor(command: ImageSc["command"]) {
    super();
    this.command = command;
  }

  private readonly isInline = (): boolean => this.command === "\\inline-image";
  getViewComponent = () => ImageContainer;
  override getModelMeta = (): ModelMeta => ({
    text: this.command,
    elements: { caption: { onRemove: "only", defaultHide: true } },
  });

  /**
   * Built on each call, because a field that held the record itself would be filled before the
   * constructor has stored the command.
   */
  getSymbolInfo = (): SymbolInfo => ({
    type: "composite",
    names: [this.command],
    searchText: this.command,
    height: 25,
    singleBlockLine: !this.isInline(),
    selectControlled: true,
    insertInTextModeOnly: true,
    renderSymbol: () => <Icon name="image" />,
  });

  override getModel(info?: SymbolInfo): ImageBlock {
    // A new image starts as a square, 100 wide within the text and 300 on its own line.
    const side = this.isInline() ? 100 : 300;
    return {
      ...modelFactory.createComposite(this.command),
      align: "center",
      scaleOption: "width",
      imageSize: { width: side, height: side },
      url: info?.imageUrl ?? "",
    };
  }

  toLatex(block: CompositeBlock, { textType }: ConvertOptions): string {
    const { url } = block as ImageBlock;
    // An image without a link leaves no trace in the output. With `a.png` it becomes
    // `[img]a.png[/img]` for bbcode and `image[a.png]` on a line of its own otherwise.
    if (!url) return "";
    return textType === "bbcode" ? `[img]${url}[/img]` : `\nimage[${url}]\n`;
  }
}

export const imageDefinitions: readonly SymbolDefinition[] = [
  new ImageSc("\\image-container"),
  new ImageSc("\\inline-image"),
];
