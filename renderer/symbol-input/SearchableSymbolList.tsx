import { type ChangeEvent, Component, createRef, type ReactNode } from "react";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { numberSets } from "./numberSets.ts";
import { type SelectedRowAttributes, SymbolList, type SymbolListProps } from "./SymbolList.tsx";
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
      const [first] = found;
      // A command that isn't listed goes before what only begins like it, as \le in text, and so does
      // one with signs behind its name, as \bigr).
      const isLatex =
        symbolRegistry.getByName(numberSets.expand(`\\${input.trimEnd()}`)) ||
        /^\s\S|\p{L}.*[^\p{L}\p{N}\s-]/u.test(input);
      const isLeft = first && (!isLatex || symbolSearchFilter.isMeant(first, input));
      const read = isLeft ? undefined : readText?.(input);
      return { input, filteredData: read ? [read, ...found] : found };
    });
  };

  private renderFilter = (attributes: SelectedRowAttributes): ReactNode => (
    <input
      ref={this.field}
      role="combobox"
      aria-expanded
      aria-autocomplete="list"
      {...attributes}
      className="symbol-search"
      aria-label="Search symbols"
      placeholder="What to insert"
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
