/*
 * Runs the day editor with the real structure operations and a stubbed api, and checks both what
 * is shown and what ends up in the structure. The Editor component keeps the structure in its
 * state and copies the days to a module variable at each render, where the tests read them after
 * their clicks and keys. Exceptions are pushed before the editor is opened, so that its first read
 * finds them.
 */
import { toExerciseListItem } from '@shared/exercises/list-item';
import { parseTemplateData, type TemplateDayData } from '@shared/training/template-data';
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useMemo, useState } from 'react';
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { planEntry } from '../../lib/plan-rows';
import { structureOperations, type WorkoutStructure } from '../../lib/structure-operations';
import { DayEditor } from './day-editor';
import { EditorScopeContext } from './editor-scope';

signedIn();
beforeAll(() => showLanguage('en'));

/**
 * The name doubles as the id, so a test can compare the option it clicked with the stored
 * equipment_variant_id. Both machines count their load in levels, not in kilograms.
 */
const machines = ['Alpha', 'Beta'].map((name) => {
  return { id: name, name, equipment_id: 'press', load_display_unit: 'level' };
});
const exceptions: object[] = [];
let days: readonly TemplateDayData[];

beforeEach(() => {
  // The array is shared by all tests, so a row left by one would show up in the next.
  exceptions.length = 0;
  stubBridge();
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      // Looks among the machines whatever the entity's name is. An unknown id such as 'gone' gives
      // null, which stands for a machine that no longer exists.
      get: async (id: string) => ok(machines.find((machine) => machine.id === id) ?? null),
      getPageAdvanced: async () => {
        // Only these two entities have rows here; a page of any other is empty.
        const items = { dayOverrides: exceptions, equipmentVariants: machines }[name] ?? [];
        return ok({ items, total: items.length });
      },
    }),
  });
});

const PLAN = { id: 'plan', clientId: 'anna', contractId: null, firstDay: null, lastDay: null };
const press = { ...toExerciseListItem({ id: 'press' }), equipmentIds: ['press'] };
const EXERCISES = { byId: new Map([['press', press]]), names: new Map(), isLoading: false };

function Editor({ exercises, isPlan }: { exercises: object[]; isPlan: boolean }) {
  const [structure, edit] = useState<WorkoutStructure>(() => ({
    name: 'Plan',
    description: null,
    rules: [],
    root: null,
    days: parseTemplateData({ workouts: [{ id: 'rehab', name: 'Rehab' }] }).map((day) => ({
      ...day,
      exercises: exercises.map(planEntry),
    })),
  }));
  // Assigned at each render, so the tests see the structure as it was last drawn.
  days = structure.days;
  // The state setter keeps its identity, so the scope is built once and stays the same through all
  // edits, as the entries expect of it.
  const scope = useMemo(
    () => ({
      operations: structureOperations(edit),
      readOnly: false,
      draftRecovery: { sourceId: 'plan', unavailable: false, isCurrent: () => true },
      exercises: EXERCISES,
      templateRules: [],
      dictatedIds: [],
      plan: isPlan ? PLAN : null,
    }),
    [isPlan],
  );
  return (
    <EditorScopeContext value={scope}>
      {days.map((day) => (
        <DayEditor key={day.id} day={day} isNew={false} />
      ))}
    </EditorScopeContext>
  );
}

const open = (exercises: object[], isPlan = false) =>
  render(<Editor exercises={exercises} isPlan={isPlan} />, withCache());
const click = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

/**
 * Keyed by day and then by entry. The entry's id is one that the opened day doesn't hold, so the
 * exception has to be found by the day alone.
 */
const CHANGED_SETS = { rehab: { '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8': { sets: [] } } };

it.each([
  ['replaces another', { mode: 'replace', payload: { workout_id: 'rehab' } }],
  ['has other sets', { mode: 'note', payload: { workout_prescriptions: CHANGED_SETS } }],
])('says of a day without entries too on which days it %s', async (_, exception) => {
  exceptions.push({ override_date: '2027-01-04', ...exception });
  open([], true);
  // The exceptions arrive later than the first render. A click before this text shows would find
  // an empty day without exceptions and delete it at once, with no question.
  await screen.findByText(/may have their own sets \(Mon, Jan 4\)/);
  click('Delete day');
  await screen.findByText(/still use this day \(Mon, Jan 4\)/);
  // The first click only asks, so the day is still there; the second one removes it.
  expect(days).toHaveLength(1);
  click('Delete');
  expect(days).toEqual([]);
});

