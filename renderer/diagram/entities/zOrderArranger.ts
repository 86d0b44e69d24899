type Identified = { readonly id: string };

/** Moves selected shapes towards the front or the back; the last of a list is in front. */
export const zOrderArranger = {
  arrange<Shape extends Identified>(
    mode: string,
    selectedIds: readonly string[],
    shapes: readonly Shape[],
  ): readonly Shape[] {
    const selected = zOrderArranger.getSelectedShapesKeepOrder(selectedIds, shapes);
    const others = shapes.filter((shape) => !selected.includes(shape));
    switch (mode) {
      case "forward":
        return stepToEnd(shapes, selected);
      case "backward":
        return stepToEnd(shapes.toReversed(), selected).toReversed();
      case "front":
        return [...others, ...selected];
      default:
        return [...selected, ...others];
    }
  },

  getSelectedShapesKeepOrder: <Shape extends Identified>(
    ids: readonly string[],
    shapes: readonly Shape[],
  ): readonly Shape[] => shapes.filter(({ id }) => ids.includes(id)),
};

/** A run of selected shapes moves past its neighbour together. */
function stepToEnd<Shape>(shapes: readonly Shape[], selected: readonly Shape[]): readonly Shape[] {
  const result = [...shapes];
  for (let index = result.length - 2; index >= 0; index--) {
    const [shape, next] = [result[index] as Shape, result[index + 1] as Shape];
    if (selected.includes(shape) && !selected.includes(next)) {
      result.splice(index, 2, next, shape);
    }
  }
  return result;
}
