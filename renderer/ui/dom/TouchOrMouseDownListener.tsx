/*
 * Hangs native touchstart and mousedown listeners on its only child through the child's ref, and
 * adds no element of its own. The ref that the child already had is served along with it.
 */
import { Component, cloneElement, type ReactElement, type Ref } from "react";
import { nonPassiveListeners } from "./nonPassiveListeners.ts";

interface TouchOrMouseDownListenerProps {
  onTouchOrMouseDown: (event: Event) => void;
  /** An element of the page, drawn unchanged. */
  children: ReactElement<{ ref?: Ref<Element> }>;
}

/**
 * Presses on its child as native events whose default action can be cancelled: React's own touch
 * listeners are passive.
 */
export class TouchOrMouseDownListener extends Component<TouchOrMouseDownListenerProps> {
  /**
   * One function for the life of the component: a new one at each render would make React detach
   * and attach the listeners again.
   */
  private attach = (element: Element | null) => {
    const releaseRef = setRef(this.props.children.props.ref, element);
    for (const type of ["touchstart", "mousedown"]) {
      nonPassiveListeners.addEventListenerNonPassive(element, type, this.handlePress);
    }
    return () => {
      for (const type of ["touchstart", "mousedown"]) {
        nonPassiveListeners.removeEventListenerNonPassive(element, type, this.handlePress);
      }
      releaseRef();
    };
  };

  /**
   * Looks up the prop at each press, so a changed callback counts without new listeners.
   */
  private handlePress = (event: Event) => this.props.onTouchOrMouseDown(event);

  override render() {
    return cloneElement(this.props.children, { ref: this.attach });
  }
}

function setRef(ref: Ref<Element> | undefined, element: Element | null): () => void {
  if (typeof ref !== "function") {
    if (ref) ref.current = element;
    return () => {
      if (ref) ref.current = null;
    };
  }
  const cleanup = ref(element);
  // A callback ref that gives no cleanup expects a call with null instead.
  return typeof cleanup === "function" ? cleanup : () => void ref(null);
}
