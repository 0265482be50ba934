/*
 * Checks which day the toolbar shows, where the focus goes, and what becomes of an unsaved
 * exception when the day or the stored data changes under it. The first tests drive the whole
 * toolbar, and the later ones render the day panel alone to look at its form. Reads go through a
 * stubbed global `api`, while writes are caught by spies on `ipc.dayOverrides`. Texts are looked
 * up through `i18n`, so these tests do not depend on the language that is set.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { i18n } from '@/i18n';
import { allEditors } from '@/lib/editors/editor-registry';
import { ipc } from '@/lib/ipc';
import { useLookupStore } from '@/stores/lookup-store';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import type { OverrideDraft } from '../lib/override-draft';
import { DayOverridePanel } from './day-override-panel';
import { FeatureOverrideToolbar } from './feature-override-toolbar';

signedIn();

/**
 * Clicks a toggle: a second call folds the toolbar again.
 */
const openToolbar = () =>
  fireEvent.click(screen.getByRole('button', { name: i18n.t('workouts.overrides.title') }));
/**
 * A query by label also finds the field while the toolbar is folded. A query by role would pass
 * over it, since the folded part is `hidden`.
 */
const shownDay = () => screen.getByLabelText<HTMLInputElement>(i18n.t('common.day')).value;
/**
 * Moves the fake clock on and lets React apply what the timers and promises changed. `pass(0)`
 * leaves the time as it is and just lets the pending reads settle.
 */
const pass = (hours: number) => act(() => vi.advanceTimersByTimeAsync(hours * 3_600_000));

/**
 * Answers alike for whichever entity is asked: an empty page for lists, and for a single record
 * the contract `k` of the client `anna`. That link is how the first test gets from the contract to
 * the time zone of her profile.
 */
function stubNoOverrides(): void {
  const getPageAdvanced = async () => ({ success: true, data: { items: [], total: 0 } });
  const get = async () => ({ success: true, data: { id: 'k', client_id: 'anna' } });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced, get }) });
}

// The clock starts at 23:30 in Berlin, which is 17:30 in New York, and both have 1 January. Three
// hours later it is 02:30 on 2 January in Berlin but still 20:30 on 1 January in New York, so the
// second check passes only if the client's time zone counts and not the device's.
it("follows the client's day until one is chosen, which stays while its form is open", async () => {
  vi.stubEnv('TZ', 'America/New_York');
  useLookupStore.getState().updateProfile({ id: 'anna', timezone: 'Europe/Berlin' });
  vi.useFakeTimers({ now: new Date('2031-01-01T23:30+01:00') });
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals().unstubAllEnvs();
  });
  // The clock is already fake here, so the first render works out its day from the time set above.
  stubNoOverrides();
  render(<FeatureOverrideToolbar feature="survey" clientContractId="k" />, withCache());
  await pass(0);
  expect(shownDay()).toBe('2031-01-01');
  await pass(3);
  expect(shownDay()).toBe('2031-01-02');

  const chosen = { target: { value: '2031-01-20' } };
  fireEvent.change(screen.getByLabelText(i18n.t('common.day')), chosen);
  await pass(4);
  expect(shownDay()).toBe('2031-01-20');
  // The form has been there since the day was entered, but folded away. It must be unfolded before
  // its cancel button can be found by role.
  openToolbar();
  fireEvent.click(screen.getByRole('button', { name: i18n.t('common.cancel') }));
  // With the form closed, the field drops the day that was chosen and follows the client's day
  // again.
  expect(shownDay()).toBe('2031-01-02');
  expect(screen.getByLabelText(i18n.t('common.day'))).toHaveFocus();
});

// Each call of `at` builds a new `navigation` object, which is what makes the toolbar's effect run
// again. `clear` is one spy for both renders, so it does not set the effect off by itself.
it('shows the day that the calendar asks for, and first asks about an unsaved one', async () => {
  stubNoOverrides();
  const clear = vi.fn();
  const at = (date: string) => {
    const viewer = { viewerId: 'v', companyId: 'f', role: 'trainer' };
    const place = { clientId: 'c', contractId: 'k', panelId: 'surveys', sourceId: 's' };
    const navigation = { ...viewer, ...place, token: date, date };
    return (
      <FeatureOverrideToolbar
        feature="survey"
        clientContractId="k"
        calendar={{ navigation, scope: '', clear }}
      />
    );
  };
  const { rerender } = render(at('2031-02-03'), withCache());
  // Finding the note by role also proves that the toolbar has unfolded itself, as hidden fields
  // are not found this way.
  const note = await screen.findByRole('textbox', { name: i18n.t('common.note') });
  expect(shownDay()).toBe('2031-02-03');
  expect(clear).toHaveBeenCalled();

  fireEvent.change(note, { target: { value: 'Travels' } });
  // The typed note makes the draft dirty, so the second request waits behind the question. The day
  // moves on once the draft is discarded.
  rerender(at('2031-02-04'));
  fireEvent.click(await screen.findByRole('button', { name: i18n.t('common.discard') }));
  expect(shownDay()).toBe('2031-02-04');
});

