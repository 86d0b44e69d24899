// The notes of a document as records. A note hangs on content by a flag in that content's style, so
// it goes wherever the content goes; `annotations` of the root holds what the note says.
import type {
  DiagramBlock,
  DiagramEntity,
  GroupMember,
  LabelEditorModel,
} from "../../diagram/types.ts";
import { annotationStyles } from "../../model/annotationStyles.ts";
import { blockKinds } from "../../model/blockKinds.ts";
import { modelQueries } from "../../model/modelQueries.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  DocumentNote,
  EditorModel,
  LineModel,
} from "../../model/types.ts";

export const documentNotes = {
  /** The notes that aren't deleted, the oldest first: a note's place here is its number. */
  getLiveNotes: (annotations: EditorModel["annotations"]): readonly DocumentNote[] =>
    Object.values(annotations ?? {})
      .filter((note) => !note.deleted)
      .sort((a, b) => a.createdAt - b.createdAt || a.id.localeCompare(b.id)),

  withNote: (model: EditorModel, note: DocumentNote): EditorModel => ({
    ...model,
    annotations: { ...model.annotations, [note.id]: note },
  }),

  getBlockNoteIds,
  getAttachedNoteIds,
  /** The first line of the document with content of the note; -1 when there is none. */
  findLineOfNote: (model: EditorModel, noteId: string): number =>
    model.lines.findIndex((line) => getLineNoteIds(line).includes(noteId)),

  /** Takes away the flags of one note, or without an id those of all. */
  detachNote(model: EditorModel, noteId?: string): EditorModel {
    const key = noteId && annotationStyles.annotationStyleKey(noteId);
    const isFlag = key ? (name: string) => name === key : annotationStyles.isAnnotationKey;
    return restyleEditor(model, (style) => withoutKeys(style, isFlag));
  },

  attachNoteAtCursor,
};

type Restyle = (style: object | undefined) => object | undefined;
type Styled = { readonly style?: object | undefined };

// Which notes hang on what

/** Of the block itself and, for a drawing, of everything in it but the content of its labels. */
function getBlockNoteIds(block: Block): readonly string[] {
  const own = annotationStyles.getAnnotationNames(block.style);
  if (!isDiagram(block)) return own;
  const { shapes = [], connections = [], elements } = block;
  const labels = Object.values(elements).map((label) => (label as LabelEditorModel).shape);
  return [
    ...own,
    ...[...shapes.flatMap(withMembers), ...connections, ...labels].flatMap((entity) =>
      annotationStyles.getAnnotationNames((entity as Styled | undefined)?.style),
    ),
  ];
}

function withMembers(entity: GroupMember): readonly GroupMember[] {
  return "entities" in entity ? [entity, ...entity.entities.flatMap(withMembers)] : [entity];
}

// A line is never changed in place. After an edit only the edited lines are looked through.
const idsOfLine = new WeakMap<LineModel, readonly string[]>();

function getAttachedNoteIds(model: EditorModel): ReadonlySet<string> {
  return new Set(model.lines.flatMap(getLineNoteIds));
}

function getLineNoteIds(line: LineModel): readonly string[] {
  let ids = idsOfLine.get(line);
  if (!ids) {
    ids = line.blocks.flatMap((block) => [
      ...getBlockNoteIds(block),
      ...(block.type === "composite"
        ? Object.values(block.elements).flatMap((editor) => editor?.lines.flatMap(getLineNoteIds))
        : []),
    ]) as readonly string[];
    idsOfLine.set(line, ids);
  }
  return ids;
}

// Changing the flags everywhere

function withoutKeys(style: object | undefined, isDropped: (name: string) => boolean) {
  const entries = Object.entries(style ?? {});
  const kept = entries.filter(([name]) => !isDropped(name));
  if (kept.length === entries.length) return style;
  return kept.length > 0 ? Object.fromEntries(kept) : undefined;
}

function restyleEditor<E extends EditorModel>(editor: E, restyle: Restyle): E {
  const lines = mapChanged(editor.lines, (line) => {
    // Only what has flags can lose one.
    if (getLineNoteIds(line).length === 0) return line;
    const blocks = mapChanged(line.blocks, (block) => restyleBlock(block, restyle));
    return blocks === line.blocks ? line : { ...line, blocks };
  });
  return lines === editor.lines ? editor : { ...editor, lines };
}

