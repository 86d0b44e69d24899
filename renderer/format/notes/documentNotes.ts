// The notes of a document as records. A note hangs on content by a flag in that content's style, so
// it goes wherever the content goes; `annotations` of the root holds what the note says.
import type {
  DiagramBlock,
  DiagramEntity,
  GroupMember,
  LabelEditorModel,
} from "../../diagram/types.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  DocumentNote,
  EditorModel,
  LineModel,
} from "../../model/records/types.ts";
import { annotationStyles } from "../../model/styles/annotationStyles.ts";

const { mapItems, merge } = immutableUpdate;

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
    return blockContents.mapBlocks(model, (block) =>
      restyleBlock(block, (style) => withoutKeys(style, isFlag)),
    );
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
      ...blockContents.list(block).flatMap(({ editor }) => editor.lines.flatMap(getLineNoteIds)),
    ]);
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

/** The block itself, and everything in a drawing but the content of its labels. */
function restyleBlock(block: Block, restyle: Restyle): Block {
  const styled = restyleOne(block, restyle);
  if (!isDiagram(styled)) return styled;
  const labelled = mapElements(styled, (label) => restyleLabel(label, restyle));
  return restyleEntities(labelled, (entity) => restyleOne(entity, restyle));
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
    const entities = mapItems(styled.entities, restyleMember);
    return entities === styled.entities ? styled : { ...styled, entities };
  };
  return merge(diagram, {
    shapes: diagram.shapes && mapItems(diagram.shapes, restyleMember),
    connections: diagram.connections && mapItems(diagram.connections, restyle),
  });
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
  const elements = Object.entries(block.elements).map(([key, editor]) => [
    key,
    editor && map(editor, key),
  ]);
  return merge<CompositeBlock>(block, {
    elements: merge(block.elements, Object.fromEntries(elements)),
  }) as B;
}

// Hanging a note on a block

/** On the drawing at the caret, or on what is selected in it, or on the block that is selected as a
 * whole, such as a picture; the same model without one. */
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
  const flag: Restyle = (style) => ({
    ...style,
    [annotationStyles.annotationStyleKey(noteId)]: true,
  });
  if (!isDiagram(block)) {
    return route.controlled && !route.listTypeSelect ? restyleOne(block, flag) : block;
  }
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
