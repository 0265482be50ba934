import { languageOf } from '@shared/text/language';
import { muscleName } from '@shared/training/muscle-names';
import { MUSCLE_MAP_VOCABULARY } from '@shared/training/muscle-regions';
import { type MuscleRole, roleForIntensity } from '@shared/training/muscle-roles';
import { muscleFullName } from '@shared/training/muscle-taxonomy';
import { useLayoutEffect, useRef, useState } from 'react';
import { useController, useFieldArray, useFormContext, useWatch } from 'react-hook-form';
import { useTranslation } from 'react-i18next';
import { Badge, Input } from '@/components/ui';
import type { BadgeVariant } from '@/components/ui/badge';
import { RemoveButton } from '@/components/ui/remove-button';
import { cn } from '@/lib/cn';
import type { ExerciseFormData } from '../../lib/exercise-form';
import { shownMuscleName, storedMuscleName } from '../../lib/muscle-labels';
import { searchMuscles } from '../../lib/search-muscles';
import { Chip, ChipRow } from '../chip';
import { FormSection } from './form-section';

const START_INTENSITY = 50;

const ENGAGEMENT_BAND_VARIANT: Record<MuscleRole, BadgeVariant> = {
  primary: 'accent',
  secondary: 'info',
  stabilizer: 'muted',
};

export function MuscleFields() {
  const { t, i18n } = useTranslation();
  const language = languageOf(i18n.language);
  const { fields, append, remove } = useFieldArray<ExerciseFormData, 'muscleEngagements'>({
    name: 'muscleEngagements',
  });
  const [query, setQuery] = useState('');
  const search = useRef<HTMLInputElement>(null);
  // Every muscle moves the search field down, and in the end out of view.
  useLayoutEffect(() => {
    if (fields.length > 0 && search.current === document.activeElement)
      search.current?.scrollIntoView({ block: 'nearest' });
  }, [fields.length]);
  const available = new Set(
    MUSCLE_MAP_VOCABULARY.filter((id) => !fields.some(({ muscleId }) => muscleId === id)),
  );
  const hits = searchMuscles(query, { german: language === 'de', available });
  const add = (muscleId: string) => {
    const role = roleForIntensity(START_INTENSITY);
    append(
      { muscleId, muscleName: muscleFullName(muscleId), role, intensity: START_INTENSITY },
      { shouldFocus: false },
    );
    setQuery('');
    search.current?.focus();
  };
  return (
    <FormSection title={t('workouts.exerciseForm.muscles')}>
      {fields.map(({ id }, index) => (
        <MuscleEngagementRow key={id} index={index} onRemove={() => remove(index)} />
      ))}
      <Input
        ref={search}
        value={query}
        aria-label={t('workouts.exerciseForm.addMuscle')}
        placeholder={t('workouts.exerciseForm.addMuscle')}
        onChange={(event) => setQuery(event.target.value)}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return;
          event.preventDefault();
          if (hits[0]) add(hits[0].id);
        }}
      />
      {query.trim() !== '' && (
        <ChipRow label={hits.length === 0 ? t('common.nothingFound') : undefined}>
          {hits.map(({ id, region }) => (
            <Chip key={id} state={false} title={region[language]} onClick={() => add(id)}>
              {muscleName(id, language)}
            </Chip>
          ))}
        </ChipRow>
      )}
    </FormSection>
  );
}

function MuscleEngagementRow({ index, onRemove }: { index: number; onRemove: () => void }) {
  const { t, i18n } = useTranslation();
  const { setValue, control, formState } = useFormContext<ExerciseFormData>();
  const path = `muscleEngagements.${index}` as const;
  const muscleId = useWatch({ control, name: `${path}.muscleId` });
  const { field: name } = useController({ control, name: `${path}.muscleName` });
  const intensity = useWatch({ control, name: `${path}.intensity` }) ?? START_INTENSITY;
  const role = roleForIntensity(intensity);
  const errors = formState.errors.muscleEngagements?.[index];
  const move = (value: number) => {
    setValue(`${path}.intensity`, value, { shouldDirty: true });
    setValue(`${path}.role`, roleForIntensity(value), { shouldDirty: true });
  };
  return (
    <div className={cn('rounded-control', errors && 'outline outline-danger-ink outline-offset-4')}>
      <div className="flex items-center gap-3">
        <Input
          className="min-w-0 flex-1"
          aria-label={t('workouts.exerciseForm.muscleNamePlaceholder')}
          placeholder={t('workouts.exerciseForm.muscleNamePlaceholder')}
          {...name}
          value={shownMuscleName(muscleId, name.value, i18n.language)}
          onChange={({ target }) =>
            name.onChange(storedMuscleName(muscleId, target.value, i18n.language))
          }
        />
        <input
          type="range"
          min={0}
          max={100}
          step={5}
          value={intensity}
          aria-label={t('workouts.exerciseForm.engagementIntensity')}
          onChange={(event) => move(event.target.valueAsNumber)}
          className="w-36 accent-accent-ink"
        />
        <span className="figures w-11 whitespace-nowrap text-right">{Math.round(intensity)} %</span>
        <span className="flex w-24">
          <Badge variant={ENGAGEMENT_BAND_VARIANT[role]}>
            {t(`workouts.taxonomy.role.${role}`)}
          </Badge>
        </span>
        <RemoveButton icon="trash" label={t('common.remove')} onClick={onRemove} />
      </div>
      {errors?.muscleName && (
        <p className="mt-1 text-2xs text-danger-ink">{errors.muscleName.message}</p>
      )}
    </div>
  );
}
