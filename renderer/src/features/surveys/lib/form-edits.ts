/*
 * Makes the edits of the form editor as functions from one schema to the next, so that they can be
 * applied to whatever the current form is. Pages and elements are found by id, which is why
 * withIds has to run first. The element edits look at a page's own elements, not at those inside a
 * panel.
 */
import { arrayMove } from '@dnd-kit/sortable';
import { fnv1a } from '@shared/core/fnv1a';
import { madeUpId } from '@shared/core/made-up-ids';
import type { ElementNode, FormSchema, Page, Question } from '@shared/surveys/form-schema';

/* Every edit keeps the objects that it doesn't touch, so their cards are not drawn again. */

export type FormEdit = (schema: FormSchema) => FormSchema;
export type QuestionEdit = (question: Question) => Question;

/** Selecting and dragging need a unique id on each page and on each element of a page. */
export function withIds(schema: FormSchema): FormSchema {
  // Collected before anything is renamed, so that a new id can avoid those further down the form
  // too.
  const taken = new Set<unknown>(
    schema.pages.flatMap((page) => [page.id, ...page.elements.map(({ id }) => id)]),
  );
  const seen = new Set<string>();
  function identified<Node extends Page | ElementNode>(
    node: Node,
    prefix: string,
    name = '',
  ): Node {
    // The first node with an id keeps it, and a later one with the same id gets a new one. Pages
    // and elements share the set, so an element can't keep its page's id either.
    const isOwn = node.id && !seen.has(node.id);
    if (node.id) seen.add(node.id);
    const idOf = (text: string) => `${prefix}-${fnv1a(text)}`;
    return isOwn ? node : { ...node, id: madeUpId(name, taken, idOf) };
  }
  const pages = schema.pages.map((page) => ({
    ...identified(page, 'page'),
    elements: page.elements.map((element) => identified(element, 'q', element.name)),
  }));
  return { ...schema, pages };
}

export const editPages =
  (change: (pages: readonly Page[]) => readonly Page[]): FormEdit =>
  (schema) => ({ ...schema, pages: change(schema.pages) });

export const editPage = (id: string | undefined, change: (page: Page) => Partial<Page>) =>
  editPages((pages) => pages.map((page) => (page.id === id ? { ...page, ...change(page) } : page)));

const editAround = (
  id: string | undefined,
  change: (elements: readonly ElementNode[]) => readonly ElementNode[],
) =>
  editPages((pages) =>
    pages.map((page) =>
      page.elements.some((element) => element.id === id)
        ? { ...page, elements: change(page.elements) }
        : page,
    ),
  );

/**
 * A panel with this id is left as it is, because change expects a question.
 */
export const editQuestion = (id: string | undefined, change: QuestionEdit) =>
  editAround(id, (elements) =>
    elements.map((each) => (each.id === id && each.type !== 'panel' ? change(each) : each)),
  );

export const removeElement = (id: string) =>
  editAround(id, (elements) => elements.filter((each) => each.id !== id));

export const moveElement = (id: string, overId: string) =>
  editAround(id, (elements) => {
    // Positions are looked up in the page that holds the dragged element. A target on another page
    // gives -1, which arrayMove would count from the end, so the order is kept instead. Dragging a
    // over c turns a, b, c into b, c, a.
    const indexOf = (wanted: string) => elements.findIndex((each) => each.id === wanted);
    return indexOf(overId) < 0 ? elements : arrayMove([...elements], indexOf(id), indexOf(overId));
  });

/**
 * The caller must keep index + step within the list: -1 would put the first page last.
 */
export const movePage = (index: number, step: 1 | -1) =>
  editPages((pages) => arrayMove([...pages], index, index + step));

export const findElement = (schema: FormSchema, id: string | undefined) =>
  schema.pages.flatMap(({ elements }) => elements).find((element) => element.id === id);
