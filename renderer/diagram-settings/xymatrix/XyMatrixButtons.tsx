/*
 * Offers two buttons: one asks the host to open the matrix dialog for this shape by its id, the
 * other copies the shape's source text. After copying, only the icon and the title change; the
 * visible words stay.
 */
import type { ReactNode } from "react";
import { PanelButton, PanelRow } from "../../diagram-shapes/shapePanels.tsx";
import type { XyMatrixShape } from "../../diagram-shapes/xymatrix/types.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import type { DiagramSettingsHost } from "../settingsHost.ts";
import { useCopiedMark } from "./useCopiedMark.ts";

interface XyMatrixButtonsProps {
  readonly shape: XyMatrixShape;
  readonly host: DiagramSettingsHost;
}

/** What the toolbar offers for a commutative diagram. */
export function XyMatrixButtons({ host, shape }: XyMatrixButtonsProps): ReactNode {
  // A shape without a source passes an empty text, as the hook is called on every render.
  const [isCopied, copy] = useCopiedMark(shape.data.source ?? "");
  const copyText = "Copy as \\xymatrix tex";
  return (
    <PanelRow>
      <PanelButton title="XyMatrix" onPress={() => host.openXyMatrixDialog(shape.id)}>
        <Icon name="settings" size={14} /> XyMatrix
      </PanelButton>
      <PanelButton title={isCopied ? "Copied" : copyText} onPress={copy}>
        <Icon name={isCopied ? "check" : "copy"} size={14} /> {copyText}
      </PanelButton>
    </PanelRow>
  );
}
