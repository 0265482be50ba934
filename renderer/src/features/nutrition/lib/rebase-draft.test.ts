/*
 * Checks how a draft with unsaved edits is combined with a plan that a colleague has stored
 * meanwhile. Stored rows are read into drafts, one is edited, and all three go through rebaseDraft
 * and back into columns for comparison. The base must be the very draft that was edited, since
 * rebaseDraft finds edited days by object identity.
 */
import { expect, it } from 'vitest';
import { type DayContent, draftColumns, editDraftDay, readDraft } from './editor-draft';
import { rebaseDraft } from './rebase-draft';

const BREAKFAST = { id: 'b', name: 'Breakfast', calories: 400 };
const LUNCH = { id: 'l', name: 'Lunch', calories: 600 };
const DATA = { type: 'single-day', calories: 2000, meals: [BREAKFAST, LUNCH], notes: 'Old' };

const read = (data: object, name = 'Plan') =>
  readDraft('plan', { name, description: null, data: { ...DATA, ...data } });

const renamed =
  (id: string, name: string) =>
  ({ meals }: DayContent) => ({
    meals: meals.map((meal) => (meal.id === id ? { ...meal, name } : meal)),
  });

// Own edit, colleague's data and expected merge. In the second case, own calories of 1800 replace
// 2000 while the colleague's snack still arrives.
it.each<[string, Parameters<typeof editDraftDay>[2], object, object]>([
  [
    'targets, notes and the other meal',
    renamed('b', 'Mine'),
    { calories: 2500, notes: 'Theirs', meals: [BREAKFAST, { ...LUNCH, calories: 700 }] },
    {
      calories: 2500,
      notes: 'Theirs',
      meals: [
        { ...BREAKFAST, name: 'Mine' },
        { ...LUNCH, calories: 700 },
      ],
    },
  ],
  [
    'new meal',
    ({ macros }) => ({ macros: { ...macros, calories: 1800 } }),
    { meals: [BREAKFAST, LUNCH, { id: 's', name: 'Snack' }] },
    { calories: 1800, meals: [BREAKFAST, LUNCH, { id: 's', name: 'Snack' }] },
  ],
])('keeps a colleague’s %s', (_, edit, theirs, expected) => {
  const base = read({});
  const own = { ...editDraftDay(base, 'root', edit), description: 'Mine' };
  const { name, description, data } = draftColumns(rebaseDraft(own, base, read(theirs, 'Theirs')));
  expect({ name, description }).toEqual({ name: 'Theirs', description: 'Mine' });
  expect(data).toMatchObject(expected);
});

it('never drops the edit of a day that a colleague has removed', () => {
  const base = read({});
  const own = editDraftDay(base, 'root', renamed('b', 'Mine'));
  // The stored plan changes its type here, so the edited 'root' day has no counterpart and the own
  // data must come back whole.
  const weekly = read({ type: 'weekly-pattern', days: [{ calories: 1 }] });
  expect(draftColumns(rebaseDraft(own, base, weekly)).data).toEqual(draftColumns(own).data);
});
