/*
 * Shows a button for each language in the order given and reports a click by id. It holds no
 * selection of its own: what looks pressed follows `selectedId` alone, so the owner must pass the
 * new id back.
 */
import type { ReactNode } from "react";
import type { CustomLanguage } from "../../model/records/codeLanguageRecords.ts";
import { classNames } from "../../ui/dom/classNames.ts";

interface CustomLanguageListProps {
  readonly items: readonly CustomLanguage[];
  readonly selectedId: string | undefined;
  readonly onSelectedIdChange: (id: string) => void;
}

export function CustomLanguageList(props: CustomLanguageListProps): ReactNode {
  const { items, onSelectedIdChange, selectedId } = props;
  return (
    <>
      {items.map(({ id, name }) => (
        <button
          key={id}
          type="button"
          aria-pressed={id === selectedId}
          className={classNames("lang-name", id === selectedId && "selected")}
          onClick={() => onSelectedIdChange(id)}
        >
          {name || "Unnamed"}
        </button>
      ))}
    </>
  );
}
