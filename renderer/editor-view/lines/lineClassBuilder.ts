/*
 * Derives the class names of a rendered line and the inline style of a section heading from the
 * line's model and the page's settings. Text lines get indent, list and direction classes that
 * math lines go without. Heading levels count from 0, and the lookup of their settings is shared
 * with other views through the exported object.
 */
import type { CSSProperties } from "react";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  LineModel,
  PageSection,
  SectionLevelStyle,
  TextDirection,
} from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { listBullets } from "../../model/styles/listBullets.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import type { EditLineProps, LineInfo } from "../types.ts";

type ClassProps = Pick<
  EditLineProps,
  "rootLevel" | "isTextMode" | "selected" | "allowTag" | "inTableOfContent"
>;

/** The classes of a rendered line, by which the style sheet lays it out. */
export const lineClassBuilder = {
  getClass(line: LineModel, info: LineInfo, props: ClassProps, direction: TextDirection): string {
    // A root line counts as text even when isTextMode is not set.
    const isText = Boolean(props.isTextMode || props.rootLevel);
    const fullLine = line.blocks.some((block) => blockKinds.isSingeLineBlock(block));
    const special = [fullLine && "full-line-block-inside", line.customCn];
    const isRtlText = isText && direction === "rtl";
    // In a table of contents the line keeps only its text, direction and special classes;
    // alignment, indent, selection and list classes are left out.
    if (props.inTableOfContent) {
      return classNames(isText && "text-mode", isRtlText && "has-rtl", ...special) ?? "";
    }
    const align = line.style?.align;
    return (
      classNames(
        props.rootLevel && "root",
        isText && "text-mode",
        props.selected && "selected",
        props.allowTag && "taggable",
        align && `align-${align}`,
        ...(isText ? getTextClasses(line, info) : []),
        modelQueries.isLineWithSingleTheorem(line) && "theorem",
        isRtlText && "has-rtl",
        ...special,
      ) ?? ""
    );
  },

  /** The look of a section heading; what the line's own style sets holds over it. */
  wrapStyleWithSection(
    style: CSSProperties | undefined,
    level: number,
    sections: PageSection | undefined,
  ): CSSProperties {
    const settings = getSectionLevel(level, sections);
    // A font size of 0 falls back to the default because of ||, while a padding of 0 is kept by
    // ??. Level 1 without settings gives 1.1em with 0.5em of padding, which CSS measures by the
    // heading's own font size.
    const defaultSize = [1.2, 1.1, 1][level] ?? 1.2;
    const padding = `${settings.paddingTopBottom ?? 0.5}em`;
    return {
      fontSize: `${settings.fontSizeEm || defaultSize}em`,
      paddingTop: padding,
      paddingBottom: padding,
      ...(settings.isBold !== false && { fontWeight: "bold" }),
      ...(settings.color && { color: colorUtils.getHtmlColor(settings.color) }),
      ...style,
    };
  },

  getSectionLevel,
};

function getTextClasses(line: LineModel, { indentIndex }: LineInfo): (string | false)[] {
  const listType = line.style?.listType;
  if (listType === "section") return ["section", `sindent-${indentIndex ?? 0}`];
  if (listBullets.isBulletListType(listType)) {
    return [`indent-${indentIndex ?? 0}`, "has-indent", "list-item"];
  }
  // The indent stored in an ordinary line's style counts from 1, with 0 for none, while the one in
  // LineInfo counts from 0. A stored 1 therefore gives "indent-0", the same class as a list item
  // at the outermost level.
  const indent = line.style?.indentIndex ?? 0;
  return indent >= 1 ? [`indent-${indent - 1}`, "has-indent"] : [];
}

/**
 * Level 0 reads level1, 1 reads level2 and 2 reads level3; any other level falls back to level1.
 * The result is never undefined, so callers can read its fields directly.
 */
function getSectionLevel(level: number, sections: PageSection | undefined): SectionLevelStyle {
  const styles = [sections?.level1, sections?.level2, sections?.level3];
  return (level === 1 || level === 2 ? styles[level] : styles[0]) ?? {};
}
