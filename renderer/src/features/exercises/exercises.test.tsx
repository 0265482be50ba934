/*
 * Tests the picker, the promotion gate, saving, the selection and the metrics editor against a
 * stubbed bridge. The setup signs an account in and switches to English, on which the lookups by
 * label depend. Within a test, serve comes first: it installs the fake endpoints and returns their
 * spies, which the test then reads after driving the components or hooks.
 */
import type {
  ExerciseCatalogDetailsRequest,
  ExerciseCatalogPageRequest,
} from '@shared/exercises/catalog-requests';
import { toExerciseListItem } from '@shared/exercises/list-item';
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { createRef, type Ref, useImperativeHandle } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge, stubWrites } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { MetricsSchemaEditor } from './components/form/metrics-schema-editor';
import { ExercisePickerModal } from './components/picker/exercise-picker-modal';
import { useExerciseSave } from './hooks/use-exercise-save';
import { usePromotionGate } from './hooks/use-promotion-gate';
import { useSelectedExercise } from './hooks/use-selected-exercise';
import { readExerciseDetails } from './lib/catalog-reads';
import { exerciseFormSchema } from './lib/exercise-form';
import { clearPromotionPromptDismissed, isPromotionPromptDismissed } from './lib/promotion';

signedIn();
beforeEach(() => i18n.changeLanguage('en'));
// The dismissal is kept outside the components, so without this a confirmation in one test would
// silence the question in a later one.
afterEach(clearPromotionPromptDismissed);

/**
 * One exercise has no owner and the other belongs to the signed-in account; picking and the
 * promotion gate depend on that difference.
 */
const ITEMS = [
  { id: 'bench', name: 'Bench press' },
  { id: 'mine', name: 'Paused squat', user_id: ACCOUNT.userId },
].map(toExerciseListItem);

/**
 * Installs the fakes and returns their spies. Some tests replace the entity stub afterwards, which
 * works only after this call.
 */
function serve() {
  const create = vi.fn(async (fields: object): Promise<object> => ok({ id: 'new', ...fields }));
  const rows = {
    // Gives back the fields of the first create under the requested id, so a row read again after
    // creation has its content.
    get: async (id: string) => ok({ ...create.mock.calls[0]?.[0], id }),
    getPageAdvanced: vi.fn(async () => ok({ items: [], total: 0 })),
    create,
    update: vi.fn(async (id: string) => ok({ id })),
  };
  // Unknown ids are left out of the answer rather than reported as an error.
  const details = vi.fn(
    async ({ ids }: ExerciseCatalogDetailsRequest): Promise<object> =>
      ok(ITEMS.filter(({ id }) => ids.includes(id))),
  );
  vi.stubGlobal('api', { entity: () => rows });
  const links = stubWrites({
    exerciseCatalogDetails: details,
    exerciseCatalogPage: async ({ filter }: ExerciseCatalogPageRequest) => {
      // The match is exact and case-sensitive: "squat" finds one row, while "Bensh press" finds
      // none and so brings the hint.
      const items = ITEMS.filter(({ name }) => name.includes(filter.search));
      return ok({
        items,
        total: items.length,
        muscleOptions: { groups: [], unknown: [] },
        hints: items.length > 0 ? [] : [{ exerciseId: 'bench', name: 'Bench press', distance: 1 }],
        media: {},
        equipmentImages: {},
      });
    },
  });
  // The save tests read links as the list of writes in the order they were sent.
  return { rows, details, links };
}

/**
 * Waits for the button, since rows and hints appear only after the search has answered.
 */
const press = async (name: string | RegExp) =>
  fireEvent.click(await screen.findByRole('button', { name }));
/**
 * Sets the whole value with a single change event, where userEvent.type would send it key by key.
 */
const type = (name: string, value: string) =>
  fireEvent.change(screen.getByRole('textbox', { name }), { target: { value } });

