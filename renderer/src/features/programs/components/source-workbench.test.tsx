/*
 * Drives the workbench as a user would, through its buttons, fields and dialogs, and then checks
 * the weights that the edited programme asks of a client. The harness keeps the source in state
 * and copies the latest one to a module variable, from which the tests compile the weeks anew. A
 * shared setup opens the squat in week 3, so the edits begin in that dialog.
 */
import { compileStudioPreview } from '@shared/programs/studio-preview';
import { type StudioSource, studioSourceSchema } from '@shared/programs/studio-source';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { fireEvent, render, screen, within } from '@testing-library/react';
import { useState } from 'react';
import { beforeEach, expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { withCache } from '@/test/with-cache';
import { entriesOf } from '../lib/studio-structure';
import { SourceWorkbench } from './source-workbench';

/** The squats begin with 70 % of the client's 200 kg, where the example has 100 kg. */
const options = { start_date: '2026-10-05', reference_values: { max: 200 } };
/**
 * Written on each render of the harness, so after an event it holds the source that the workbench
 * last handed out.
 */
let edited: StudioSource;

/**
 * The workbench is controlled and needs a parent that keeps its source. The preview is compiled
 * directly here, without the deferral that useStudioPreview adds.
 */
function Workbench() {
  const [source, setSource] = useState(sampleSource('program'));
  edited = source;
  return (
    <SourceWorkbench
      scope="personal"
      source={source}
      preview={compileStudioPreview(source, options)}
      options={options}
      onChange={setSource}
    />
  );
}

/**
 * A string has to match the whole accessible name. The squat's button also carries its figures in
 * the name, hence the pattern /^Squat/ elsewhere.
 */
const click = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));
const applyTo = (scope: string) => fireEvent.click(screen.getByRole('radio', { name: scope }));
const type = (label: string, value: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value } });
const round = (value: string) =>
  fireEvent.change(weight().getByLabelText(/Round to/), { target: { value } });
/**
 * Looked up anew on each call, because a group found earlier may have left the page. It also
 * narrows the search to the weight, as other targets have fields with the same labels.
 */
const weight = () => within(screen.getByRole('group', { name: 'Weight' }));
/**
 * The options are there to be clicked once the combobox is open, so the order of the two clicks
 * matters.
 */
function choose(name: string, option: string): void {
  fireEvent.click(screen.getByRole('combobox', { name }));
  fireEvent.click(screen.getByRole('option', { name: option }));
}

/** The weight of every week, of a program that a save would accept. */
const weights = () =>
  compileStudioPreview(studioSourceSchema.parse(edited), options).weeks.map(
    ({ sessions }) => sessions[0]?.entries[0]?.values.weight_kg,
  );

// The language is set first, since the queries search for English texts. The weights before any
// edit are checked too: 70 % of 200 kg is 140, and each week adds 2.5. With the example's 100 kg
// the block would begin at 70.
beforeEach(async () => {
  await i18n.changeLanguage('en');
  render(<Workbench />, withCache());
  expect(weights()).toEqual([140, 142.5, 145]);
  click('Week 3');
  click(/^Squat/);
});

