// What the blocks of a line reach above and below, collected while they are drawn: a line of small
// letters gives up the room that nothing uses.
import { blockUtils } from "../../model/records/blockUtils.ts";
import type { Block } from "../../model/records/types.ts";
import { textMetrics } from "./textMetrics.ts";

export interface LineMetrics {
  haveUpperChar: boolean;
  haveLowerChar: boolean;
  /** A block other than a text or a bracket. */
  haveComposite: boolean;
  hasTextBlock: boolean;
}

export const lineMetricInfo = {
  initMetricInfo: (): LineMetrics => ({
    haveUpperChar: false,
    haveLowerChar: false,
    haveComposite: false,
    hasTextBlock: false,
  }),

  fillMetricsForTextBlock(
    text: { toString(): string },
    metrics: LineMetrics = lineMetricInfo.initMetricInfo(),
  ): LineMetrics {
    metrics.haveUpperChar ||= textMetrics.isAnyUpperBig(text);
    metrics.haveLowerChar ||= textMetrics.isAnyLowerBig(text);
    metrics.hasTextBlock = true;
    return metrics;
  },

  fillMetricsForNonTextBlock(
    block: Block,
    metrics: LineMetrics = lineMetricInfo.initMetricInfo(),
  ): LineMetrics {
    metrics.haveComposite ||= !blockUtils.isOpenClose(block);
    return metrics;
  },
};
