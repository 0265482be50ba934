/*
 * Renders the instances panel against a stubbed bridge and checks what a person sees when programs
 * change elsewhere. The tests cover a refetch under an open editor, the merge of a local draft
 * with a newer saved revision, warnings from the calendar before publishing, and the day shown for
 * a decision. The stubs answer from variables in each test, so changing a variable and reading
 * again plays the part of a save elsewhere.
 */
import { addDays } from '@shared/days/civil-day';
import type { StudioInstanceRecord } from '@shared/programs/studio-protocol';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { todayLocalKey } from '@shared/text/format-date';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { newStudioSource } from '../lib/studio-structure';
import { ProgramInstancesPanel } from './program-instances-panel';

signedIn();

/** Two weeks and two days ago. */
const START = addDays(todayLocalKey(), -16);

/**
 * The id is the first name given, so the panel can be opened on 'Strength' and the id stays when a
 * test renames the source.
 */
const instance = (name: string): StudioInstanceRecord => ({
  id: name,
  template_id: 'template',
  client_contract_id: null,
  revision: 1,
  status: 'draft',
  published_revision: null,
  start_date: START,
  source: { ...newStudioSource(), name },
  reference_values: {},
  updated_at: '2026-12-28T08:00:00Z',
});

/**
 * Opens straight on 'Strength' in the personal scope. The cache is returned so that a test can
 * force a new read.
 */
function renderPanel() {
  const { cache, wrapper } = withCache();
  render(
    <ProgramInstancesPanel
      scope="personal"
      context={{ instanceId: 'Strength' }}
      onShowTemplates={() => {}}
    />,
    { wrapper },
  );
  return { cache };
}

it('stays in the chosen week and field of a program that is saved elsewhere, and begins another in that of its client', async () => {
  // The stub below reads this variable at each call, so a later assignment is what the next read
  // returns.
  let instances = [instance('Strength'), instance('Speed')];
  stubBridge({
    programStudioInstances: async () => ok({ instances }),
    programStudioLocalInstanceDraft: async () => ok(null),
    programStudioDecisions: async () => ok([]),
    programStudioPending: async () => ok([]),
    programCalendar: async () => ok(null),
  });
  const { cache } = renderPanel();
  const week = (number: number) => ({ name: i18n.t('programStudio.week', { number }) });
  fireEvent.click(await screen.findByRole('button', week(2)));
  const name = screen.getByRole('textbox', { name: i18n.t('programStudio.name') });
  name.focus();
  // The revision and name change but the id does not. The panel keys its editor by id, so the same
  // editor has to take in the new record.
  instances = instances.map((each) => ({
    ...{ ...each, revision: 2 },
    source: { ...each.source, name: `${each.id} II` },
  }));
  await act(() => cache.invalidateQueries());
  await waitFor(() => expect(name).toHaveValue('Strength II'));
  // `name` is the element found before the refetch. A newly mounted editor would have replaced it,
  // and both the focus and the chosen week would be lost.
  expect(name).toHaveFocus();
  expect(screen.getByRole('heading', week(2))).toBeVisible();

  const programs = i18n.t('programStudio.assignedPrograms');
  fireEvent.click(screen.getByRole('combobox', { name: programs }));
  // The option also carries the status after the name, so only its beginning is matched.
  fireEvent.click(screen.getByRole('option', { name: /^Speed/ }));
  await screen.findByDisplayValue('Speed II');
  // The start lies 16 days back, and days 14 to 20 are the third week. The other program opens
  // there and not in week 2, which was chosen for the first.
  expect(screen.getByRole('heading', week(3))).toBeVisible();
});

const label = { name: i18n.t('programStudio.name') };

/** Renamed here with another reference value, after which a colleague has saved theirs. */
function openSavedSince({ max, is_unsaved = true }: { max: number; is_unsaved?: boolean }): void {
  // The draft began from `base` with 80, and the saved program has moved on to `latest` with 85.
  // Their sources are equal, so only the reference value differs between them.
  const [base, latest] = [80, 85].map((value) => ({
    source: sampleSource('program'),
    reference_values: { max: value },
  }));
  if (!base) throw new Error('No program');
  const draft = { source: sampleSource('program', 'Renamed'), reference_values: { max } };
  // Based on revision 1, while the list below returns revision 2. That gap is what the editor has
  // to merge.
  let local: object = { contract_id: null, revision: 1, draft, base, is_unsaved };
  stubBridge({
    programStudioInstances: async () =>
      ok({ instances: [{ ...instance('Strength'), ...latest, revision: 2 }] }),
    programStudioLocalInstanceDraft: async () => ok(local),
    programStudioSaveLocalInstance: async (_: string, contract_id: null, edit: object) => {
      // A saved draft replaces the old one, so a later read gets what the editor wrote last.
      local = { contract_id, ...edit };
      return ok(null);
    },
    programStudioDecisions: async () => ok([]),
    programStudioPending: async () => ok([]),
    programCalendar: async () => ok(null),
  });
  renderPanel();
}
const save = { name: i18n.t('common.save') };

