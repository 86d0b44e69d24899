import type { CSSProperties, ReactElement, ReactNode } from "react";
import { SettingsBulb } from "../editor-view/SettingsBulb.tsx";
import type { DocZoomContainer } from "../editor-view/types.ts";
import "../math-composites/elements.ts";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import "./blockSettings.css";

interface BlockSettingsProps {
  readonly zoom: DocZoomContainer;
  /** Of the bulb, from the block's top left corner. */
  readonly style?: CSSProperties | undefined;
  /** An open panel stays open when its block is drawn anew under the same key. */
  readonly keepOpenKey?: string | undefined;
  readonly opensAtOnce?: boolean | undefined;
  readonly children: ReactNode;
}

const bulbPlace: CSSProperties = { left: -20, top: -20 };

/** The bulb beside a selected block, and the panel with its settings. */
export function BlockSettings(props: BlockSettingsProps): ReactElement {
  const { keepOpenKey, opensAtOnce, style = bulbPlace, zoom } = props;
  return (
    <SettingsBulb
      ref={(bulb) => {
        if (opensAtOnce) bulb?.showChildren();
      }}
      smaller
      closeOnClickOutside
      appliedDzContainer={zoom}
      reversedScaleDZOrigin="right bottom"
      style={style}
      keepOpenKey={keepOpenKey}
      keepOpenTimeDuration={keepOpenKey ? 200 : undefined}
    >
      <Panel zoom={zoom}>{props.children}</Panel>
    </SettingsBulb>
  );
}

interface PanelProps {
  readonly zoom: DocZoomContainer;
  readonly children: ReactNode;
}

function Panel({ children, zoom }: PanelProps): ReactElement {
  return (
    <setting
      className="grid-settings block-settings no-print"
      style={{ scale: 1 / zoom.zoomRatio }}
      onMouseDown={pointerEvents.focusAndCursorSelectAcquired}
      onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
    >
      {children}
    </setting>
  );
}
