/*
 * Shows the header and footer editors of a region and, on request, one of them in a larger view.
 * Edits in the small editors go straight to `onRegionChange`; those in the large view are held
 * there until it closes, when `closeFullView` passes them to the small editor and to the region.
 */
import { Component, createRef, type ReactNode } from "react";
import type { FixedContextHandler } from "../editor-view/types.ts";
import type { HeaderFooterRegion, LineModel } from "../model/records/types.ts";
import { HeaderFooterEditor } from "./HeaderFooterEditor.tsx";
import { HeaderFooterFullView } from "./HeaderFooterFullView.tsx";
import { createHeaderFooterModel } from "./HeaderFooterPrintRenderer.tsx";
import type { PageSide } from "./types.ts";

interface HeaderFooterEditorsProps {
  readonly fixedContextHandler: FixedContextHandler;
  readonly pageWidth: number;
  readonly region: HeaderFooterRegion;
  readonly onRegionChange: (change: Partial<HeaderFooterRegion>) => void;
}

interface HeaderFooterEditorsState {
  /**
   * The side being enlarged and its lines at the moment of opening. Undefined means that no large
   * view is open.
   */
  readonly fullView?: { readonly type: PageSide; readonly lines: readonly LineModel[] } | undefined;
}

/** Header and footer of one region. They take its lines once: another region needs another key. */
export class HeaderFooterEditors extends Component<
  HeaderFooterEditorsProps,
  HeaderFooterEditorsState
> {
  override state: HeaderFooterEditorsState = {};
  /**
   * Needed to reach the small editor of the side that was enlarged, since it doesn't follow its
   * `lines` after creation.
   */
  private readonly editors = {
    header: createRef<HeaderFooterEditor>(),
    footer: createRef<HeaderFooterEditor>(),
  };

  private readonly closeFullView = (lines: readonly LineModel[]): void => {
    const { fixedContextHandler, onRegionChange } = this.props;
    const { type } = this.state.fullView ?? {};
    // With no large view open there is no side to write to.
    if (!type) return;
    const settings = fixedContextHandler.getMtFuncs().getPageSettings();
    // The region change below wouldn't update the small editor, so it gets a model of its own.
    // Otherwise it would go on showing the old lines, and the next edit in it would overwrite the
    // new ones.
    this.editors[type].current?.setNewModel(createHeaderFooterModel(lines, settings));
    // The change names one side: closing the footer sends `{ footer: lines }`, and the header
    // isn't mentioned.
    onRegionChange({ [type]: lines });
    this.setState({ fullView: undefined });
  };

  override render(): ReactNode {
    const { fixedContextHandler, pageWidth, region, onRegionChange } = this.props;
    const { fullView } = this.state;
    const common = { fixedContextHandler, pageWidth };
    return (
      <div className="header-footer-editors">
        {(["header", "footer"] as const).map((type) => (
          <HeaderFooterEditor
            key={type}
            ref={this.editors[type]}
            {...common}
            type={type}
            lines={region[type]}
            onLinesChanged={(lines) => onRegionChange({ [type]: lines })}
            requestFullView={({ lines }) => this.setState({ fullView: { type, lines } })}
          />
        ))}
        {fullView && (
          <HeaderFooterFullView {...common} {...fullView} onClose={this.closeFullView} />
        )}
      </div>
    );
  }
}