function openPicker() {
  const host = { onSelect: vi.fn(), onSelectActivity: vi.fn(), onCancel: vi.fn() };
  render(<ExercisePickerModal {...host} />, withCache());
  return host;
}

it('stops reading details when the account changes between two chunks', async () => {
  const { details } = serve();
  // Signs the account out while the first chunk is being answered, so the change falls between the
  // two requests.
  details.mockImplementationOnce(async () => {
    useAuthStore.getState().clearAuth();
    return ok([]);
  });
  // One id more than the 350 that fit into a request, which forces a second chunk.
  const ids = Array.from({ length: 351 }, (_, n) => `id-${n}`);
  const scope = { actorId: ACCOUNT.userId, companyId: ACCOUNT.companyId, language: 'en' };
  await expect(readExerciseDetails(ids, scope)).rejects.toThrow('Catalog scope changed');
  // A single request of 350 shows that the chunk with the remaining id was not sent.
  expect(details.mock.calls.map(([request]) => request.ids.length)).toEqual([350]);
});

it('offers the right name for a misspelt one, and picks its row', async () => {
  serve();
  const { onSelect } = openPicker();
  type('Search exercises', 'Bensh press');
  await screen.findByText('Did you mean');
  // This presses the hint, as the misspelt search has left no row; it only changes the search
  // text.
  await press('Bench press');
  // The hint and the row have the same name, so the next press has to wait until the row has taken
  // the hint's place.
  await screen.findByText('1 exercise');
  await press('Bench press');
  await press('Add');
  expect(onSelect.mock.calls).toMatchObject([[{ exerciseId: 'bench', isCustom: false }]]);
});

it('picks the first match without the mouse', async () => {
  serve();
  const { onSelect } = openPicker();
  await userEvent.type(screen.getByRole('textbox', { name: 'Search exercises' }), 'squat');
  // Enter has to wait for the new result, because the picker's list takes no keys while a search
  // is being fetched.
  await screen.findByText('1 exercise');
  await userEvent.keyboard('{Enter}');
  expect(onSelect.mock.calls).toMatchObject([[{ exerciseId: 'mine' }]]);
});

it('does not add a marked row that the search has taken away', async () => {
  serve();
  openPicker();
  await press('Bench press');
  expect(screen.getByRole('button', { name: 'Add' })).toBeEnabled();
  // Leaves "Paused squat" as the only row, so the marked bench press is gone from the list.
  type('Search exercises', 'squat');
  await screen.findByText('1 exercise');
  expect(screen.getByRole('button', { name: 'Add' })).toBeDisabled();
});

it('offers the activity for "Laufen"', async () => {
  serve();
  const { onSelectActivity } = openPicker();
  // A German word under English texts shows that the match doesn't depend on the display language;
  // the callback gets the key "running".
  type('Search exercises', 'Laufen');
  await press(/Add as activity/);
  expect(onSelectActivity.mock.calls).toEqual([['running']]);
});

it('creates one exercise for two Enters, and none for a blank name', async () => {
  const { rows } = serve();
  const { onSelect } = openPicker();
  await press('Create an exercise');
  // The loop doesn't wait between submits, so the second "Dip" arrives while the first is still
  // being created.
  for (const name of [' ', 'Dip', 'Dip']) {
    type('Name of the new exercise', name);
    fireEvent.submit(screen.getByRole('textbox', { name: 'Name of the new exercise' }));
  }
  await waitFor(() => expect(onSelect).toHaveBeenCalledOnce());
  expect(rows.create.mock.calls).toEqual([[{ name: 'Dip' }]]);
});

it('creates what was sought in vain without asking for its name again', async () => {
  const { rows } = serve();
  openPicker();
  type('Search exercises', 'Cossack squat');
  // The name is copied at the moment the row opens, so the press has to wait until the search has
  // come back with a total of 0.
  await screen.findByText('Did you mean');
  await press('Create an exercise');
  await press('Create');
  await waitFor(() => expect(rows.create.mock.calls).toEqual([[{ name: 'Cossack squat' }]]));
});

