import type { MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { getBigOperatorLimits } from "./fontLimits.ts";
import { IntegralLike } from "./IntegralLike.tsx";
import type { LimitMargins } from "./limitOffsetTables.ts";

/** A big operator; displayed, it has its limits over and under the sign. */
export class SummationLike extends IntegralLike {
  protected override readonly containerClassName = "summation-like-symbol";

  override isLimitKind(): boolean {
    return this.props.data.isLimitKind ?? !this.isInlineMode();
  }

  protected override getLimitMargins(family: MathFontFamilyRecord): LimitMargins {
    const { from } = this.props.data.elements;
    const isUpperSimple = !from || modelQueries.isEmptyOrOneTextEditor(from);
    return getBigOperatorLimits(family, this.getLimitPlace(), isUpperSimple);
  }

  /** A script behind the operator stands against the middle of the sign, not against its limits. */
  override getPowerIndexInfo() {
    const block = this.compositeBlock;
    if (!block) return undefined;
    const sign = this.getElementRect(block.querySelector(":scope > symbol") ?? block);
    const inset = 0.26 * (sign.bottom - sign.top);
    const top = sign.top + inset;
    return { rect: { top, bottom: sign.bottom + 0.05 * inset }, shouldConsiderAsChar: false };
  }
}
