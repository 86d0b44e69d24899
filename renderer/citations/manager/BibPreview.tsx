/*
 * Shows how a citation style renders the chosen items and keeps the picture current while the
 * props change. A change that affects the output starts a new request: the loading note appears,
 * the scheduler waits for the delay, and a BibRenderer is loaded and produces the nodes that
 * render draws. Requests are numbered, so a result that a newer request or an unmount has
 * overtaken is dropped. The progress is also reported through onLoadStateChange.
 */
import { Component, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type {
  BibDb,
  BibItem,
  BibLineStyle,
  CslNode,
  CslStyleRef,
} from "../../model/records/citationRecords.ts";
import { cslNodeRenderer } from "../cslNodeRenderer.tsx";
import { BibRenderer } from "./BibRenderer.ts";

/** One citation of chosen items, or a sample of everything that the style does. */
export type BibRenderData = CitationRenderData | { readonly type: "preview-all" };

export interface CitationRenderData {
  readonly type: "citation";
  /** Shown until the selection changes. */
  readonly initNodes: readonly CslNode[];
  readonly selectedIds: readonly string[];
}

export type BibLoadState = "loading" | "loaded" | "error";

export interface BibPreviewProps {
  readonly bibDbName: string;
  readonly bibDbItems: BibDb["items"];
  readonly cslStyle: CslStyleRef;
  readonly cslLocale: string;
  readonly lineStyle?: BibLineStyle | undefined;
  /**
   * Compared by identity. An owner that makes a new object with each drawing and also redraws on
   * onLoadStateChange could keep the preview loading without end.
   */
  readonly renderData: BibRenderData;
  /** How long changes are waited for before it renders, in milliseconds. */
  readonly delayTime?: number | undefined;
  readonly onLoadStateChange?: ((state: BibLoadState) => void) | undefined;
}

type BibPreviewResult =
  | { readonly type: "citation"; readonly nodes: readonly CslNode[] }
  | {
      readonly type: "preview-all";
      readonly singleCitation: readonly CslNode[];
      readonly multipleCitations: readonly CslNode[];
      readonly bibliography: readonly CslNode[];
    };

interface BibPreviewState {
  readonly shown: "loading" | "error" | BibPreviewResult;
}

/** How a style renders the items, while the user is still choosing. */
export class BibPreview extends Component<BibPreviewProps, BibPreviewState> {
  override state: BibPreviewState = { shown: getFirstResult(this.props.renderData) };
  /**
   * The delay is read once, when the component is created; 0 counts as none given and means 500.
   */
  private readonly runner = scheduler.createLaterRunObject("latest", this.props.delayTime || 500);
  /** Of the newest request: a style may arrive after a newer one was chosen. */
  private generation = 0;

  override componentDidMount(): void {
    // A citation starts with its given nodes and needs no rendering yet; the sample has nothing to
    // show and is requested right away.
    if (this.state.shown === "loading") this.invalidate();
  }

  override componentDidUpdate(previous: BibPreviewProps): void {
    if (rendersOtherwise(previous, this.props)) this.invalidate();
  }

  override componentWillUnmount(): void {
    // A request may already be past the delay and awaiting the renderer; the new number keeps its
    // result from being shown after the unmount.
    this.generation++;
    this.runner.cancel();
  }

  private invalidate(): void {
    const generation = ++this.generation;
    this.show("loading");
    this.runner.later(async () => {
      const result = await this.renderItems();
      // If request 1 is still loading when request 2 starts, the field holds 2 and the result of 1
      // is discarded.
      if (generation === this.generation) this.show(result);
    });
  }

  /**
   * Keeps state and report in step. The first nodes of a citation do not pass through here, so the
   * owner hears nothing until something changes.
   */
  private show(shown: BibPreviewState["shown"]): void {
    this.setState({ shown });
    this.props.onLoadStateChange?.(typeof shown === "string" ? shown : "loaded");
  }

  private async renderItems(): Promise<BibPreviewResult | "error"> {
    const { bibDbItems: items, cslLocale, cslStyle, lineStyle, renderData } = this.props;
    try {
      const renderer = new BibRenderer({ cslLocale, cslStyle, items });
      await renderer.load();
      if (renderData.type === "citation") {
        return { type: "citation", nodes: renderer.toCite(renderData.selectedIds) };
      }
      // Takes up to four items: the first for the single citation, the next three for the multiple
      // one. With two items that is one each, and with none both lists are empty.
      const [first, ...others] = items.slice(0, 4).map(({ id }) => id);
      return {
        type: "preview-all",
        singleCitation: renderer.toCite(first === undefined ? [] : [first]),
        multipleCitations: renderer.toCite(others),
        bibliography: renderer.toBibliography(lineStyle),
      };
    } catch (error) {
      logService.error(error);
      return "error";
    }
  }

  override render(): ReactNode {
    const { shown } = this.state;
    if (shown === "loading") return <div className="bib-note">Loading...</div>;
    if (shown === "error") {
      return <div className="bib-note">Error on Loading/Processing Bibliography</div>;
    }
    if (shown.type === "citation") {
      return <div className="csl-context csl-cite">{shown.nodes.map(cslNodeRenderer.toView)}</div>;
    }
    const { bibDbName, lineStyle } = this.props;
    return (
      <>
        <b>Citation Preview </b>
        <div>
          <span className="bib-preview-label">one citation </span>
          <div className="csl-context csl-cite">
            {shown.singleCitation.map(cslNodeRenderer.toView)}
          </div>
          <span className="bib-preview-label"> or multiple citations </span>
          <div className="csl-context csl-cite">
            {shown.multipleCitations.map(cslNodeRenderer.toView)}
          </div>
        </div>
        <b>Bibliography Preview </b>
        {cslNodeRenderer.toBibliography(shown.bibliography, lineStyle, bibDbName)}
      </>
    );
  }
}

const getFirstResult = (data: BibRenderData): BibPreviewState["shown"] =>
  data.type === "citation" ? { type: "citation", nodes: data.initNodes } : "loading";

/** Spacing and line height only change how the result is drawn. */
function rendersOtherwise(previous: BibPreviewProps, next: BibPreviewProps): boolean {
  // The style is compared by key and display, so an equal one in a new object does not render
  // again. Other line settings take effect when render passes lineStyle on.
  return (
    previous.cslStyle.key !== next.cslStyle.key ||
    previous.cslStyle.display !== next.cslStyle.display ||
    previous.cslLocale !== next.cslLocale ||
    previous.lineStyle?.detectUrl !== next.lineStyle?.detectUrl ||
    previous.lineStyle?.urlHighlight !== next.lineStyle?.urlHighlight ||
    previous.renderData !== next.renderData ||
    !haveSameItems(previous.bibDbItems, next.bibDbItems)
  );
}

/**
 * Goes item by item, because BibManager hands over a new array with each drawing. It follows that
 * an item has to be replaced, not changed in place, to be noticed.
 */
const haveSameItems = (items: readonly BibItem[], others: readonly BibItem[]): boolean =>
  items.length === others.length && items.every((item, index) => item === others[index]);
