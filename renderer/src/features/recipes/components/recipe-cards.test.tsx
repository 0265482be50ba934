/*
 * Checks that a company recipe's card shows calories per serving when none were typed for the
 * recipe itself.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { composeEditorRecipe, effectiveMacros, parseCompanyRecipeData } from '../lib/recipe-data';
import { CompanyRecipeCard } from './recipe-cards';

it('shows the calories of a serving, also where they follow from the ingredients', () => {
  const oats = { name: 'Oats', quantity: 100, unit: 'g', macros: { calories: 370 } };
  // The recipe has no macros of its own, so the calories can come from the oats alone.
  const typed = parseCompanyRecipeData({ servings: 2, ingredients: [oats] });
  const recipe = {
    id: 'porridge',
    company_id: 'company',
    name: 'Porridge',
    description: null,
    category: 'breakfast',
    difficulty: null,
    data: composeEditorRecipe(typed, effectiveMacros(typed)),
    is_published: true,
    updated_at: '2026-03-01T00:00:00Z',
  };
  render(<CompanyRecipeCard recipe={recipe} onOpen={() => {}} />);
  // The oats bring 370 kcal, and over 2 servings that makes 185.
  expect(screen.getByRole('button').textContent).toContain('185 kcal');
});
