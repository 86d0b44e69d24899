/*
 * Defines the two picture symbols, a container and an inline one, through one class that tells
 * them apart by its command. A new block gets its size and link from getModel. On export toLatex
 * settles the caption first and then branches on the text type: BBCode and plain forms carry the
 * link itself, while full LaTeX names a file and records in the options' file map which link that
 * file stands for.
 */
import {
  getGraphicName,
  writeFloat,
  writeInlineFigure,
} from "../../conversion/writing/latexFloats.ts";
import { rounding } from "../../model/geometry/rounding.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexWriter,
  SymbolDefinition,
  SymbolInfo,
} from "../../symbols/types.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { ImageContainer } from "./ImageContainer.tsx";
import type { ImageBlock } from "./imageRecords.ts";
import { imageSizes } from "./imageSizes.ts";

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

  getSymbolInfo = (): SymbolInfo => ({
    type: "composite",
    names: [this.command],
    searchText: this.command,
    height: 25,
    selectControlled: true,
    insertInTextModeOnly: true,
    renderSymbol: () => <Icon name="image" />,
  });

  override getModel(info?: SymbolInfo): ImageBlock {
    // Both sides start equal: 100 by 100 pixels for an inline picture, 300 by 300 for a container.
    const side = this.isInline() ? 100 : 300;
    return {
      ...modelFactory.createComposite(this.command),
      align: "center",
      scaleOption: "width",
      imageSize: { width: side, height: side },
      url: info?.imageUrl ?? "",
    };
  }

  toLatex(block: ImageBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { align = "center", elements, url } = block;
    const isFull = options.textType === "latex-latex";
    // In full LaTeX the float writers convert the caption themselves, so it is left empty here and
    // must be tested through elements.caption further down.
    const caption = isFull ? "" : converter.toLatexFromEditor(elements.caption, options);
    const behind = caption && `${caption}\n`;
    // Outside full LaTeX a picture without a link leaves only its caption, or nothing when that is
    // empty too.
    if (!isFull && !url) return behind;
    if (options.textType === "bbcode") return `[img]${url}[/img]${caption && `\n${caption}`}`;
    if (!isFull) return `\nimage[${url}]\n${behind}`;
    const picture = url ? writePicture(block, url, options) : (block.latex ?? "");
    if (!picture && !elements.caption) return "";
    // From here on the text type is full LaTeX. Only a block without a link is reported, with a
    // flag that is true unless its kept LaTeX starts with \includegraphics.
    if (!url) options.convertedInfo?.addKept(picture, !picture.startsWith("\\includegraphics"));
    if (this.isInline()) {
      // Pixels become points at 0.75 each, so the fallback of 100 pixels gives 75pt.
      const width = `${rounding.round2(0.75 * (block.imageSize?.width ?? 100))}pt`;
      return elements.caption
        ? writeInlineFigure(block, picture, width, options, converter)
        : picture;
    }
    if (elements.caption) return writeFloat("figure", block, picture, options, converter);
    const environment = { left: "flushleft", center: "center", right: "flushright" }[align];
    return `\\begin{${environment}}\n${picture}\n\\end{${environment}}`;
  }
}

function writePicture(block: ImageBlock, url: string, { files }: ConvertOptions): string {
  const filename = getGraphicName(block.id, url);
  // The map and the \includegraphics below must use the same name, or the exported file would
  // refer to a picture that nobody can supply.
  files?.set(filename, url);
  const size = [...getGraphicSize(block), "max width=\\linewidth"];
  // The template joins the array with commas: a width of 300 pixels under the option "width" gives
  // [width=225pt,max width=\linewidth].
  return `\\includegraphics[${size}]{${filename}}`;
}

/** The side that leads; LaTeX finds the other one. */
function getGraphicSize(block: ImageBlock): readonly string[] {
  const option = imageSizes.getOption(block);
  return (["width", "height"] as const).flatMap((side) => {
    // A missing or zero side adds no entry, which leaves just the limit on the width.
    const pixels = block.imageSize?.[side];
    return pixels && [side, "both"].includes(option)
      ? `${side}=${rounding.round2(0.75 * pixels)}pt`
      : [];
  });
}

export const imageDefinitions: readonly SymbolDefinition[] = [
  new ImageSc("\\image-container"),
  new ImageSc("\\inline-image"),
];
