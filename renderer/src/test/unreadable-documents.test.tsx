/*
 * Runs one test against three editor hooks, each reduced to the same pair of content and error.
 * Each case serves a stored record through a stubbed `api`, first with unparsable content and then
 * with null, and expects an error without content for the first and some content for the second.
 */
import { UNREADABLE_DOCUMENT } from '@shared/core/json-column';
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useNutritionDraft } from '@/features/nutrition/hooks/use-nutrition-draft';
import { useSurveyDraft } from '@/features/surveys/hooks/use-survey-draft';
import { useTemplateStructureEditor } from '@/features/workouts/hooks/use-structure-editor';
import { signedIn } from './signed-in';
import { withCache } from './with-cache';

signedIn();

type Editor = () => { readonly content: unknown; readonly error: Error | null };

const useWorkoutTemplate: Editor = () => {
  const { structure, error } = useTemplateStructureEditor('id');
  return { content: structure, error };
};
const useNutritionTemplate: Editor = () => {
  const { value, error } = useNutritionDraft('template', 'id');
  return { content: value, error };
};
const useQuestionnaire: Editor = () => {
  const { draft, read } = useSurveyDraft('id');
  return { content: draft, error: read.error };
};

// The second entry names the field of the record in which that editor's document is stored; it
// becomes the computed key of `row`.
it.each([
  ['a workout template', 'data', useWorkoutTemplate],
  ['a nutrition template', 'data', useNutritionTemplate],
  ['a questionnaire', 'configuration', useQuestionnaire],
])(
  'the editor of %s takes damaged content for a failure, and a new record for an empty one',
  async (_, column, useEditor) => {
    // Each call replaces the global `api` and brings a fresh cache. Both records have the id `id`,
    // so a shared cache could answer the second read with the first record.
    const open = (stored: unknown) => {
      const row = { id: 'id', name: 'Base', [column]: stored };
      const page = async () => ({ success: true, data: { items: [], total: 0 } });
      const get = async () => ({ success: true, data: row });
      vi.stubGlobal('api', { entity: () => ({ get, getPage: page, getPageAdvanced: page }) });
      return renderHook(useEditor, withCache()).result;
    };
    // JSON cut off inside a string, so parsing must fail.
    const damaged = open('{"pages":[{"na');
    await waitFor(() => expect(damaged.current.error).toMatchObject({ code: UNREADABLE_DOCUMENT }));
    // Content beside the error would let damage pass for an empty document.
    expect(damaged.current.content).toBeUndefined();
    const fresh = open(null);
    await waitFor(() => expect(fresh.current.content).toBeDefined());
  },
);
