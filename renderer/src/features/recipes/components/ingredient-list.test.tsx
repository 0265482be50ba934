/*
 * Checks how the fields of an ingredient react to typing, with one line that has nutrients and one
 * that has none. The two lines get different amount fields, so both are tried.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { replaceNumbersOnEntry } from '@/lib/input/replace-numbers';
import { type RecipeIngredient, readIngredient } from '../lib/recipe-data';
import { IngredientList } from './ingredient-list';

// Must be on before the first test, which expects a typed digit to replace the amount.
replaceNumbersOnEntry();

function TwoIngredients() {
  const [lines, setLines] = useState<readonly RecipeIngredient[]>(() => [
    readIngredient({ name: 'Oats', quantity: 100, unit: 'g', macros: { calories: 370 } }),
    readIngredient({ name: 'Salt', quantity: 5, unit: 'g' }),
  ]);
  return <IngredientList ingredients={lines} onChange={setLines} />;
}

it('replaces the amount that is clicked, whether or not the ingredient has nutrients', async () => {
  render(<TwoIngredients />);
  // Typing 2 into the 100 of the oats or the 5 of the salt must leave 2, not 1002 or 52.
  for (const amount of screen.getAllByLabelText(i18n.t('nutrition.recipes.ingredient.quantity'))) {
    await userEvent.click(amount);
    await userEvent.keyboard('2');
    expect(amount).toHaveDisplayValue('2');
  }
});

it('leaves the name to which nutrients belong', async () => {
  render(<TwoIngredients />);
  const names = screen.getAllByLabelText(i18n.t('nutrition.recipes.ingredient.name'));
  for (const name of names) await userEvent.type(name, '!');
  // The name of the oats is read-only, so the typed mark reaches the salt alone.
  expect(names.map((name) => name.getAttribute('value'))).toEqual(['Oats', 'Salt!']);
});
