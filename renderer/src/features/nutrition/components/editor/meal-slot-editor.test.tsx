/*
 * Runs the meal editor against real React state and checks two behaviours that span several
 * components: when removal asks for confirmation, and how the name field of a new meal treats
 * typing. Meals are found by their accessible names, which follow the meal's name.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import type { MealSlot } from '../../lib/meal-slots';
import { MealSlotEditor } from './meal-slot-editor';

signedIn();

/**
 * Plays the parent that owns the list. The editor reports a change as a function of the earlier
 * list, which is just what a state setter accepts. Breakfast has no targets and so counts as
 * empty; Lunch with 640 kcal doesn't.
 */
function Meals() {
  const [meals, setMeals] = useState<readonly MealSlot[]>([
    { id: 'a', name: 'Breakfast', macros: {} },
    { id: 'b', name: 'Lunch', macros: { calories: 640 } },
  ]);
  return (
    <MealSlotEditor
      meals={meals}
      contractId={null}
      unavailable={false}
      onChange={(change) => setMeals(change)}
    />
  );
}

it('removes an empty meal at once, and asks before one with targets', async () => {
  await i18n.changeLanguage('en');
  render(<Meals />, withCache());
  const meals = () => screen.queryAllByRole('article').map(({ ariaLabel }) => ariaLabel);
  // A string must match the whole accessible name, so "Remove" finds the confirming button and not
  // "Remove meal: Lunch".
  const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));
  await press('Remove meal: Breakfast');
  expect(meals()).toEqual(['Lunch']);
  await press('Remove meal: Lunch');
  expect(meals()).toEqual(['Lunch']);
  await press('Remove');
  expect(meals()).toEqual([]);
});

it('names a new meal by what is typed next, and adds to that name later', async () => {
  await i18n.changeLanguage('en');
  render(<Meals />, withCache());
  await userEvent.click(screen.getByRole('combobox', { name: 'Add meal' }));
  await userEvent.click(screen.getByRole('option', { name: 'Custom meal' }));
  // Goes to whatever has the focus, so this passes only if adding the meal focused its name and
  // typing replaces "Custom meal".
  await userEvent.keyboard('Shake');
  expect(screen.getByRole('article', { name: 'Shake' })).toBeVisible();
  await userEvent.tab();
  await userEvent.type(screen.getByDisplayValue('Shake'), ' 2');
  expect(screen.getByRole('article', { name: 'Shake 2' })).toBeVisible();
});
