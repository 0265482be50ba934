/*
 * Edits the muscles that an exercise works and how strongly it engages each. The search field
 * turns a query into chips, and picking one appends an engagement with a starting intensity. Each
 * engagement then gets a row with a name, a slider and a badge. The role is derived from the
 * intensity, so the slider writes both at once. The list itself lives in the form, and only the
 * query is local state.
 */
import { languageOf } from '@shared/text/language';
import { muscleIdLabel, muscleName } from '@shared/training/muscle-names';
import { type MuscleRole, roleForIntensity } from '@shared/training/muscle-roles';
import { muscleFullName } from '@shared/training/muscle-taxonomy';
import { useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Input } from '@/components/ui';
import type { BadgeVariant } from '@/components/ui/badge';
import { RemoveButton } from '@/components/ui/remove-button';
import { cn } from '@/lib/cn';
import type { ExerciseForm } from '../../hooks/use-exercise-form';
import type { ExerciseFormData } from '../../lib/exercise-form';
import { shownMuscleName, storedMuscleName } from '../../lib/muscle-labels';
import { searchMuscles, searchWholeMuscles } from '../../lib/search-muscles';
import { Chip, ChipRow } from '../chip';
import { FormSection } from './form-section';

type Engagement = ExerciseFormData['muscleEngagements'][number];

/**
 * Starting value for an added muscle, and also what a row shows when its stored entry has no
 * intensity.
 */
const START_INTENSITY = 50;

/**
 * The `Record` type makes the compiler ask for a variant when a role is added.
 */
const ENGAGEMENT_BAND_VARIANT: Record<MuscleRole, BadgeVariant> = {
  primary: 'accent',
  secondary: 'info',
  stabilizer: 'muted',
};

export function MuscleFields({ form }: { form: ExerciseForm }) {
  const { t, i18n } = useTranslation();
  const language = languageOf(i18n.language);
  const { muscleEngagements: engagements } = form.values;
  // Replaces the whole list, built from the engagements of this render.
  const change = (muscleEngagements: Engagement[]) => form.change({ muscleEngagements });
  const [query, setQuery] = useState('');
  const search = useRef<HTMLInputElement>(null);
  // Every muscle moves the search field down, and in the end out of view.
  useLayoutEffect(() => {
    // Follows the field only while it has the focus. Removing a muscle with its button, or opening
    // the form, leaves the scroll position alone. `nearest` does nothing when the field is already
    // in view.
    if (engagements.length > 0 && search.current === document.activeElement)
      search.current?.scrollIntoView({ block: 'nearest' });
  }, [engagements.length]);
  const german = language === 'de';
  // Whole muscles are put first, and this order decides which hit Enter takes.
  const found = [...searchWholeMuscles(query, german), ...searchMuscles(query, { german })];
  // Both searches may return the same id. A `Set` keeps the first place of each, so whole [a] and
  // others [b, a] give a, b. Ids already in the list are dropped, so the search can't add a muscle
  // twice.
  const hits = [...new Set(found.map(({ id }) => id))].filter(
    (id) => !engagements.some(({ muscleId }) => muscleId === id),
  );
  // Used by the chips and by Enter. Clearing the query hides the chips, and the focus returns to
  // the field so that the next muscle can be typed at once.
  const add = (muscleId: string) => {
    // Computed rather than written out, so it stays right if the starting value or the bands
    // change.
    const role = roleForIntensity(START_INTENSITY);
    // This local name shadows the imported `muscleName` within the function, which lets the object
    // below use the shorthand.
    const muscleName = muscleFullName(muscleId);
    change([...engagements, { muscleId, muscleName, role, intensity: START_INTENSITY }]);
    setQuery('');
    search.current?.focus();
  };
  return (
    <FormSection title={t('workouts.exerciseForm.muscles')}>
      {engagements.map((engagement, index) => (
        <MuscleEngagementRow
          // biome-ignore lint/suspicious/noArrayIndexKey: a stored list may name a muscle twice
          key={index}
          form={form}
          index={index}
          engagement={engagement}
          onRemove={() => change(engagements.toSpliced(index, 1))}
        />
      ))}
      <Input
        ref={search}
        value={query}
        aria-label={t('workouts.exerciseForm.addMuscle')}
        placeholder={t('workouts.exerciseForm.addMuscle')}
        onChange={(event) => setQuery(event.target.value)}
        onKeyDown={(event) => {
          // Other keys type as usual.
          if (event.key !== 'Enter') return;
          // Enter in a text input would otherwise submit the form around it.
          event.preventDefault();
          // With no hits Enter does nothing, and the query stays for correction.
          if (hits[0]) add(hits[0]);
        }}
      />
      {query.trim() !== '' && (
        <ChipRow label={hits.length === 0 ? t('common.nothingFound') : undefined}>
          {hits.map((id) => (
            <Chip
              key={id}
              state={false}
              title={muscleIdLabel(id, language)}
              onClick={() => add(id)}
            >
              {muscleName(id, language)}
            </Chip>
          ))}
        </ChipRow>
      )}
    </FormSection>
  );
}

/**
 * The index addresses both the entry in the form's list and its errors, so it must be the position
 * in the unfiltered list.
 */
interface MuscleEngagementRowProps {
  form: ExerciseForm;
  index: number;
  engagement: Engagement;
  onRemove: () => void;
}

/**
 * Draws one engagement. Its name passes through `shownMuscleName` for display and
 * `storedMuscleName` on the way back, so the text on screen may differ from the stored one.
 */
function MuscleEngagementRow({ form, index, engagement, onRemove }: MuscleEngagementRowProps) {
  const { t, i18n } = useTranslation();
  // The default is for display and isn't written to the form until the slider moves.
  const { muscleId, muscleName, intensity = START_INTENSITY } = engagement;
  // Taken from the intensity and not from the stored role, so badge and slider agree even where a
  // stored entry has a different role.
  const role = roleForIntensity(intensity);
  // Shown as text below the row, while the lookup without a field name draws the outline around
  // it.
  const nameError = form.errorAt('muscleEngagements', index, 'muscleName');
  // Keeps the other fields of the entry and copies the list, leaving the current form values
  // untouched.
  const change = (part: Partial<Engagement>) =>
    form.change({
      muscleEngagements: form.values.muscleEngagements.with(index, { ...engagement, ...part }),
    });
  // Intensity and role go into one change, so the form never holds a new value with the old band.
  // Moving from 50 to 55 stores 55 together with the role for 55.
  const move = (value: number) => change({ intensity: value, role: roleForIntensity(value) });
  return (
    <div
      className={cn(
        'rounded-control',
        form.errorAt('muscleEngagements', index) && 'outline outline-danger-ink outline-offset-4',
      )}
    >
      <div className="flex items-center gap-3">
        <Input
          className="min-w-0 flex-1"
          aria-label={t('workouts.exerciseForm.muscleNamePlaceholder')}
          placeholder={t('workouts.exerciseForm.muscleNamePlaceholder')}
          aria-invalid={Boolean(nameError)}
          value={shownMuscleName(muscleId, muscleName, i18n.language)}
          onChange={({ target }) =>
            change({ muscleName: storedMuscleName(muscleId, target.value, i18n.language) })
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
      {nameError && <p className="mt-1 text-2xs text-danger-ink">{nameError}</p>}
    </div>
  );
}
