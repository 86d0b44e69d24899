/*
 * Offers the column and row gaps as menu items and shows a number field for each gap that is
 * stored or was chosen. Choosing an item only reveals its field; the shape changes when the field
 * reports a value, through `editor.changeShape`.
 */
import { type ReactNode, useState } from "react";
import type { XyMatrixSpacing } from "../../diagram-shapes/xymatrix/types.ts";
import { xyMatrixEdits } from "../../diagram-shapes/xymatrix/xyMatrixEdits.ts";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { MenuButton } from "../../ui/menus/MenuButton.tsx";
import type { XyMatrixEditor } from "./xyMatrixEditor.ts";

type Gap = "colGapPx" | "rowGapPx";

const gaps: readonly { readonly key: Gap; readonly label: string; readonly action: string }[] = [
  { key: "colGapPx", label: "Col stretch", action: "Set Col Stretch" },
  { key: "rowGapPx", label: "Row stretch", action: "Set Row Stretch" },
];

/** The distances of the cells; a field shows once its distance is wanted or set. */
export function XyMatrixSpacingMenu({ editor }: { readonly editor: XyMatrixEditor }): ReactNode {
  const { settings = {} } = editor.shape.data;
  // Lives in this component alone, so a field that was revealed but left empty is hidden when the
  // menu is mounted anew. Choosing an item twice stores its key twice, which `includes` tolerates.
  const [wanted, setWanted] = useState<readonly Gap[]>([]);
  // Merges into the settings of the shape that the edit receives, so setting a column gap of 80
  // keeps a row gap already stored.
  const change = (part: XyMatrixSpacing) =>
    editor.changeShape((shape) =>
      xyMatrixEdits.changeData(shape, { settings: { ...shape.data.settings, ...part } }),
    );
  return (
    <>
      <MenuButton<Gap>
        title="XyMatrix spacing settings"
        ariaLabel="XyMatrix spacing settings"
        icon={<Icon name="settings" size={14} />}
        caret={false}
        items={gaps.map(({ action, key }) => ({ display: action, value: key }))}
        onItemSelect={(key) => setWanted([...wanted, key])}
      />
      {gaps.map(
        ({ key, label }) =>
          (settings[key] !== undefined || wanted.includes(key)) && (
            <div key={key} className="xymatrix-gap">
              {label}
              <NumericInput
                ariaLabel={label}
                min={40}
                max={240}
                step={4}
                value={settings[key]}
                showEmpty={settings[key] === undefined}
                style={{ width: 44 }}
                onValueChanged={(value) => change({ [key]: value })}
              />
            </div>
          ),
      )}
    </>
  );
}
