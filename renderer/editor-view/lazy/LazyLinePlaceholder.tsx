import { Component, type CSSProperties, type ReactNode } from "react";
import type { LineSizeInfo } from "../../model/records/types.ts";
import { EditorContext } from "../../symbols/EditorContext.ts";

interface LazyLinePlaceholderProps {
  readonly lineId: string;
  readonly areaId: string;
  readonly size: LineSizeInfo;
  /** The area is a cell of mathematics. */
  readonly inlineMath?: boolean | undefined;
  readonly insideSingleLine?: boolean | undefined;
}

/** A box of the size that the line had when it was last drawn. */
export class LazyLinePlaceholder extends Component<LazyLinePlaceholderProps> {
  static override contextType = EditorContext;
  declare context: React.ContextType<typeof EditorContext>;

  override componentDidMount(): void {
    const { areaId, lineId } = this.props;
    this.getMtFuncs().delayRegisterLazyLineAdded(areaId, lineId);
  }

  private getMtFuncs() {
    return this.context.fixedContextHandler.getMtFuncs();
  }

  override render(): ReactNode {
    const { inlineMath, insideSingleLine, size } = this.props;
    const { bl = 0.8, h, w } = size;
    if (!inlineMath) {
      return (
        <lazy-line style={{ height: h, width: "100%" }}>
          <min-width style={{ minWidth: w }} />
        </lazy-line>
      );
    }
    const style: CSSProperties = { height: h, width: w };
    if (!insideSingleLine) return <lazy-line style={style} />;
    // The cell stands on the baseline of its only line, which the placeholder has to keep.
    const lineHeight = this.getMtFuncs().getPageSettings().mathLineHeight;
    return (
      <lazy-line style={{ ...style, display: "inline-block", lineHeight }}>
        <area-baseline style={{ height: 1, marginTop: bl * h - 1 }} />
      </lazy-line>
    );
  }
}