type Gate = ReturnType<typeof usePromotionGate>;

/**
 * Renders the gate's dialog and hands the gate out through the ref, so a test can call admit and
 * answer on the screen.
 */
function Host({ ref }: { ref: Ref<Gate> }) {
  const gate = usePromotionGate();
  useImperativeHandle(ref, () => gate);
  return gate.dialog;
}

it('asks before the viewer’s private exercise, and remembers only a confirmation', async () => {
  const { details } = serve();
  const gate = createRef<Gate>();
  render(<Host ref={gate} />, withCache());
  const admit = (ids: string[]) => gate.current?.admit(ids);
  // An exercise that isn't the viewer's own passes without a question.
  expect(await admit(['bench'])).toBe(true);
  // If the details can't be read, the gate refuses instead of letting the exercise through
  // unasked.
  details.mockResolvedValueOnce({ success: false, error: 'Broken' });
  expect(await admit(['bench'])).toBe(false);

  // Cancel has to come first: once a confirmation is remembered, the dialog no longer appears.
  for (const [answer, outcome] of [
    ['Cancel', false],
    ['Add and share', true],
  ] as const) {
    // Not awaited yet, since the promise settles only after the dialog has been answered below.
    const admitted = admit(['bench', 'mine']);
    fireEvent.click(await screen.findByRole('checkbox'));
    await press(answer);
    // The box is ticked in both rounds, yet cancelling must leave nothing remembered.
    expect([await admitted, isPromotionPromptDismissed()]).toEqual([outcome, outcome]);
  }
  // Nobody answers a dialog here, so the call can only resolve if none is shown.
  expect(await admit(['mine'])).toBe(true);
});

it('keeps the open exercise with its picture when a search takes its card away', async () => {
  serve();
  // Lists just the exercises that have a picture, so an empty record takes away the card and its
  // picture together.
  const listing = (media: Record<string, string>) => ({
    exercises: ITEMS.filter(({ id }) => media[id]),
    media,
  });
  const { result, rerender } = renderHook((page) => useSelectedExercise(page, 'bench'), {
    initialProps: listing({ bench: 'picture' }),
    ...withCache(),
  });
  rerender(listing({}));
  await waitFor(() => expect(result.current.selected?.id).toBe('bench'));
  // The new listing has no media, so the picture can only come from the earlier one.
  expect(result.current.linkedMediaId).toBe('picture');
});

it('updates the same exercise after its links failed, and retries them', async () => {
  const { rows, links } = serve();
  const onSaved = vi.fn();
  const { result } = renderHook(
    () => useExerciseSave({ row: undefined, isCompanyExercise: true, onSaved }),
    withCache(),
  );
  const data = exerciseFormSchema.parse({
    name: 'Dip',
    mediaRefs: [{ type: 'image', mediaId: 'A' }],
  });
  // Breaks the reading of the links once, which leaves a created row whose links are still to be
  // written.
  rows.getPageAdvanced.mockRejectedValueOnce(new Error('Broken'));
  await act(() => expect(result.current.save(data)).rejects.toThrow());
  expect(result.current.partiallySavedId).toBe('new');

  // The retry carries a new name, so it has to reach the row "new" as an update; a second create
  // would leave two exercises.
  await act(() => result.current.save({ ...data, name: 'Ring dip' }));
  expect(rows.update.mock.calls).toEqual([['new', { name: 'Ring dip' }]]);
  expect(rows.create.mock.calls).toMatchObject([[{ name: 'Dip' }]]);
  expect(links).toMatchObject([{ fields: { entity_id: 'new', media_id: 'A' } }]);
  // The save that failed halfway must not count as saved.
  expect(onSaved).toHaveBeenCalledOnce();
});

