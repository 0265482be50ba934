/*
 * Edits how an exercise is classified: any number of categories as chips, and one movement pattern
 * and one modality as selects. Each control offers the known values plus those the exercise had
 * when the form section was mounted. The current choice is read from the form and written back to
 * it, while the snapshot serves only to build the options.
 */
import { MOVEMENT_PATTERNS, movementPatternLabel } from '@shared/exercises/movement-patterns';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Select } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import { toggled } from '@/lib/toggled';
import type { ExerciseForm } from '../../hooks/use-exercise-form';
import { categoryLabel } from '../../lib/category-label';
import { ExerciseFilterChips } from '../filter/exercise-filter-chips';
import { FormSection } from './form-section';

/**
 * Offered in this order, with stored values outside the list after them.
 */
const CATEGORIES = [
  'strength',
  'power',
  'conditioning',
  'mobility',
  'stability',
  'rehab',
  'warm_up',
];
/**
 * Each value is also a key under `enums.exerciseModality` in the form's words, so a new one needs
 * a label there.
 */
const MODALITIES = ['strength', 'cardio', 'plyometric', 'isometric', 'stretching'];

/** A stored value that this version doesn't know stays on offer. */
const optionsOf = (
  known: readonly string[],
  stored: readonly (string | undefined)[],
  labelOf: (value: string) => string,
) =>
  [...new Set([...known, ...stored])].flatMap((value) =>
    value ? { value, label: labelOf(value) } : [],
  );

export function TaxonomyFields({ form }: { form: ExerciseForm }) {
  const { t, i18n } = useTranslation();
  const { categories } = form.values;
  // The initial state is kept for the life of the component. If the options followed the current
  // values, an unknown category would vanish as soon as it was switched off and couldn't be chosen
  // again.
  const [stored] = useState(form.values);
  // The empty value stands for no choice. It is put in front by hand because `optionsOf` drops
  // empty and undefined values.
  const notSet = { value: '', label: t('workouts.exerciseForm.notSet') };
  const patterns = MOVEMENT_PATTERNS.map(({ key }) => key);
  return (
    <FormSection title={t('workouts.exerciseForm.taxonomy')}>
      <ExerciseFilterChips
        label={t('workouts.exerciseForm.categories')}
        selected={categories}
        options={optionsOf(CATEGORIES, stored.categories, (value) => categoryLabel(t, value))}
        onToggle={(value) => form.change({ categories: toggled(categories, value) })}
      />
      <div className="grid grid-cols-2 gap-4">
        <Select
          label={t('workouts.exerciseForm.movementPattern')}
          {...form.field('movementPattern')}
          options={[
            notSet,
            ...optionsOf(patterns, [stored.movementPattern], (value) =>
              movementPatternLabel(value, i18n.language),
            ),
          ]}
        />
        <Select
          label={t('workouts.exerciseForm.modality')}
          {...form.field('modality')}
          options={[
            notSet,
            ...optionsOf(MODALITIES, [stored.modality], (value) =>
              enumLabel(t, 'exerciseModality', value),
            ),
          ]}
        />
      </div>
    </FormSection>
  );
}