function restyleBlock(block: Block, restyle: Restyle): Block {
  const styled = restyleOne(block, restyle);
  if (styled.type !== "composite") return styled;
  const elements = mapElements(styled, (editor) => {
    const content = restyleEditor(editor, restyle);
    return isDiagram(styled) ? restyleLabel(content, restyle) : content;
  });
  if (!isDiagram(elements)) return elements;
  return restyleEntities(elements, (entity) => restyleOne(entity, restyle));
}

function restyleLabel(editor: EditorModel, restyle: Restyle): EditorModel {
  const shape = editor.shape && restyleOne(editor.shape, restyle);
  return shape === editor.shape ? editor : { ...editor, shape };
}

function restyleEntities(
  diagram: DiagramBlock,
  restyle: <E extends DiagramEntity>(entity: E) => E,
): DiagramBlock {
  const restyleMember = <M extends GroupMember>(member: M): M => {
    const styled = restyle(member);
    if (!("entities" in styled)) return styled;
    const entities = mapChanged(styled.entities, restyleMember);
    return entities === styled.entities ? styled : { ...styled, entities };
  };
  const shapes = diagram.shapes && mapChanged(diagram.shapes, restyleMember);
  const connections = diagram.connections && mapChanged(diagram.connections, restyle);
  const isSame = shapes === diagram.shapes && connections === diagram.connections;
  return isSame ? diagram : { ...diagram, shapes, connections };
}

function restyleOne<T extends object>(record: T, restyle: Restyle): T {
  const { style } = record as Styled;
  const next = restyle(style);
  return next === style ? record : { ...record, style: next };
}

function mapElements<B extends CompositeBlock>(
  block: B,
  map: (editor: EditorModel, key: string) => EditorModel,
): B {
  const changed = Object.entries(block.elements).flatMap(([key, editor]) => {
    const next = editor && map(editor, key);
    return next === editor ? [] : [[key, next]];
  });
  if (changed.length === 0) return block;
  return { ...block, elements: { ...block.elements, ...Object.fromEntries(changed) } };
}

function mapChanged<T>(items: readonly T[], map: (item: T) => T): readonly T[] {
  const next = items.map(map);
  return next.some((item, index) => item !== items[index]) ? next : items;
}

// Hanging a note on a drawing

/** On the drawing at the caret, or on what is selected in it; the same model without one. */
function attachNoteAtCursor(
  model: EditorModel,
  route: CursorRoute | undefined,
  noteId: string,
): EditorModel {
  const line = route && model.lines[route.lineIndex];
  if (!line) return model;
  const at = modelQueries.getBlocksInfo(line).find(({ start }) => start === route.charIndex);
  if (!at) return model;
  const next = attachToBlock(at.block, route, noteId);
  if (next === at.block) return model;
  const blocks = line.blocks.with(at.blockIndex, next);
  return { ...model, lines: model.lines.with(route.lineIndex, { ...line, blocks }) };
}

function attachToBlock(block: Block, route: CursorRoute, noteId: string): Block {
  if (block.type !== "composite") return block;
  const { key, selected } = route;
  if (key !== undefined && selected && block.elements[key]) {
    return mapElements(block, (editor, name) =>
      name === key ? attachNoteAtCursor(editor, selected, noteId) : editor,
    );
  }
  if (!isDiagram(block)) return block;
  const flag: Restyle = (style) => ({
    ...style,
    [annotationStyles.annotationStyleKey(noteId)]: true,
  });
  const targets = getTargets(block, route.controlSelectedInfo?.selectedIds ?? []);
  if (targets.size === 0) return restyleOne(block, flag);
  const entities = restyleEntities(block, (entity) =>
    targets.has(entity.id) && !("entities" in entity) ? restyleOne(entity, flag) : entity,
  );
  return mapElements(entities, (label, id) =>
    targets.has(id) ? restyleLabel(label, flag) : label,
  );
}

/** What the note hangs on: of a selected group its members, of a link the label it stands for. */
function getTargets(diagram: DiagramBlock, selectedIds: readonly string[]): ReadonlySet<string> {
  const targets = new Set(selectedIds);
  const selected = new Set(selectedIds);
  const visit = (member: GroupMember, isInside: boolean) => {
    const isSelected = isInside || selected.has(member.id);
    if ("entities" in member) for (const inner of member.entities) visit(inner, isSelected);
    else if (isSelected) targets.add("linkedId" in member ? member.linkedId : member.id);
  };
  for (const shape of diagram.shapes ?? []) visit(shape, false);
  return targets;
}

const isDiagram = (block: Block): block is DiagramBlock => blockKinds.isDiagramBlock(block);
