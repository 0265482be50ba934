/*
 * Keeps the builder's page and element choice as ids and looks both up in the current schema at
 * each render, so no stale copy of a page or element is held. Adding either one sends an edit
 * through `editForm` and then selects the new id.
 */
import type { FormSchema, QuestionType } from '@shared/surveys/form-schema';
import { useCallback, useState } from 'react';
import { editPage, editPages, type FormEdit } from '../lib/form-edits';
import { createPage, createQuestion, freshAnswerKey, freshId } from '../lib/form-factories';

/** Which page and which of its elements the form builder shows, and what adding one selects. */
export function useFormSelection(schema: FormSchema, editForm: (edit: FormEdit) => void) {
  const [chosenPageId, setPageId] = useState<string>();
  const [selectedId, select] = useState<string>();
  const [addedId, setAddedId] = useState<string>();
  // Falls back to the first page when none was chosen or the chosen one is gone; undefined if the
  // form has no pages.
  const page = schema.pages.find(({ id }) => id === chosenPageId) ?? schema.pages[0];
  const pageId = page?.id;

  function choosePage(id: string | undefined): void {
    setPageId(id);
    select(undefined);
  }

  function addPage(): void {
    const added = createPage();
    editForm(editPages((pages) => [...pages, added]));
    choosePage(added.id);
  }

  const addElement = useCallback(
    (type: QuestionType) => {
      const id = freshId('q');
      // The answer key is drawn from the form that the edit receives, not from this render's
      // `schema`.
      editForm((form) =>
        editPage(pageId, ({ elements }) => ({
          elements: [...elements, { ...createQuestion(type, freshAnswerKey(form)), id }],
        }))(form),
      );
      select(id);
      setAddedId(id);
    },
    [editForm, pageId],
  );

  return {
    page,
    selected: page?.elements.find(({ id }) => id === selectedId),
    selectedId,
    addedId,
    select,
    choosePage,
    /** Follows a page that moves, without dropping the selection. */
    followPage: setPageId,
    addPage,
    addElement,
  };
}
