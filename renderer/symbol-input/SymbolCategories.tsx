/*
 * Shows the symbols of one category in a searchable list and switches category by button or with
 * Shift and an arrow key. Both ways go through show, which puts the category and its filtered
 * symbols into the state together. The list below starts a new search whenever it gets another
 * array, so the array lives in the state and is not built in render: a mere redraw then keeps what
 * the user has typed.
 */
import { Component, type KeyboardEvent, type ReactNode } from "react";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { SearchableSymbolList } from "./SearchableSymbolList.tsx";
import type { SymbolListProps } from "./SymbolList.tsx";
import { type CategoryKey, categoryKeys, getCategorySymbols } from "./symbolCategories.ts";

interface SymbolCategoriesProps
  extends Omit<SymbolListProps, "data" | "onKeyDown" | "renderExtra" | "renderFilter"> {
  /**
   * Applied when a category is shown, not on each draw.
   */
  readonly isOffered: (info: SymbolInfo) => boolean;
}

interface SymbolCategoriesState {
  readonly category: CategoryKey;
  readonly data: readonly SymbolInfo[];
}

/**
 * An undefined icon is replaced while drawing by the registry's own picture of \frac.
 */
const labels: Readonly<Record<CategoryKey, { readonly title: string; readonly icon: ReactNode }>> =
  {
    sin: { title: "Functions", icon: "Sin" },
    overBrace: {
      title: "Accents, lines and braces",
      icon: (
        <span className="category-stack">
          <i />→<i />
        </span>
      ),
    },
    summation: { title: "Sums and integrals", icon: "Σ∫" },
    multiply: { title: "Operators", icon: "×÷" },
    less: { title: "Relations", icon: "<⊆" },
    arrow: { title: "Arrows", icon: "←⇑" },
    alpha: { title: "Greek letters", icon: "αβ" },
    matrix: { title: "Matrices and brackets", icon: "(∷)" },
    frac: { title: "Fractions, roots and scripts", icon: undefined },
  };

/** The symbols of one kind, with a button for each kind beside them. */
export class SymbolCategories extends Component<SymbolCategoriesProps, SymbolCategoriesState> {
  /**
   * Class fields are set after the base constructor has run, so show can already read the props
   * here.
   */
  override state: SymbolCategoriesState = this.show("sin");

  /**
   * filter makes a new array each time, so even choosing the current category again clears the
   * search.
   */
  private show(category: CategoryKey): SymbolCategoriesState {
    return { category, data: getCategorySymbols(category).filter(this.props.isOffered) };
  }

  /**
   * The list asks this first. True keeps the key from it; false leaves a plain arrow to move the
   * selected row.
   */
  private handleKeyDown = ({ key, shiftKey }: KeyboardEvent): boolean => {
    const step = { ArrowUp: -1, ArrowDown: 1 }[key];
    if (!shiftKey || !step) return false;
    // Wraps around at both ends. From index 0 upwards, -1 % length stays -1 and at(-1) is the last
    // category; from the last one downwards, length % length is 0.
    const next = (categoryKeys.indexOf(this.state.category) + step) % categoryKeys.length;
    this.setState(this.show(categoryKeys.at(next) as CategoryKey));
    return true;
  };

  /**
   * The buttons have tabIndex -1 and so stay out of the Tab order; the keyboard changes category
   * through handleKeyDown.
   */
  private renderCategories = (): ReactNode => (
    <div className="symbol-categories" role="radiogroup" aria-label="Kind of symbol">
      {categoryKeys.map((key) => (
        <button
          key={key}
          type="button"
          role="radio"
          aria-checked={key === this.state.category}
          tabIndex={-1}
          title={labels[key].title}
          className={classNames(key === this.state.category && "selected")}
          onClick={() => this.setState(this.show(key))}
        >
          {labels[key].icon ?? symbolRegistry.getByName("\\frac")?.renderSymbol?.()}
        </button>
      ))}
    </div>
  );

  override render(): ReactNode {
    const { isOffered, ...props } = this.props;
    return (
      <SearchableSymbolList
        {...props}
        data={this.state.data}
        onKeyDown={this.handleKeyDown}
        renderExtra={this.renderCategories}
      />
    );
  }
}
