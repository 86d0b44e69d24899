/*
 * Offers the mathematical fonts in a select box, with the current one given by the owner and a
 * choice reported through onFontNameChange. In the open list each name is set in its font's
 * "\\mathrm" face, while the closed box shows it as plain text.
 */
import { listMathFontFamilies } from "../../model/fonts/mathFontFamilies.ts";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import type { MathFontFamilyId } from "../../model/records/types.ts";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";

interface MathFontFamilySelectProps {
  readonly fontName: MathFontFamilyId;
  readonly onFontNameChange: (id: MathFontFamilyId) => void;
  readonly width?: number;
  readonly expansionWidth?: number;
}

/**
 * Built once when the module loads, and shared by all instances. Fonts marked developmentOnly are
 * left out, so a fontName of that kind has no entry here.
 */
const families = listMathFontFamilies()
  .filter(({ developmentOnly }) => !developmentOnly)
  .map(({ id }) => ({
    key: id as MathFontFamilyId,
    value: mathFontTables.mathFontDisplayFromKey(id),
  }));

/** The fonts for mathematics, each name in its own letters. */
export function MathFontFamilySelect(props: MathFontFamilySelectProps) {
  const { fontName, onFontNameChange, width = 100, expansionWidth } = props;
  return (
    <SelectBox
      title="Math Font Families"
      ariaLabel="Base Math Font"
      variant="compact"
      width={width}
      expansionWidth={expansionWidth}
      data={families}
      value={fontName}
      onChange={onFontNameChange}
      onRenderValue={(item) => item.value}
      onRenderItem={({ key, value }) => (
        <span style={{ fontFamily: mathFontTables.mathFontFamilyFromKey("\\mathrm", key) }}>
          {value}
        </span>
      )}
    />
  );
}
