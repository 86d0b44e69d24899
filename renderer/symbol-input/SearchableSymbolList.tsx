import { type ChangeEvent, Component, createRef, type ReactNode } from "react";
import type { SymbolInfo } from "../symbols/types.ts";
import { SymbolList, type SymbolListProps } from "./SymbolList.tsx";
import { symbolSearchFilter } from "./symbolSearchFilter.ts";

interface SearchableSymbolListProps extends Omit<SymbolListProps, "renderFilter"> {
  /** An entry for a text that is more than the name of a symbol. */
  readonly readText?: ((text: string) => SymbolInfo | undefined) | undefined;
}

interface SearchableSymbolListState {
  readonly data: readonly SymbolInfo[];
  readonly input: string;
  readonly filteredData: readonly SymbolInfo[];
}

/** A list of symbols below a field that narrows it. */
export class SearchableSymbolList extends Component<
  SearchableSymbolListProps,
  SearchableSymbolListState
> {
  override state: SearchableSymbolListState = startWith(this.props.data);
  private readonly field = createRef<HTMLInputElement>();

  static getDerivedStateFromProps(
    { data }: SearchableSymbolListProps,
    state: SearchableSymbolListState,
  ) {
    return data === state.data ? null : startWith(data);
  }

  /** At once, inside the event of the key that opened the list: the next letter is the first one
   * of the search, however soon it comes. */
  override componentDidMount(): void {
    this.field.current?.focus({ preventScroll: true });
  }

  private handleChange = ({ target }: ChangeEvent<HTMLInputElement>): void => {
    const input = target.value;
    this.setState(({ data }, { readText }) => {
      const found = symbolSearchFilter.filter(data, input);
      // The name of a sign may have braces itself: \mathbb{R}.
      const isName = found[0]?.names.includes(`\\${input}`);
      const isMoreThanName = found.length === 0 || (!isName && /^\s\S|\w.*[{}]/.test(input));
      const read = isMoreThanName ? readText?.(input) : undefined;
      return { input, filteredData: read ? [read, ...found] : found };
    });
  };

  private renderFilter = (): ReactNode => (
    <input
      ref={this.field}
      className="symbol-search"
      aria-label="Search symbols"
      placeholder="Name of a symbol"
      autoCapitalize="off"
      autoComplete="off"
      autoCorrect="off"
      spellCheck={false}
      value={this.state.input}
      onChange={this.handleChange}
    />
  );

  override render(): ReactNode {
    return (
      <SymbolList {...this.props} data={this.state.filteredData} renderFilter={this.renderFilter} />
    );
  }
}

const startWith = (data: readonly SymbolInfo[]) => ({ data, input: "", filteredData: data });
