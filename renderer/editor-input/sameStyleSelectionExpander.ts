/*
 * Reads neither the container nor the style key, and answers each call with a new empty result.
 */
import type { ContainerModel, KeyHandledResult } from "../editor-view/types.ts";
import type { BlockStyle } from "../model/types.ts";

export const sameStyleSelectionExpander = {
  expandSelectionWithSameStyle: (
    _containerModel: ContainerModel,
    _key: keyof BlockStyle,
  ): KeyHandledResult => ({}),
};
