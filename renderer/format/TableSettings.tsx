/*
 * Renders nothing: the component returns null and doesn't read its prop.
 */
import type { ContainerModel } from "../editor-view/ContainerModel.ts";
export function TableSettings(_props: { readonly onRequestEditorContainer: () => ContainerModel }) {
  return null;
}
