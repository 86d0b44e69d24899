import type { CSSProperties, ReactNode } from "react";
import { ItemOptions } from "../controls/ItemOptions.tsx";
import { ArrowPartPicker, type ArrowPartPickerProps } from "./ArrowPartPicker.tsx";
import { getArrowTipPicture } from "./arrowTipPictures.tsx";

type Row = readonly [string, string, string, string];

/** Two tips along the line, then the same against it. */
const rows: readonly Row[] = [
  [">", "2>", "<", "2<"],
  ["f>", "fh>", "f<", "fh<"],
  [">>", "2>>", "<<", "2<<"],
  [">|", "2>|", "|<", "2|<"],
  [">>|", "2>>|", "|<<", "2|<<"],
  ["elg>", ")", "elg<", "("],
  ["hook-up-)", "hook-down-)", "hook-up-(", "hook-down-("],
];

abstract class ArrowTipPicker<
  Props extends ArrowPartPickerProps = ArrowPartPickerProps,
> extends ArrowPartPicker<string, Props> {
  protected abstract readonly end: "head" | "tail";

  /** What stands above the choices, such as a setting of the tip. */
  abovePlaceHolder(): ReactNode {
    return null;
  }

  override getItemStyle(): CSSProperties {
    return { width: 32 };
  }

  override getItemOptionStyle(): CSSProperties {
    return { width: 32, height: 22 };
  }

  override renderOptions(style?: CSSProperties): ReactNode {
    const picture = (code: string) => getArrowTipPicture(code, this.end);
    return (
      <ItemOptions onHtmlRef={this.registerExpandContainer} style={style}>
        {this.abovePlaceHolder()}
        <pair-option>{["no", "|", "||"].map((code) => this.renderOne(picture(code)))}</pair-option>
        {rows.map(([a, b, c, d]) => {
          // Most tips point away from the line.
          const [first, second, third, fourth] = this.end === "head" ? [a, b, c, d] : [c, d, a, b];
          return this.render2Pair(picture(first), picture(second), picture(third), picture(fourth));
        })}
      </ItemOptions>
    );
  }
}

/** Reports the code of the tip at a line's end. */
export class ArrowHeadPicker<
  Props extends ArrowPartPickerProps = ArrowPartPickerProps,
> extends ArrowTipPicker<Props> {
  override title = "Arrow Head";
  protected override readonly end = "head";
}

/** Reports the code of the tip at a line's start. */
export class ArrowTailPicker extends ArrowTipPicker {
  override title = "Arrow Tail";
  protected override readonly end = "tail";
}
