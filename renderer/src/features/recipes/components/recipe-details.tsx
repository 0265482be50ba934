/*
 * Edits the general fields of a recipe: name, description, category, difficulty, servings and
 * tags. The values belong to the parent, and each change reports just the fields that differ.
 * Servings and tags lie inside data, so they are sent as a copy of the whole data object. The one
 * state kept here is the raw text of the tags while they are being typed.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { Input, Select, Textarea } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import { hasLeft } from '@/lib/input/has-left';
import { RECIPE_CATEGORIES, RECIPE_DIFFICULTIES } from '../lib/recipe-data';
import type { RecipeValues } from '../lib/recipe-editor';

/**
 * Trims, removes duplicates and then drops empty entries, keeping the first order: 'soup, ,
 * vegan,soup' gives soup and vegan.
 */
const tagsOf = (text: string) =>
  [...new Set(text.split(',').map((tag) => tag.trim()))].filter(Boolean);

interface RecipeDetailsProps {
  values: RecipeValues;
  nameError: string | undefined;
  onChange: (fields: Partial<RecipeValues>) => void;
}

export function RecipeDetails({ values, nameError, onChange }: RecipeDetailsProps) {
  const { t } = useTranslation();
  const { data } = values;
  // Undefined unless tags are being typed. Showing the parsed tags at once would turn 'soup,' back
  // into 'soup' and swallow the comma before the next tag could begin.
  const [typedTags, setTypedTags] = useState<string>();
  // Binds a text field to the value of the same name. Data is excluded because it is an object and
  // can't be edited as a string.
  const field = (name: Exclude<keyof RecipeValues, 'data'>) => ({
    value: values[name],
    onChange: ({ target }: { target: { value: string } }) => onChange({ [name]: target.value }),
  });
  // Another app may have stored a value that isn't offered here.
  const options = (group: string, offered: readonly string[], stored: string) =>
    [...new Set([...offered, stored])]
      .filter(Boolean)
      .map((value) => ({ value, label: enumLabel(t, group, value, value) }));

  // An emptied servings field counts as 1, and lower numbers are raised to 1, so the servings sent
  // from here are never below that. An empty difficulty is a choice of its own, added by hand
  // because options drops empty values.
  return (
    <div className="flex flex-col gap-4">
      <Input
        autoFocus={values.name === ''}
        label={t('nutrition.recipes.name')}
        error={nameError}
        {...field('name')}
      />
      <Textarea rows={2} label={t('common.description')} {...field('description')} />
      <div className="grid grid-cols-[3fr_3fr_2fr_5fr] gap-4">
        <Select
          label={t('nutrition.category')}
          options={options('recipeCategory', RECIPE_CATEGORIES, values.category)}
          {...field('category')}
        />
        <Select
          label={t('nutrition.recipes.difficultyLabel')}
          options={[
            { value: '', label: t('nutrition.recipes.noDifficulty') },
            ...options('recipeDifficulty', RECIPE_DIFFICULTIES, values.difficulty),
          ]}
          {...field('difficulty')}
        />
        <NumberInput
          min={1}
          step="any"
          label={t('nutrition.recipes.servings')}
          value={data.servings}
          onChange={(servings) =>
            onChange({ data: { ...data, servings: Math.max(1, servings ?? 1) } })
          }
        />
        <Input
          label={t('nutrition.recipes.tags')}
          placeholder={t('nutrition.recipes.tagsPlaceholder')}
          value={typedTags ?? data.tags.join(', ')}
          onBlur={({ target }) => hasLeft(target) && setTypedTags(undefined)}
          onChange={({ target }) => {
            // The raw text stays in the field while the parsed tags go to the parent. Leaving the
            // field clears the raw text, and the tidy, joined list appears.
            setTypedTags(target.value);
            onChange({ data: { ...data, tags: tagsOf(target.value) } });
          }}
        />
      </div>
    </div>
  );
}
