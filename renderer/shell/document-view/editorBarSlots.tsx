import { Component, cloneElement, type ReactElement } from "react";
import { scheduler } from "../../model/environment/scheduler.ts";

interface SlotState {
  readonly element?: ReactElement | null;
}

// The editor draws its bars outside its own page. They stand in slots with a state of their own, so
// that a button that lights up redraws a bar and not the document.

export class DocToolbarContainer extends Component<{ readonly hidden: boolean }, SlotState> {
  override state: SlotState = {};
  private readonly laterUpdate = scheduler.createLaterRunObject("first-request", 100);

  override componentDidMount() {
    window.addEventListener("resize", this.handleResize);
  }

  override componentWillUnmount() {
    window.removeEventListener("resize", this.handleResize);
    this.laterUpdate.cancel();
  }

  requestRender = (element: ReactElement) => this.setState({ element });

  private readonly handleResize = () =>
    // React passes over an element that is the same record as before.
    this.laterUpdate.later(() =>
      this.setState(({ element }) => ({ element: element && cloneElement(element) })),
    );

  override render() {
    return (
      <div className="doc-toolbar-container role-toolbar-wrapper" hidden={this.props.hidden}>
        <div className="doc-toolbar">{this.state.element}</div>
      </div>
    );
  }
}

export class DocItemsBarContainer extends Component<{ readonly fullScreen: boolean }, SlotState> {
  override state: SlotState = {};

  requestRender = (element: ReactElement | null) => this.setState({ element });

  override render() {
    const { element } = this.state;
    return (
      <div className="doc-items-bar-container">
        {element && this.props.fullScreen
          ? cloneElement(element as ReactElement<{ hiddenOnDefaultItemsBar?: boolean }>, {
              hiddenOnDefaultItemsBar: true,
            })
          : element}
      </div>
    );
  }
}
