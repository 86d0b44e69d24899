import type { FixedContextHandler } from "../editor-view/types.ts";
import type { ColorValue } from "../model/records/types.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";

/** What is drawn in black has the light colour of lines there. Nothing for any other colour or page. */
export function inkOnDarkPage(page: unknown, color: ColorValue | undefined): string | undefined {
  const context = page as FixedContextHandler | undefined;
  return context?.isDarkMode() && colorUtils.isBlackColor(color)
    ? context.getDefaultBorderColor()
    : undefined;
}
