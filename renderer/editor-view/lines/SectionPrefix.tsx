import { Component, type ReactNode } from "react";
import type { PageSection, TextDirection } from "../../model/records/types.ts";
import { EditorContext } from "../../symbols/EditorContext.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { lineClassBuilder } from "./lineClassBuilder.ts";

interface SectionPrefixProps {
  readonly text: string;
  readonly level: number;
  readonly pageSection: PageSection | undefined;
  readonly direction: TextDirection;
}

/** The number of a section heading. References to sections are rebuilt whenever it changes. */
export class SectionPrefix extends Component<SectionPrefixProps> {
  static override contextType = EditorContext;
  declare context: React.ContextType<typeof EditorContext>;

  override shouldComponentUpdate(next: SectionPrefixProps): boolean {
    const { direction, pageSection, text } = this.props;
    return next.text !== text || next.pageSection !== pageSection || next.direction !== direction;
  }

  override componentDidMount = () => this.notify();
  override componentDidUpdate = () => this.notify();
  override componentWillUnmount = () => this.notify();

  private notify(): void {
    this.context.fixedContextHandler.getMtFuncs().notifySectionPrefixChange?.();
  }

  override render(): ReactNode {
    const { direction, level, pageSection, text } = this.props;
    const settings = lineClassBuilder.getSectionLevel(level, pageSection);
    const gap = `${settings.paddingLeft ?? [0.5, 0.25, 0][level] ?? 0.5}em`;
    const isRtl = direction === "rtl";
    return (
      <prefix
        style={{
          textAlign: isRtl ? "right" : "left",
          [isRtl ? "paddingLeft" : "paddingRight"]: gap,
        }}
        onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
      >
        {text}
      </prefix>
    );
  }
}