// Neither case is a conflict. In the first the draft is marked as not unsaved, so the saved
// program wins whole, name included. In the second the value is still the 80 it began from, so the
// saved 85 is taken, while the new name is kept because only this side changed it.
it.each([
  [
    'what was saved since an edit that was taken back',
    { max: 80, is_unsaved: false },
    'Squat cycle',
  ],
  ["an edit with the value that a colleague's test has raised since", { max: 80 }, 'Renamed'],
])('opens %s', async (_, edit, name) => {
  openSavedSince(edit);
  expect(await screen.findByLabelText('1RM (kg)')).toHaveValue(85);
  expect(screen.getByRole('textbox', label)).toHaveValue(name);
});

// Here both sides changed the same value: from 80 to 90 in the draft and to 85 in the saved
// program. Saving waits for a choice.
it('saves nothing over the same value of a colleague, whose choice no undo takes back', async () => {
  openSavedSince({ max: 90 });
  const takeTheirs = { name: i18n.t('programStudio.takeServer') };
  const choice = await screen.findByRole('button', takeTheirs);
  expect(screen.getByText(/1RM \(85 kg\)/)).toBeVisible();
  expect(screen.getByRole('button', save)).toBeDisabled();
  fireEvent.click(choice);
  await waitFor(() => expect(screen.getByLabelText('1RM (kg)')).toHaveValue(85));
  // Taking theirs settles only the value in conflict. The rename was made on this side alone and
  // stays.
  expect(screen.getByRole('textbox', label)).toHaveValue('Renamed');
  expect(screen.getByRole('button', save)).toBeEnabled();
  expect(screen.getByRole('button', { name: i18n.t('common.undo') })).toBeDisabled();
});

// Week 4 of a plan from this start would begin on day 21. An entry for day 28 lies a whole week
// later and counts as moved; one for day 23 is still within days 21 to 27, so the last case
// expects no sentence.
it.each([
  ['ended there', 'endsInCalendar', { cutAt: addDays(START, 20) }],
  [
    'was moved there',
    'movedInCalendar',
    { weeks: { 3: addDays(START, 14), 4: addDays(START, 28) } },
  ],
  ['was deleted there', 'notInCalendar', { term: null }],
  [
    'lost one workout to another day',
    null,
    { weeks: { 4: addDays(START, 23), 5: addDays(START, 28) } },
  ],
] as const)('says before publishing that the plan %s', async (_, sentence, change) => {
  // Published before, but at a revision behind the current 1, so the publish button can still be
  // pressed.
  const published = { ...instance('Strength'), status: 'published', published_revision: 0 };
  // The term runs from day 0 to day 27, which is four full weeks. Each case overrides one part of
  // it.
  const calendar = { term: { from: START, to: addDays(START, 27) }, cutAt: null, weeks: {} };
  stubBridge({
    programStudioInstances: async () =>
      ok({ instances: [{ ...published, source: sampleSource('program') }] }),
    programStudioLocalInstanceDraft: async () => ok(null),
    programStudioDecisions: async () => ok([]),
    programStudioPending: async () => ok([]),
    programCalendar: async () => ok({ ...calendar, ...change }),
    programStudioPreviewInstance: async () =>
      ok({ added: 1, changed: 0, removed: 0, unchanged: 0 }),
  });
  renderPanel();
  const publish = { name: i18n.t('programStudio.publishInstance') };
  fireEvent.click(await screen.findByRole('button', publish));
  const question = await screen.findByRole('alertdialog');
  const sentences = ['endsInCalendar', 'movedInCalendar', 'notInCalendar'] as const;
  // The dialog shows the sentences with their values filled in, so only the text before the first
  // placeholder is looked for. All three are tried, which also proves that no other warning is
  // shown.
  const said = sentences.filter((key) => {
    const [beginning = ''] = i18n.t(`programStudio.${key}`).split('{{');
    return question.textContent?.includes(beginning);
  });
  expect(said).toEqual(sentence ? [sentence] : []);
});

it('names a passed test by the day that the client had', async () => {
  const { userId } = ACCOUNT;
  const profile = { id: userId, timezone: 'Pacific/Kiritimati' };
  // In the personal scope the panel passes the signed-in user as the client, so the time zone has
  // to be stored under that id.
  useLookupStore.setState({ profiles: new Map([[userId, profile]]) });
  const passed = { id: 'passed', rule_id: 'rule', reference_key: 'max', from: 80, to: 85 };
  stubBridge({
    programStudioInstances: async () => ok({ instances: [instance('Strength')] }),
    programStudioLocalInstanceDraft: async () => ok(null),
    programStudioDecisions: async () =>
      ok([{ ...passed, status: 'open', created_at: '2026-12-28T12:00:00Z' }]),
    programStudioPending: async () => ok([]),
    programCalendar: async () => ok(null),
  });
  renderPanel();
  // This zone is 14 hours ahead of UTC, so 12:00 UTC on the 28th is 02:00 on the 29th there.
  await screen.findByText(/29\.12\.2026/);
});