it('keeps the umlauts of a metric that is typed', async () => {
  open([{ id: 'row', exercise_id: 'rowing', prescription: { sets: [{ reps: 8 }] } }]);
  fireEvent.click(screen.getByText('Metrics'));
  fireEvent.change(screen.getByRole('textbox', { name: 'Custom metric' }), {
    target: { value: ' Sitzhöhe ' },
  });
  click('Add');
  // The key has an underscore in place of the umlaut, while the label keeps it and only loses the
  // spaces around it. Weight and reps are stored along with the new metric, although the entry had
  // named no fields before.
  expect(days[0]?.exercises[0]?.prescription).toMatchObject({
    fields: [{ key: 'weight' }, { key: 'reps' }, { key: 'sitzh_he', label: 'Sitzhöhe' }],
  });
  expect(screen.getAllByText('Sitzhöhe').length).toBeGreaterThan(1);
});

it('takes no load along to or from a machine with levels, or one that is gone, nor those of single days', async () => {
  const prescription = { sets: [{ weight_kg: 9 }] };
  open([{ id: 'old', exercise_id: 'press', equipment_variant_id: 'gone', prescription }], true);
  // Its levels are not shown as kilograms.
  await vi.waitFor(() => expect(screen.queryByText('kg')).toBeNull());
  // Collects each id the entry has had. A change of machine has to give it a new one, so that the
  // sets which single days keep under the old id no longer apply.
  const ids = ['old'];
  for (const machine of ['Any machine', 'Alpha', 'Beta']) {
    fireEvent.click(screen.getByRole('button', { name: /^Machine/ }));
    fireEvent.click(await screen.findByRole('combobox', { name: 'Machine' }));
    fireEvent.click(await screen.findByRole('option', { name: machine }));
    const [entry] = days[0]?.exercises ?? [];
    const equipment_variant_id = machine === 'Any machine' ? null : machine;
    expect(entry).toMatchObject({ equipment_variant_id, prescription: { sets: [{}] } });
    // An empty object in toMatchObject also matches a set that has a load, so the absence needs a
    // check of its own.
    expect(entry?.prescription).not.toHaveProperty('sets.0.weight_kg');
    expect(ids).not.toContain(entry?.id);
    ids.push(entry?.id ?? '');
    // Gives the next round a load to drop; without it, the check above would pass from the second
    // machine on whatever the change did.
    fireEvent.change(screen.getByRole('textbox', { name: 'Set 1: Weight' }), {
      target: { value: '12' },
    });
  }
});

it('lets the client choose the activity that takes the place of another', () => {
  const prescription = { sets: [{}], activity_choices: ['running', 'cycling'] };
  open([{ kind: 'activity', activity_type: 'running', prescription }]);
  click('Change the activity');
  click('Rowing');
  // The new activity takes the old one's place in the choices too: running and cycling become
  // rowing and cycling, in that order.
  expect(days[0]?.exercises[0]).toMatchObject({
    activity_type: 'rowing',
    prescription: { activity_choices: ['rowing', 'cycling'] },
  });
});

it("goes with Enter from an exercise's last set to the next exercise, and adds none", async () => {
  const lifts = { sets: [{ reps: 5 }, { reps: 5 }] };
  const plank = { sets: [{}], fields: [{ key: 'duration' }] };
  open(
    [lifts, plank, lifts].map((prescription, id) => ({
      id: `${id}`,
      exercise_id: 'x',
      prescription,
    })),
  );
  await userEvent.click(
    screen.getAllByRole('textbox', { name: 'Set 1: Weight' })[0] ?? document.body,
  );
  // Enter goes down the column, not across to the reps: 30 and 50 fill the two sets of the first
  // exercise, 45 the plank's duration, 20 and 25 the third exercise. The last Enter moves to the
  // button that adds a set but doesn't press it, so the counts of sets stay at two, one and two.
  await userEvent.keyboard('30{Enter}50{Enter}45{Enter}20{Enter}25{Enter}');
  expect(screen.getAllByRole('button', { name: 'Add set' }).at(-1)).toHaveFocus();
  expect(days[0]?.exercises.map(({ prescription }) => prescription.sets)).toMatchObject([
    [{ weight_kg: 30 }, { weight_kg: 50 }],
    [{ duration_seconds: 45 }],
    [{ weight_kg: 20 }, { weight_kg: 25 }],
  ]);
});
