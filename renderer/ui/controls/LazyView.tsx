import { Component, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";

interface LazyViewProps<Module> {
  /** The same function each time; an import of the page loads its code once. */
  readonly load: () => Promise<Module>;
  /** Draws without the module while it is on its way, and when it could not be loaded. */
  readonly children: (module: Module | undefined, hasFailed: boolean) => ReactNode;
}

interface LazyViewState<Module> {
  readonly module?: Module;
  readonly hasFailed: boolean;
}

/** Loads the code of a part that few users see, once somebody does. */
export class LazyView<Module> extends Component<LazyViewProps<Module>, LazyViewState<Module>> {
  override state: LazyViewState<Module> = { hasFailed: false };

  override async componentDidMount() {
    try {
      this.setState({ module: await this.props.load() });
    } catch (error) {
      logService.error(error);
      this.setState({ hasFailed: true });
    }
  }

  override render() {
    return this.props.children(this.state.module, this.state.hasFailed);
  }
}
