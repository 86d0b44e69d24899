import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import type { CaptionKind } from "../../editor-view/types.ts";
import { type CaptionResolution, isSameResolution } from "../../model/records/captionRecords.ts";
import type { CompositeBlock } from "../../model/records/types.ts";
import { BlockActions } from "../BlockActions.tsx";
import "./captions.css";
import { scrollToPart } from "../references/scrollToPart.ts";

/** Shows what the numbering pass has found for its target. */
abstract class CaptionRef extends CompositeBlockView<
  CompositeBlock,
  { readonly resolved?: CaptionResolution }
> {
  override state: { readonly resolved?: CaptionResolution } = {};
  protected abstract readonly spanClssName: string;
  protected abstract readonly cType: CaptionKind;

  protected override readonly containerClassName = "caption-ref";

  setResolve(resolved: CaptionResolution): void {
    if (!isSameResolution(this.state.resolved, resolved)) this.setState({ resolved });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.getMtFuncs().notifyCaptionRef();
  }

  protected override afterViewRenderWhenDataChanged(): void {
    this.getMtFuncs().notifyCaptionRef();
  }

  protected override renderComponent(): ReactNode {
    const { refTagId } = this.props.data;
    return (
      <>
        <span
          className={this.spanClssName}
          data-caption-ref-id={refTagId}
          style={{ outline: this.isSelected() ? "1px solid lightgray" : undefined }}
        >
          {getText(this.state.resolved)}
        </span>
        {this.isSelected() && (
          <BlockActions
            style={{ left: 0, top: "-1.5em" }}
            actions={[{ icon: "arrow-right", title: "Go to caption", onPress: this.goToTarget }]}
          />
        )}
      </>
    );
  }

  private readonly goToTarget = (): void => {
    const { refTagId } = this.props.data;
    if (!refTagId) return;
    scrollToPart(
      this.getMtFuncs(),
      `.role-${this.cType}-caption-container[data-caption-block-id="${CSS.escape(refTagId)}"]`,
    );
  };
}

function getText(resolved: CaptionResolution | undefined): string {
  if (resolved?.type === "auto") return `${resolved.prefix} ${resolved.count}`;
  return resolved?.type === "custom" ? resolved.prefixResolved : "?";
}

export class ImageCaptionRef extends CaptionRef {
  protected readonly spanClssName = "image-caption-ref";
  protected readonly cType = "image";
}

export class TableCaptionRef extends CaptionRef {
  protected readonly spanClssName = "table-caption-ref";
  protected readonly cType = "table";
}

export class DiagramCaptionRef extends CaptionRef {
  protected readonly spanClssName = "diagram-caption-ref";
  protected readonly cType = "diagram";
}