it('keeps the link of a picture that a colleague has added since', async () => {
  const { rows, links: written } = serve();
  const pictures = (...ids: string[]) => ids.map((mediaId) => ({ type: 'image', mediaId }));
  // The form was opened with picture A, while the stored row has since gained B.
  const opened = { id: 'dip', name: 'Dip', j_media_refs: pictures('A') };
  const mirror = { row: { ...opened, j_media_refs: pictures('A', 'B') } };
  const links = ['A', 'B'].map((media_id) => ({ id: media_id, media_id }));
  const entity = {
    ...rows,
    get: async () => ok(mirror.row),
    getPageAdvanced: async () => ok({ items: links, total: 2 }),
    async update(_id: string, changes: object) {
      // Changes the stored row itself, so a read after the update sees the new values.
      Object.assign(mirror.row, changes);
      return ok(mirror.row);
    },
  };
  vi.stubGlobal('api', { entity: () => entity });
  const { result } = renderHook(
    () => useExerciseSave({ row: opened, isCompanyExercise: true, onSaved: vi.fn() }),
    withCache(),
  );
  // The form keeps A and adds C; it knows nothing of B.
  const data = exerciseFormSchema.parse({ name: 'Dip', mediaRefs: pictures('A', 'C') });
  await act(() => result.current.save(data));
  // No delete among the operations means that the link of B survives, and the single create is for
  // C.
  expect(written.map(({ operation }) => operation)).toEqual(['update', 'update', 'create']);
  expect(written.at(-1)).toMatchObject({ fields: { media_id: 'C' } });
});

it('keeps a picture that is only linked when an address is added', async () => {
  const { rows, links } = serve();
  const items = [{ id: 'link', media_id: 'picture' }];
  const getPageAdvanced = async () => ok({ items, total: 1 });
  vi.stubGlobal('api', { entity: () => ({ ...rows, getPageAdvanced }) });
  // The row has no media references of its own, so the picture is known only by its link.
  const row = { id: 'dip', name: 'Dip' };
  const { result } = renderHook(
    () => useExerciseSave({ row, isCompanyExercise: true, onSaved: vi.fn() }),
    withCache(),
  );
  const mediaRefs = [{ type: 'youtube', url: 'https://youtu.be/dip' }];
  await act(() => result.current.save(exerciseFormSchema.parse({ name: 'Dip', mediaRefs })));
  expect(rows.update).toHaveBeenCalledOnce();
  // The new address needs no link, and the existing one must be neither rewritten nor removed.
  expect(links).toEqual([]);
});

it('finishes a save whose form has closed, without closing the next one', async () => {
  const { rows } = serve();
  const onSaved = vi.fn();
  const { result, unmount } = renderHook(
    () => useExerciseSave({ row: undefined, isCompanyExercise: true, onSaved }),
    withCache(),
  );
  // Not awaited, so that the form is unmounted while the save is still running.
  const saving = result.current.save(exerciseFormSchema.parse({ name: 'Dip' }));
  unmount();
  await saving;
  expect(rows.create).toHaveBeenCalledOnce();
  // By now another form may be open, and this callback would close it.
  expect(onSaved).not.toHaveBeenCalled();
});

it('shows a custom metric, which keeps its name and unit when another one is added', async () => {
  serve();
  const patchExerciseMetricsSchema = vi.fn(async () => ({ success: true }));
  stubBridge({ patchExerciseMetricsSchema });
  const grip = { key: 'grip', label: 'Griffbreite', unit: 'cm' };
  const stored = { exerciseId: 'bench', updatedAt: 'then', schema: { fields: [grip] } };
  render(<MetricsSchemaEditor ref={null} {...stored} />, withCache());
  expect(screen.getByRole('button', { name: 'Griffbreite' })).toHaveAttribute(
    'aria-pressed',
    'true',
  );
  await press('Reps');
  await press('Save metrics');
  // The custom metric has to be sent back whole, with label and unit, next to the added one.
  await waitFor(() =>
    expect(patchExerciseMetricsSchema.mock.calls).toMatchObject([
      [{ metricsSchema: { fields: [grip, { key: 'reps' }] } }],
    ]),
  );
});
