import type { AnnotationKey } from "../records/types.ts";

const prefix = "annotation:";
const noNames: readonly string[] = [];

// A style is never changed once it is shared, so its names can be kept beside it.
const namesOf = new WeakMap<object, readonly string[]>();
const classNamesOf = new WeakMap<object, string | undefined>();

type Style = object | null | undefined;

/** Flags that mark blocks and lines as parts of an annotation; they ride along in the styles. */
export const annotationStyles = {
  annotationStyleKey: (name: string): AnnotationKey => `${prefix}${name}`,
  isAnnotationKey,
  getAnnotationNames,

  /** For the element of the block; nothing without annotations. */
  getAnnotationClassNames(style: Style): string | undefined {
    if (!style) return undefined;
    if (!classNamesOf.has(style)) {
      classNamesOf.set(style, getAnnotationNames(style).join(" ") || undefined);
    }
    return classNamesOf.get(style);
  },

  pickAnnotationStyles(style: Style): Record<AnnotationKey, true> | undefined {
    const flags = Object.entries(style ?? {}).filter(
      ([key, value]) => value && isAnnotationKey(key),
    );
    return flags.length > 0 ? Object.fromEntries(flags.map(([key]) => [key, true])) : undefined;
  },

  /** The same style when it has no flags, nothing when nothing else is left. */
  stripAnnotationStyles<S extends object>(style: S | undefined): S | undefined {
    const entries = Object.entries(style ?? {});
    const others = entries.filter(([key]) => !isAnnotationKey(key));
    if (others.length === entries.length) return style;
    return others.length > 0 ? (Object.fromEntries(others) as S) : undefined;
  },
};

function isAnnotationKey(key: string): key is AnnotationKey {
  return key.startsWith(prefix);
}

function getAnnotationNames(style: Style): readonly string[] {
  if (!style) return noNames;
  let names = namesOf.get(style);
  if (!names) {
    names = Object.entries(style)
      .filter(([key, value]) => value === true && isAnnotationKey(key))
      .map(([key]) => key.slice(prefix.length))
      .sort();
    namesOf.set(style, names);
  }
  return names;
}
