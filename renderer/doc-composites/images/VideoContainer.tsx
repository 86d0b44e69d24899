/*
 * Defines a video block: its symbol for the editor, its export to LaTeX and the view that draws
 * it. The view shows a play sign that links to the video, not a player. The typed address is
 * stored as it is and passes through safeLinkAddress wherever it becomes a link, in the view and
 * in the export alike. A new block is remembered in settingsOnMount, and its view asks there
 * whether to open the settings.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { safeLinkAddress } from "../../model/records/safeLinkAddress.ts";
import type { Block, CompositeBlock, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import { settingsOnMount } from "../../symbols/settingsOnMount.ts";
import type { ConvertOptions, LatexWriter, SymbolInfo } from "../../symbols/types.ts";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { BlockSettings } from "../BlockSettings.tsx";
import "./video.css";

interface VideoBlock extends CompositeBlock {
  /** In pixels. */
  readonly size?: { readonly width: number; readonly height: number } | undefined;
  readonly videoUrl?: string | undefined;
}

/**
 * Serves new blocks and also blocks that have no size of their own.
 */
const firstSize = { width: 320, height: 180 };

/** A video that the reader opens in the browser. */
export class VideoContainerSc extends CustomSymbolComponent {
  /**
   * The command in names is repeated in getModelMeta and getModel, and the three must stay the
   * same.
   */
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\video-container"],
    symbol: "Youtube Video",
    description: "Youtube Video",
    height: 25,
    selectControlled: true,
    insertInTextModeOnly: true,
  });

  getSymbol = (): string => "Youtube Video";
  getSymbolInfo = () => this.info;
  /**
   * The class is declared further down, which works because this function runs only after the
   * module has loaded.
   */
  getViewComponent = () => VideoContainer;
  override getModelMeta = (): ModelMeta => ({ text: "\\video-container", elements: {} });

  /**
   * The block is remembered under what its view later takes by id, so the view must get this same
   * block.
   */
  override getModel(info?: SymbolInfo): VideoBlock {
    const block = { ...modelFactory.createComposite("\\video-container"), size: firstSize };
    return settingsOnMount.remember(block, info);
  }

  toModel(): Block {
    throw new Error("Method not implemented.");
  }

  /** Paper has its address. */
  toLatex({ videoUrl }: VideoBlock, options: ConvertOptions, converter: LatexWriter): string {
    const address = safeLinkAddress(videoUrl);
    // Other kinds of text, and a video without a usable address, export as nothing.
    if (!address || options.textType !== "latex-latex") return "";
    // The address is both the visible text and the link, so it can be read in print.
    const text = modelFactory.createTextBlock(address, { style: { hyperLink: address } });
    const line = {
      ...modelFactory.createLineFromBlocks([text]),
      style: { align: "center" },
    } as const;
    // The centered line goes through the converter as a small editor of its own, so the link is
    // written like any other in the text.
    return converter.toLatexFromEditor({ id: "", lines: [line] }, options);
  }
}

/** Nothing of another site loads into the document: what it holds may come from anywhere. */
class VideoContainer extends CompositeBlockView<VideoBlock> {
  protected override readonly containerClassName = "video-container-symbol";
  protected override readonly showSelectedEvenNotDescendant = true;
  /**
   * Asked once when the view is created and then kept, so a redraw gets the same answer.
   */
  private readonly opensSettings = settingsOnMount.take(this.props.data.id);

  override isInlineMode = (): boolean => false;

  protected override renderComponent(): ReactNode {
    const { size = firstSize, videoUrl } = this.props.data;
    const address = safeLinkAddress(videoUrl);
    const style: CSSProperties = { width: size.width, height: size.height };
    // Without a usable address the sign is drawn with no link around it. A press on the link stops
    // there, so it isn't also taken as a press on the block. The opened page gets no handle on
    // this window.
    return (
      <div className="video-frame" style={style}>
        {address ? (
          <a
            href={address}
            target="_blank"
            rel="noopener noreferrer"
            title="Play the video in the browser"
            onMouseDown={(event) => event.stopPropagation()}
          >
            {playSign}
          </a>
        ) : (
          playSign
        )}
        <span className="video-address">{address ?? "No video chosen yet"}</span>
        {this.isSelected() && this.getMtFuncs().allowEdit() && this.renderSettings(size)}
      </div>
    );
  }

  /**
   * The field shows the stored text and not the checked address, so a half-typed one stays while
   * the frame says that no video is chosen.
   */
  private renderSettings(size: typeof firstSize): ReactNode {
    const lengths = [
      ["width", "Width"],
      ["height", "Height"],
    ] as const;
    // Each side is set alone: 320 by 180 with a new width of 640 becomes 640 by 180. An empty or
    // zero value is dropped.
    return (
      <BlockSettings zoom={this.getDzContainer()} opensAtOnce={this.opensSettings}>
        <TextInput
          aria-label="Address of the video"
          placeholder="Address of the video"
          style={{ width: 260 }}
          value={this.props.data.videoUrl ?? ""}
          onChange={(event) => this.change({ videoUrl: event.target.value })}
        />
        {lengths.map(([key, title]) => (
          <NumericSlider
            key={key}
            title={title}
            icon={title}
            unit="px"
            value={size[key]}
            min={80}
            max={2000}
            decimals={0}
            disableSlider
            style={{ width: 40 }}
            onValueChanged={(value) => value && this.change({ size: { ...size, [key]: value } })}
          />
        ))}
      </BlockSettings>
    );
  }

  /**
   * Merges into the current block, so a new size must hold both sides.
   */
  private change(changed: Partial<VideoBlock>): void {
    this.props.onDataChanged({ ...this.props.data, ...changed }, { focusAcquired: true });
  }
}

/**
 * One element, used with and without the link around it.
 */
const playSign = (
  <svg className="video-play" viewBox="0 0 48 34" aria-label="Video">
    <rect width="48" height="34" rx="8" fill="#c4302b" />
    <path d="M19 9l14 8-14 8z" fill="#fff" />
  </svg>
);
