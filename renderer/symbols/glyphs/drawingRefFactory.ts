// Keeps hold of a drawing, so that a composite can ask it to draw anew when its width changed.
export interface Drawing {
  invalidateDrawing(): void;
}

/** What a drawing's element takes as its `ref`. */
export type DrawingRef = (drawing: Drawing | null) => void;

export interface DrawingHolder extends Drawing {
  composedRef: Drawing | null;
  readonly ref: DrawingRef;
}

export const drawingRefFactory = {
  create(): DrawingHolder {
    const holder: DrawingHolder = {
      composedRef: null,
      ref(drawing) {
        holder.composedRef = drawing;
      },
      invalidateDrawing: () => holder.composedRef?.invalidateDrawing(),
    };
    return holder;
  },
};