// A case has a description, the edit made in the open dialog, and the weights expected for weeks 1
// to 3 after it is applied.
it.each<[string, () => void, number[]]>([
  [
    'a target that was removed before the edit was meant for one week',
    () => {
      // The target is removed while the edit still counts for more than one week. Narrowing it to
      // one week must bring the weight back, because an exception can't take a metric away.
      fireEvent.click(weight().getByRole('button', { name: 'Remove target' }));
      type('Sets', '4');
      applyTo('This week');
    },
    [140, 142.5, 145],
  ],
  ['a fixed weight in place of a share', () => choose('Weight', 'Fixed value'), [140, 142.5, 145]],
  [
    'the share of a fixed weight',
    () => {
      // There and back again: the fixed weight has to be worked out from the client's 200 kg, or
      // the share would not return to 70 %.
      choose('Weight', 'Fixed value');
      choose('Weight', '1RM');
    },
    [140, 142.5, 145],
  ],
  [
    'a fixed weight for one week',
    () => {
      choose('Weight', 'Fixed value');
      applyTo('This week');
    },
    [140, 142.5, 145],
  ],
  [
    'another rounding for one week',
    () => {
      // Week 3 is at 145, already a multiple of 5, so nothing moves. Had the rounding reached week
      // 2, its 142.5 would have become 145.
      applyTo('This week');
      round('5');
    },
    [140, 142.5, 145],
  ],
  [
    'another rounding for chosen weeks, decided afterwards',
    () => {
      // The dialog was opened in week 3, and weeks 1 and 2 are added to it. Of the three only
      // 142.5 is not a multiple of 5, and it goes up to 145.
      round('5');
      applyTo('Chosen weeks');
      const dialog = within(screen.getByRole('dialog'));
      fireEvent.click(dialog.getByRole('button', { name: 'Week 1' }));
      fireEvent.click(dialog.getByRole('button', { name: 'Week 2' }));
    },
    [140, 145, 145],
  ],
  [
    'a typed share for one week, decided afterwards',
    () => {
      // 80 % of 200 kg is 160, for week 3 alone. The scope is chosen after typing, so what was
      // typed must survive the change of scope.
      type('Percent', '80');
      applyTo('This week');
    },
    [140, 142.5, 160],
  ],
  [
    'the share with which the block begins for one week',
    () => {
      // 70 is the share that the block starts with, but week 3 stands at 145 by then. The typed
      // number must count as a change and give 140, not be dropped as equal to the start.
      applyTo('This week');
      type('Percent', '70');
    },
    [140, 142.5, 140],
  ],
  [
    'a typed share for one week, and then for all',
    () => {
      // Widened to the whole block, the typed share becomes its start: 160, followed by the usual
      // steps of 2.5.
      applyTo('This week');
      type('Percent', '80');
      applyTo('Every round');
    },
    [160, 162.5, 165],
  ],
])('asks the client for what the dialog says after %s', (_, edit, asked) => {
  edit();
  click('Apply');
  expect(weights()).toEqual(asked);
});

it.each([
  ['85', 'at most 10'],
  ['0', 'at least 1'],
])('takes no RPE of %s, as no plan does', (typed, refusal) => {
  // A refused value keeps the dialog open with its message, so the same field can be corrected to
  // 8.5 and applied.
  choose('Add target', 'RPE');
  const rpe = within(screen.getByRole('group', { name: 'RPE' }));
  fireEvent.change(rpe.getByLabelText('Value'), { target: { value: typed } });
  click('Apply');
  expect(rpe.getByText(new RegExp(refusal, 'i'))).toBeVisible();
  fireEvent.change(rpe.getByLabelText('Value'), { target: { value: '8.5' } });
  click('Apply');
  expect(entriesOf(edited.blocks)[0]?.targets.expected_rpe?.value).toBe(8.5);
});

it('begins a progression of its own with an exercise that takes the place of another', () => {
  // Week 3 gets an exception of 80 %, which is 160 kg. It has to outlive the later edit of the
  // whole programme.
  applyTo('This week');
  type('Percent', '80');
  click('Apply');
  click('Duplicate week');
  click('Week 6');
  click(/^Squat/);
  // From week 6 the squat is exchanged for rowing, which drops the weight target. The new one of
  // 20 % gives 40 kg and has no weekly step.
  applyTo('Every round');
  click('Change exercise');
  choose('Type', 'Activity');
  choose('Catalogue entry', 'Rowing');
  click('Choose');
  expect(screen.queryByRole('group', { name: 'Weight' })).toBeNull();
  choose('Add target', 'Weight');
  choose('Weight', '1RM');
  type('Percent', '20');
  click('Apply');
  // The edit of the whole programme starts from the squat in week 1 and must leave the rowing
  // alone. 90 % gives 180 in week 1 and 185 two steps later in week 3, the exception stays at 160
  // in week 5, and the rowing keeps 40 in the even weeks.
  click('Week 1');
  click(/^Squat/);
  applyTo('Whole programme');
  type('Name', 'Front squat');
  type('Percent', '90');
  click('Apply');
  expect(weights()).toEqual([180, 40, 185, 40, 160, 40]);
});

it('rounds the weights of the whole programme without making them alike', () => {
  // The two blocks begin with 80 % and 60 %, so with 160 and 120 kg. Rounding to 5 lifts 162.5 to
  // 165 and 122.5 to 125, while the shares stay different.
  applyTo('Every round');
  type('Percent', '80');
  click('Apply');
  click('Duplicate block');
  click('Week 4');
  click(/^Squat/);
  type('Percent', '60');
  click('Apply');
  click(/^Squat/);
  applyTo('Whole programme');
  round('5');
  click('Apply');
  expect(weights()).toEqual([160, 165, 165, 120, 125, 125]);
});
