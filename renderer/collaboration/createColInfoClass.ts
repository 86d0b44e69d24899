import { Component, type ComponentClass, type ReactNode } from "react";
import type { ConnectionState } from "./sessionTypes.ts";

interface ColInfoProps {
  readonly children: (connection: {
    readonly status: "ok" | "lost-connection" | "connecting";
  }) => ReactNode;
}

export type ColInfoClass = ComponentClass<ColInfoProps>;

/**
 * A component that tells its child how the connection is, for views that cover the document and
 * with it the session's own messages.
 */
export function createColInfoClass(getState: () => ConnectionState): {
  readonly Class: ColInfoClass;
  /** Draws the one that is on show anew. */
  refresh(): void;
} {
  let shown: Component | undefined;
  class ColConnectionInfo extends Component<ColInfoProps> {
    override componentDidMount() {
      shown = this;
    }

    override componentWillUnmount() {
      if (shown === this) shown = undefined;
    }

    override render() {
      return this.props.children({ status: toStatus(getState()) });
    }
  }
  return { Class: ColConnectionInfo, refresh: () => shown?.forceUpdate() };
}

function toStatus({ type }: ConnectionState) {
  if (type === "connected-state") return "ok";
  return type === "close-state" ? "lost-connection" : "connecting";
}