// Entering a day opens the form for that day, and switching to holiday mode carries the day over
// as the first day. The range is then moved to 9 to 16 January, so the last check can tell the
// saved first day from the one chosen before.
it('takes the chosen day for a holiday, and then shows what its first day has become', async () => {
  stubNoOverrides();
  const success = { success: true, created: 8, errors: [] };
  const bulkSkip = vi.spyOn(ipc.dayOverrides, 'bulkSkip').mockResolvedValue(success);
  render(<FeatureOverrideToolbar feature="workout" clientContractId="k" />, withCache());
  const enter = (label: string, value: string) =>
    fireEvent.change(screen.getByLabelText(label), { target: { value } });
  openToolbar();
  enter(i18n.t('common.day'), '2031-01-08');
  fireEvent.click(screen.getByRole('button', { name: i18n.t('workouts.vacation.title') }));
  expect(screen.getByLabelText(i18n.t('common.dateRange.from'))).toHaveValue('2031-01-08');
  // One more Enter would otherwise call off that whole day.
  expect(screen.getByRole('button', { name: i18n.t('workouts.vacation.save') })).toBeDisabled();
  enter(i18n.t('common.dateRange.from'), '2031-01-09');
  enter(i18n.t('common.dateRange.to'), '2031-01-16');
  fireEvent.submit(screen.getByRole('form'));
  // The form goes away only after the save has succeeded, so its absence shows that `onSaved` and
  // `onClose` have run.
  await vi.waitFor(() => expect(screen.queryByRole('form')).toBeNull());
  expect(bulkSkip).toHaveBeenCalledOnce();
  expect(shownDay()).toBe('2031-01-09');
});

it('gives the focus to the form of a day: in a field, one more Enter would skip its training', () => {
  stubNoOverrides();
  const day = { date: '2031-01-08', feature: 'workout', clientContractId: 'k' } as const;
  render(<DayOverridePanel {...day} onClose={vi.fn()} />, withCache());
  // A jump from the calendar also scrolls to what has it.
  expect(screen.getByRole('form')).toHaveFocus();
});

// Typing 18 into the day part gives 1 January first and then 18 January. Both are whole dates, so
// the form already appears at the first digit; had it taken the focus, the second digit would have
// missed the field.
it('leaves the focus where the day is typed: a form that took it at the first digit was for another day', () => {
  stubNoOverrides();
  render(<FeatureOverrideToolbar feature="workout" clientContractId="k" />, withCache());
  openToolbar();
  const day = screen.getByLabelText(i18n.t('common.day'));
  expect(day).toHaveFocus();
  for (const value of ['2031-01-01', '2031-01-18']) fireEvent.change(day, { target: { value } });
  expect(day).toHaveFocus();
});

const chooseNote = () =>
  fireEvent.click(screen.getByRole('radio', { name: i18n.t('workouts.overrides.mode.note') }));
const typeNote = () =>
  fireEvent.change(screen.getByLabelText(i18n.t('common.note')), {
    target: { value: 'Ill' },
  });
const replacement = { mode: 'replace', payload: { survey_id: 's' } } as const;

/**
 * Builds the panel as it looks for a given stored exception. `{}` stands for a plain skip without
 * a note, a partial draft overrides those defaults, and `null` means that nothing is stored.
 */
const panel = (stored: Partial<OverrideDraft> | null) => (
  <DayOverridePanel
    {...{ date: '2031-01-08', feature: 'survey', clientContractId: 'k' }}
    initial={stored && { mode: 'skip', note: null, payload: null, ...stored }}
    onClose={() => {}}
  />
);

// The columns are what the colleague does, the mode at the start, what is stored afterwards, the
// user's own edit, and what must be saved. Fields that the user has not touched follow the
// colleague: in the second row the typed note `Ill` is saved together with the new mode and
// payload. In the third row nothing is stored any more, and the mode `note` that was on show is
// saved with the typed text.
it.each<[string, OverrideDraft['mode'], Partial<OverrideDraft> | null, () => void, object]>([
  ['enters a note', 'skip', { note: 'Late' }, chooseNote, { mode: 'note', note: 'Late' }],
  ['enters a replacement', 'skip', replacement, typeNote, { ...replacement, note: 'Ill' }],
  ['removes the exception', 'note', null, typeNote, { mode: 'note', note: 'Ill' }],
])('saves what is shown when a colleague %s meanwhile', async (_, mode, theirs, edit, saved) => {
  const upsert = vi.spyOn(ipc.dayOverrides, 'upsert').mockResolvedValue({ success: true });
  const { rerender } = render(panel({ mode }), withCache());
  edit();
  // The new stored value has to arrive after the edit and before the submit, or there would be no
  // conflict to settle.
  rerender(panel(theirs));
  fireEvent.submit(screen.getByRole('form'));
  // `toMatchObject` looks at the listed fields and lets others, such as the date, pass. Until the
  // call has been made `lastCall` is undefined, so the check is repeated.
  await vi.waitFor(() => expect(upsert.mock.lastCall).toMatchObject([saved]));
});

it('gives back the words of an exception that was not saved, and nothing where there are none', () => {
  render(panel({}), withCache());
  // A function, so that the drafts are read anew after each step. The expected lists have one
  // entry because one editor is registered.
  const drafts = () => allEditors().map(({ recovery }) => recovery?.getDraft());
  fireEvent.click(screen.getByRole('radio', { name: i18n.t('workouts.overrides.mode.replace') }));
  // Choosing another mode changes the draft but leaves no words to give back, hence an empty text.
  expect(drafts()).toEqual(['']);
  typeNote();
  expect(drafts()).toEqual(['Ill']);
});
