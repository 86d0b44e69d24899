/** Stands in a dialog until its code is there. */
export const LoadingNote = () => (
  <div style={{ padding: 20, color: "var(--ui-text-muted)", textAlign: "center" }}>Loading</div>
);
